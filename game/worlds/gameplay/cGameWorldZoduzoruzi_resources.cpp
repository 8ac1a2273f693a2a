/*
 * Loads models, textures, effects, sounds and physics meshes ahead of their use, so that play need
 * not wait for them. cacheResources goes through fixed lists and the templates of the level's
 * nodes, and keeps handles in mHeldImages and mHeldResources. Listed models also get a render node
 * each, so that they are drawn during the first frames. updateWarmup counts those frames down and
 * then drops the nodes, while the resources stay held.
 */
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/physics/cPhysicsMeshManager.h"
#include "engine/render/cRenderNodeModel.h"
#include "engine/render/cRenderPrimitives.h"
#include "game/app/widgets/layout.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cNodeTemplate.h"

#include <unordered_set>

using namespace Zelk;

static constexpr int WARMUP_FRAMES = 2;

// These are warmed up as single nodes, without the batching that the next list gets.
static constexpr const char* EFFECT_MODELS[] = {
    "particles/Shockwave.h3d",
    "models/Objects/gas_station_exp_part_1.h3d",
    "models/Objects/gas_station_exp_part_2.h3d",
    "models/Objects/gas_station_exp_part_3.h3d",
    "models/Objects/gas_station_exp_part_4.h3d",
    "models/Green/Bridge_Red_exp_part_1.h3d",
    "models/Green/Bridge_Red_exp_part_2.h3d",
    "models/Green/Bridge_Red_exp_part_3.h3d",
    "models/Green/Bridge_Red_exp_part_4.h3d",
    "models/Green/Bridge_Red_exp_part_5.h3d",
    "vehicles/weapons/tesla_orb.h3d",
    "models/projectiles/rocket.h3d",
    "models/Projectiles/vomit.h3d",
    "models/Projectiles/bomb.h3d",
    "models/Enemies/Zombies/warning.h3d",
};

/// Those that come in crowds, and are drawn in batches.
static constexpr const char* BATCHED_MODELS[] = {
    "particles/voxel.h3d",
    "particles/explosion_cube.h3d",
    "models/resources/coin.h3d",
    "models/resources/gem_1.h3d",
    "models/resources/gem_2.h3d",
    "models/resources/explosive.h3d",
    "models/resources/wire.h3d",
    "models/resources/tool.h3d",
    "models/resources/wood.h3d",
    "models/resources/medicine.h3d",
    "models/resources/food.h3d",
    "models/resources/water.h3d",
    "particles/shell.h3d",
    "particles/shotgun_shell.h3d",
    "models/Resources/box_small_part_1.h3d",
    "models/Resources/box_small_part_2.h3d",
    "models/Resources/box_small_part_3.h3d",
    "models/Resources/box_small_part_4.h3d",
    "models/Resources/box_large_part_1.h3d",
    "models/Resources/box_large_part_2.h3d",
    "models/Resources/box_large_part_3.h3d",
    "models/Resources/box_large_part_4.h3d",
    "models/Enemies/Zombies/zombie_armored.h3d",
    "models/Enemies/Zombies/zombie_basic.h3d",
    "models/Enemies/Zombies/zombie_corrosive.h3d",
    "models/Enemies/Zombies/zombie_exploding.h3d",
    "models/Enemies/Zombies/zombie_heavy.h3d",
    "models/Enemies/Zombies/zombie_mortar.h3d",
    "models/Enemies/Zombies/zombie_thrower.h3d",
};

// Each path goes to the audio engine's loadBuffer; no handle is kept here, unlike for models and
// textures.
static constexpr const char* SOUNDS[] = {
    "sounds/boss/bosstaunt0.wav",
    "sounds/boss/bosstaunt1.wav",
    "sounds/coinpick/coin01.wav",
    "sounds/coinpick/coin02.wav",
    "sounds/coinpick/coin03.wav",
    "sounds/coinpick/coin04.wav",
    "sounds/hit/bullethitzombie01.wav",
    "sounds/hit/bullethitzombie02.wav",
    "sounds/hit/bullethitzombie03.wav",
    "sounds/hit/splat01.wav",
    "sounds/hit/splat02.wav",
    "sounds/hit/splat03.wav",
    "sounds/hit/wood.wav",
    "sounds/hit/wood2.wav",
    "sounds/hit/zombiehit01.wav",
    "sounds/hit/zombiehit02.wav",
    "sounds/hit/zombiehit03.wav",
    "sounds/hit/zombiehitscar01.wav",
    "sounds/hit/zombiehitscar02.wav",
    "sounds/hit/zombiehitscar03.wav",
    "sounds/water/splash1.wav",
    "sounds/water/splash2.wav",
    "sounds/water/splash3.wav",
    "sounds/zombie_small/exploder.wav",
    "sounds/zombie_small/exploderalert.wav",
    "sounds/zombie_small/spit.wav",
    "sounds/zombie_small/zombie01.wav",
    "sounds/zombie_small/zombie02.wav",
    "sounds/zombie_small/zombie03.wav",
    "sounds/zombie_small/zombie04.wav",
    "sounds/zombie_small/zombie05.wav",
    "sounds/zombie_small/zombie06.wav",
    "sounds/zombie_small/zombie07.wav",
    "sounds/activity.wav",
    "sounds/ammopick.wav",
    "sounds/combo.wav",
    "sounds/explode2.wav",
    "sounds/exploder.wav",
    "sounds/healthpick.wav",
    "sounds/hit0.wav",
    "sounds/hit1.wav",
    "sounds/hit2.wav",
    "sounds/mineexplode.wav",
    "sounds/missiondone.wav",
    "sounds/missionprogress.wav",
    "sounds/siren.wav",
    "sounds/suspsoft0.wav",
    "sounds/suspsoft1.wav",
    "sounds/suspsoft2.wav",
    "sounds/treefall.wav",
    "sounds/turretwake.wav",
    "sounds/zombiespawn.wav",
    "sounds/zombiespawn2.wav",
    "sounds/zombiespawn3.wav",
};

void cGameWorldZoduzoruzi::cacheResources()
{
    // The returned images are kept in mHeldImages, as the loop has no other use for them.
    for (const char* image : {"images/Button_200.png", "images/finger.png"})
        mHeldImages.push_back(guiManager().loadImage(image));
    cacheLevelResources();

    for (const char* model : EFFECT_MODELS)
        warmUp(model);
    // warmUp hands back its node so that batching is switched on before that node is first drawn.
    for (const char* model : BATCHED_MODELS)
        warmUp(model).setDynamicBatching(true);
    // Set once all the warm-up nodes exist, so that they share one countdown and leave together.
    mWarmupCountdown = WARMUP_FRAMES;

    mHeldResources.push_back(cRenderPrimitives::prism());
    // emplace_back returns the handle inside the list, so the effect is loaded through the very
    // handle that is held.
    for (const char* effect : {"particles/carexplode.pyro", "particles/smoke.pyro"})
        mHeldResources.emplace_back(cRenderResPyro(effect)).loadFromFile();
    mHeldResources.push_back(
        cRenderResTexture("models/gameobjects/weapon_spawn_timer.png", h3dBgfx::ResourceFlags::NoTexMipmaps));

    for (const char* sound : SOUNDS)
        cSingleton<cAudioEngine>::mSingleton->loadBuffer(sound);
}

void cGameWorldZoduzoruzi::cacheLevelResources()
{
    // The null put in beforehand makes insert fail for nodes without a template, just as it does
    // for a template already seen. One test thus covers both, and 300 nodes with 12 templates lead
    // to 12 calls.
    std::unordered_set<const cNodeTemplate*> cached = {nullptr};
    for (const shared_ptr<cNode>& node : mLevel->getNodes())
        if (cached.insert(node->getTemplate()).second)
            cacheTemplate(*node->getTemplate());
}

void cGameWorldZoduzoruzi::cacheTemplate(const cNodeTemplate& kind)
{
    // Templates without a model file, and those that name a .qb file, get no model here, but their
    // physics below is still looked at.
    if (const std::string_view file = kind.getModelFilename(); !file.empty() && !file.ends_with(".qb"))
    {
        cRenderResModel model{std::string(file)};
        model.loadWithGeometry();
        // The local handle ends with this block; the copy in the list keeps the model held.
        mHeldResources.push_back(model);
    }
    // Only actor templates are asked for physics files. A property that is not set comes back as
    // the empty default, whose first character is the terminator, so nothing is loaded for it.
    if (const auto* actorKind = dynamic_cast<const cNodeTemplate_Actor*>(&kind))
        for (const char* property : {"PhysicsFilename", "RagdollPhysicsFilename"})
            if (const char* physics = actorKind->getPropertyValue(property, ""); *physics)
                cSingleton<cPhysicsMeshManager>::mSingleton->loadMesh(physics, 1.0f, false);
}

cRenderNodeModel& cGameWorldZoduzoruzi::warmUp(const char* modelFile)
{
    cRenderResModel model(modelFile);
    model.loadWithGeometry();
    // Held apart from the node, so the model outlives the clearing of mWarmupNodes.
    mHeldResources.push_back(model);

    // The list stores pointers, so this reference stays good while more nodes are added. It ends
    // when updateWarmup clears the list, so callers must not keep it.
    cRenderNodeModel& node = *mWarmupNodes.emplace_back(std::make_unique<cRenderNodeModel>(mRenderWorld.get(), model));
    // Without this flag a node outside the camera's view would be culled and its model not drawn
    // during the warm-up.
    node.setNodeFlags(h3dBgfx::SceneNodeFlags::SkipCulling, true);
    return node;
}

void cGameWorldZoduzoruzi::updateWarmup()
{
    // From 2, the first call leaves 1 and the second reaches 0 and frees the nodes. The first test
    // stops later calls from counting below zero.
    if (mWarmupCountdown > 0 && --mWarmupCountdown == 0)
        mWarmupNodes.clear();
}
