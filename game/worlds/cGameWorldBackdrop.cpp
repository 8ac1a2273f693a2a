/*
 * Loads a level, shows it through a camera in a viewport of its own and advances a shader clock
 * each frame. It listens for changed content files as long as it lives, so that an edited
 * environment is set up again while the scene runs. Creating the level's actors is left to the
 * derived class, which also calls the two shadow helpers with the reach its scene needs.
 */
#include "game/worlds/cGameWorldBackdrop.h"

#include "engine/frame/cGameEngine.h"
#include "engine/gui/widgets/cViewport3D.h"
#include "engine/render/cRenderNodeLight.h"
#include "game/app/cApplication.h"
#include "game/app/widgets/layout.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/terrain/cLightmapper.h"
#include "game/worlds/worldCamera.h"

using namespace Zelk;

static constexpr float SHADOW_BIAS = 0.001f;

static cFileWatcher& fileWatcher()
{
    return *cSingleton<cGameEngine>::mSingleton->mFileWatcher;
}

cGameWorldBackdrop::cGameWorldBackdrop(const char* levelFile, float fieldOfView, float viewRange)
    : mCamera(createWorldCamera(mRenderWorld.get(), fieldOfView, viewRange)),
      mViewport(guiRoot()->addChild(new cViewport3D(mCamera.get())))
{
    mLevel = std::make_unique<cLevel>(this);
    mLevel->loadFromFile(levelFile);
    initWalkableMap(mLevel.get());
    fileWatcher().addChangedFileDelegate({this, &cGameWorldBackdrop::reloadResource});
}

cGameWorldBackdrop::~cGameWorldBackdrop()
{
    // Must name the same object and method as the constructor did, or the watcher would go on
    // calling a destroyed object.
    fileWatcher().removeChangedFileDelegate({this, &cGameWorldBackdrop::reloadResource});
    dismiss(mViewport);
}

void cGameWorldBackdrop::update(float dt)
{
    cGameWorldHmap::update(dt);
    mShaderClock.advance(dt);
}

void cGameWorldBackdrop::reloadResource(const char* file)
{
    if (std::string_view(file) != "levels/environments/garage.env")
        return;
    mLevel->mEnvironmentName = "garage.env";
    mLevel->createEnvironment();
    if (application().getDetail() != eDetail::Ultra)
        mLevel->deleteSunRenderNode();
}

void cGameWorldBackdrop::setSunShadowRange(float range)
{
    if (cRenderNodeLight* sun = mLevel->getSun())
        sun->setShadowParams(1, &range, SHADOW_BIAS, true, 0.0f);
}

void cGameWorldBackdrop::laySoftShadowsAround(const vec3& center, float reach)
{
    // A square on the ground: center (10, 0, 20) with a reach of 5 covers x from 5 to 15 and z
    // from 15 to 25.
    const float left = center.x - reach, right = center.x + reach, top = center.z - reach, bottom = center.z + reach;
    cSingleton<cLightmapper>::mSingleton->update({{{right, top}, {left, top}, {right, bottom}, {left, bottom}}});
}
