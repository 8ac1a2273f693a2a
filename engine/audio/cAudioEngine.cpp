#include "engine/audio/cAudioEngine.h"

#include "engine/core/cLogger.h"

#include <AL/alext.h>

namespace Zelk
{

cAudioEngine::cAudioEngine()
{
    cSingleton<cAudioEngine>::mSingleton = this;
    mDevice = alcOpenDevice(nullptr);
    if (!mDevice)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "No sound device: the game is silent");
        return;
    }
    mContext = alcCreateContext(mDevice, nullptr);
    alcMakeContextCurrent(mContext);
}

cAudioEngine::~cAudioEngine()
{
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(mContext);
    if (mDevice)
        alcCloseDevice(mDevice);
    cSingleton<cAudioEngine>::mSingleton = nullptr;
}

void cAudioEngine::update() {}

void cAudioEngine::handleApplicationPause()
{
    const auto pause = LPALCDEVICEPAUSESOFT(alcGetProcAddress(mDevice, "alcDevicePauseSOFT"));
    if (mDevice && pause)
        pause(mDevice);
}

void cAudioEngine::handleApplicationResume()
{
    const auto resume = LPALCDEVICERESUMESOFT(alcGetProcAddress(mDevice, "alcDeviceResumeSOFT"));
    if (mDevice && resume)
        resume(mDevice);
}

} // namespace Zelk
