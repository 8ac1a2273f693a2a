#include "game/audio/cSoundMgr.h"

#include "tests/support/LoopbackAudio.h"

#include <set>

using namespace Zelk;

namespace
{

/// Variants are told apart by their pitch.
class cSoundMgrTest : public LoopbackAudio
{
protected:
    static std::string makeVariant(int hertz, const char* volume = "volume: 0.5")
    {
        const std::string path = writeFile(std::to_string(hertz) + ".wav", makeTone(0.1f, float(hertz)));
        return "sourcevariant { name \"" + path + "\" " + volume + " }\n";
    }

    void load(const std::string& table) { mSounds.loadTypes(writeFile("Sounds.json", "{\n" + table + "}\n").c_str()); }

    /// The pitch of the sound that starts now; 0 for none or a silent one.
    int play(int type)
    {
        const bool started = mSounds.playSound2D(eSoundTypes::Enum(type));
        const sHeard heard = listen(0.06f);
        listen(0.2f); // its end
        return started && !heard.isSilent() ? int(std::lround(heard.hertz / 100) * 100) : 0;
    }

    cSoundMgr mSounds;
};

} // namespace

TEST_F(cSoundMgrTest, VariantsTakeTurnsAtRandom)
{
    load("snd { id 7 " + makeVariant(500) + makeVariant(800) + "}\nsnd { id 7 " + makeVariant(1200) + "}\n");
    std::set<int> heard;
    int last = 0;
    for (int i = 0; i < 30; i++)
    {
        const int now = play(7);
        EXPECT_NE(now, last);
        heard.insert(last = now);
    }
    EXPECT_EQ(heard, (std::set{500, 800, 1200}));
}

TEST_F(cSoundMgrTest, ThreeOfAKindAreEnough)
{
    load("snd { id 3 " + makeVariant(500) + "}\nsnd { id 4 " + makeVariant(500) + "}\n");
    const auto start = [&](eSoundTypes::Enum type) { return mSounds.playSound(type, {0.5f, 0.0f, 0.0f}); };
    for (const bool started : {true, true, true, false})
        EXPECT_EQ(start(eSoundTypes::RagdollHit), started);
    EXPECT_TRUE(start(eSoundTypes::GameOver));

    const sHeard heard = listen(0.06f);
    EXPECT_GT(heard.right, 10 * heard.left);
    listen(0.2f);
    EXPECT_TRUE(start(eSoundTypes::RagdollHit));
}

TEST_F(cSoundMgrTest, TheTableIsReadGenerously)
{
    load("snd { id 6.9 " + makeVariant(600) + "}\nsnd { id \"8\" " + makeVariant(800) + "}\nsnd { " +
         makeVariant(1000) + "}\nsnd { id 31 " + makeVariant(500) + "}\nsnd { id -1 " + makeVariant(500) +
         "}\nsnd { id 9 " + makeVariant(900, "") + "}\nother { id 10 " + makeVariant(500) + "}\n");
    const std::pair<int, int> kinds[] = {{6, 600}, {8, 800}, {0, 1000}, {9, 0}, {10, 0}, {30, 0}, {1, 0}};
    for (const auto& [kind, hertz] : kinds)
        EXPECT_EQ(play(kind), hertz) << kind;
}

TEST_F(cSoundMgrTest, WithoutATableThereIsSilence)
{
    testing::internal::CaptureStderr();
    mSounds.loadTypes("sounds/missing.json");
    load("snd { id 1 [ }");
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_EQ(std::ranges::count(log, '\n'), 2) << log;
    EXPECT_FALSE(mSounds.playSound2D(eSoundTypes::Explosion));
}

TEST_F(cSoundMgrTest, EveryKindOfTheGameIsHeard)
{
    testing::internal::CaptureStderr();
    mSounds.loadTypes("sounds/Sounds.json");
    for (int type = 0; type < eSoundTypes::Count; type++)
    {
        if (type == 16 || type == 19)
            continue; // free numbers
        for (int i = 0; i < 3; i++)
            EXPECT_TRUE(mSounds.playSound2D(eSoundTypes::Enum(type))) << type;
        EXPECT_GT(listen(0.3f).left, 0.05f) << type;
        listen(4.0f);
    }
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}
