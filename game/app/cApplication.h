#pragma once

#include "engine/core/cEvent.h"

#include <cstdint>
#include <string>

namespace Zelk
{
class StateManager;
}

/// The game as one object: brings the engine up, steps it, and carries it through pause and return. The shell owns it
/// through `MyApplication`. Main thread only.
class cApplication
{
public:
    explicit cApplication(int levelOfDetail);
    ~cApplication();

    bool applicationDidFinishLaunching();
    bool applicationDidEnterBackground(); // saves everything
    void applicationWillEnterForeground();

    /// One frame. False when the input was cut off by an empty event; the frame is then neither updated nor drawn.
    bool step(float dt);

    /// Writes the settings, with the achievements and the save game in them.
    bool saveConfig();
    /// Applies the settings; without stored ones writes the defaults first.
    void onConfigLoaded(bool loaded);

    /// Chooses pipeline, shader defines and options for `mLevelOfDetail`. They hold for what loads from now on. Unless
    /// `keep` is set, safe mode forces the lowest level.
    void setupLevelOfDetail(bool keep);

    // Safe mode: a start that never reached the menu leaves a flag behind, and the next one takes the lowest level of
    // detail. The menu erases the flag.
    void checkSafeMode();
    bool writeSafeModeFlag();
    void eraseSafeModeFlag();

    /// Starts a new waiting period of the rating prompt and saves.
    void updateRateTimer(int64_t unixTime);

    void setDebugFeatures(uint32_t bits) { mDebugFeatures |= bits; }
    bool isConfigLoaded() const { return mConfigLoaded; }
    const std::string& getPipelineName() const { return mPipelineName; }

    /// Raised when the game's states are registered: what is linked into the library can add its own.
    static inline Zelk::cEvent<Zelk::StateManager*> mStatesEvent;

    Zelk::cEvent<> mRewardedVideoEvent; // a rewarded video ended with its reward
    int mLevelOfDetail;                 // 0 low, 1 medium, 2 high, 3 and above ultra

private:
    enum eDebugFeatures
    {
        CloudSyncDisabled = 1,
    };

    void registerStates();
    bool drainInput(); // false when an empty event cut it off
    void updateAutoPowerSave();
    void loadRateTimer();

    bool mRunning = false; // frames update and draw only while set
    bool mSafeMode = false;
    bool mSafeModeFlagWritten = false; // by this run
    bool mConfigLoaded = false;
    std::string mPipelineName;
    int mMipSkip = 0;       // mip levels that textures leave out
    int64_t mAdTimer = 0;   // Unix seconds of the last full-screen ad
    int64_t mRateTimer = 0; // Unix seconds at which the rating prompt's waiting period began
    uint32_t mDebugFeatures = 0;
};
