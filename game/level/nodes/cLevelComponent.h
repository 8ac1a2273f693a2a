#pragma once

#include "engine/core/cObject.h"

class cLevel;

namespace Zelk
{
class cChunkReader;
class cChunkWriter;
} // namespace Zelk

/// What a level has beside its nodes, such as its terrain. The level file names the class; what follows the name is the
/// component's own.
class cLevelComponent : public Zelk::cObject
{
    CLASS_DECL2(cLevelComponent, "cObject")

public:
    // `path` is that of the level file.
    virtual void readFromFile(Zelk::cChunkReader& reader, const char* path) {}
    virtual void saveToFile(Zelk::cChunkWriter& writer, const char* path, bool flag) {}

    virtual void create() {}
    virtual void destroy(bool release) {} // with `release` it also forgets what it has read

    virtual bool isSingleton() const { return true; } // a level has at most one of the class

    cLevel* getLevel() const { return mLevel; }

protected:
    friend cLevel;

    cLevel* mLevel = nullptr; // null until a level has taken it
};
