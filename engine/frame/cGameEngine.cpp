/*
 * Creates the engine's managers, drives them through each frame and takes them down again. The
 * managers are reached through their cSingleton slots, so the order of creation decides who can
 * already use whom. A frame updates the states and managers first, then runs the queued calls and
 * tasks, and draws last. Window size and reset flags are stored here because initBgfx needs them
 * again when a lost device is rebuilt.
 */
#include "engine/frame/cGameEngine.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/core/cMemory.h"
#include "engine/core/cObject.h"
#include "engine/core/cTimer.h"
#include "engine/frame/BgfxCallback.h"
#include "engine/gui/cGuiManager.h"
#include "engine/gui/drawing/cGuiRendererBgfx.h"
#include "engine/gui/drawing/cGuiResourceLoader.h"
#include "engine/io/cFileManager.h"
#include "engine/physics/cPhysicsMeshManager.h"
#include "engine/render/cRenderRoot.h"
#include "engine/world/cGameWorld.h"
#include "h3d-bgfx/h3d.h"

#include <EGL/egl.h>
#include <bgfx/bgfx.h>

namespace Zelk
{

/// Deletes a manager that may already be gone. Managers clear their own slot.
template <class T>
static void destroySingleton()
{
    delete cSingleton<T>::mSingleton;
}

cGameEngine::cGameEngine(int flags) : cFrameSchedule(flags)
{
    // Set before the managers are created, so that code run during their construction can already
    // find the engine.
    cSingleton<cGameEngine>::mSingleton = this;
    cObject::registerClass();

    // The pointers are not kept here: the destructor deletes these objects through their slots.
    new cTaskManager(-1);
    new cMemory;
    new cLogger;
    new cTimer;
    new cFileManager;

    // Comes after the file manager, because bgfx may ask BgfxCallback for cached shaders, and
    // those are loaded through it.
    initBgfx();
    new cRenderRoot(nullptr);
    cSingleton<cRenderRoot>::mSingleton->setOption(eRenderOption::SampleLimit, 4.0f);

    new cPhysicsMeshManager;
    cGameWorld::registerClasses();

    auto* gui = new cGuiManager;
    // Writes into both the render root and the GUI manager, so it can run only once both exist.
    SetResourcePaths();
    gui->setRenderer(new cGuiRendererBgfx(gui->getRendererStat()));
    gui->setResourceLoader(new cGuiResourceLoader_cFile);

    new cAudioEngine;

    mFileWatcher = std::make_unique<cFileWatcher>("./");
    mFileWatcher->addChangedFileDelegate({gui, &cGuiManager::reloadResource});
    mFileWatcher->addChangedFileDelegate({cSingleton<cRenderRoot>::mSingleton, &cRenderRoot::reloadResource});

    // Last, so that the states find every manager in place when they start.
    mStateManager.init();
}

cGameEngine::~cGameEngine()
{
    endStates();

    // Its delegates are bound to the GUI manager and the render root, so it has to go before
    // either of them.
    mFileWatcher.reset();
    destroySingleton<cAudioEngine>();
    destroySingleton<cGuiManager>();
    destroySingleton<cRenderRoot>();
    if (cPhysicsMeshManager* meshes = cSingleton<cPhysicsMeshManager>::mSingleton)
        meshes->flush();
    destroySingleton<cPhysicsMeshManager>();
    // The renderer's handles end with the device; a later engine would take them for its own.
    h3dRelease();
    bgfx::shutdown(); // still makes the programs that wait, and asks the files for their cached form
    destroySingleton<cFileManager>();
    destroySingleton<cTimer>();
    destroySingleton<cLogger>();
    destroySingleton<cMemory>();
    destroySingleton<cTaskManager>();

    cSingleton<cGameEngine>::mSingleton = nullptr;
}

void cGameEngine::endStates()
{
    waitForTasks(); // the last frame's physics may still step in the world that a state is about to free
    mStateManager.term();
}

void cGameEngine::initBgfx()
{
    // bgfx keeps only a plain pointer to the callback. As a member it outlives the bgfx::shutdown
    // in the destructor, and resetGraphicsDevice shuts bgfx down before it is replaced here.
    mBgfxCallback = std::make_unique<BgfxCallback>();

    bgfx::Init init;
    init.platformData.context = eglGetCurrentContext(); // the shell made it; bgfx draws into its surface
    // In the constructor's call these are still the defaults, 960 by 640; after a lost device they
    // are the size that was set last.
    init.resolution.width = mWindowWidth;
    init.resolution.height = mWindowHeight;
    init.resolution.reset = mBgfxResetFlags;
    init.callback = mBgfxCallback.get();
    if (!bgfx::init(init))
        cLogger::logInternal(eLogSeverity::CodeError, "The graphics device cannot be initialised");
}

void cGameEngine::SetResourcePaths()
{
    cRenderRoot& render = *cSingleton<cRenderRoot>::mSingleton;
    render.addResourcePath(eRenderResourceType::Texture, "engine/textures/");
    cSingleton<cGuiManager>::mSingleton->setTypeDirectory(eGuiResourceType::Material, "engine/gui-bgfx/");
    render.addResourcePath(eRenderResourceType::Code, "engine/h3d-bgfx/shaders/");
    render.addResourcePath(eRenderResourceType::Shader, "engine/h3d-bgfx/shaders/");
    render.addResourcePath(eRenderResourceType::Material, "engine/h3d-bgfx/materials/");
    render.addResourcePath(eRenderResourceType::Pipeline, "engine/h3d-bgfx/pipelines/");
}

void cGameEngine::beginFrame()
{
    // The counterpart of runTasks in updateAndRender: the workers may have been busy since then,
    // and the input and updates of the new frame must not run beside them.
    if (mFlags & ThreadedTasks)
        waitForTasks();
    cSingleton<cGuiManager>::mSingleton->frame();
}

void cGameEngine::updateAndRender(float dt)
{
    mFrameTime = dt;
    mFileWatcher->update();
    mStateManager.update(dt);

    cGuiManager* gui = cSingleton<cGuiManager>::mSingleton;
    if (gui)
        gui->update(dt);
    if (cAudioEngine* audio = cSingleton<cAudioEngine>::mSingleton)
        audio->update();
    if (cRenderRoot* render = cSingleton<cRenderRoot>::mSingleton)
        render->update();

    // Queued calls run before the drawing, so what they change can still show in this frame.
    mMainQueue.process(dt);
    cSingleton<cTaskManager>::mSingleton->runMainThreadTasks();
    // Started only when the main thread's updates are through; the workers may then run beside the
    // drawing below.
    if (mFlags & ThreadedTasks)
        runTasks();

    if (gui)
        gui->draw(); // the 3D scene, too: viewport widgets show it
    mAfterRenderQueue.process(dt);
}

// The caller owns the phase and starts it at 0. Phases 0 to 2 each do one step and move on; phase
// 3 repeats with every call until loadResources reports that it is done. Any other value counts as
// finished.
bool cGameEngine::resetGraphicsDevice(int& phase)
{
    switch (phase)
    {
    case 0: // everything lets go of the lost device
        mDeviceResetEvent.raiseNow(true);
        h3dHandleBgfxReset(true);
        bgfx::shutdown();
        initBgfx();
        bgfx::reset(mWindowWidth, mWindowHeight, mBgfxResetFlags);
        phase = 1;
        return false;
    case 1:
        h3dHandleBgfxReset(false);
        phase = 2;
        return false;
    case 2:
        cSingleton<cGuiManager>::mSingleton->reloadGraphicsResources();
        mDeviceResetEvent.raiseNow(false);
        mTextEvent.raiseNow(); // what was written into textures went with the device
        phase = 3;
        return false;
    case 3: return cSingleton<cRenderRoot>::mSingleton->loadResources(1.0f);
    default: return true;
    }
}

void cGameEngine::setWindowSize(uint32_t width, uint32_t height)
{
    mWindowWidth = width;
    mWindowHeight = height;
    // bgfx::reset takes size and flags together, so the stored flags have to be passed again with
    // a new size.
    bgfx::reset(width, height, mBgfxResetFlags);
    // Only the size changes here; the insets and the density are handed back as they were.
    if (cGuiManager* gui = cSingleton<cGuiManager>::mSingleton)
        gui->setWindow({float(width), float(height)}, gui->getSafeAreaInsets(), gui->getDensity());
    if (cRenderRoot* render = cSingleton<cRenderRoot>::mSingleton)
        render->setWindowSize(width, height);
}

void cGameEngine::setBgfxResetFlags(uint32_t flags)
{
    mBgfxResetFlags = flags;
    bgfx::reset(mWindowWidth, mWindowHeight, flags);
}

bool cGameEngine::processScreenShot(const char* filePath, uint32_t width, uint32_t height, uint32_t pitch,
                                    const void* data, uint32_t size, bool yflip)
{
    if (!mScreenshotEvent.hasLiveHandler())
        return false;

    // Neither the path nor the pixels are copied: the record points at the caller's memory, so a
    // handler must use or copy them before it returns.
    const shared_ptr<sScreenshotData> picture(new sScreenshotData);
    picture->filePath = filePath;
    picture->width = width;
    picture->height = height;
    picture->pitch = pitch;
    picture->data = data;
    picture->size = size;
    picture->yflip = yflip;
    mScreenshotEvent.raiseNow(picture.get());
    return picture->handled;
}

} // namespace Zelk
