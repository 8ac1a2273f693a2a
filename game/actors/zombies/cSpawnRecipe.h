#pragma once

#include "engine/core/cSmartPtr.h"
#include "engine/core/vecmath.h"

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
class cSpawnRecipe
{
public:
    explicit cSpawnRecipe(const std::string& templateName);
    explicit cSpawnRecipe(const cNodeTemplate_Actor* kind);

    const cNodeTemplate_Actor* getTemplate() const { return mKind; } // null when the name is not that of an actor's
    float getRadius() const { return mRadius; }

    /// In no world yet; null when there is no such template or class. A mover will stand on the ground.
    Zelk::shared_ptr<Zelk::cActor> make(const Zelk::vec3& position, const Zelk::quat& orientation) const;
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
    float mRadius = 0.0f;
};

/// From the middle of an ellipse on the ground, for three dice between 0 and 1.
Zelk::vec3 spotInEllipse(float radiusX, float radiusZ, const Zelk::vec3& dice);

/// Spots in a rectangle on the ground, at height 0. The same seed gives the same spots.
class cSpawnPoints
{
public:
    cSpawnPoints(const Zelk::vec3& min, const Zelk::vec3& max, uint32_t seed);

    Zelk::vec3 nextInBox();
    Zelk::vec3 nextInEllipse();

private:
    float roll();

    Zelk::vec3 mCenter, mSize;
    uint32_t mState;
};
