/*
 * Brings an effect file into memory, from a stream or a path, and has `load` build the effect from
 * the bytes. It also holds the device and its vertex buffer between `Init` and `Done`; the getters
 * dereference both pointers, so they may be called only in that time.
 */
#include "pyro/CPyroParticleLibrary.h"

#include "pyro/CPyroFile.h"

#include <fstream>
#include <iterator>

namespace PyroParticles
{

void CPyroParticleLibrary::Init(PyroGraphics::IDevice& device)
{
    mDevice = &device;
    mVertexBuffer = device.CreateVertexBuffer2();
}

void CPyroParticleLibrary::Done()
{
    mDevice = nullptr;
    mVertexBuffer = nullptr;
}

std::unique_ptr<CPyroFile> CPyroParticleLibrary::LoadPyroFile(IPyroFileIO& stream) const
{
    const int begin = stream.Tell();
    stream.Seek(0, IPyroFileIO::End);
    std::vector<uint8_t> data(size_t(stream.Tell() - begin));
    stream.Seek(begin, IPyroFileIO::Begin);
    // A stream may deliver less than its size promised. The rest is cut off, or the archive would
    // take the zeros for content.
    data.resize(size_t(stream.Read(data.data(), int(data.size()))));
    return load(data);
}

std::unique_ptr<CPyroFile> CPyroParticleLibrary::LoadPyroFile(const std::string& path) const
{
    std::ifstream stream(path, std::ios::binary);
    const std::string data{std::istreambuf_iterator<char>(stream), {}};
    return load({reinterpret_cast<const uint8_t*>(data.data()), data.size()});
}

std::unique_ptr<CPyroFile> CPyroParticleLibrary::load(std::span<const uint8_t> data) const
{
    Engine::CArchive archive(data);
    auto file = std::make_unique<CPyroFile>(*this);
    return file->read(archive) ? std::move(file) : nullptr;
}

} // namespace PyroParticles
