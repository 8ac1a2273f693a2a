#pragma once

#include "h3d-bgfx/hbTypes.h"

#include <cstdarg>
#include <cstdint>
#include <deque>
#include <limits>
#include <memory>
#include <source_location>
#include <string>
#include <vector>

/// What the whole renderer shares: options, log, statistics, extensions, and the registry through which its parts reach
/// each other. Everything runs on the render thread.

namespace h3dBgfx
{

class EngineConfig;
class EngineLog;
class ExtensionManager;
class Renderer;
class ResourceManager;
class Scene;
class SceneManager;
class StatManager;

// What a question that has no answer gets; the error flag is raised with it.
constexpr int INVALID_INT = std::numeric_limits<int>::min();
constexpr float INVALID_FLOAT = std::numeric_limits<float>::quiet_NaN();

/// The parts of the renderer, alive from `init` to `release`. Plain pointers on purpose: a process that just ends must
/// not tear down GPU objects whose device is gone.
class Modules
{
public:
    static bool init();
    static void release();

    /// The graphics device is about to go away (true), or is back (false).
    static void reset(bool before);

    /// The white and black textures that stand in where a material names none. After a graphics reset the same
    /// resources are filled again.
    static void createDefaultResources();

    /// Raises the error flag and logs both texts joined. For misuse through the C interface.
    static void setError(const char* message, const char* name = "");
    static bool getError(); // clears the flag

    static inline ExtensionManager* _extensionManager = nullptr;
    static inline EngineLog* _engineLog = nullptr;
    static inline EngineConfig* _engineConfig = nullptr;
    static inline SceneManager* _sceneManager = nullptr;
    static inline Scene* _visManager = nullptr;
    static inline ResourceManager* _resourceManager = nullptr;
    static inline Renderer* _renderer = nullptr;
    static inline StatManager* _statManager = nullptr;

    static constexpr const char* versionString = "V3A_ZIDI 0.1";

private:
    static inline bool _errorFlag = false;
};

/// The options. Inside the renderer they are read as fields; the host sets them by number.
class EngineConfig
{
public:
    float getOption(int option) const;
    bool setOption(int option, float value);

    int logLevelLimit = 4;            // messages above it are dropped
    int option4 = 1;                  // kept for the host
    int shadowMapSize = 1024;         // edge length in texels
    int sampleLimit = 0;              // the most samples a render target may have
    bool textureLoading = true;       // off: textures named by materials are never loaded
    bool nearestKeyFrames = true;     // animations snap to key frames unless an update asks for more
    bool option12 = false;            // kept for the host
    bool timeStats = true;            // timers run
    int skipTopMips = 0;              // mip levels dropped from compressed texture files
    bool plainShadowSampling = false; // the shader compares depths itself
    bool reflectionAdjust = false;    // materials derive "reflectionParams" from the reflection map's level

private:
    bool setShadowMapSize(int size);
};

/// Accumulates time while enabled.
class Timer
{
public:
    void setEnabled(bool enabled);
    void reset();
    float getElapsedTimeMS() const;
    void addTimeMS(float time) { _elapsed += double(time) / 1000.0; } // measured elsewhere

private:
    int64_t _start = 0;    // monotonic clock, nanoseconds
    double _elapsed = 0.0; // seconds before the start
    bool _enabled = false;
};

struct LogMessage
{
    std::string text;
    int level = 0;     // 1 error, 2 warning, 3 info, 4 debug info
    float time = 0.0f; // seconds since the log was created
};

/// Keeps messages until the host fetches them; a host that never does loses the newest ones.
class EngineLog
{
public:
    EngineLog() { _timer.setEnabled(true); }

    void writeError(const char* format, ...) __attribute__((format(printf, 2, 3)));
    void writeWarning(const char* format, ...) __attribute__((format(printf, 2, 3)));
    void writeInfo(const char* format, ...) __attribute__((format(printf, 2, 3)));
    void writeDebugInfo(const char* format, ...) __attribute__((format(printf, 2, 3)));

    bool getMessage(LogMessage& message); // removes the oldest; false when there is none

    uint32_t messageQueueLimit = 512; // 0: no limit

private:
    void push(int level, const char* format, va_list arguments);

    Timer _timer;
    std::deque<LogMessage> _messages;
};

class StatManager
{
public:
    float getStat(int stat, bool reset);
    void incStat(int stat, float amount);
    void countDraw(uint32_t triangles)
    {
        _triangles += triangles;
        ++_batches;
    }
    Timer* getTimer(int stat); // null for what is no timer

private:
    uint32_t _triangles = 0;
    uint32_t _batches = 0;
    uint32_t _lightPasses = 0;
    float _frameTime = 0.0f;
    Timer _frameTimer, _animationTimer, _geometryTimer, _visibilityTimer;
};

/// Lets a timer of the statistics run during a scope, when the host wants times.
class TimedScope
{
public:
    explicit TimedScope(EngineStats::Enum stat)
        : _timer(Modules::_engineConfig->timeStats ? Modules::_statManager->getTimer(stat) : nullptr)
    {
        if (_timer)
            _timer->setEnabled(true);
    }
    ~TimedScope()
    {
        if (_timer)
            _timer->setEnabled(false);
    }
    TimedScope(const TimedScope&) = delete;
    TimedScope& operator=(const TimedScope&) = delete;

private:
    Timer* _timer;
};

/// What the graphics device can do, by number.
struct CapsManager
{
    static int getCap(int cap);
};

/// Adds resource and node types from outside.
class IExtension
{
public:
    virtual ~IExtension() = default;
    virtual const char* getName() const = 0;
    virtual bool init() = 0;
    virtual void release() = 0;
    virtual void reset(bool before) {} // the graphics device goes away (true), or is back (false)
};

class ExtensionManager
{
public:
    ~ExtensionManager();

    bool installExtension(std::unique_ptr<IExtension> extension);
    bool checkExtension(const std::string& name) const { return getExtension(name) != nullptr; }
    IExtension* getExtension(const std::string& name) const;
    void reset(bool before);

private:
    std::vector<std::unique_ptr<IExtension>> _extensions;
};

/// Equal but for ASCII letter case.
bool isEqual(const char* a, const char* b);

/// Tells a developer on the standard error stream, once per text, that a feature is not finished.
void reportStubbed(const char* text, std::source_location where = std::source_location::current());

} // namespace h3dBgfx
