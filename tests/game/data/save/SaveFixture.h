#pragma once

#include "engine/core/cTimer.h"
#include "engine/io/cConfig.h"
#include "game/data/save/cUserData.h"
#include "tests/support/EngineLog.h"
#include "tests/support/sGameContent.h"
#include "tests/support/sTestRecords.h"

#include <fstream>

/// One that tests/game/data/save/blobs.py has written.
inline std::string readBlob(const std::string& name)
{
    std::ifstream file("tests/test_blobs/" + name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

/// The save game as the settings store has it.
inline std::string getStoredBlob()
{
    const void* data = "";
    uint32_t size = 0;
    cSingleton<Zelk::cConfig>::mSingleton->getBlob("UserData", &data, &size);
    return {static_cast<const char*>(data), size};
}

/// A new save game and the little that it needs, without an application.
class SaveFixture : public testing::Test
{
protected:
    SaveFixture() { startAnew(); }
    ~SaveFixture() override { Zelk::cTimer::releaseClock(); }
    void TearDown() override { EXPECT_EQ(mLog.take(), ""); }

    void startAnew()
    {
        mConfig.removeBlob("UserData");
        restart();
    }
    void load(const std::string& blob)
    {
        mConfig.setBlob("UserData", blob.data(), uint32_t(blob.size()));
        restart();
    }
    static std::string save()
    {
        userData().saveToConfig();
        return getStoredBlob();
    }

    cEngineLog mLog;
    sGameContent mContent;
    Zelk::cTimer mTimer;
    Zelk::cConfig mConfig{"config.dat", "salt"};
    sTestRecords mRecords;

private:
    void restart() { mSave.emplace().loadFromConfig(); }

    std::optional<cUserData> mSave;
};
