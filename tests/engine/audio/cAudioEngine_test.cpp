/*
 * Plays generated wav files through the engine and judges them by the left and right loudness that
 * listen() returns. A changed gain does not arrive at once, so a first listen() lets it settle and
 * a second one measures. A shared_ptr keeps an ended source for replay, while a weak_ptr shows
 * whether the engine has dropped it.
 */
#include "tests/support/LoopbackAudio.h"

#include <thread>

using namespace Zelk;

namespace
{

class cAudioEngineTest : public LoopbackAudio
{
protected:
    const std::string mTone = writeFile("tone.wav", makeTone(1.0f));
    const std::string mClick = writeFile("click.wav", makeTone(0.01f));
};

} // namespace

TEST_F(cAudioEngineTest, SoundsComeFromTheirPlaceAndFadeWithDistance)
{
    mAudio.setSourceAttenuation(1.0f, 21.0f);
    const auto sound = mAudio.playSound3D(mTone, eSoundFlag::Loop);
    // Gain falls linearly between the two distances: at 10 it is (21 - 10) / 20 = 0.55, at 16 it
    // is 5 / 20 = 0.25. Nearer than 1 it stays full, beyond 21 it stays 0, and the sign of x picks
    // the ear.
    struct
    {
        float x;
        float left, right;
    } places[] = {
        {0.5f, 0.0f, 1.0f}, {10.0f, 0.0f, 0.55f}, {-16.0f, 0.25f, 0.0f}, {21.0f, 0.0f, 0.0f}, {-500.0f, 0.0f, 0.0f}};
    for (const auto& place : places)
    {
        sound->setPosition(place.x, 0.0f, 0.0f);
        listen(); // gains glide
        const sHeard heard = listen();
        EXPECT_NEAR(heard.left, place.left, 0.01f) << place.x;
        EXPECT_NEAR(heard.right, place.right, 0.01f) << place.x;
    }

    mAudio.setListenerPosition(-500.0f, 0.0f, -1.0f); // it is behind us, and we turn
    // The loop left the sound at x = -500, one unit along +z from here. Facing +x with +y up puts
    // +z on the right, so it is heard there in full.
    mAudio.setListenerOrientation(1.0f, 0.0f, 0.0f, 0.0f, 1.0f, 0.0f);
    listen();
    const sHeard heard = listen();
    EXPECT_NEAR(heard.right, 1.0f, 0.01f);
    EXPECT_NEAR(heard.left, 0.0f, 0.01f);
}

TEST_F(cAudioEngineTest, ASourceMayHaveItsOwnRange)
{
    const auto near = mAudio.playSound3D(mTone, eSoundFlag::Loop);
    near->setPosition(10.0f, 0.0f, 0.0f);
    near->setAttenuation(0.0f, 5.0f);
    // At distance 10 this range alone would leave the tone almost full, so silence proves that the
    // source's own range survives a later change of the common one.
    mAudio.setSourceAttenuation(1.0f, 1000.0f);
    EXPECT_TRUE(listen().isSilent());

    // The pair 0, 0 gives up the own range; from here on the source follows the common one,
    // including later changes.
    near->setAttenuation(0.0f, 0.0f);
    EXPECT_FALSE(listen().isSilent());
    mAudio.setSourceAttenuation(1.0f, 5.0f);
    listen();
    EXPECT_TRUE(listen().isSilent());
}

TEST_F(cAudioEngineTest, EveryVolumeCounts)
{
    const auto sound = mAudio.playSound2D(mTone, eSoundFlag::Loop);
    const auto siren = mAudio.playSound2D(mTone, eSoundFlag::Loop | eSoundFlag::NeverMuted);
    // At volume 0 the siren adds nothing to the reference measured next.
    siren->setVolume(0.0f);
    listen();
    const float full = listen().left;
    ASSERT_GT(full, 0.5f);

    const auto share = [&] {
        listen();
        return listen().left / full;
    };
    sound->setVolume(0.5f);
    EXPECT_NEAR(share(), 0.5f, 0.01f);
    mAudio.setSoundSourceVolume(0.5f);
    EXPECT_NEAR(share(), 0.25f, 0.01f);

    siren->setVolume(0.2f);
    mAudio.muteLoopedSounds();
    EXPECT_NEAR(share(), 0.1f, 0.01f) << "only the siren is left";
    mAudio.unmuteLoopedSounds();
    siren->setVolume(0.0f);
    EXPECT_NEAR(share(), 0.25f, 0.01f);

    // Two mute() calls are undone by one unMute(), but muteEffects() is a separate reason for
    // silence and has to be lifted by its own counterpart.
    mAudio.mute();
    mAudio.mute();
    mAudio.muteEffects();
    mAudio.setSoundSourceVolume(1.0f);
    EXPECT_NEAR(share(), 0.0f, 0.01f);
    mAudio.unMute();
    EXPECT_NEAR(share(), 0.0f, 0.01f) << "somebody else still wants silence";
    mAudio.unmuteEffects();
    EXPECT_NEAR(share(), 0.5f, 0.01f) << "the volume that was chosen meanwhile";
}

TEST_F(cAudioEngineTest, EndedSoundsGoUnlessTheyAreKept)
{
    const weak_ptr<cSoundSource> forgotten = mAudio.playSound2D(mClick, 0);
    const shared_ptr<cSoundSource> kept = mAudio.playSound2D(mClick, 0);
    EXPECT_FALSE(listen().isSilent());
    listen();
    EXPECT_FALSE(forgotten);
    EXPECT_FALSE(kept->isPlaying());
    EXPECT_TRUE(listen().isSilent());

    kept->play();
    EXPECT_FALSE(listen().isSilent());
}

TEST_F(cAudioEngineTest, SoundsWaitForTheVolumeOnlyIfTheyAreKept)
{
    mAudio.setSoundSourceVolume(0.0f);
    const weak_ptr<cSoundSource> forgotten = mAudio.playSound2D(mTone, 0);
    const shared_ptr<cSoundSource> kept = mAudio.playSound2D(mTone, 0);
    // One update() is enough to drop the source that nobody holds; the held one waits and starts
    // once the volume is back.
    mAudio.update();
    EXPECT_FALSE(forgotten);
    EXPECT_FALSE(kept->isPlaying());

    mAudio.setSoundSourceVolume(1.0f);
    EXPECT_FALSE(listen().isSilent());
}

TEST_F(cAudioEngineTest, ThePhysicsThreadMayStartSounds)
{
    std::thread([&] { mAudio.playSound2D(mTone, 0); }).join();
    EXPECT_FALSE(listen().isSilent());
}

TEST_F(cAudioEngineTest, MoreSoundsThanTheDeviceHasAreSilent)
{
    testing::internal::CaptureStderr();
    std::vector<shared_ptr<cSoundSource>> crowd;
    for (int i = 0; i < 400; i++)
    {
        crowd.push_back(mAudio.playSound3D(mTone, 0));
        crowd.back()->setPosition(1.0f, 0.0f, 0.0f);
        crowd.back()->setPitch(1.5f);
    }
    EXPECT_FALSE(listen().isSilent());
    // At pitch 1.5 the tone lasts about two thirds of its length, so the listen(1.0f) below
    // outlasts the crowd and leaves room for the click.
    crowd.clear();
    listen(1.0f);
    mAudio.playSound2D(mClick, 0);
    EXPECT_FALSE(listen().isSilent());
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}

TEST_F(cAudioEngineTest, AHallAnswers)
{
    const EFXEAXREVERBPROPERTIES hall = EFX_REVERB_PRESET_CASTLE_HALL;
    mAudio.setReverb(&hall);
    mAudio.playSound2D(mClick, 0)->setReverbEnabled(true);
    // The click is far shorter than this wait, so what is heard afterwards can only be reverb.
    listen(0.2f);
    EXPECT_FALSE(listen().isSilent()) << "long after the click";

    mAudio.setReverb(nullptr);
    listen();
    mAudio.playSound2D(mClick, 0)->setReverbEnabled(true);
    listen(0.2f);
    EXPECT_TRUE(listen().isSilent());
}

TEST_F(cAudioEngineTest, UnusedFilesAreForgotten)
{
    const weak_ptr<cSoundBuffer> tone = mAudio.loadBuffer(mTone);
    const weak_ptr<cSoundBuffer> click = mAudio.loadBuffer(mClick);
    const auto playing = mAudio.playSound2D(mTone, 0);
    // Weak pointers do not count as use: the tone stays because a sound is playing it, the click
    // goes.
    mAudio.releaseUnusedBuffers();
    EXPECT_TRUE(tone);
    EXPECT_FALSE(click);
}
