#include "game/audio/cEngineSoundSim.h"

#include "tests/support/LoopbackAudio.h"

using namespace Zelk;

namespace
{

class cEngineSoundSimTest : public LoopbackAudio
{
protected:
    /// Layers are the attributes of their elements, apart from the file, which is a tone of 441 Hz.
    void create(const std::vector<std::string>& layers)
    {
        const std::string tone = writeFile("tone.wav", makeTone(1.0f));
        std::string description = "<ENGINESOUND>";
        for (const std::string& layer : layers)
            description += "<SOUND soundfile='" + tone + "' " + layer + "/>";
        mEngine.create(writeFile("engine.xml", description + "</ENGINESOUND>").c_str());
    }

    /// Half a second at that speed, and what is heard at its end.
    sHeard run(float rpm, float throttle)
    {
        for (int i = 0; i < 25; i++)
        {
            mEngine.update(0.02f, rpm, throttle, {0.5f, 0.0f, 0.0f});
            listen(0.02f);
        }
        return listen();
    }

    cEngineSoundSim mEngine;
};

} // namespace

TEST_F(cEngineSoundSimTest, ThePitchFollowsTheSpeed)
{
    create({"naturalrpm='2000' minrpm='500' maxrpm='7000'"});
    for (const float rpm : {1000.0f, 2000.0f, 3000.0f, 5000.0f})
        EXPECT_NEAR(run(rpm, 0.0f).hertz, 441.0f * rpm / 2000, 3.0f) << rpm;

    mEngine.destroy();
    create({"minrpm='500' maxrpm='7000'"});
    EXPECT_NEAR(run(5000.0f, 0.0f).hertz, 441.0f, 3.0f) << "nobody knows how fast the recorded engine ran";
}

TEST_F(cEngineSoundSimTest, TheLayersAreMixedBySpeedAndThrottle)
{
    const char* on = "type='on' naturalrpm='2000' minrpm='1000' maxrpm='4000'";
    const char* off = "type='off' naturalrpm='1000' minrpm='1000' maxrpm='4000'";
    const char* both = "type='both' naturalrpm='2000' minrpm='1000' fullvolrpmstart='2000' fullvolrpmend='3000' "
                       "maxrpm='4000'";
    struct
    {
        std::vector<std::string> layers;
        float rpm, throttle;
        float volume, hertz;
    } cases[] = {
        {{on, off}, 2000, 1.0f, 0.3f, 441},                                  // of two layers the throttle picks one
        {{on, off}, 2000, 0.0f, 0.4f, 882}, {{on, off}, 900, 1.0f, 0.0f, 0}, // outside every range
        {{on, off}, 4100, 1.0f, 0.0f, 0},   {{both}, 2500, 0.0f, 0.3f, 551}, // a layer of its own fades by itself
        {{both}, 2500, 1.0f, 0.15f, 551},   {{both}, 1500, 0.0f, 0.15f, 331},
        {{both}, 3750, 0.0f, 0.075f, 827},  {{on}, 3000, 0.1f, 0.3f, 661},
    };
    for (const auto& test : cases)
    {
        mEngine.destroy();
        create(test.layers);
        const sHeard heard = run(test.rpm, test.throttle);
        EXPECT_NEAR(heard.right, test.volume, 0.01f) << test.rpm;
        EXPECT_NEAR(heard.isSilent() ? 0.0f : heard.hertz, test.hertz, 3.0f) << test.rpm;
    }
}

TEST_F(cEngineSoundSimTest, APausedEngineIsSilentUntilItResumes)
{
    create({"naturalrpm='2000' minrpm='1000' maxrpm='4000'"});
    EXPECT_FALSE(run(2000, 0.0f).isSilent());
    mEngine.pause();
    EXPECT_TRUE(run(2000, 0.0f).isSilent());
    mEngine.resume();
    EXPECT_FALSE(run(2000, 0.0f).isSilent());
    mEngine.destroy();
    EXPECT_TRUE(run(2000, 0.0f).isSilent());
}

TEST_F(cEngineSoundSimTest, TheGamesEnginesHaveNoGap)
{
    struct
    {
        const char* file;
        float idle, last;
    } engines[] = {{"sounds/engine/car.xml", 800, 6500}, {"sounds/engine/truck.xml", 600, 3400}};
    for (const auto& engine : engines)
    {
        mEngine.destroy();
        mEngine.create(engine.file);
        for (float rpm = engine.idle; rpm <= engine.last; rpm += 200)
        {
            EXPECT_GT(run(rpm, 0.0f).right, 0.05f) << engine.file << " " << rpm;
            EXPECT_GT(run(rpm, 1.0f).right, 0.05f) << engine.file << " " << rpm;
        }
    }
}
