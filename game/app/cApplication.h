#pragma once

#include "engine/core/cEvent.h"
#include "engine/core/cSingleton.h"

#include <cstdint>
#include <memory>
#include <string>

class cCloudSave;
class cDeviceAndSystem;
class cRatePrompt;
namespace Zelk
{
class StateManager;
}

namespace eDetail
{
enum Enum : int
{
    Low = 0,
    Medium = 1,
    High = 2,
    Ultra = 3, // the only one with real shadows
    Count,
};
}

/// The game as one object: brings the engine up, steps it, and carries it through pause and return. The shell owns it
/// through `MyApplication`. Main thread only.
class cApplication
{
public:
    static constexpr float DEFAULT_SOUND_VOLUME = 1.0f, DEFAULT_MUSIC_VOLUME = 0.45f;

    explicit cApplication(int levelOfDetail);
    ~cApplication();

    bool applicationDidFinishLaunching();
    bool applicationDidEnterBackground(); // saves everything
    void applicationWillEnterForeground();
    void quit(); // saves everything and ends the process

    /// One frame. False when the input was cut off by an empty event; the frame is then neither updated nor drawn.
    bool step(float dt);

    /// Writes the settings, with the achievements and the save game in them.
    bool saveConfig();
    /// Applies the settings; without stored ones writes the defaults first.
    void onConfigLoaded(bool loaded);

    /// Chooses pipeline, shader defines and options for `mLevelOfDetail`. They hold for what loads from now on. Unless
    /// `keep` is set, safe mode forces the lowest level.
    void setupLevelOfDetail(bool keep);
    /// The player's choice, which also holds for what is loaded already.
    void changeLevelOfDetail(int level);
    eDetail::Enum getDetail() const;

    /// Half the frames, for twice the battery.
    void setPowerSave(bool on);
    bool isPowerSaveOn() const;

    // Safe mode: a start whose menu was never drawn leaves a flag behind, and the next one takes the lowest level of
    // detail. So does a new level of detail that the menu doesn't survive.
    void checkSafeMode();
    bool writeSafeModeFlag();
    void eraseSafeModeFlag();
    void onMenuFrame(); // at the start of each; the flag goes when a whole one lies behind it

    void setDebugFeatures(uint32_t bits) { mDebugFeatures |= bits; }
    bool isCloudSyncDisabled() const { return mDebugFeatures & CloudSyncDisabled; }
    bool isConfigLoaded() const { return mConfigLoaded; }
    const std::string& getPipelineName() const { return mPipelineName; }

    /// Raised when the game's states are registered: what is linked into the library can add its own.
    static inline Zelk::cEvent<Zelk::StateManager*> mStatesEvent;

    Zelk::cEvent<> mBeforeSaveEvent; // whoever owes the save game something pays now
    int mLevelOfDetail;              // an `eDetail`; a stored one may be higher

private:
    enum eDebugFeatures
    {
        CloudSyncDisabled = 1,
    };

    void registerStates();
    bool drainInput(); // false when an empty event cut it off
    void updateAutoPowerSave();
    void applyFrameRate();

    std::unique_ptr<cDeviceAndSystem> mDevice;
    std::unique_ptr<cCloudSave> mCloudSave;
    std::unique_ptr<cRatePrompt> mRatePrompt;

    bool mRunning = false; // frames update and draw only while set
    bool mSafeMode = false;
    bool mSafeModeFlagWritten = false; // by this run
    bool mMenuFrameBegun = false;      // since the flag was written
    bool mConfigLoaded = false;
    std::string mPipelineName;
    int mMipSkip = 0; // mip levels that textures leave out
    uint32_t mDebugFeatures = 0;
};

inline cApplication& application()
{
    return *cSingleton<cApplication>::mSingleton;
}
