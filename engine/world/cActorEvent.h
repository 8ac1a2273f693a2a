#pragma once

#include "engine/core/cSmartPtr.h"

#include <string>
#include <vector>

namespace Zelk
{

class cActor;
class cGameWorld;
class cPropertyActorAction;

/// An actor by its id, as levels store it. It is looked up when first needed, and remembered for as long as it exists.
class cActorRef
{
public:
    cActorRef() = default;
    explicit cActorRef(int uid) : mUID(uid) {}

    int getUID() const { return mUID; }

    /// Null when there is none. Without a world only an actor that was found before.
    cActor* get(const cGameWorld* world);
    void forget() { mActor = {}; } // it is looked up again

private:
    int mUID = -1; // below 0: nobody
    weak_ptr<cActor> mActor;
};

/// What an action receives beside its call.
namespace eActorEventParamType
{
enum Enum : int
{
    None = 1,
    Text = 2, // of the link, as const char*
};
}

/// One line of a level's script: when the event is raised, that actor does this.
struct sActorLink
{
    cActorRef target = {};
    const cPropertyActorAction* action = nullptr; // of the target's class
    std::string parameter = {};                   // handed to the action
    float delay = 0.0f;                           // seconds of the world's queue; 0: at once
    bool once = false;                            // the link goes when the event is first raised
};

/// Something that happens to an actor and that levels react to, such as "Destroyed". Actor classes have one member for
/// each and register it by its name.
class cActorEvent
{
public:
    void add(const sActorLink& link); // one without an action is left out
    void addLinks(const cActorEvent& other);

    /// Calls the linked actions. They get the parameter, or the text of their link when there is none; it must last as
    /// long as the longest delay. Actions may raise the same event again, but not without end.
    void raise(cGameWorld* world, eActorEventParamType::Enum type = eActorEventParamType::None,
               const void* parameter = nullptr);

    std::vector<sActorLink> mLinks;
};

} // namespace Zelk
