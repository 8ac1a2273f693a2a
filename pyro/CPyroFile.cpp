/*
 * Reads an effect file in its fixed order and keeps what sprites need, the shapes and the emitter
 * prototypes. Sections that aren't used must still be walked to the exact byte, because each
 * begins where the one before it ended. Reading comes first, then the textures, which are made for
 * the shapes that were kept. Emitters are started by name and share their prototype with the file.
 */
#include "pyro/CPyroFile.h"

#include "pyro/CPyroParticleLibrary.h"

#include <algorithm>

namespace PyroParticles
{

namespace
{

/// Particles may be meshes. This kit shows sprites only, and reads past everything else.
void skipMaterials(Engine::CArchive& file)
{
    // The smallest record has 14 values, the flag and one more value: 16 times 4 bytes is 64.
    const int count = file.readCount(64);
    for (int i = 0; i < count; i++)
    {
        file.skipValues(14);
        const bool hasTexture = file.readFlag();
        file.skipValues(hasTexture ? 7 : 1);
    }
}

void skipGeometry(Engine::CArchive& file)
{
    constexpr int MOST_CHANNELS = 128;
    file.readInt();    // id
    file.readString(); // name
    file.skipValues(12);
    file.skipValues(3 * size_t(file.readCount(12))); // vertices
    file.skipValues(3 * size_t(file.readCount(12))); // faces
    const int channels = file.readInt();
    // This count doesn't come from readCount, so it gets a limit of its own, and the loop stops as
    // soon as the archive is rejected.
    if (channels < 0 || channels > MOST_CHANNELS)
        file.reject();
    for (int i = 0; i < channels && file.isValid(); i++)
    {
        file.skipValues(2 * size_t(file.readCount(8)));  // texture coordinates
        file.skipValues(3 * size_t(file.readCount(12))); // faces
    }
    file.readInt(); // material
}

void skipMeshes(Engine::CArchive& file)
{
    // At least 9 bytes each: 4 for the id, 1 for an empty name and 4 for the size of an empty
    // blob.
    const int bitmaps = file.readCount(9);
    for (int i = 0; i < bitmaps; i++)
    {
        file.readInt();    // id
        file.readString(); // name
        file.readBlob();
    }
    skipMaterials(file);

    constexpr int GEOMETRY_OBJECT = 1;
    const int objects = file.readCount(73);
    for (int i = 0; i < objects; i++)
    {
        // The length of any other kind of object is unknown, so there is no way to read past it.
        if (file.readInt() != GEOMETRY_OBJECT)
            return file.reject();
        skipGeometry(file);
    }
    file.skipValues(5 * size_t(file.readCount(20))); // particle meshes
}

} // namespace

bool CPyroFile::read(Engine::CArchive& file)
{
    file.skipBytes(4); // signature
    file.version = file.readInt();
    skipMeshes(file);

    mShapes.resize(size_t(file.readCount(19)));
    for (auto& shape : mShapes)
    {
        shape = std::make_shared<CPyroParticleShape>();
        shape->read(file);
    }
    mEmitters = readEmitters(file, mShapes, 0);
    // Later versions append values: none before 0x16000, 1 from there on, and 13 from 0x23000.
    file.skipValues((file.version >= 0x16000 ? 1 : 0) + (file.version >= 0x23000 ? 12 : 0));

    // Has to follow readEmitters, whose layers take their share of the shapes. A count of 1 means
    // that only this list still holds the shape.
    std::erase_if(mShapes, [](const auto& shape) { return shape.use_count() == 1; }); // no layer shows it
    // Left-over bytes count as an error too, since they show that some record was misread.
    return file.isValid() && file.isAtEnd();
}

void CPyroFile::CreateTextures()
{
    for (const auto& shape : mShapes)
        shape->createTexture(mLibrary.getDevice());
}

void CPyroFile::InvalidateTextures()
{
    for (const auto& shape : mShapes)
        shape->invalidateTexture();
}

void CPyroFile::DestroyTextures()
{
    for (const auto& shape : mShapes)
        shape->destroyTexture();
}

const CPyroParticleEmitterPrototype* CPyroFile::GetFileEmitter(int index) const
{
    return index >= 0 && index < GetFileEmitters() ? mEmitters[size_t(index)].get() : nullptr;
}

std::unique_ptr<CPyroParticleEmitter> CPyroFile::CreateEmitter(const std::string& name)
{
    // When several emitters have the same name, the first one in the file is taken.
    const auto found = std::ranges::find_if(mEmitters, [&](const auto& emitter) { return emitter->GetName() == name; });
    if (found == mEmitters.end())
        return nullptr;
    // The running number is the seed: 1 for the first emitter, 2 for the next.
    return std::make_unique<CPyroParticleEmitter>(*found, mLibrary, ++mCreated);
}

} // namespace PyroParticles
