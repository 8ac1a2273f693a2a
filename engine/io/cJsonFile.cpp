/*
 * Loads a file through the file manager, which must already exist, and parses it in the
 * constructor. The logging constructor runs the quiet one first and then reports what it left
 * behind.
 */
#include "engine/io/cJsonFile.h"

#include "engine/core/cLogger.h"
#include "engine/io/cFileManager.h"

namespace Zelk
{

cJsonFile::cJsonFile(const char* path, const char* missingMessage) : cJsonFile(path, Quiet)
{
    if (!hasData())
        cLogger::logInternal(eLogSeverity::CodeError, missingMessage, path);
    else if (!mRoot)
        cLogger::logInternal(eLogSeverity::AssetError, "Parse error in %s at line %d: %s", path, mErrorLine,
                             mError ? mError : "Empty document");
}

cJsonFile::cJsonFile(const char* path, eQuiet) : mFile(cSingleton<cFileManager>::mSingleton->load(path))
{
    if (hasData())
        mRoot = json_parse(mFile->getData(), mFile->getSize(), nullptr, &mError, &mErrorLine, mArena);
}

} // namespace Zelk
