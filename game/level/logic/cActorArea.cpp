/*
 * Keeps an editor model and an icon in step with an area's position, scale and side factors. The
 * setters store their value first and then place both nodes anew from the stored fields, and
 * `getArea` works out the corners from the same fields.
 */
#include "game/level/logic/cActorArea.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/scalar.h"
#include "game/level/logic/surroundings.h"

using namespace Zelk;

static constexpr float ICON_SCALE = 2.0f;

void cActorArea::registerClass()
{
    addClass().property("ScaleMod", &cActorArea::getScaleMod, &cActorArea::setScaleMod).setGroup("ABC");
}

void cActorArea::create(cGameWorld* world)
{
    cActor::create(world);
    mAreaModel = createEditorIcon(*this, mAreaModelFile);
    if (mAreaModel) // a click on it is meant for what stands there
        mAreaModel->setFlags(h3dBgfx::SceneNodeFlags::SkipRayQuery, /*recursive*/ true);
    mAreaIcon = createEditorIcon(*this, mIconFile);
    // Setters that ran before the nodes existed had nothing to move, so the stored values are
    // applied here.
    setRenderNodeTransform();
}

void cActorArea::destroy()
{
    mAreaModel.reset();
    mAreaIcon.reset();
}

void cActorArea::getArea(vec3& min, vec3& max) const
{
    // With scale 4 and factors (3, 1, 2) the half is (6, 0, 4), so the corners lie 12 by 8 apart.
    const vec3 half = flat(mScaleMod) * (0.5f * mScale);
    min = mPosition - half;
    max = mPosition + half;
}

void cActorArea::setPosition(const vec3& position)
{
    cActor::setPosition(position);
    setRenderNodeTransform();
}

void cActorArea::setScale(float scale)
{
    cActor::setScale(scale);
    setRenderNodeTransform();
}

void cActorArea::setScaleMod(const vec3& factors)
{
    mScaleMod = factors;
    setRenderNodeTransform();
}

void cActorArea::setRenderNodeTransform()
{
    if (mAreaModel)
        mAreaModel->setTransform(mPosition, mOrientation, {mScale * mScaleMod.x, 1.0f, mScale * mScaleMod.z});
    if (mAreaIcon)
        mAreaIcon->place(mPosition, mOrientation, ICON_SCALE);
}
