#pragma once

#include <gtest/gtest.h>

#include <sstream>
#include <string>

/// Keeps what the engine logs away from the terminal, so that a test can look at it.
class cEngineLog
{
public:
    cEngineLog() { testing::internal::CaptureStderr(); }
    ~cEngineLog() { testing::internal::GetCapturedStderr(); }

    /// The lines since the last call.
    std::string take()
    {
        std::istringstream lines(testing::internal::GetCapturedStderr());
        testing::internal::CaptureStderr();
        std::string kept;
        for (std::string line; std::getline(lines, line);)
            if (line.starts_with("I/zgame: "))
                kept += line.substr(9) + "\n";
        return kept;
    }
};
