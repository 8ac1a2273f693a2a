/*
 * Checks the engine's options and its message queue through the C interface. Both are state shared
 * by the whole engine, so the tests first clear what starting up has left behind.
 */
#include "h3d-bgfx/hbModules.h"

#include "h3d-bgfx/h3d.h"
#include "tests/h3d-bgfx/RendererFixture.h"

using namespace h3dBgfx;

class ModulesTest : public RendererFixture
{
protected:
    static std::vector<std::string> takeMessages()
    {
        std::vector<std::string> messages;
        // Each call takes one message out; an empty text means that the queue is drained.
        for (const char* text = h3dGetMessage(nullptr, nullptr); *text; text = h3dGetMessage(nullptr, nullptr))
            messages.push_back(text);
        return messages;
    }
};

TEST_F(ModulesTest, optionsTakeWhatMakesSense)
{
    // Values are fitted to the option's type: 2.5 becomes 2, and 0.4 counts as true. A refused
    // value leaves the earlier one, here 1024.
    struct
    {
        int option;
        float value;
        bool isTaken;
        float result;
    } const cases[] = {
        {EngineOptions::LogLevelLimit, 2.5f, true, 2.0f},
        {EngineOptions::NearestKeyFrames, 0.4f, true, 1.0f},
        {EngineOptions::ShadowMapSize, 1000.0f, false, 1024.0f},
        {EngineOptions::ShadowMapSize, 64.0f, false, 1024.0f},
        {EngineOptions::ShadowMapSize, 1048576.0f, false, 1024.0f}, // more than the device can hold
        {EngineOptions::ShadowMapSize, 2048.0f, true, 2048.0f},
    };
    h3dGetError(); // of an earlier start
    for (const auto& c : cases)
    {
        EXPECT_EQ(h3dSetOption(c.option, c.value), c.isTaken) << c.option << " = " << c.value;
        EXPECT_EQ(h3dGetOption(c.option), c.result) << c.option << " = " << c.value;
    }
    EXPECT_FALSE(h3dGetError());
    EXPECT_FALSE(h3dSetOption(3, 1.0f));
    EXPECT_TRUE(h3dGetError());
    EXPECT_FALSE(h3dGetError()) << "reading clears it";
}

TEST_F(ModulesTest, aFullLogSaysSoOnce)
{
    takeMessages();
    h3dSetOption(EngineOptions::MessageQueueLimit, 3);
    h3dSetOption(EngineOptions::LogLevelLimit, 2);
    Modules::_engineLog->writeInfo("not wanted");
    // The limit of 3 keeps its last place for the notice: "c" turns into it and "d" vanishes
    // silently. The "%s" shows that names are not taken for format strings.
    for (const char* name : {"100%s", "b", "c", "d"})
        Modules::setError("Lost ", name);
    EXPECT_EQ(takeMessages(), (std::vector<std::string>{"Lost 100%s", "Lost b", "Message queue is full"}));
}
