/*
 * Records what the game plays while the car drives, crashes or shoots, and judges the recording by
 * loudness, pitch and the level in chosen bands. Sounds steps the game frame by frame and lets
 * mEar collect samples before each frame, then hands them to a cTake, which mixes them to one
 * channel and does the measuring. Most bounds are relative to another recording from the same
 * test, such as an idling car or a free run. Time has to pass through record or letPass if sounds
 * are to go on; plain waits are used only for settling the car.
 */
#include "engine/render/cRenderNodeCamera.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/audio/sounds.h"
#include "tests/game/actors/player/ProvingGround.h"
#include "tests/support/LoopbackAudio.h"

#include <complex>
#include <map>
#include <numeric>

/// A stretch of what comes out of the speaker.
class cTake
{
public:
    explicit cTake(const std::vector<float>& stereo)
    {
        // The samples come in pairs of left and right, so their number must be even.
        for (size_t i = 0; i < stereo.size(); i += 2)
            mSamples.push_back(0.5f * (stereo[i] + stereo[i + 1]));
    }

    // Looks at both signs, since a wave may swing further down than up. There has to be at least
    // one sample.
    float getPeak() const { return std::max(std::ranges::max(mSamples), -std::ranges::min(mSamples)); }
    float getLevel() const { return levelOf(mSamples); }

    /// The level of the octave around that pitch.
    float getLevel(float hertz) const
    {
        // A resonant band-pass filter with unit gain at its centre; dividing by the root of 8 sets
        // its quality to the root of 2, about one octave wide. The filter needs an angle well
        // between 0 and PI, so the pitch must stay below half the sample rate.
        const float angle = TWO_PI * hertz / cEar::RATE, width = std::sin(angle) / std::sqrt(8.0f);
        std::vector<float> band = mSamples;
        // Running the band through the same filter twice makes it fall off more steeply, so loud
        // sounds far from the pitch leak in less.
        for (int pass = 0; pass < 2; pass++)
        {
            float in[2] = {}, out[2] = {};
            for (float& sample : band)
            {
                const float passed =
                    (width * (sample - in[1]) + 2.0f * std::cos(angle) * out[0] - (1.0f - width) * out[1]) /
                    (1.0f + width);
                // The new value is worked out before the shift, because it needs the inputs and
                // outputs of two samples ago. Afterwards index 0 holds the latest and index 1 the
                // one before.
                in[1] = std::exchange(in[0], sample);
                out[1] = std::exchange(out[0], passed);
                sample = passed;
            }
        }
        return levelOf(band);
    }

    /// The strongest of the pitches at which an engine sings.
    float getNote() const
    {
        float note = 0.0f, strongest = 0.0f;
        for (float hertz = 60.0f; hertz < 600.0f; hertz += 2.0f)
        {
            // Turning the sum by one step for each sample adds up the Fourier sum at this pitch,
            // and only its size matters. Pitches are tried 2 Hz apart, and silence leaves the note
            // at 0.
            const std::complex<float> turn = std::polar(1.0f, TWO_PI * hertz / cEar::RATE);
            std::complex<float> sum;
            for (const float sample : mSamples)
                sum = sum * turn + sample;
            if (std::abs(sum) > strongest)
            {
                strongest = std::abs(sum);
                note = hertz;
            }
        }
        return note;
    }

private:
    /// Decibels below full scale.
    static float levelOf(const std::vector<float>& samples)
    {
        const double energy = std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0);
        // The small term keeps the logarithm finite: pure silence gives -120. A sine that peaks at
        // 0.5 has a mean square of 0.125 and gives about -9.
        return float(10.0 * std::log10(energy / double(samples.size()) + 1e-12));
    }

    std::vector<float> mSamples;
};

/// The shipped cars and weapons, as they are heard.
class Sounds : public ProvingGround
{
protected:
    void SetUp() override
    {
        mPackages = {"test_levels.obb"};
        boot();
    }

    cTake record(float seconds)
    {
        std::vector<float> samples;
        // A sixtieth of a second is heard per frame, so sound and game keep pace only while frames
        // have that length.
        during(seconds, [&] { mEar.listen(1.0f / 60.0f, samples); });
        return cTake(samples);
    }
    /// A sound goes on only while somebody listens.
    void letPass(float seconds) { record(seconds); }

    cEar mEar;
};

TEST_F(Sounds, TheEngineSingsHigherWithSpeedAndRestsInAPauseAndInAWreck)
{
    for (const int vehicle : {int(eVehicleID::Buggy), int(eVehicleID::Tank)})
    {
        SCOPED_TRACE(vehicle);
        takeOut(vehicle);
        drive(Gas);
        letPass(0.8f);
        const float slow = record(0.2f).getNote();
        letPass(3.0f);
        const cTake fast = record(0.2f);
        EXPECT_GT(fast.getNote(), 1.3f * slow);
        EXPECT_NEAR(fast.getLevel(), -30.0f, 4.0f);

        world().pauseGame();
        letPass(0.5f);
        // Exactly zero, so even a faint remainder of the engine would fail.
        EXPECT_EQ(record(0.1f).getPeak(), 0.0f);
        ASSERT_TRUE(mGame->tapButton("RESUME"));
        letPass(0.8f);
        EXPECT_GT(record(0.2f).getLevel(), -36.0f);

        car().addDamage(100000, {}, nullptr, 0);
        letPass(1.0f);
        drop(PLAIN + Y_AXIS * 0.9f, {}); // or some wrecks would still tumble about
        letPass(1.5f);
        EXPECT_EQ(record(0.1f).getPeak(), 0.0f);
    }
}

TEST_F(Sounds, TyresHissWaterSplashesAndBlowsAreHeard)
{
    constexpr float HISS = 8000.0f; // above the engine

    takeOut(eVehicleID::Buggy);
    letPass(2.0f);
    const cTake idle = record(0.5f);
    // Leaves out the first second after starting, so that the level is that of a rolling car and
    // not of setting off.
    const auto roll = [&](const vec3& from) {
        park(from);
        drive(Gas);
        letPass(1.0f);
        return record(0.5f).getLevel(HISS);
    };
    const float onLand = roll(PLAIN);
    // Ten decibels are ten times the energy; the three asked of the water are about twice.
    EXPECT_GT(onLand, idle.getLevel(HISS) + 10.0f);
    EXPECT_GT(roll(LAKE + X_AXIS * 20.0f), onLand + 3.0f);

    park(PLAIN);
    letPass(1.0f);
    // Let go well above the 0.9 from which park sets a car down, so that the landing is a real
    // blow.
    drop(PLAIN + Y_AXIS * 2.5f, {});
    const float landing = record(1.0f).getPeak();
    EXPECT_GT(landing, 3.0f * idle.getPeak());

    park(WALL - Z_AXIS * 20.0f);
    drive(Gas);
    const float crash = record(2.5f).getPeak();
    EXPECT_GT(crash, 3.0f * idle.getPeak());
    EXPECT_LT(crash, 0.95f); // not cut off
}

TEST_F(Sounds, WhatTheCarBreaksOrKnocksOverIsHeardOnce)
{
    takeOut(eVehicleID::Buggy);
    const auto driveFrom = [&](const vec3& place) {
        park(place);
        letPass(1.0f);
        drive(Gas);
        return record(2.5f).getPeak();
    };
    // The same drive with nothing in the way sets the measure for the knocks that follow.
    const float free = driveFrom(PLAIN);
    for (const char* thing : {"wheelie_bin", "warden"})
    {
        spawn(thing, PLAIN + Z_AXIS * 10.0f);
        EXPECT_GT(driveFrom(PLAIN), 1.5f * free) << thing;
    }
    EXPECT_GT(driveFrom(HEDGE - Z_AXIS * 10.0f), 1.5f * free);
    // Back where the hedge stood, the car must be quieter than in a free drive, so the breaking is
    // not heard again.
    park(HEDGE);
    letPass(1.0f);
    EXPECT_LT(record(1.0f).getPeak(), free);
}

TEST_F(Sounds, APackOfSeveralKindsCallsWithoutBeingCutOff)
{
    takeOut(eVehicleID::Buggy);
    letPass(1.0f);
    const vec3 near = world().mView.getCamera().getEyePos() - Y_AXIS * 12.0f;
    // No frame passes between the calls, so all five start together, which is the worst case for
    // the sum.
    for (int kind = 0; kind < 5; kind++)
        playSound(eSoundTypes::ZombieSpawn, near);
    EXPECT_LT(record(2.0f).getPeak(), 0.95f);
}

TEST_F(Sounds, NoTwoWeaponsSoundAlike)
{
    std::map<int, std::vector<float>> prints; // how low, middle and high rise and fall after the first shot
    for (const int weapon : {eWeaponID::MachineGun, eWeaponID::Shotgun, eWeaponID::RocketLauncher, eWeaponID::Electric,
                             eWeaponID::TankTurret})
    {
        arm(weapon);
        letPass(1.5f);
        // So much health keeps the target alive through all the shots. It appears only now, so the
        // recording starts together with the weapon's reason to fire.
        spawn<cActorZombie>("zombie_basic", PLAIN + Z_AXIS * 15.0f)->setHealth(100000);
        for (int tenth = 0; tenth < 6; tenth++)
        {
            const cTake take = record(0.1f);
            // Six tenths of a second with three bands each make 18 numbers per weapon, in the same
            // order for all of them.
            for (const float hertz : {400.0f, 1600.0f, 6400.0f}) // what a phone can play
                prints[weapon].push_back(take.getLevel(hertz));
        }
    }

    for (const auto& [weapon, print] : prints)
        for (const auto& [other, otherPrint] : prints)
        {
            const auto apart = [](float a, float b) { return std::abs(a - b); };
            // The mean difference over the 18 numbers: two weapons that are 6 decibels apart in
            // half of them and equal in the rest come to 3 and fail. A weapon compared with itself
            // gives 0 and is let through by the first condition.
            const float decibels =
                std::inner_product(print.begin(), print.end(), otherPrint.begin(), 0.0f, std::plus(), apart) /
                print.size();
            EXPECT_TRUE(weapon == other || decibels > 3.0f) << weapon << " and " << other << " differ by " << decibels;
        }
}
