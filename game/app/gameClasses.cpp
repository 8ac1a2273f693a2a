/*
 * Registers the game's widgets, level components and actors, one after the other and once per
 * process. It has to run before a class is looked up by name: a cSpawnRecipe does so once, in its
 * constructor, and one that finds no class makes no actors. The order of the calls is the only
 * thing here that can go wrong unnoticed, since the code compiles just as well with a child above
 * its parent.
 */
#include "game/app/gameClasses.h"

#include "game/actors/effects/cActorMeshExplosionParticleSystem.h"
#include "game/actors/explosives/cActorExplodingObject.h"
#include "game/actors/explosives/cActorExplosion.h"
#include "game/actors/explosives/cActorMine.h"
#include "game/actors/explosives/cActorNoiseMaker.h"
#include "game/actors/explosives/cActorTargetable.h"
#include "game/actors/fighters/cActorAiVehicle.h"
#include "game/actors/fighters/cActorConvoyTurret.h"
#include "game/actors/fighters/cActorEnemySoldier.h"
#include "game/actors/fighters/cActorTurret.h"
#include "game/actors/fighters/cActorTurretReloadTrigger.h"
#include "game/actors/people/cActorMenuBenchSitter.h"
#include "game/actors/people/cActorMenuNpc.h"
#include "game/actors/people/cActorNpc.h"
#include "game/actors/people/cActorRescue.h"
#include "game/actors/people/cActorRescueNpc.h"
#include "game/actors/pickups/cActorAmmoCrate.h"
#include "game/actors/pickups/cActorHpCrate.h"
#include "game/actors/pickups/cActorNitro.h"
#include "game/actors/pickups/cActorPickable.h"
#include "game/actors/pickups/cActorSurvivalWeapon.h"
#include "game/actors/pickups/cActorWeaponCrate.h"
#include "game/actors/player/cActorGarageVehicle.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/actors/zombies/bosses/cActorZombieBoss.h"
#include "game/actors/zombies/bosses/cActorZombieBossCharger.h"
#include "game/actors/zombies/bosses/cActorZombieBossCorrosive.h"
#include "game/actors/zombies/bosses/cActorZombieBossMother.h"
#include "game/actors/zombies/bosses/cActorZombieBossThrower.h"
#include "game/actors/zombies/cActorRagdoll.h"
#include "game/actors/zombies/cActorSurvivalSpawnArea.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/actors/zombies/cActorZombieCharger.h"
#include "game/actors/zombies/cActorZombieCorrosive.h"
#include "game/actors/zombies/cActorZombieExploder.h"
#include "game/actors/zombies/cActorZombieGrenadier.h"
#include "game/actors/zombies/cActorZombieSpawnerArea.h"
#include "game/actors/zombies/cActorZombieThrower.h"
#include "game/actors/zombies/cActorZombieTrigger.h"
#include "game/app/widgets/cButtonNormal.h"
#include "game/app/widgets/cButtonUpgrade.h"
#include "game/app/widgets/cCursor.h"
#include "game/app/widgets/cSliderEx.h"
#include "game/level/logic/cActorActivityTrigger.h"
#include "game/level/logic/cActorArea.h"
#include "game/level/logic/cActorMission.h"
#include "game/level/logic/cActorMissionDependency.h"
#include "game/level/logic/cActorNpcMessage.h"
#include "game/level/logic/cActorParticleSystem.h"
#include "game/level/logic/cActorPlayerStart.h"
#include "game/level/logic/cActorSoundSource.h"
#include "game/level/logic/cActorText.h"
#include "game/level/logic/cActorTimer.h"
#include "game/level/logic/cActorTrigger.h"
#include "game/level/logic/cActorVirtualObject.h"
#include "game/level/logic/cActorWaypoint.h"
#include "game/level/nodes/cLevelComponent.h"
#include "game/level/objects/cActorAnimatedMesh.h"
#include "game/level/objects/cActorBaseGate.h"
#include "game/level/objects/cActorCarCollider.h"
#include "game/level/objects/cActorCollider.h"
#include "game/level/objects/cActorCubicMesh.h"
#include "game/level/objects/cActorDecalProjector.h"
#include "game/level/objects/cActorDestroyable.h"
#include "game/level/objects/cActorDestroyableBuilding.h"
#include "game/level/objects/cActorDestroyableContainer.h"
#include "game/level/objects/cActorMovingMesh.h"
#include "game/level/objects/cActorTree.h"
#include "game/level/objects/cComponentVirtualization.h"
#include "game/level/terrain/cLevelComponent_Heightmap.h"

// A class inherits the properties that its parent has at that moment: parents stand first.
void registerGameClasses()
{
    // The flag is set before the first registration, so a second call returns at once, even one
    // made from within the list. It is a plain bool without a lock, so two threads must not come
    // here at the same time.
    static bool registered = false;
    if (std::exchange(registered, true))
        return;

    // The blank lines only group the list for the reader. What counts is the place of a class
    // relative to its parent, also across groups.
    cButtonNormal::registerClass();
    cButtonUpgrade::registerClass();
    cCursor::registerClass();
    cSliderEx::registerClass();
    cLevelComponent::registerClass();
    cLevelComponent_Heightmap::registerClass();

    cComponentVirtualization::registerClass();
    // Classes derived from this one have to stay below it. If a parent has a property "Health" and
    // the child is registered first, the child lacks it. A cSpawnRecipe then doesn't find the name
    // among the child's properties and skips the template's value without a message, so the actor
    // keeps what its class began with.
    cActorCubicMesh::registerClass();
    cActorDestroyable::registerClass();
    cActorVehicle::registerClass();
    cActorGarageVehicle::registerClass();
    cActorDestroyableBuilding::registerClass();
    cActorDestroyableContainer::registerClass();
    cActorMovingMesh::registerClass();
    cActorBaseGate::registerClass();
    cActorTree::registerClass();
    cActorAnimatedMesh::registerClass();
    cActorCollider::registerClass();
    cActorCarCollider::registerClass();
    cActorDecalProjector::registerClass();
    cActorMeshExplosionParticleSystem::registerClass();

    // What derives from a class in this group may stand in a later one, so moving the group down
    // as a whole can part a child from its parent's properties.
    cActorVirtualObject::registerClass();
    cActorWaypoint::registerClass();
    cActorPlayerStart::registerClass();
    cActorArea::registerClass();
    cActorTrigger::registerClass();
    cActorActivityTrigger::registerClass();
    cActorMission::registerClass();
    cActorMissionDependency::registerClass();
    cActorTimer::registerClass();
    cActorNpcMessage::registerClass();
    cActorText::registerClass();
    cActorSoundSource::registerClass();
    cActorParticleSystem::registerClass();

    cActorAmmoCrate::registerClass();
    cActorHpCrate::registerClass();
    cActorWeaponCrate::registerClass();
    cActorSurvivalWeapon::registerClass();
    cActorNitro::registerClass();
    cActorPickable::registerClass();
    cActorTargetable::registerClass();
    cActorExplodingObject::registerClass();
    cActorNoiseMaker::registerClass();
    cActorMine::registerClass();
    cActorExplosion::registerClass();

    // Its header isn't in the list above and comes in through one of the others. Removing an
    // include that looks unneeded can therefore break this line. cSpawnRecipe::make sets actors of
    // this class, and of those derived from it, on the ground.
    cActorMovingVhc::registerClass();
    cActorAiVehicle::registerClass();
    cActorConvoyTurret::registerClass();
    cActorEnemySoldier::registerClass();
    cActorTurret::registerClass();
    cActorTurretReloadTrigger::registerClass();
    // A new kind of zombie that derives from cActorZombie goes below this line, with an include
    // above.
    cActorZombie::registerClass();
    cActorRagdoll::registerClass();
    cActorZombieCharger::registerClass();
    cActorZombieCorrosive::registerClass();
    cActorZombieGrenadier::registerClass();
    cActorZombieExploder::registerClass();
    cActorZombieThrower::registerClass();
    // The same holds for bosses: one that derives from cActorZombieBoss must not move up among the
    // ordinary zombies.
    cActorZombieBoss::registerClass();
    cActorZombieBossCharger::registerClass();
    cActorZombieBossCorrosive::registerClass();
    cActorZombieBossMother::registerClass();
    cActorZombieBossThrower::registerClass();
    cActorNpc::registerClass();
    cActorRescueNpc::registerClass();
    cActorRescue::registerClass();
    cActorMenuNpc::registerClass();
    cActorMenuBenchSitter::registerClass();
    cActorZombieSpawnerArea::registerClass();
    cActorZombieTrigger::registerClass();
    // Below this line a new class has all the others before it, so none of them can be a parent
    // that comes too late. It must go further up only when a class in the list derives from it.
    cActorSurvivalSpawnArea::registerClass();
}
