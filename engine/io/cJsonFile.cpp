#include "engine/io/cJsonFile.h"

#include "engine/core/cLogger.h"
#include "engine/io/cFileManager.h"

namespace Zelk
{

cJsonFile::cJsonFile(const char* path, const char* missingMessage)
    : mFile(cSingleton<cFileManager>::mSingleton->load(path))
{
    if (!mFile->isLoaded() || mFile->getSize() == 0)
    {
        cLogger::logInternal(eLogSeverity::CodeError, missingMessage, path);
        return;
    }

    const char* error = "Empty document";
    int line = 1;
    mRoot = json_parse(mFile->getData(), mFile->getSize(), nullptr, &error, &line, mArena);
    if (!mRoot)
        cLogger::logInternal(eLogSeverity::CodeError, "Parse error in %s at line %d: %s", path, line, error);
}

} // namespace Zelk
