#include "game/audio/cEngineSoundSim.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/physics/descriptionXml.h"

#include <algorithm>
#include <cstring>

using namespace Zelk;

static constexpr float FADE_SPEED = 4.0f;      // of the throttle, per second
static constexpr float VOLUME = 0.3f;          // of the whole engine
static constexpr float OFF_VOLUME = 0.4f;      // recordings without load are quieter
static constexpr float AUDIBLE_VOLUME = 0.01f; // quieter layers pause

void cEngineSoundSim::create(const char* fileName)
{
    pugi::xml_document document;
    if (!loadDescription(fileName, document))
        return;

    for (const pugi::xml_node sound : document.child("ENGINESOUND").children("SOUND"))
    {
        sLayer layer;
        layer.minRpm = sound.attribute("minrpm").as_float();
        layer.maxRpm = sound.attribute("maxrpm").as_float();
        layer.fullVolumeStart = sound.attribute("fullvolrpmstart").as_float(layer.minRpm);
        layer.fullVolumeEnd = sound.attribute("fullvolrpmend").as_float(layer.maxRpm);
        layer.naturalRpm = sound.attribute("naturalrpm").as_float();
        const char* type = sound.attribute("type").as_string();
        layer.throttle = !std::strcmp(type, "on") ? On : !std::strcmp(type, "off") ? Off : Both;

        layer.source = cSingleton<cAudioEngine>::mSingleton->playSound3D(sound.attribute("soundfile").as_string(),
                                                                         eSoundFlag::Loop);
        layer.source->pause(); // until the engine runs at its speed
        layer.source->setVolume(0.0f);
        mLayers.push_back(std::move(layer));
    }
}

void cEngineSoundSim::destroy()
{
    for (const sLayer& layer : mLayers)
        layer.source->stop();
    mLayers.clear();
}

void cEngineSoundSim::update(float dt, float rpm, float throttle, const vec3& position)
{
    if (mPaused)
        return;
    const float fade = throttle > 0.0f ? FADE_SPEED * dt : -FADE_SPEED * dt;
    mThrottleOn = std::clamp(mThrottleOn + fade, 0.0f, 1.0f);

    float sum = 0.0f;
    for (sLayer& layer : mLayers)
    {
        layer.weight = getWeight(layer, rpm);
        sum += layer.weight;
    }
    if (mLayers.size() == 1 && mLayers[0].throttle == Both)
        sum = 1.0f; // the only recording gets louder and quieter by itself

    for (const sLayer& layer : mLayers)
    {
        cSoundSource& source = *layer.source;
        source.setPosition(position.x, position.y, position.z);
        source.setPitch(layer.naturalRpm > 0.0f ? rpm / layer.naturalRpm : 1.0f);

        const float share = sum > 0.0f ? layer.weight / sum : 0.0f;
        const float volume = share * (layer.throttle == Off ? OFF_VOLUME : VOLUME);
        source.setVolume(volume);
        if (volume < AUDIBLE_VOLUME && source.isPlaying())
            source.pause();
        else if (volume >= AUDIBLE_VOLUME && !source.isPlaying())
            source.play();
    }
}

float cEngineSoundSim::getWeight(const sLayer& layer, float rpm) const
{
    if (rpm < layer.minRpm || rpm > layer.maxRpm)
        return 0.0f;
    float weight = 1.0f;
    if (rpm < layer.fullVolumeStart)
        weight = (rpm - layer.minRpm) / (layer.fullVolumeStart - layer.minRpm);
    if (rpm > layer.fullVolumeEnd)
        weight *= (layer.maxRpm - rpm) / (layer.maxRpm - layer.fullVolumeEnd);

    switch (layer.throttle)
    {
    case On: return weight * mThrottleOn;
    case Off: return weight * (1.0f - mThrottleOn);
    default: return weight * (1.0f - 0.5f * mThrottleOn);
    }
}

void cEngineSoundSim::pause()
{
    for (const sLayer& layer : mLayers)
    {
        layer.source->setVolume(0.0f);
        layer.source->pause();
    }
    mPaused = true;
}
