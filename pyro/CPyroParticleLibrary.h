#pragma once

#include "pyro/IPyroFileIO.h"
#include "pyro/PyroGraphics.h"

#include <memory>
#include <span>
#include <string>

namespace PyroParticles
{

class CPyroFile;

/// The kit: loads effect files and knows the device that they are drawn on.
class CPyroParticleLibrary
{
public:
    void Init(PyroGraphics::IDevice& device);
    void Done(); // from here on files and emitters may only be deleted, even after the library

    /// Reads from the stream's place to its end. Null when that is no whole effect file.
    std::unique_ptr<CPyroFile> LoadPyroFile(IPyroFileIO& stream) const;
    std::unique_ptr<CPyroFile> LoadPyroFile(const std::string& path) const;

    static constexpr size_t GetMaxRenderParticleQuads() { return 512; } // in one draw

    PyroGraphics::IDevice& getDevice() const { return *mDevice; }
    PyroGraphics::IVertexBuffer2& getVertexBuffer() const { return *mVertexBuffer; }

private:
    std::unique_ptr<CPyroFile> load(std::span<const uint8_t> data) const;

    PyroGraphics::IDevice* mDevice = nullptr;
    PyroGraphics::IVertexBuffer2* mVertexBuffer = nullptr; // the device's; all emitters share it
};

} // namespace PyroParticles
