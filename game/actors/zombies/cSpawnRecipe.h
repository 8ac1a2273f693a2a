#pragma once

#include "engine/core/cSmartPtr.h"
#include "engine/core/vecmath.h"

#include <optional>
#include <string>
#include <vector>

namespace Zelk
{
class cActor;
class cClassInfo;
class cGameWorld;
class cProperty;
} // namespace Zelk
class cNodeTemplate_Actor;

/// Makes actors of one template while the game runs. Class and properties are looked up once, since a whole pack may
/// come in a single frame. Between `make` and `release` the maker adds what it knows better.
///
/// They all have the scale 1: a template's "Scale" is only what a level's nodes begin with.
class cSpawnRecipe
{
public:
    explicit cSpawnRecipe(const std::string& templateName);
    explicit cSpawnRecipe(const cNodeTemplate_Actor* kind);

    const cNodeTemplate_Actor* getTemplate() const { return mKind; } // null when the name is not that of an actor's
    float getRadius() const;                                         // metres; 0 without a template

    /// With the template's values and nothing more, in no world yet. Null when there is no such template or class.
    /// Without an orientation it faces where its class lets it.
    Zelk::shared_ptr<Zelk::cActor> makePlain(const Zelk::vec3& position, std::optional<Zelk::quat> orientation) const;
    /// The same with the template's soft shadow, and a mover will stand on the ground.
    Zelk::shared_ptr<Zelk::cActor> make(const Zelk::vec3& position, std::optional<Zelk::quat> orientation = {}) const;
    /// Tuned to the map, and asleep until it is seen where the world has sleepers. Null is ignored.
    void release(Zelk::cActor* actor, Zelk::cGameWorld* world) const;

private:
    struct sSetting
    {
        const Zelk::cProperty* property;
        const char* value; // the template's
    };

    const cNodeTemplate_Actor* mKind;
    const Zelk::cClassInfo* mClass = nullptr;
    std::vector<sSetting> mSettings;
};
