/*
 * Registers the particle effects with the renderer and offers the functions that create and update
 * their nodes. `init` has to run before these are used, since effects draw through the shared
 * graphics device. A node needs an effect and a material that are both already registered as
 * resources.
 */
#include "engine/render/ExtPyro.h"

#include "engine/render/PyroNode.h"
#include "engine/render/PyroResource.h"
#include "h3d-bgfx/hbRenderer.h"

using namespace h3dBgfx;

namespace h3dPyro
{

bool ExtPyro::init()
{
    Modules::_resourceManager->registerResType<PyroResource>(H3DEXTPyro::RESOURCE_TYPE, "Pyro");
    Modules::_renderer->registerRenderFunc(H3DEXTPyro::NODE_TYPE, PyroNode::renderFunc, nullptr, nullptr);
    mGraphics = new PyroParticles::CGraphics_H3D;
    mParticleLibrary.Init(*mGraphics);
    return true;
}

/// The renderer's resources and nodes go later, and their effects with them.
void ExtPyro::release()
{
    // The library was initialised with the device, so it finishes before the device is deleted.
    mParticleLibrary.Done();
    delete std::exchange(mGraphics, nullptr);
}

// Called on both sides of a device reset; only afterwards can uniforms be made again.
void ExtPyro::reset(bool before)
{
    if (!before)
        mGraphics->createUniforms();
}

} // namespace h3dPyro

// Returns 0 on failure. Only the root is accepted as parent, and the name merely goes to the log.
// A null emitter name picks the effect's first emitter.
int h3dextAddPyroNode(int parent, const char* name, int effect, const char* emitter, int material)
{
    const ResourceManager& resources = *Modules::_resourceManager;
    auto* effectResource = resources.resolveHandle<h3dPyro::PyroResource>(effect, H3DEXTPyro::RESOURCE_TYPE);
    auto* materialResource = resources.resolveHandle<MaterialResource>(material, ResourceTypes::Material);
    if (parent != SceneManager::ROOT_HANDLE || !effectResource || !materialResource)
        return 0;
    Modules::_engineLog->writeInfo("Adding Pyro node '%s'", name ? name : "");
    return Modules::_sceneManager->addNode(
        std::make_unique<h3dPyro::PyroNode>(emitter ? emitter : "", effectResource, materialResource), true);
}

// A handle that isn't a particle node is ignored.
void h3dextUpdatePyro(int node, float dt)
{
    if (auto* effect = Modules::_sceneManager->resolveHandle<h3dPyro::PyroNode>(node, H3DEXTPyro::NODE_TYPE))
        effect->update(dt);
}

void h3dextPyroUseTexturePointFilter(bool on)
{
    h3dPyro::ExtPyro::mGraphics->setPointFilter(on);
}
