#pragma once

#include "engine/render/PyroResource.h"
#include "h3d-bgfx/hbMaterial.h"
#include "h3d-bgfx/hbRenderer.h"
#include "h3d-bgfx/hbScene.h"

namespace h3dPyro
{

/// A running effect in the scene. Its parameters are those of H3DEXTPyro.
class PyroNode final : public h3dBgfx::SceneNode
{
public:
    PyroNode(const std::string& emitter, PyroResource* effect, h3dBgfx::MaterialResource* material);

    void update(float dt);
    static void renderFunc(const h3dBgfx::Vec3f& cameraPosition, const h3dBgfx::RenderableCommand* commands, int count);

    int getParamI(int param) override;
    void setParamI(int param, int value) override;
    float getParamF(int param, int component) override;
    void setParamF(int param, int component, float value) override;

    void setFlags(uint16_t flags, bool recursive) override;
    void setWorld(uint16_t world) override;
    h3dBgfx::BoundingBox getBBox() override { return _worldBox; }
    void onAttach() override;
    void onDetach() override;
    void onUpdateTransform() override;

private:
    static constexpr float UNIT_SIZE = 0.01f; // the kit counts centimetres

    std::array<float, 3>* findVector(int param);
    void applyVector(int param);
    void applyDirection();
    void draw(const h3dBgfx::Vec3f& cameraPosition, const h3dBgfx::RenderableCommand& command) const;

    h3dBgfx::SmartResPtr<h3dBgfx::MaterialResource> _material;
    h3dBgfx::SmartResPtr<PyroResource> _effect;
    std::unique_ptr<PyroParticles::CPyroParticleEmitter> _emitter; // null: the file or the emitter is missing
    bool _emitting = true;

    // As they were set, component by component
    std::array<float, 3> _direction = {0.0f, 1.0f, 0.0f};
    std::array<float, 3> _air = {1.0f, 0.0f, 0.0f};
    std::array<float, 3> _shapeAxis = {1.0f, 0.0f, 0.0f};
    std::array<float, 3> _boxHalfSize = {5.0f, 5.0f, 5.0f}; // of what counts as in view

    h3dBgfx::BoundingBox _worldBox;
    int _entry = 0; // in the visibility list
};

} // namespace h3dPyro
