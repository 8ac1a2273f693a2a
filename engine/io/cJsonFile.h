#pragma once

#include "engine/io/cFile.h"
#include "engine/io/json.h"

namespace Zelk
{

/// A data file of the content, read and parsed. Its nodes live as long as it does.
///
///     const cJsonFile file("vehicles/weapons.json");
///     if (!file)
///         return false; // the log has the file's name, and the line
///     for (const json_node weapon : file.root())
class cJsonFile
{
public:
    /// A file that is missing, empty or broken is one line in the log. `missingMessage` is a format for its path.
    explicit cJsonFile(const char* path, const char* missingMessage = "File not found:%s");
    /// The same without a word, for a caller who has its own.
    enum eQuiet
    {
        Quiet
    };
    cJsonFile(const char* path, eQuiet);

    explicit operator bool() const { return bool(mRoot); }
    json_node root() const { return mRoot; }

    bool hasData() const { return mFile->isLoaded() && mFile->getSize() > 0; }
    const char* getError() const { return mError; } // null unless the text is broken
    int getErrorLine() const { return mErrorLine; }

private:
    shared_ptr<cFile> mFile;
    block_allocator mArena{4096};
    json_node mRoot;
    const char* mError = nullptr;
    int mErrorLine = 1;
};

} // namespace Zelk
