/*
 * Starts a sound at the script's call, with file, volume and kind read from the fields at that
 * moment. The properties are bound to the fields directly, so a change takes effect at the next
 * `activate`.
 */
#include "game/level/logic/cActorSoundSource.h"

#include "engine/core/cClassInfo.h"
#include "engine/world/cGameWorld.h"
#include "game/audio/sounds.h"
#include "game/level/logic/surroundings.h"

using namespace Zelk;

void cActorSoundSource::registerClass()
{
    using T = cActorSoundSource;
    cClassInfo& info = addClass();
    info.property("2D", &T::m2D);
    info.property("Volume", &T::mVolume);
    info.property("SoundFile", &T::mSoundFile);
    info.action("activate", &T::activate);
}

void cActorSoundSource::create(cGameWorld* world)
{
    if (world->mEditMode)
        cActorMesh::create(world);
    else
        cActor::create(world);
}

void cActorSoundSource::activate()
{
    if (isMorningReplay(*this))
        return;
    // The position is the one at the start of the sound; the actor keeps no hold on the source to
    // move it later.
    const shared_ptr<cSoundSource> source = m2D ? playSound(mSoundFile) : playSound(mSoundFile, mPosition);
    source->setVolume(mVolume);
}
