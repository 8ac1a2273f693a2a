/*
 * Serves reads from a block of memory that must outlive the stream, with a position kept between 0
 * and the size.
 */
#include "engine/render/cParticleFileIO.h"

#include <algorithm>

namespace h3dPyro
{

int cParticleFileIO::Read(void* destination, int count)
{
    // With 10 bytes left, a request for 16 copies and returns 10; a negative count gives 0.
    const int available = std::clamp(count, 0, mSize - mPosition);
    std::copy_n(mData + mPosition, available, static_cast<char*>(destination));
    mPosition += available;
    return available;
}

void cParticleFileIO::Seek(int offset, int origin)
{
    // 64 bits keep the sum from overflowing before it is clamped.
    int64_t position = mPosition;
    switch (origin)
    {
    case Begin: position = offset; break;
    case Current: position += offset; break;
    // Counts backwards: size 100 and offset 10 give 90.
    case End: position = int64_t(mSize) - offset; break;
    }
    mPosition = int(std::clamp<int64_t>(position, 0, mSize));
}

} // namespace h3dPyro
