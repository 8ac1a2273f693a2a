#pragma once

#include "game/audio/cSoundMgr.h"

/// Fire and forget: a kind of the sound table or a file, at a place in the world or in the player's ear. Main thread
/// only.

void playSound(eSoundTypes::Enum kind, const Zelk::vec3& position);
void playSound(eSoundTypes::Enum kind);

// The source, never null, can be kept or turned down until the frame ends. Flags are `eSoundFlag`s.
Zelk::shared_ptr<Zelk::cSoundSource> playSound(const std::string& file, const Zelk::vec3& position, uint32_t flags = 0);
Zelk::shared_ptr<Zelk::cSoundSource> playSound(const std::string& file, uint32_t flags = 0);
