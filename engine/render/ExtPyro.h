/*
 * Declares the renderer extension that holds the particle library and its graphics device, shared
 * by all effects.
 */
#pragma once

#include "engine/render/CGraphics_H3D.h"
#include "h3d-bgfx/hbModules.h"
#include "pyro/CPyroParticleLibrary.h"

namespace h3dPyro
{

/// Teaches the renderer particle effects.
class ExtPyro final : public h3dBgfx::IExtension
{
public:
    const char* getName() const override { return "Pyro"; }
    bool init() override;
    void release() override;
    void reset(bool before) override;

    // Exists from `init` to `release`, null otherwise.
    static inline PyroParticles::CGraphics_H3D* mGraphics = nullptr;
    static inline PyroParticles::CPyroParticleLibrary mParticleLibrary;
};

} // namespace h3dPyro
