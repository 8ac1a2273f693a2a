#pragma once

#include "engine/core/cEvent.h"
#include "engine/core/cEventQueue.h"
#include "engine/core/cSingleton.h"
#include "engine/gui/cWidget.h"
#include "engine/gui/drawing/cGuiRenderer.h"
#include "engine/gui/drawing/cGuiResource.h"
#include "engine/gui/drawing/cGuiResourceLoader.h"
#include "engine/gui/drawing/cImage.h"
#include "pyro/CPyroParticleLibrary.h"

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace Zelk
{

/// Moves the focus of keys and controllers over the widgets. The game installs one.
class cGuiFocusHandler
{
public:
    virtual void setFocusedWidget(cWidget* widget) = 0;
    virtual void setEnabled(bool enabled) = 0;
    virtual bool getEnabled() const = 0;

protected:
    ~cGuiFocusHandler() = default;
};

namespace eGuiStat
{
enum Enum
{
    ImageMemory = 0, // megabytes
    DrawCount = 1,   // submissions of this frame
};
}

/// The GUI: the tree of widgets, what it is drawn with, and everything it loads.
///
/// The engine calls `frame` when a frame begins, `update` after the game's states, and `draw` at the end. Input comes
/// in between, by `pushEvent`. Main thread only.
class cGuiManager
{
public:
    cGuiManager();
    ~cGuiManager();

    // Setting up. The manager takes over what it is given.
    void setRootWidget(cWidget* root) { mRoot = root; }
    cWidget* getRootWidget() const { return mRoot.get(); }
    void setRenderer(cGuiRenderer* renderer);
    cGuiRenderer* getRenderer() const { return mRenderer.get(); }
    sGuiRendererStat* getRendererStat() { return &mStat; }
    const PyroParticles::CPyroParticleLibrary& getParticleLibrary() const { return mParticleLibrary; }
    void setResourceLoader(cGuiResourceLoader* loader) { mLoader.reset(loader); }
    void setTypeDirectory(eGuiResourceType::Enum type, const char* directory) { mTypeDirectories[type] = directory; }
    const std::string& getTypeDirectory(eGuiResourceType::Enum type) const { return mTypeDirectories[type]; }

    /// Insets: what the display's cut-outs take from the left, right, top and bottom. Density: dots an inch.
    void setWindow(const sGuiVec2& size, const sGuiVec4& insets, int density);
    const sGuiVec2& getWindowSize() const { return mWindowSize; }
    const sGuiVec4& getSafeAreaInsets() const { return mInsets; }
    int getDensity() const { return mDensity; }

    // A frame.
    void frame();
    void update(float dt);
    void draw();
    void clearScreen();                // in place of a frame
    void updateWidgetStates(float dt); // runs the state queue now instead of at the next update
    uint32_t getRemovalValue() const { return mFrameCount % 2 ? 0x800 : 0x1800; } // see eWidgetState::RemovalMask

    /// Offers what the player did to the widgets; true when one took it.
    bool pushEvent(sGuiEvent& event);

    int getGameControllerType(int controller) const; // -1: not connected
    float getGameControllerAxisValue(int controller, int axis) const;
    int getLastController() const { return mLastController; } // whose button was pressed last; -1: none yet
    float getTimeSinceControllerButton() const { return mTimeSinceControllerButton; }

    // Resources, shared by name. One whose file is missing stays, unloaded.
    shared_ptr<cGuiResource> loadResource(eGuiResourceType::Enum type, const char* name, bool logFailure = true);
    template <class T>
    shared_ptr<T> load(eGuiResourceType::Enum type, const char* name, bool logFailure = true)
    {
        return dynamic_cast<T*>(loadResource(type, name, logFailure).get());
    }
    shared_ptr<cImage> loadImage(const char* name) { return load<cImage>(eGuiResourceType::Image, name); }
    shared_ptr<cFont> loadFont(const char* name); // null when it cannot be loaded
    bool loadResource(cGuiResource* resource);
    shared_ptr<cGuiResource> findResource(eGuiResourceType::Enum type, const char* name) const; // of whatever type
    shared_ptr<cGuiResource> addResource(eGuiResourceType::Enum type, const char* name);        // not loaded yet
    shared_ptr<cImage> findOrAddImage(const char* name);
    void loadWhiteImage(); // gives `mWhiteImage` pixels of its own
    void loadUnloadedResources();
    void releaseUnusedResources(); // but materials
    void releaseUnusedResourcesWithPrefix(const char* path);
    void reloadGraphicsResources();        // after the graphics device was lost
    void reloadResource(const char* path); // its file has changed
    float getStat(eGuiStat::Enum stat) const;

    // Calls that widgets schedule. States come first: what they see is what the last frame showed.
    cEventQueue mStateQueue;
    cEventQueue mActionQueue;
    cEvent<> mWindowSizeEvent;
    cGuiFocusHandler* mFocusHandler = nullptr;
    shared_ptr<cImage> mWhiteImage; // plain colour is drawn with it

private:
    struct sController
    {
        int id;
        int type;
    };

    static void registerWidgets();
    void beginFrame();
    cGuiResource* createResource(eGuiResourceType::Enum type, const char* name);
    std::vector<shared_ptr<cGuiResource>> copyResources() const;

    shared_ptr<cWidget> mRoot;
    sGuiRendererStat mStat;
    std::unique_ptr<cGuiRenderer> mRenderer;
    PyroParticles::CPyroParticleLibrary mParticleLibrary; // draws through the renderer
    std::unique_ptr<cGuiResourceLoader> mLoader;
    std::unordered_map<std::string, shared_ptr<cGuiResource>> mResources;
    std::string mTypeDirectories[eGuiResourceType::Count]; // each ends with "/" or is empty

    sGuiVec2 mWindowSize = {1024.0f, 768.0f};
    sGuiVec4 mInsets;
    int mDensity = 0;

    uint32_t mFrameCount = 0;
    bool mStateQueuePending = false;
    std::vector<sController> mControllers; // in the order connected
    int mLastController = -1;
    float mTimeSinceControllerButton = 1000.0f; // seconds
};

} // namespace Zelk
