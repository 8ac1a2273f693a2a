/*
 * Answers questions about an actor's world by casting it to the gameplay world, so that in another
 * world, or in none, the answer is null or false. `createEditorIcon` is stricter: the actor must
 * already be in a world. An empty file name gives no icon.
 */
#include "game/level/logic/surroundings.h"

#include "engine/render/cRenderNodeModel.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

cGameWorldZoduzoruzi* getGameplayWorld(const cActor& actor)
{
    return dynamic_cast<cGameWorldZoduzoruzi*>(actor.getWorld());
}

bool isInRunningGame(const cActor& actor)
{
    const cGameWorldZoduzoruzi* world = getGameplayWorld(actor);
    return world && world->isPlaying();
}

bool isMorningReplay(const cActor& actor)
{
    const cGameWorldZoduzoruzi* world = getGameplayWorld(actor);
    return world && world->getPhase() == ePhase::WaitingForStart;
}

std::unique_ptr<cRenderNodeModel> createEditorIcon(const cActor& actor, const std::string& file)
{
    const cGameWorld& world = *actor.getWorld();
    if (!world.mShowLogic || file.empty())
        return nullptr;
    return std::make_unique<cRenderNodeModel>(world.mRenderWorld.get(), file, 0);
}
