#pragma once

#include "engine/core/cSingleton.h"

#include <cstdio>

namespace Zelk
{

namespace eLogSeverity
{
enum Enum
{
    AssetInfo = 1,
    AssetWarning = 2,
    AssetError = 4,
    CodeInfo = 8,
    CodeWarning = 16,
    CodeError = 32,
    ImportantInfo = 64,
};
}

/// The engine's one log. Errors and important information reach the platform's log; the rest is dropped.
class cLogger
{
public:
    cLogger();
    ~cLogger();

    /// Formats and writes one message, cut at 4095 characters. From any thread, also before the logger exists.
    static void logInternal(eLogSeverity::Enum severity, const char* format, ...) __attribute__((format(printf, 2, 3)));

    /// Writes the text as it is, whatever the severity.
    static void write(eLogSeverity::Enum severity, const char* text);

    static const char* getSeverityName(eLogSeverity::Enum severity);

private:
    std::FILE* mFile = nullptr; // an optional copy of the log
};

} // namespace Zelk
