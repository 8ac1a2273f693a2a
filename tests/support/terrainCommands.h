#pragma once

#include "h3d-bgfx/hbPipeline.h"

/// The game's pipeline asks for these commands. A level's terrain brings them; without one they draw nothing.
inline void registerTerrainCommands()
{
    for (const char* command : {"DrawTerrainLightmap", "DrawTerrainDecal"})
        h3dBgfx::PipelineResource::registerCommand(command, nullptr, nullptr);
}
