/*
 * Formats messages in a buffer on the stack and hands them to Android's log. The static functions
 * use no state of the logger, so they work without an instance.
 */
#include "engine/core/cLogger.h"

#include <android/log.h>

#include <cstdarg>

namespace Zelk
{

cLogger::cLogger()
{
    cSingleton<cLogger>::mSingleton = this;
}

cLogger::~cLogger()
{
    if (mFile)
        std::fclose(mFile);
    cSingleton<cLogger>::mSingleton = nullptr;
}

void cLogger::logInternal(eLogSeverity::Enum severity, const char* format, ...)
{
    constexpr int WRITTEN = eLogSeverity::AssetError | eLogSeverity::CodeError | eLogSeverity::ImportantInfo;
    // Severities are bits, and the mask is 4 + 32 + 64 = 100: CodeWarning, 16, shares none of them
    // and returns before anything is formatted.
    if (!(severity & WRITTEN))
        return;

    char text[4096];
    va_list arguments;
    va_start(arguments, format);
    const int length = std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    // A negative length means that formatting failed, so the buffer is not used. A message that is
    // too long returns its full length and goes out cut.
    write(severity, length < 0 ? "Error Log message is too long..." : text);
}

void cLogger::write(eLogSeverity::Enum severity, const char* text)
{
    __android_log_write(ANDROID_LOG_INFO, "zgame", text);
}

const char* cLogger::getSeverityName(eLogSeverity::Enum severity)
{
    switch (severity)
    {
    case eLogSeverity::AssetInfo: return "AssetInfo";
    case eLogSeverity::AssetWarning: return "AssetWarning";
    case eLogSeverity::AssetError: return "AssetError";
    case eLogSeverity::CodeInfo: return "CodeInfo";
    case eLogSeverity::CodeWarning: return "CodeWarning";
    case eLogSeverity::CodeError: return "CodeError";
    case eLogSeverity::ImportantInfo: return "ImportantInfo";
    }
    return "Unkown";
}

} // namespace Zelk
