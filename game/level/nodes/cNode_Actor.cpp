/*
 * Builds the running actor of a placed node from the template's class and properties, the node's
 * own properties, its place and its script links. create() does this in a fixed order and hands
 * the actor to the world near the end; destroy() takes it out and lets go of it. Links refer to
 * their target by uid and find its action through its class, so linked nodes can be created in any
 * order.
 */
#include "game/level/nodes/cNode_Actor.h"

#include "engine/core/cClassInfo.h"
#include "engine/world/cActorEvent.h"
#include "engine/world/cActorMesh.h"
#include "engine/world/cGameWorld.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cNodeTemplate.h"
#include "game/level/nodes/cNode_ScriptLink.h"

#include <algorithm>

using namespace Zelk;

/// Owned by nobody yet. Null unless an actor class has that name.
static cActor* makeActor(const std::string& className)
{
    cObject* object = cClassManager::create(className.c_str());
    if (auto* actor = dynamic_cast<cActor*>(object))
        return actor;
    // Reached both for an unknown name, where the object is null and delete does nothing, and for
    // a class that is no actor, whose object must not leak.
    delete object;
    cLogger::logInternal(eLogSeverity::CodeError, "cNode_Actor::create() unregistered class name: %s",
                         className.c_str());
    return nullptr;
}

static void applyProperties(cActor& actor, const tNodeProperties& properties)
{
    for (const auto& [name, value] : properties)
    {
        // A name the class does not have is logged and skipped; the remaining properties are still
        // applied.
        if (const cProperty* property = actor.getProperty(name.c_str()))
            property->fromString(&actor, value.c_str());
        else
            cLogger::logInternal(eLogSeverity::CodeError, "Invalid node property name:%s", name.c_str());
    }
}

/// Asks the class, since the node's actor may not be made yet.
static const cPropertyActorAction* findAction(const cNode_Actor& node, const std::string& name)
{
    const cNodeTemplate_Actor* actorTemplate = node.getActorTemplate();
    const cClassInfo* type = actorTemplate ? cClassManager::getClassInfo(actorTemplate->mClassName.c_str()) : nullptr;
    if (!type)
        return nullptr;

    const auto named = std::ranges::find(type->mProperties, name, &cProperty::mName);
    // The cast also turns away a property that has the right name but is no action. What is
    // returned belongs to the class and is not a copy.
    const auto* action = named != type->mProperties.end() ? dynamic_cast<const cPropertyActorAction*>(*named) : nullptr;
    if (!action)
        cLogger::logInternal(eLogSeverity::CodeError, "Invalid targetNodeAction:%s", name.c_str());
    return action;
}

const cNodeTemplate_Actor* cNode_Actor::getActorTemplate() const
{
    // Null for an unknown template and for one of another kind, so callers have to test it.
    return dynamic_cast<const cNodeTemplate_Actor*>(getTemplate());
}

void cNode_Actor::create(bool addToWorld)
{
    if (isHidden())
        return;
    if (mActor)
    {
        // A second call keeps the actor and resets it. Node properties changed since are not
        // applied on this path; that takes destroy() first.
        mActor->reset();
        return;
    }
    const cNodeTemplate_Actor* actorTemplate = getActorTemplate();
    cActor* actor = actorTemplate ? makeActor(actorTemplate->mClassName) : nullptr;
    if (!actor)
        return;

    place(*actor);
    actor->setUID(int(mUID));
    // The template comes first so that the node can override it: with Health 100 in the template
    // and 50 in the node, the actor ends up with 50. Links follow, and so win over a property of
    // the same name.
    applyProperties(*actor, actorTemplate->mProperties);
    applyProperties(*actor, mProperties);
    bindLinks(*actor);

    // Soft shadows are baked for each template, and go by its name.
    if (const cProperty* shadow = actor->getProperty("ShadowCasterTemplate"))
        shadow->fromString(actor, actorTemplate->mName.c_str());

    if (addToWorld)
        mLevel->getWorld()->addActor(actor);
    // The failures above return before this, so mActor stays null and create() can be tried again.
    mActor = actor;
}

void cNode_Actor::destroy()
{
    if (mActor)
        mActor->removeFromWorld();
    mActor.reset();
}

void cNode_Actor::updateTransform()
{
    // Without an actor nothing is lost: the node has stored its place, and create() uses it.
    if (mActor)
        place(*mActor.get());
}

const char* cNode_Actor::getPropertyValue(std::string_view name, const char* fallback) const
{
    // Looks at the node's own values; one set in the template alone gives the fallback.
    return findPropertyValue(mProperties, name, fallback);
}

void cNode_Actor::setProperty(std::string_view name, std::string_view value)
{
    const auto known = std::ranges::find(mProperties, name, &cNode_Actor_Property::name);
    // Replacing in place keeps names unique in a list built through here. An actor that already
    // exists is not touched.
    if (known != mProperties.end())
        known->value = value;
    else
        mProperties.push_back({std::string(name), std::string(value)});
}

void cNode_Actor::removeProperty(std::string_view name)
{
    const auto known = std::ranges::find(mProperties, name, &cNode_Actor_Property::name);
    // With the node's value gone, the template's applies when the actor is next built.
    if (known != mProperties.end())
        mProperties.erase(known);
}

void cNode_Actor::getWorldBB(vec3& center, vec3& size) const
{
    const auto* mesh = dynamic_cast<const cActorMesh*>(getActor());
    // An actor without a mesh gives its position, and a node without an actor gives the origin,
    // not the node's own position.
    center = mesh ? mesh->getWorldBoundingBoxCenter() : mActor ? mActor->getPosition() : vec3();
    size = mesh ? mesh->getWorldBoundingBoxSize() : UNIT_SIZE;
}

void cNode_Actor::getLocalBB(vec3& center, vec3& size) const
{
    const auto* mesh = dynamic_cast<const cActorMesh*>(getActor());
    center = mesh ? mesh->getLocalBoundingBoxCenter() : vec3();
    size = mesh ? mesh->getLocalBoundingBoxSize() : UNIT_SIZE;
}

void cNode_Actor::place(cActor& actor) const
{
    actor.setPosition(mPosition);
    actor.setOrientation(mOrientation);
    actor.setScale(mScale);
}

void cNode_Actor::bindLinks(cActor& actor) const
{
    for (const int id : mLinkIDs)
    {
        const auto& nodes = mLevel->getNodes();
        // Ids are positions in the level's node list. The cast makes a negative id huge, so one
        // comparison covers both ends: -1 becomes the largest size_t.
        const auto* link = size_t(id) < nodes.size() ? dynamic_cast<const cNode_ScriptLink*>(nodes[id].get()) : nullptr;
        if (!link)
        {
            cLogger::logInternal(eLogSeverity::CodeError, "Link ID, invalid type should be ScriptLink");
            continue;
        }
        if (link->getSource() != this)
            continue; // the other end wires it

        // A missing target fails the cast too and is logged like one of the wrong kind.
        if (const auto* target = dynamic_cast<const cNode_Actor*>(link->getTarget()))
            bindLink(actor, *link, *target);
        else
            cLogger::logInternal(eLogSeverity::CodeError, "link source/target invalid type should be Actor");
    }
}

void cNode_Actor::bindLink(cActor& actor, const cNode_ScriptLink& link, const cNode_Actor& target)
{
    const cProperty* property = actor.getProperty(link.mEvent.c_str());
    // The target's uid, which create() also gives its actor, stands in for a pointer, so the
    // target need not exist yet.
    const cActorRef targetActor(int(target.getUID()));

    // The kind of the source's property decides. A link property takes just the reference; an
    // event also takes action, parameter, delay and the one-shot flag. An event without an action
    // name, or a property of neither kind, is left as it was, without a message.
    if (const auto* reference = dynamic_cast<const cPropertyActorLink*>(property))
        reference->set(&actor, targetActor);
    else if (const auto* event = dynamic_cast<const cPropertyActorEvent*>(property); event && !link.mAction.empty())
        event->set(&actor, {targetActor, findAction(target, link.mAction), link.mParam, link.mDelay, link.mOneShot});
}
