#pragma once

namespace Zelk
{
class cRenderWorld;
}

class cTeslaRenderer
{
public:
    cTeslaRenderer(Zelk::cRenderWorld* world, int capacity);
};
