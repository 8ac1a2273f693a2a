#pragma once

#include "engine/core/cSmartPtr.h"

#include <cstdint>
#include <cstdlib>

namespace Zelk
{

/// A whole file in memory.
class cFile : public cSmartPtrBase
{
public:
    enum eState
    {
        New = -1,
        NotFound = 0, // or unreadable
        Loaded = 2,
    };

    ~cFile() override { std::free(mData); }

    /// Takes over a block that came from `malloc`. The state is the caller's to set.
    void setData(void* data, uint32_t size)
    {
        std::free(mData);
        mData = static_cast<char*>(data);
        mSize = size;
    }

    /// A new block for the caller to fill, or null when memory is short. An empty file has one, too.
    char* allocate(uint32_t size)
    {
        void* block = std::malloc(size ? size : 1);
        setData(block, block ? size : 0);
        return mData;
    }

    /// Ends loading: a file that could not be read whole keeps nothing.
    void setLoaded(bool loaded)
    {
        if (!loaded)
            setData(nullptr, 0);
        mState = loaded ? Loaded : NotFound;
    }

    bool isLoaded() const { return mState == Loaded; }
    char* getData() const { return mData; }
    uint32_t getSize() const { return mSize; }

    int mState = New;

private:
    char* mData = nullptr;
    uint32_t mSize = 0;
};

} // namespace Zelk
