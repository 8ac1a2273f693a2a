/*
 * Loads a Pyro particle file through the GUI manager's particle library and makes emitters from
 * it. The GUI manager must exist before a file is loaded. Textures are created apart from the
 * file, which lets them be renewed without reading it again.
 */
#include "engine/gui/drawing/cParticle2DFile.h"

#include "engine/gui/cGuiManager.h"
#include "engine/render/cParticleFileIO.h"

namespace Zelk
{

bool cParticle2DFile::load(const void* data, uint32_t size)
{
    h3dPyro::cParticleFileIO stream(data, int(size));
    mFile = cSingleton<cGuiManager>::mSingleton->getParticleLibrary().LoadPyroFile(stream);
    if (!mFile)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "%s is no particle effect", mName.c_str());
        return false;
    }
    mFile->CreateTextures();
    mLoaded = true;
    return true;
}

bool cParticle2DFile::unload()
{
    mFile.reset();
    // Tells whether there was something to unload: a second call in a row returns false.
    return std::exchange(mLoaded, false);
}

bool cParticle2DFile::reuploadDeviceResources()
{
    if (mFile)
    {
        mFile->InvalidateTextures();
        mFile->CreateTextures();
    }
    return true;
}

std::unique_ptr<PyroParticles::CPyroParticleEmitter> cParticle2DFile::createEmitter(const char* name)
{
    // Without a file this name stays null, too, and the result is null.
    if (!name)
        name = getFileEmitterName(0);
    return mFile && name ? mFile->CreateEmitter(name) : nullptr;
}

const char* cParticle2DFile::getFileEmitterName(int index) const
{
    const PyroParticles::CPyroParticleEmitterPrototype* emitter = mFile ? mFile->GetFileEmitter(index) : nullptr;
    return emitter ? emitter->GetName().c_str() : nullptr;
}

} // namespace Zelk
