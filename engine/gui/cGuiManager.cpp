/*
 * Owns the widget tree, the renderer and the table of loaded resources, and drives them through a
 * frame. Input goes down the tree first, then `update` runs the state queue before the action
 * queue and clears away widgets nobody refers to, and `draw` walks the tree between the renderer's
 * begin and end. Resources are created once per name, filled by the loader and handed out as
 * shared references. Images and materials are made by the renderer, which therefore has to be set
 * before they are asked for. The object publishes itself as the singleton through which widgets
 * reach it.
 */
#include "engine/gui/cGuiManager.h"

#include "engine/core/cTaskManager.h"
#include "engine/gui/drawing/cGuiMaterial.h"
#include "engine/gui/drawing/cImageAtlas.h"
#include "engine/gui/sGuiEvent.h"
#include "engine/gui/text/cBMFont.h"
#include "engine/gui/text/cFixFont.h"
#include "engine/gui/text/cLabel.h"
#include "engine/gui/text/cMultiLabel.h"
#include "engine/gui/text/cSysLabel.h"
#include "engine/gui/widgets/cAnimSprite.h"
#include "engine/gui/widgets/cButton.h"
#include "engine/gui/widgets/cCheckbox.h"
#include "engine/gui/widgets/cDockLayout.h"
#include "engine/gui/widgets/cGraphVisualizer.h"
#include "engine/gui/widgets/cParticle2D.h"
#include "engine/gui/widgets/cScrollArea.h"
#include "engine/gui/widgets/cSlider.h"
#include "engine/gui/widgets/cSprite.h"
#include "engine/gui/widgets/cSprite9Patch.h"
#include "engine/gui/widgets/cViewport3D.h"
#include "engine/io/cFileManager.h"
#include "platform/director/cGameControllers.h"

#include <strings.h>

namespace Zelk
{

cGuiManager::cGuiManager()
{
    cSingleton<cGuiManager>::mSingleton = this;
    if (!cWidget::mClassInfo) // classes stay registered when a manager goes
        registerWidgets();
}

// The order matters. The global font and material live outside the manager and would otherwise
// keep resources alive past it. Widgets go next, then the resources, and the renderer that made
// some of them goes after those. The singleton is cleared last because widgets use it while they
// are torn down.
cGuiManager::~cGuiManager()
{
    cWidget::setGlobalFont(static_cast<cFont*>(nullptr));
    cWidget::setGlobalMaterial(static_cast<cGuiMaterial*>(nullptr));
    mRoot.reset();
    cWidget::deleteUnreferencedWidgets(); // while the widgets can still reach the queues and resources
    mWhiteImage.reset();
    mResources.clear();
    mRenderer.reset();
    cSingleton<cGuiManager>::mSingleton = nullptr;
}

void cGuiManager::registerWidgets()
{
    cWidget::registerClass();
    cAnimSprite::registerClass();
    cButton::registerClass();
    cCheckbox::registerClass();
    cDockLayout::registerClass();
    cGraphVisualizer::registerClass();
    cLabel::registerClass();
    cMultiLabel::registerClass();
    cParticle2D::registerClass();
    cSlider::registerClass();
    cSprite::registerClass();
    cSprite9Patch::registerClass();
    cScrollArea::registerClass();
    cSysLabel::registerClass();
    cViewport3D::registerClass();
}

// Takes ownership and needs a real renderer, as it is used at once. The white image can be made
// only when `mRenderer` is in place, because `createResource` asks it for images.
void cGuiManager::setRenderer(cGuiRenderer* renderer)
{
    mWhiteImage.reset();
    mRenderer.reset(renderer);
    mParticleLibrary.Init(mRenderer->getParticleDevice());
    mWhiteImage = findOrAddImage("__white4x4__");
    loadWhiteImage();
}

// The values are stored before the event is raised, so its handlers can already read the new
// window.
void cGuiManager::setWindow(const sGuiVec2& size, const sGuiVec4& insets, int density)
{
    mWindowSize = size;
    mInsets = insets;
    mDensity = density;
    mWindowSizeEvent.raiseNow();
}

// Flips the parity on which `getRemovalValue` depends: an odd count gives 0x800, an even one
// 0x1800.
void cGuiManager::frame()
{
    mFrameCount++;
}

// If `updateWidgetStates` has already run the state queue since the last update, it is skipped
// here, so its calls do not get the same time twice. The flag is then set again for the next
// round.
void cGuiManager::update(float dt)
{
    if (mStateQueuePending)
        updateWidgetStates(dt);
    mStateQueuePending = true;
    mTimeSinceControllerButton += dt;
    mActionQueue.process(dt);
    cWidget::deleteUnreferencedWidgets();
}

void cGuiManager::updateWidgetStates(float dt)
{
    mStateQueue.process(dt);
    mStateQueuePending = false;
}

void cGuiManager::beginFrame()
{
    mRenderer->begin({0, 0, int(mWindowSize.x), int(mWindowSize.y)}, mWindowSize);
}

// The count of submissions starts at zero here, so it covers one drawing. Without a root the frame
// is still begun and ended, just empty.
void cGuiManager::draw()
{
    if (!mRenderer)
        return;
    mStat.mDrawCount = 0;
    beginFrame();
    if (mRoot)
        mRoot->drawHier(mRenderer.get());
    mRenderer->end();
}

void cGuiManager::clearScreen()
{
    if (!mRenderer)
        return;
    beginFrame();
    mRenderer->clearScreen(0.0f, 0.0f, 0.0f, 0.0f);
    mRenderer->end();
}

bool cGuiManager::pushEvent(sGuiEvent& event)
{
    if (!mRoot)
        return false;
    // Pointer events arrive with y counted from the top, widgets count from the bottom: in a
    // window 768 high, 100 becomes 668. The caller's event is changed, so the same object must not
    // be pushed twice.
    if (event.isTouch() || event.isMouse())
        event.y = mWindowSize.y - event.y;

    switch (event.kind)
    {
    case eGuiEvent::ControllerButtonDown:
    case eGuiEvent::ControllerButtonUp:
        mLastController = event.code;
        mTimeSinceControllerButton = 0.0f;
        break;
    case eGuiEvent::ControllerConnected:
        // A controller reported twice is kept once, with the type it had first.
        if (getGameControllerType(event.code) == -1)
            mControllers.push_back({event.code, event.value});
        break;
    case eGuiEvent::ControllerDisconnected:
        std::erase_if(mControllers, [&event](const sController& controller) { return controller.id == event.code; });
        break;
    default: break;
    }
    // Controller events are noted above and still offered to the widgets.
    return mRoot->handleEventHier(event);
}

int cGuiManager::getGameControllerType(int controller) const
{
    const auto found = std::ranges::find(mControllers, controller, &sController::id);
    return found == mControllers.end() ? -1 : found->type;
}

float cGuiManager::getGameControllerAxisValue(int controller, int axis) const
{
    return cGameControllers::get().getAxisValue(controller, axis);
}

// Hands out the resource of that name, creating and loading it on first use. One that failed to
// load stays in the table, so a later request gets the same unloaded object without another try or
// another message. `loadUnloadedResources` and `reloadResource` do try again.
shared_ptr<cGuiResource> cGuiManager::loadResource(eGuiResourceType::Enum type, const char* name, bool logFailure)
{
    if (cTaskManager::getThreadID() != 0)
        cLogger::logInternal(eLogSeverity::CodeError, "cGuiManager::loadResource can be called only on main thread");
    if (!name || !*name)
        return nullptr;
    // `Font` only says that some font is wanted; the extension picks the class, in upper or lower
    // case. "fonts/rpgfont.fixfnt" becomes a fixed font, other extensions a bitmap font.
    if (type == eGuiResourceType::Font)
    {
        std::string extension;
        cFileManager::splitPath(name, nullptr, nullptr, &extension);
        const bool isFixed = strcasecmp(extension.c_str(), "fixfnt") == 0;
        type = isFixed ? eGuiResourceType::FixedFont : eGuiResourceType::BitmapFont;
    }
    if (shared_ptr<cGuiResource> found = findResource(type, name))
        return found;

    shared_ptr<cGuiResource> resource = addResource(type, name);
    if (!loadResource(resource.get()) && logFailure)
        cLogger::logInternal(eLogSeverity::CodeError, "Resource(%s) cannot be loaded.", name);
    return resource;
}

shared_ptr<cFont> cGuiManager::loadFont(const char* name)
{
    shared_ptr<cFont> font = load<cFont>(eGuiResourceType::Font, name);
    return font && font->isLoaded() ? font : nullptr;
}

bool cGuiManager::loadResource(cGuiResource* resource)
{
    if (!resource || !mLoader)
        return false;
    mLoader->loadResource(resource);
    return resource->isLoaded();
}

// Names are shared by all types, so the result may be of another type than asked for. `load` and
// `findOrAddImage` cast it and then return null.
shared_ptr<cGuiResource> cGuiManager::findResource(eGuiResourceType::Enum type, const char* name) const
{
    const auto found = mResources.find(name);
    return found == mResources.end() ? nullptr : found->second;
}

shared_ptr<cGuiResource> cGuiManager::addResource(eGuiResourceType::Enum type, const char* name)
{
    if (mResources.contains(name))
        cLogger::logInternal(eLogSeverity::CodeError, "Resource({0}) already exists");
    const shared_ptr<cGuiResource> resource = createResource(type, name);
    if (resource)
        mResources.emplace(name, resource);
    return resource;
}

// The caller takes the new object into a shared pointer. Images and materials give null as long as
// there is no renderer, and `addResource` does not store a null.
cGuiResource* cGuiManager::createResource(eGuiResourceType::Enum type, const char* name)
{
    switch (type)
    {
    case eGuiResourceType::Image: return mRenderer ? mRenderer->createImage(name) : nullptr;
    case eGuiResourceType::ImageAtlas: return new cImageAtlas(name);
    case eGuiResourceType::FixedFont: return new cFixFont(name);
    case eGuiResourceType::BitmapFont: return new cBMFont(name);
    case eGuiResourceType::Material: return mRenderer ? mRenderer->createMaterial(name) : nullptr;
    case eGuiResourceType::Particle2D: return new cParticle2DFile(name);
    default: return nullptr;
    }
}

shared_ptr<cImage> cGuiManager::findOrAddImage(const char* name)
{
    shared_ptr<cGuiResource> resource = findResource(eGuiResourceType::Image, name);
    if (!resource)
        resource = addResource(eGuiResourceType::Image, name);
    return dynamic_cast<cImage*>(resource.get());
}

// The pixels are made here, 4 by 4 with all bytes at 0xff, which is opaque white. There is no file
// to read them from again, so buffering is switched on before they are loaded.
void cGuiManager::loadWhiteImage()
{
    constexpr int SIZE = 4;
    const std::vector<uint8_t> pixels(SIZE * SIZE * 4, 0xff);
    mWhiteImage->setBuffered(true);
    mWhiteImage->load(pixels.data(), uint32_t(pixels.size()), SIZE, SIZE, eImageFormat::Rgba8);
}

/// For walks on which loading may add resources.
std::vector<shared_ptr<cGuiResource>> cGuiManager::copyResources() const
{
    std::vector<shared_ptr<cGuiResource>> resources;
    resources.reserve(mResources.size());
    for (const auto& [name, resource] : mResources)
        resources.push_back(resource);
    return resources;
}

void cGuiManager::loadUnloadedResources()
{
    for (const auto& resource : copyResources())
        if (!resource->isLoaded())
            loadResource(resource.get());
}

// A count of 1 means that the table holds the last reference. Releasing one resource may free
// others it refers to, and those may then need another call.
void cGuiManager::releaseUnusedResources()
{
    std::erase_if(mResources, [](const auto& entry) {
        return entry.second->getRefCount() == 1 && entry.second->getType() != eGuiResourceType::Material;
    });
}

void cGuiManager::releaseUnusedResourcesWithPrefix(const char* path)
{
    const std::string prefix = cFileManager::cleanPath(path);
    std::erase_if(mResources, [&prefix](const auto& entry) {
        const size_t shorter = std::min(prefix.size(), entry.first.size());
        return entry.second->getRefCount() == 1 && entry.first.compare(0, shorter, prefix, 0, shorter) == 0;
    });
}

void cGuiManager::reloadGraphicsResources()
{
    mRenderer->onDeviceReset();
    for (const auto& resource : copyResources())
    {
        // Resources that can restore themselves are done; the others are unloaded and read again
        // by the loader.
        if (resource->reuploadDeviceResources())
            continue;
        resource->unload();
        loadResource(resource.get());
    }
}

void cGuiManager::reloadResource(const char* path)
{
    const std::string_view file = path;
    // Resources may be listed by full path or without the directory of their type. With the
    // directory "fonts/", the file "fonts/a.fnt" is looked up as it stands and then as "a.fnt".
    // The first hit ends the search, and a file nobody has loaded is ignored.
    auto found = mResources.find(path);
    for (const std::string& directory : mTypeDirectories)
        if (found == mResources.end() && !directory.empty() && file.starts_with(directory))
            found = mResources.find(std::string(file.substr(directory.size())));
    if (found == mResources.end())
        return;
    const shared_ptr<cGuiResource> resource = found->second;
    resource->unload();
    loadResource(resource.get()); // first, as it may load others in its own way
    loadUnloadedResources();      // others may have waited for this file
}

float cGuiManager::getStat(eGuiStat::Enum stat) const
{
    if (stat == eGuiStat::DrawCount)
        return float(mStat.mDrawCount);
    // Counts four bytes a pixel whatever the format, so an image of 1024 by 512 adds 2 megabytes.
    float bytes = 0.0f;
    for (const auto& [name, resource] : mResources)
        if (const auto* image = dynamic_cast<const cImage*>(resource.get()))
            bytes += float(image->getWidth()) * float(image->getHeight()) * 4.0f;
    return bytes / float(1 << 20);
}

} // namespace Zelk
