#pragma once

#include "engine/audio/cSoundSource.h"
#include "engine/core/vecmath.h"

#include <vector>

/// The sound of a vehicle's engine, mixed from looped recordings. Each was made at one engine speed, is heard over a
/// range of them, and belongs to an open throttle, a closed one or both:
///
///     <ENGINESOUND>
///       <SOUND soundfile="sounds/engine/car_on.wav" type="on" naturalrpm="3400"
///              minrpm="1700" fullvolrpmstart="2100" fullvolrpmend="7000" maxrpm="7000"/>
///     </ENGINESOUND>
class cEngineSoundSim
{
public:
    ~cEngineSoundSim() { destroy(); }

    /// Reads the description. Without one the engine is silent.
    void create(const char* fileName);
    void destroy();

    /// Once a frame. The throttle runs from 0 to 1.
    void update(float dt, float rpm, float throttle, const Zelk::vec3& position);

    // From `pause` on the engine is silent, whatever is updated.
    void pause();
    void resume() { mPaused = false; }

private:
    enum eThrottle
    {
        On,
        Off,
        Both,
    };

    struct sLayer
    {
        float minRpm, fullVolumeStart, fullVolumeEnd, maxRpm; // rises between the first two, falls between the others
        float naturalRpm;                                     // at which it was recorded; 0 keeps its pitch
        eThrottle throttle;
        Zelk::shared_ptr<Zelk::cSoundSource> source;
        float weight = 0.0f; // in this frame's mix
    };
    float getWeight(const sLayer& layer, float rpm) const;

    std::vector<sLayer> mLayers;
    float mThrottleOn = 0.0f; // follows the throttle: 1 is all open, 0 all closed
    bool mPaused = false;
};
