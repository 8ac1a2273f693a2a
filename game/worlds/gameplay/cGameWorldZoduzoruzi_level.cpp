#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

#include "engine/core/random.h"
#include "engine/physics/btmath.h"
#include "engine/render/cRenderNodeLight.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/actors/zombies/cSpawnRecipe.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/data/save/settings.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cLevelResourceHelper.h"
#include "game/level/nodes/cNodeTemplate.h"
#include "game/level/nodes/cNode_Actor.h"
#include "game/level/objects/cActorCollider.h"
#include "game/level/terrain/cHeightmap.h"
#include "game/level/terrain/cLevelComponent_Heightmap.h"
#include "game/worlds/levelRules.h"

using namespace Zelk;

static constexpr float SHADOW_RANGE = 61.0f;        // metres: to the far edge of the view
static constexpr float SHADOW_CASTER_REACH = 50.0f; // metres towards the sun
static constexpr float START_SIDE_OFFSET = 2.0f;    // metres along x

/// Whether a node of the level takes part in today's run.
static bool isWantedToday(const cNode_Actor& node, bool armed)
{
    const cNodeTemplate_Actor& kind = *node.getActorTemplate();
    if (const char* chance = node.getPropertyValue("SpawnChance", nullptr); chance && !randomPercent(std::atoi(chance)))
        return false;
    if (isIdleMission(node) || (!armed && kind.mClassName == "cActorAmmoCrate"))
        return false;

    if (userData().isStoryComplete()) // nobody talks any more, and all there was to fight is back
    {
        if (kind.mClassName == "cActorNpcMessage")
            return false;
        if (kind.mName.starts_with("zombie") || kind.mClassName == "cActorBaseGate" ||
            kind.mClassName == "cActorAmmoCrate")
            return true;
    }
    return !isHeldBackByMissions(node, eFinished::WhenRetired);
}

static void rememberTemplate(cActor* actor, const cNodeTemplate_Actor* kind)
{
    if (auto* zombie = dynamic_cast<cActorZombie*>(actor))
        zombie->setNodeTemplate(kind);
}

// --- questions ------------------------------------------------------------------------------------------------------

cActorVehicle* cGameWorldZoduzoruzi::getPlayerVehicle(int index) const
{
    return size_t(index) < mPlayerVehicles.size() ? mPlayerVehicles[index] : nullptr;
}

vec3 cGameWorldZoduzoruzi::getPlayerPos() const
{
    return mPlayerVehicle ? mPlayerVehicle->GetPosition() : mStartPosition;
}

vec3 cGameWorldZoduzoruzi::getPlayerVelocity() const
{
    const BulletRigidBody* chassis = mPlayerVehicle ? mPlayerVehicle->getBone() : nullptr;
    return chassis ? toEngine(chassis->getLinearVelocity()) : vec3{};
}

int cGameWorldZoduzoruzi::getPlayerWeaponType() const
{
    const cWeaponData* weapon = gameData().getWeaponByID(userData().getCurrentWeapon(userData().getCurrentVehicle()));
    return weapon ? weapon->mType : 0;
}

eGroundType::Enum cGameWorldZoduzoruzi::getGroundType(float x, float z) const
{
    return getTerrain() ? getTerrain()->getGroundType(x, z) : eGroundType::Enum{};
}

cActor* cGameWorldZoduzoruzi::getActorByUID(int uid) const
{
    cActor* awake = cGameWorldHmap::getActorByUID(uid);
    return awake ? awake : mSleepers.getActorByUID(uid);
}

// --- actors that come and go ----------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::destroyableDestroyed(cActorDestroyable* actor)
{
    if (actor != mPlayerVehicle)
        releaseActor(actor);
}

cActor* cGameWorldZoduzoruzi::spawnActorByTemplate(const char* templateName, const vec3& position)
{
    const cSpawnRecipe recipe(templateName);
    const shared_ptr<cActor> actor = recipe.make(position);
    if (!actor)
        return nullptr;

    if (auto* mover = dynamic_cast<cActorMovingVhc*>(actor.get()))
    {
        const float radius = recipe.getRadius();
        cComponentVirtualization::of(*mover)->mRadius = radius;
        mover->setPosition({position.x, getGroundHeight(position.x, position.z) + 0.5f * radius, position.z});
    }
    addActor(actor.get());
    tuneActorForDifficulty(actor.get());
    rememberTemplate(actor.get(), recipe.getTemplate());
    return actor.get();
}

cActor* cGameWorldZoduzoruzi::createActorByTemplateID(unsigned id, const vec3& position, const quat& orientation)
{
    const cSpawnRecipe recipe(dynamic_cast<const cNodeTemplate_Actor*>(cNodeTemplate::get(id)));
    const shared_ptr<cActor> actor = recipe.makePlain(position, orientation);
    if (actor)
        addActor(actor.get());
    return actor.get();
}

// --- building -------------------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::createLevel()
{
    mLevel = std::make_unique<cLevel>(this);
    loadMap();
    cacheResources();

    // Actors ask for the ground, the water and the start while they are created.
    initWalkableMap(mLevel.get());
    if (const cLevelComponent_Heightmap* terrain = getTerrain())
    {
        mWaterLevel = terrain->getWaterLevel();
        if (const cHeightmap* ground = terrain->getHeightmap())
            mTerrainBackup = ground->clone();
    }
    if (const cNode* start = findNodeOfTemplate(*mLevel, "playerStartPos"))
    {
        mStartPosition = start->getPosition();
        mStartOrientation = start->getOrientation();
    }

    createLevelNodes();
    initMissionAreas();
}

void cGameWorldZoduzoruzi::loadMap()
{
    mTestLevel = config().getInt(SETTING_PLAY_FROM_EDITOR, 0) != 0;
    if (mTestLevel)
    {
        loadLevel("play_from_editor.lvl");
        config().setInt(SETTING_PLAY_FROM_EDITOR, 0);
    }
    else if (const cMapData* map = userData().getCurrentMapData())
    {
        mSleepers.setVirtualizationEnabled(map->mVirtualization);
        loadLevel(map->mLevel);
    }
}

void cGameWorldZoduzoruzi::loadLevel(const std::string& file)
{
    if (!mLevel->loadFromFile(file.c_str()))
        cLogger::logInternal(eLogSeverity::AssetError, "Cannot load level resources");
    cSingleton<cLevelResourceHelper>::mSingleton->cacheResources(file, mLevel.get());
}

void cGameWorldZoduzoruzi::createLevelNodes()
{
    for (const auto& component : mLevel->getComponents())
        component->create();

    const bool armed = gameData().getWeaponByID(userData().getCurrentWeapon(userData().getCurrentVehicle()));
    for (const shared_ptr<cNode>& node : mLevel->getNodes())
    {
        auto* actorNode = dynamic_cast<cNode_Actor*>(node.get());
        if (actorNode && actorNode->getActorTemplate() && isWantedToday(*actorNode, armed))
            createLevelActor(*actorNode);
    }

    mLevel->createEnvironment();
    if (cRenderNodeLight* sun = mLevel->getSun())
        sun->setShadowParams(1, &SHADOW_RANGE, 0.0f, true, SHADOW_CASTER_REACH);
}

void cGameWorldZoduzoruzi::createLevelActor(cNode_Actor& node)
{
    // The script must reach what it is wired to.
    const bool asleep = mSleepers.isVirtualizationEnabled() && node.mLinkIDs.empty();
    node.create(!asleep);
    cActor* actor = node.getActor();
    if (!actor)
        return;
    rememberTemplate(actor, node.getActorTemplate());

    if (!asleep)
    {
        tuneActorForDifficulty(actor);
        return;
    }
    float radius = cLevelResourceHelper::getTemplateRadius(node.getActorTemplate()->mName) * node.getScale();
    if (const auto* collider = dynamic_cast<const cActorCollider*>(actor))
        radius *= length(collider->getScaleMod());
    mSleepers.addActorAsVirtual(actor, radius);
}

void cGameWorldZoduzoruzi::cleanupLevel()
{
    for (const shared_ptr<cActor>& actor : mActors)
        releaseActor(actor.get());
    for (const shared_ptr<cNode>& node : mLevel->getNodes())
        node->destroy();
    purgeActors(); // or the new bodies would be made inside the old ones

    if (mTerrainBackup)
        getTerrain()->getHeightmap()->setHeightSamples(*mTerrainBackup);
    createLevelNodes();
}

// --- the player's car -----------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::createPlayerVehicle()
{
    const cVehicleData* record = gameData().getVehicleByID(userData().getCurrentVehicle());
    placePlayerVehicle(record);
    mPlayerVehicle->applyBlockyTuning(record);
}

void cGameWorldZoduzoruzi::placePlayerVehicle(const cVehicleData* record)
{
    mPlayerVehicle = new cActorVehicle;
    mPlayerVehicle->setVehicleData(record);
    mPlayerVehicle->setPosition(mStartPosition + vec3{START_SIDE_OFFSET, record->mSpawnHeight, 0.0f});
    mPlayerVehicle->setOrientation(mStartOrientation);
    addActor(mPlayerVehicle);
    mPlayerVehicle->createSmokeParticles();
    mPlayerVehicle->pauseSounds(); // until the loading window has gone
    mPlayerVehicles.push_back(mPlayerVehicle);

    mView.follow(*mPlayerVehicle);
}
