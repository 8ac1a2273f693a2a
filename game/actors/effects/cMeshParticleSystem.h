#pragma once

class cMeshParticleSystem
{
public:
    void update(float dt);
};
