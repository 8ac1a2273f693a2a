#pragma once

class cLootParticleSystem
{};
