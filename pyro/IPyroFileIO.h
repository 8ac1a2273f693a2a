#pragma once

namespace PyroParticles
{

/// Where the kit reads a file from. The host implements it.
class IPyroFileIO
{
public:
    enum eOrigin
    {
        Begin = 0,
        Current = 1,
        End = 2, // the offset counts backwards
    };

    virtual ~IPyroFileIO() = default;
    virtual int Read(void* destination, int count) = 0; // how many bytes there were
    virtual void Seek(int offset, int origin) = 0;
    virtual int Tell() const = 0;
};

} // namespace PyroParticles
