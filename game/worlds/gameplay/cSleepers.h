#pragma once

#include "engine/core/cSmartPtr.h"
#include "engine/core/vecmath.h"

#include <vector>

namespace Zelk
{
class cActor;
}
class cGameWorldZoduzoruzi;

/// The actors of a run that nobody sees. They are out of the world, keep their fields, and come back when the camera
/// does. It looks down and not far ahead, so of a whole map only one screen's worth costs time. A map may do without;
/// then all are awake from the start.
class cSleepers
{
public:
    /// An actor that sleeps until its sphere comes into view. Without one the entry is free.
    struct sVirtualActor
    {
        Zelk::vec3 position;
        float radius = 0.0f;
        Zelk::shared_ptr<Zelk::cActor> actor;
    };

    explicit cSleepers(cGameWorldZoduzoruzi& world);

    bool isVirtualizationEnabled() const { return mVirtualizationEnabled; }
    void setVirtualizationEnabled(bool enabled) { mVirtualizationEnabled = enabled; }

    /// One that is awake. When too many leave the view at once, it must ask again in the next frame.
    void virtualizeActor(Zelk::cActor* actor);
    void addActorAsVirtual(Zelk::cActor* actor, float radius); // a new one, which is tuned here
    const std::vector<sVirtualActor>& getVirtualActors() const { return mVirtualActors; }
    Zelk::cActor* getActorByUID(int uid) const; // or null
    void wakeActor(const Zelk::cActor* actor);  // out of sight, too; nothing when it is awake

    /// A circle in which nobody sleeps, for as long as its owner lives.
    void addNonVirtualArea(Zelk::cActor* owner, float x, float z, float radius);
    void removeNonVirtualArea(Zelk::cActor* owner);
    bool isInNonVirtualArea(const Zelk::vec3& position, float radius) const;

    void updateNonVirtualAreas(); // before the actors
    void updateVirtualActors();   // after them
    void clear();                 // none, but room for many

private:
    struct sNonVirtualArea
    {
        bool touches(const Zelk::vec3& position, float otherRadius) const;

        float x, z, radius;
        Zelk::weak_ptr<Zelk::cActor> owner;
    };

    void wake(size_t entry);

    cGameWorldZoduzoruzi& mWorld;
    bool mVirtualizationEnabled = true;
    int mFallenAsleep = 0; // in this frame
    std::vector<sVirtualActor> mVirtualActors;
    std::vector<sNonVirtualArea> mNonVirtualAreas;
};
