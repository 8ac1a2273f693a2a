/*
 * Captures stderr to check that a lone code warning is dropped, that one combined with an error is
 * written, and that a long message is cut to 4095 characters.
 */
#include "engine/core/cLogger.h"

#include <gtest/gtest.h>

using namespace Zelk;

TEST(cLogger, WritesWhatMattersAndCutsIt)
{
    const std::string longText(5000, 'x');
    testing::internal::CaptureStderr();
    cLogger::logInternal(eLogSeverity::CodeWarning, "%s", "dropped");
    cLogger::logInternal(eLogSeverity::Enum(eLogSeverity::CodeWarning | eLogSeverity::CodeError), "kept %d", 1);
    cLogger::logInternal(eLogSeverity::AssetError, "%s", longText.c_str());
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "I/zgame: kept 1\nI/zgame: " + longText.substr(0, 4095) + "\n");
}
