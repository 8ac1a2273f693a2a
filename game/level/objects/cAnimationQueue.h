#pragma once

#include "engine/render/cRenderResModel.h"

#include <climits>
#include <string>
#include <string_view>
#include <vector>

namespace Zelk
{
class cRenderNodeModel;
}

/// A range of an animation's frames, by the name under which a character plays it.
struct sAnimationClip
{
    std::string name;
    std::string file;      // of the animation
    float start = 0.0f;    // frames
    float duration = 0.0f; // frames
    float speed = 1.0f;    // frames a second
    bool loop = false;     // as the file has it; only `play` decides
    Zelk::cRenderResAnimation animation;
};

struct sAnimationClipList
{
    std::string file;
    std::vector<sAnimationClip> clips; // in its order
};

/// Plays the clips of a character on its model, one after the other:
///
///     mAnimation.clear().play("attack", 1).play("walk", cAnimationQueue::FOREVER);
///
/// A clip list is read once and shared by all who name it:
///
///     { "walk": { "file": "models/Npc/farmer.anim", "start": 0, "end": 30, "speed": 30 }, "idle": ... }
class cAnimationQueue
{
public:
    static constexpr int FOREVER = INT_MAX;

    void setAnimationFile(const char* path); // none or an empty one changes nothing
    void setRenderNode(Zelk::cRenderNodeModel* model);

    cAnimationQueue& play(std::string_view name, int count);
    cAnimationQueue& clear(); // the model keeps its pose
    void update(float dt);

    std::string_view getCurrentClipName() const; // empty when nothing plays

private:
    struct sEntry
    {
        int clip;
        float time; // frames since the clip's start
        int loopsLeft;
    };

    static const sAnimationClipList* getClipList(const char* path); // null when there is no such file
    void advance(float dt);

    /// All that were ever read. They outlast the renderer, so they know their animations by name only.
    static inline std::vector<sAnimationClipList> mClipLists;

    std::vector<sAnimationClip> mClips;
    std::vector<sEntry> mEntries;
    int mCurrent = 0; // among the entries; -1 before the first, their number when all have played
    bool mNeedsStageSetup = false;
    Zelk::cRenderNodeModel* mModel = nullptr;
};
