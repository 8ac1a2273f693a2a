/*
 * Plays queued clips on a model by moving one animation stage through each clip's range of frames.
 * `setAnimationFile` copies a shared clip list and loads its animations, `play` appends entries
 * that refer to clips by index, and `update` advances the time and poses the model. Played entries
 * stay until `clear`, with the current index past the last of them, so a later `play` goes on from
 * there. The stage is set up anew only when the clip or the model changes.
 */
#include "game/level/objects/cAnimationQueue.h"

#include "engine/core/cLogger.h"
#include "engine/io/cJsonFile.h"
#include "engine/render/cRenderNodeModel.h"
#include "engine/render/loadResource.h"

#include <algorithm>

using namespace Zelk;

static std::vector<sAnimationClip> readClips(const char* path, json_node list)
{
    std::vector<sAnimationClip> clips;
    for (const json_node entry : list)
    {
        const json_node file = entry.child("file"), start = entry.child("start"), end = entry.child("end");
        if (!file || !start || !end)
            continue;

        sAnimationClip& clip = clips.emplace_back();
        clip.name = entry.name();
        clip.file = file.text();
        clip.start = start.toFloat();
        clip.duration = end.toFloat() - clip.start;
        clip.loop = entry.child("loop").toBool();
        if (const json_node speed = entry.child("speed"))
            clip.speed = speed.toFloat();

        const auto animation = loadResource<cRenderResAnimation>(clip.file);
        h3dAddResourceRef(animation.getHandle()); // for good: the next of its kind must not wait for the file
        const int frames = h3dGetResParamI(animation.getHandle(), H3DAnimRes::EntityElem, 0, H3DAnimRes::FrameCountI);
        // Only logged: the clip stays in the list with the range it was given.
        if (frames < end.toInt())
            cLogger::logInternal(eLogSeverity::AssetError, "Invalid timeEnd parameter in %s/%s. %s's frameCount is %d",
                                 path, entry.name(), file.text(), frames);
    }
    return clips;
}

// The pointer holds only until another list is read, as the vector may then move its elements; the
// caller copies the clips at once. A missing file is not remembered, so the next request tries and
// logs it again.
const sAnimationClipList* cAnimationQueue::getClipList(const char* path)
{
    if (const auto known = std::ranges::find(mClipLists, path, &sAnimationClipList::file); known != mClipLists.end())
        return &*known;

    const cJsonFile file(path, cJsonFile::Quiet);
    if (!file.hasData())
    {
        cLogger::logInternal(eLogSeverity::AssetError, "Animation file not found:%s", path);
        return nullptr;
    }
    return &mClipLists.emplace_back(path, readClips(path, file.root()));
}

void cAnimationQueue::setAnimationFile(const char* path)
{
    if (!path || !*path)
        return;

    const sAnimationClipList* list = getClipList(path);
    mClips = list ? list->clips : std::vector<sAnimationClip>();
    for (sAnimationClip& clip : mClips)
        clip.animation = loadResource<cRenderResAnimation>(clip.file);

    // Entries hold indices: index 2 survives a change to a list of three clips and then means its
    // third, while a list of two empties the queue.
    if (std::ranges::any_of(mEntries, [&](const sEntry& entry) { return entry.clip >= std::ssize(mClips); }))
        clear(); // what was queued is no more
}

void cAnimationQueue::setRenderNode(cRenderNodeModel* model)
{
    mModel = model;
    mNeedsStageSetup = true;
}

// An unknown name is logged and skipped, and the chain goes on. A count of 0 still plays once,
// since `advance` only asks whether more than one is left.
cAnimationQueue& cAnimationQueue::play(std::string_view name, int count)
{
    if (const auto clip = std::ranges::find(mClips, name, &sAnimationClip::name); clip != mClips.end())
        mEntries.push_back({int(clip - mClips.begin()), 0.0f, count});
    else
        cLogger::logInternal(eLogSeverity::CodeError, "Cannot find animation clip:%s", std::string(name).c_str());
    return *this;
}

cAnimationQueue& cAnimationQueue::clear()
{
    mEntries.clear();
    mCurrent = -1;
    return *this;
}

void cAnimationQueue::update(float dt)
{
    if (!mModel || mEntries.empty())
        return;

    if (mCurrent < 0)
    {
        // After `clear` the stage may still hold the animation of another clip.
        mCurrent = 0;
        mNeedsStageSetup = true;
    }
    advance(dt);
    if (mCurrent == std::ssize(mEntries))
        return;

    const sEntry& entry = mEntries[mCurrent];
    const sAnimationClip& clip = mClips[entry.clip];
    if (std::exchange(mNeedsStageSetup, false))
        mModel->setupAnimStage(0, clip.animation, 0, "", /*additive*/ false);
    mModel->setAnimParams(0, clip.start + entry.time, 1.0f);
    mModel->update(h3dBgfx::ModelUpdateFlags::Animation);
}

// Moves on by `dt` seconds, through several entries if need be. At 29 of 30 frames and a speed of
// 30, a step of 0.1 s uses 1/30 s to finish the clip, and the next one gets the remaining 0.067 s
// at its own speed.
void cAnimationQueue::advance(float dt)
{
    for (; mCurrent < std::ssize(mEntries); mCurrent++)
    {
        sEntry& entry = mEntries[mCurrent];
        const sAnimationClip& clip = mClips[entry.clip];
        const float framesLeft = clip.duration - entry.time;

        entry.time += dt * clip.speed;
        if (entry.time <= clip.duration)
            return;
        if (entry.loopsLeft > 1)
        {
            entry.loopsLeft--;
            // A repeat begins at the clip's first frame; what the step overshot is dropped.
            entry.time = 0.0f;
            return;
        }
        dt -= framesLeft / clip.speed; // the next clip gets the rest of the frame
        mNeedsStageSetup = true;
    }
}

std::string_view cAnimationQueue::getCurrentClipName() const
{
    // After `clear` no entry is current yet, so this names the first, which the next update will
    // start.
    const int entry = std::max(mCurrent, 0);
    return entry < std::ssize(mEntries) ? std::string_view(mClips[mEntries[entry].clip].name) : "";
}
