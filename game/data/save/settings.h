#pragma once

#include "engine/io/cConfig.h"

/// The settings store, which also holds the save game. `cApplication::saveConfig` writes it.
inline Zelk::cConfig& config()
{
    return *cSingleton<Zelk::cConfig>::mSingleton;
}

// Keys that several classes share. The others stand beside their only user.
inline constexpr char SETTING_SOUND_VOLUME[] = "FxVolume"; // 0 to 1
inline constexpr char SETTING_MUSIC_VOLUME[] = "MusicVolume";
inline constexpr char SETTING_CAMERA_MODE[] = "CameraMode";
inline constexpr char SETTING_HAS_PLAYED[] = "FirstLaunch";          // 1 from the first run on
inline constexpr char SETTING_CONVOY_LOST[] = "ConvoyDestroyed";     // 1 until the camp has repaired it
inline constexpr char SETTING_PLAY_FROM_EDITOR[] = "PlayFromEditor"; // 1: the next run is on the editor's level
