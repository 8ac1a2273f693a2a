#include "engine/gui/widgets/cViewport3D.h"

#include "engine/gui/drawing/cGuiRenderer.h"
#include "engine/render/cRenderNodeCamera.h"

namespace Zelk
{

void cViewport3D::registerClass()
{
    addClass();
}

cViewport3D::cViewport3D(cRenderNodeCamera* camera) : cViewport3D()
{
    mCamera = camera;
    setActive(false);
}

void cViewport3D::draw(cGuiRenderer* renderer)
{
    if (!mCamera)
        return;
    if (renderer->getFlags() & eGuiRendererFlag::Hide3D)
    {
        renderer->clearScreen(0.0f, 0.0f, 0.0f, 0.0f);
        return;
    }
    mCamera->render();
    renderer->reset();
}

} // namespace Zelk
