#include "engine/world/cActorEvent.h"

#include "engine/core/cProperty.h"
#include "engine/world/cGameWorld.h"

namespace Zelk
{

namespace
{

/// An action on its way to its actor.
struct sDelayedActionParams : cSmartPtrBase
{
    sDelayedActionParams(cActor* target, const sActorLink& link, eActorEventParamType::Enum type, const void* parameter)
        : target(target), action(link.action), type(type), parameter(parameter), text(link.parameter)
    {}

    void run() const
    {
        cActor* actor = target.get();
        if (!actor)
            return;
        if (parameter)
            action->call(actor, type, parameter);
        else
            action->call(actor, eActorEventParamType::Text, text.c_str());
    }

    weak_ptr<cActor> target;
    const cPropertyActorAction* action;
    eActorEventParamType::Enum type;
    const void* parameter;
    std::string text;
};

/// Events that raise each other at once, as deep as they are now. Levels may link actors in a circle that never ends:
/// when one gets as deep as no other chain, everything in it is broken off.
struct sChain
{
    static constexpr int DEEPEST = 100;

    sChain()
    {
        if (++sDepth <= DEEPEST || sIsBroken)
            return;
        sIsBroken = true;
        cLogger::logInternal(eLogSeverity::AssetError, "Actors are linked in an endless circle");
    }
    ~sChain() { sIsBroken = --sDepth > 0 && sIsBroken; }

    static inline int sDepth = 0;
    static inline bool sIsBroken = false;
};

void runDelayedAction(float, cSmartPtrBase* params)
{
    static_cast<sDelayedActionParams*>(params)->run();
}

} // namespace

cActor* cActorRef::get(const cGameWorld* world)
{
    if (!mActor && world && mUID >= 0)
        mActor = world->getActorByUID(mUID);
    return mActor.get();
}

void cActorEvent::add(const sActorLink& link)
{
    if (!link.action)
        return;
    mLinks.push_back(link);
    mLinks.back().target.forget(); // the copy may serve in another world
}

void cActorEvent::addLinks(const cActorEvent& other)
{
    for (const sActorLink& link : other.mLinks)
        add(link);
}

void cActorEvent::raise(cGameWorld* world, eActorEventParamType::Enum type, const void* parameter)
{
    const sChain chain;
    size_t count = mLinks.size(); // links added meanwhile wait for the next time
    for (size_t i = 0; i < std::min(count, mLinks.size()) && !sChain::sIsBroken;)
    {
        const sDelayedActionParams call(mLinks[i].target.get(world), mLinks[i], type, parameter);
        const float delay = mLinks[i].delay;

        // An action may raise this event again: what is done once must be gone by then.
        if (mLinks[i].once)
        {
            std::swap(mLinks[i], mLinks.back());
            mLinks[i].target.forget();
            mLinks.pop_back();
            count--;
        }
        else
        {
            i++;
        }

        if (delay <= 0.0f)
            call.run();
        else if (call.target && world)
            world->mQueue.scheduleNonManaged(runDelayedAction, delay, true, new sDelayedActionParams(call));
    }
}

} // namespace Zelk
