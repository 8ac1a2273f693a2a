#pragma once

#include "pyro/IPyroFileIO.h"

namespace h3dPyro
{

/// Lets the particle kit read a file that lies in memory.
class cParticleFileIO : public PyroParticles::IPyroFileIO
{
public:
    cParticleFileIO(const void* data, int size) : mData(static_cast<const char*>(data)), mSize(size) {}

    int Read(void* destination, int count) override;
    void Seek(int offset, int origin) override; // stays within the file
    int Tell() const override { return mPosition; }

private:
    const char* mData;
    int mSize;
    int mPosition = 0;
};

} // namespace h3dPyro
