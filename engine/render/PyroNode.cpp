/*
 * Puts one emitter of a particle effect into the scene as a node. The game sets parameters and
 * calls `update`, which advances the particles; the renderer later calls `renderFunc`, which draws
 * the visible nodes once for each matching command. The visibility manager decides by the node's
 * box, which comes from a parameter and not from the particles. A node may lack an emitter, and
 * then it keeps its place in the scene but draws nothing.
 */
#include "engine/render/PyroNode.h"

#include "engine/render/ExtPyro.h"
#include "h3d-bgfx/hbCamera.h"

#include <bit>

using namespace h3dBgfx;
using PyroParticles::CVector3;

namespace h3dPyro
{

static CVector3 toKit(const std::array<float, 3>& v)
{
    return {v[0], v[1], v[2]};
}

PyroNode::PyroNode(const std::string& emitter, PyroResource* effect, MaterialResource* material)
    : SceneNode(H3DEXTPyro::NODE_TYPE), _material(material), _effect(effect)
{
    PyroParticles::CPyroFile* file = effect->getFile();
    if (!file || file->GetFileEmitters() == 0)
        return;
    // An empty name takes the first emitter of the file.
    _emitter = file->CreateEmitter(emitter.empty() ? file->GetFileEmitter(0)->GetName() : emitter);
    if (_emitter)
        _emitter->SetScale(UNIT_SIZE);
}

void PyroNode::update(float dt)
{
    // The transform must be current before the emitter's place is read from it.
    updateTransform();
    if (!_emitter)
        return;
    _emitter->Move(dt);
    const float scale = _emitter->GetScale();
    // The scale check also guards the division below. A node that has stopped emitting goes on
    // until its last particle is gone.
    if (scale == 0.0f || (!_emitting && !_emitter->HasParticles()))
        return;
    // The place is given in units of the emitter's scale: at scale 2, an x of 10 is passed as 5.
    const Vec3f place = _absTrans.getTranslation() * (1.0f / scale);
    _emitter->Prepare(dt, {place.x, place.y, place.z}, _emitting);
}

// --- parameters -----------------------------------------------------------------------------------------------------

int PyroNode::getParamI(int param)
{
    switch (param)
    {
    case H3DEXTPyro::MatResI: return _material.getHandle();
    case H3DEXTPyro::EmittingI: return _emitting;
    case H3DEXTPyro::HasParticlesI: return _emitter && _emitter->HasParticles();
    case H3DEXTPyro::HasInfiniteLifeI: return _emitter && _emitter->HasInfiniteLife();
    }
    return SceneNode::getParamI(param);
}

void PyroNode::setParamI(int param, int value)
{
    switch (param)
    {
    case H3DEXTPyro::MatResI:
        // An unknown handle reports an error and leaves the old material in place.
        if (auto* material = Modules::_resourceManager->resolveHandle<MaterialResource>(value, ResourceTypes::Material))
            _material = material;
        else
            Modules::setError("Invalid handle in h3dSetNodeParamI for H3DEXTPyro::MatResI");
        return;
    case H3DEXTPyro::EmittingI: _emitting = value != 0; return;
    }
    SceneNode::setParamI(param, value);
}

float PyroNode::getParamF(int param, int component)
{
    // `UNIT_SIZE` is taken out here and put in by `setParamF`, so the game sees 1 as normal size.
    if (param == H3DEXTPyro::ScaleF)
        return _emitter ? _emitter->GetScale() / UNIT_SIZE : 1.0f;
    if (param == H3DEXTPyro::ShapeAxisF3 && component >= 0 && component < 3)
        return _shapeAxis[component];
    return SceneNode::getParamF(param, component);
}

// Null for a parameter that isn't a vector of this node; `setParamF` then hands it to the base
// class.
std::array<float, 3>* PyroNode::findVector(int param)
{
    switch (param)
    {
    case H3DEXTPyro::DirectionF3: return &_direction;
    case H3DEXTPyro::AirVectorF3: return &_air;
    case H3DEXTPyro::ShapeAxisF3: return &_shapeAxis;
    case H3DEXTPyro::BoxHalfSizeF3: return &_boxHalfSize;
    }
    return nullptr;
}

void PyroNode::setParamF(int param, int component, float value)
{
    if (param == H3DEXTPyro::ScaleF)
    {
        if (_emitter)
            _emitter->SetScale(value * UNIT_SIZE);
        return;
    }
    std::array<float, 3>* vector = findVector(param);
    if (!vector)
        return SceneNode::setParamF(param, component, value);
    if (component < 0 || component > 2)
        return;
    (*vector)[component] = value;
    // A new box takes effect with the next transform update. Direction and air reach the emitter
    // only with component 2, so set x and y first, or it would get a half-changed vector. The
    // shape axis is passed on with each component.
    if (param == H3DEXTPyro::BoxHalfSizeF3)
        markDirty();
    else if (_emitter && (component == 2 || param == H3DEXTPyro::ShapeAxisF3))
        applyVector(param);
}

// The caller has made sure that there is an emitter.
void PyroNode::applyVector(int param)
{
    switch (param)
    {
    case H3DEXTPyro::DirectionF3: applyDirection(); break;
    case H3DEXTPyro::AirVectorF3: _emitter->SetAirVector(toKit(_air)); break;
    case H3DEXTPyro::ShapeAxisF3: _emitter->SetShapeAxisVector(toKit(_shapeAxis)); break;
    }
}

void PyroNode::applyDirection()
{
    const Vec3f direction{_direction[0], _direction[1], _direction[2]};
    if (direction == Vec3f())
        return; // points nowhere: the last one stays
    const Vec3f d = normalized(direction);
    // The helper must not be parallel to the direction, or the cross product would be zero and
    // have no direction to normalise. Beyond 0.9 along z, y takes over.
    const Vec3f helper = std::abs(d.z) > 0.9f ? Vec3f{0.0f, 1.0f, 0.0f} : Vec3f{0.0f, 0.0f, 1.0f};
    const Vec3f side = normalized(cross(helper, d));
    const Vec3f up = cross(side, d);
    // The direction is the third row. Pointing along +Z gives the rows (0, -1, 0), (1, 0, 0) and
    // (0, 0, 1).
    const CVector3 rows[3] = {{up.x, up.y, up.z}, {side.x, side.y, side.z}, {d.x, d.y, d.z}};
    _emitter->SetDirectionMatrix(rows);
}

// --- the scene ------------------------------------------------------------------------------------------------------

void PyroNode::setFlags(uint16_t flags, bool recursive)
{
    SceneNode::setFlags(flags, recursive);
    Modules::_visManager->updateRenderableNode(_entry, _world, _flags);
}

void PyroNode::setWorld(uint16_t world)
{
    _world = world;
    Modules::_visManager->updateRenderableNode(_entry, _world, _flags);
}

void PyroNode::onAttach()
{
    // The later updates and the removal refer to this entry.
    _entry = Modules::_visManager->addRenderableNode(this, this, _world, _flags);
}

void PyroNode::onDetach()
{
    Modules::_visManager->removeRenderableNode(_entry);
}

void PyroNode::onUpdateTransform()
{
    // The box is centred on the node: half sizes of 1, 2 and 3 reach from (-1, -2, -3) to (1, 2,
    // 3) before the transform.
    const Vec3f half{_boxHalfSize[0], _boxHalfSize[1], _boxHalfSize[2]};
    _worldBox = BoundingBox{-half, half}.transformed(_absTrans);
    Modules::_visManager->updateRenderableNode(_entry, _worldBox);
}

// --- drawing --------------------------------------------------------------------------------------------------------

void PyroNode::renderFunc(const Vec3f& cameraPosition, const RenderableCommand* commands, int count)
{
    for (const VisibleRenderable& visible : Modules::_visManager->getVisibleRenderables())
    {
        // The list holds renderables of other types too, and this check is what makes the cast
        // below valid.
        if (visible.type != H3DEXTPyro::NODE_TYPE)
            continue;
        const auto& node = static_cast<const PyroNode&>(*visible.node);
        if (!node._emitter || !node._emitter->HasParticles() || node._emitter->GetScale() == 0.0f)
            continue;
        for (int i = 0; i < count; i++)
            if (commands[i].draws(visible))
                node.draw(cameraPosition, commands[i]);
    }
}

void PyroNode::draw(const Vec3f& cameraPosition, const RenderableCommand& command) const
{
    Renderer& renderer = *Modules::_renderer;
    // Has to come first, as it selects the shader combination whose program is read below.
    if (!renderer.setMaterial(command.view, _material.get(), nullptr, command.context, command.light, 0, 0))
        return; // as for shadows

    const float* camera = renderer.getCurrentCamera()->getAbsTrans().x;
    // The first three floats of each matrix column are one camera axis; the fourth is skipped.
    const CVector3 axes[3] = {
        {camera[0], camera[1], camera[2]}, {camera[4], camera[5], camera[6]}, {camera[8], camera[9], camera[10]}};
    _emitter->SetCameraMatrix(axes);

    // The bits of a positive float grow with it, so far effects come first.
    const float distance = length(cameraPosition - _absTrans.getTranslation());
    // Inverting the bits turns the order round: distance 1 gives 0xC07FFFFF and distance 2 the
    // smaller 0xBFFFFFFF. Fields not named here return to their defaults, so there is no world
    // matrix and no clipping.
    ExtPyro::mGraphics->SetDrawParams({.view = command.view,
                                       .program = renderer.getCurrentCombination()->program,
                                       .sortDepth = ~std::bit_cast<uint32_t>(distance)});
    _emitter->Render();
}

} // namespace h3dPyro
