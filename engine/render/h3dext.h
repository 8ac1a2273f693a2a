#pragma once

#include "h3d-bgfx/h3d.h"

/// What the engine adds to the renderer: particle effects. They are resources of type 101, and nodes of type 101 that
/// play one emitter of such a file.

struct H3DEXTPyro
{
    static constexpr int RESOURCE_TYPE = 101;
    static constexpr int NODE_TYPE = 101;

    enum Enum // parameters of the nodes
    {
        MatResI = 11000,
        EmittingI = 11001,
        HasParticlesI = 11003,    // read only
        HasInfiniteLifeI = 11004, // read only: never ends by itself
        ScaleF = 11005,
        DirectionF3 = 11006,   // takes effect with the last component
        AirVectorF3 = 11007,   // wind, metres a second; takes effect with the last component
        ShapeAxisF3 = 11008,   // along the width of the area where particles are born
        BoxHalfSizeF3 = 11009, // of what is looked for when the picture is drawn; particles outside may vanish
    };
};

extern "C"
{
    /// Without an emitter's name it is the first of the file. The renderer's log shows the node's name.
    int h3dextAddPyroNode(int parent, const char* name, int effect, const char* emitter, int material);
    void h3dextUpdatePyro(int node, float dt);
    void h3dextPyroUseTexturePointFilter(bool on);
}
