/*
 * Gives a script actor that nobody sees an icon in worlds that show their logic. The icon comes
 * from the model file named by a property, is made once on `create`, and follows the actor on
 * every update.
 */
#include "game/level/logic/cActorVirtualObject.h"

#include "engine/core/cClassInfo.h"
#include "game/level/logic/surroundings.h"

using namespace Zelk;

void cActorVirtualObject::registerClass()
{
    using T = cActorVirtualObject;
    addClass().property("RenderFileName", &T::getRenderFileName, &T::setRenderFileName);
}

void cActorVirtualObject::create(cGameWorld* world)
{
    cActor::create(world);
    mEditorIcon = createEditorIcon(*this, mRenderFileName);
}

void cActorVirtualObject::update(float dt)
{
    if (mEditorIcon)
        mEditorIcon->place(mPosition);
}
