#pragma once

#include "engine/core/cClassManager.h"
#include "engine/core/cProperty.h"

#include <string>
#include <vector>

namespace Zelk
{

/// What the registry knows about one class. Its `registerClass` adds the properties, one line each; the result takes
/// what else an editor should know:
///
///     info.property("Damage", &cActorMine::mDamage).setGroup("LandMineParams");
///     info.property("Health", &cActorMine::getHealth, &cActorMine::setHealth);
///     info.property("VoxelCount", &cActorMine::getVoxelCount); // read-only
///     info.event("Hit", &cActorMine::mHitEvent);
///     info.action("explode", &cActorMine::explode);
class cClassInfo
{
public:
    cClassInfo(const char* name, const char* parentName, cClassManager::tFactory factory)
        : mName(name), mParentName(parentName), mFactory(factory)
    {}

    cObject* create() const { return mFactory(); }

    /// A field that is read and written directly, or a getter alone.
    template <class Accessor>
    cAttributes& property(const char* name, Accessor accessor)
    {
        return add(new cProperty_typed<tPropertyValue<Accessor>>(name, accessor));
    }
    template <class Getter, class Setter>
    cAttributes& property(const char* name, Getter getter, Setter setter)
    {
        return add(new cProperty_typed<tPropertyValue<Getter>>(name, getter, setter));
    }

    /// What level scripts link: an event of this class calls actions of others, or refers to another actor.
    template <class Class, class Event>
    void event(const char* name, Event Class::*event)
    {
        add(new cPropertyActorEvent(name, event));
    }
    template <class Action>
    void action(const char* name, Action action)
    {
        add(new cPropertyActorAction(name, action));
    }
    template <class Setter>
    void link(const char* name, Setter setter)
    {
        add(new cPropertyActorLink(name, setter));
    }

    const std::string mName;
    const std::string mParentName;
    cClassInfo* mParent = nullptr;       // null until the parent is registered
    std::vector<cProperty*> mProperties; // the parent's first, which are shared with it

private:
    cAttributes& add(cProperty* property)
    {
        mProperties.push_back(property);
        return property->mAttributes;
    }

    const cClassManager::tFactory mFactory;
};

} // namespace Zelk
