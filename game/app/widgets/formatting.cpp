#include "game/app/widgets/formatting.h"

#include <cmath>
#include <cstdio>

static constexpr int SECOND_MS = 1000, MINUTE_MS = 60 * SECOND_MS;
static constexpr int MINUTE_S = 60, HOUR_S = 60 * MINUTE_S;

template <class... Numbers>
static std::string print(const char* format, Numbers... numbers)
{
    char text[128];
    std::snprintf(text, sizeof text, format, numbers...);
    return text;
}

static int rounded(float value)
{
    return int(std::floor(value + 0.5f));
}

int digitCount(int number)
{
    return 1 + (number >= 10) + (number >= 100) + (number >= 1000);
}

std::string FormatTime(float seconds)
{
    return seconds < 0.0f ? "-" + FormatTime(-seconds) : FormatTime(rounded(seconds * SECOND_MS));
}

std::string FormatTime(int milliseconds)
{
    if (milliseconds < 0)
        return "-" + FormatTime(-milliseconds);
    return print("%02d:%02d.%03d", milliseconds / MINUTE_MS, milliseconds % MINUTE_MS / SECOND_MS,
                 milliseconds % SECOND_MS);
}

std::string FormatTimeShort(float seconds)
{
    return seconds < 0.0f ? "-" + FormatTimeShort(-seconds) : FormatTimeShort(rounded(seconds * SECOND_MS));
}

std::string FormatTimeShort(int milliseconds)
{
    if (milliseconds < 0)
        return "-" + FormatTimeShort(-milliseconds);
    const std::string seconds = print("%02d.%03d", milliseconds % MINUTE_MS / SECOND_MS, milliseconds % SECOND_MS);
    return milliseconds < MINUTE_MS ? seconds : print("%d:", milliseconds / MINUTE_MS) + seconds;
}

std::string FormatTimeShortSecOnly(float seconds)
{
    if (seconds < 0.0f)
        return "-" + FormatTimeShortSecOnly(-seconds);
    const int whole = rounded(seconds);
    return whole < HOUR_S ? print("%02d:%02d", whole / MINUTE_S, whole % MINUTE_S) : FormatTimeSecOnly(seconds);
}

std::string FormatTimeSecOnly(float seconds)
{
    if (seconds < 0.0f)
        return FormatTimeShortSecOnly(seconds);
    const int whole = rounded(seconds);
    return print("%02d:%02d:%02d", whole / HOUR_S, whole % HOUR_S / MINUTE_S, whole % MINUTE_S);
}

std::string ToUpper(std::string text)
{
    for (char& byte : text)
        if (byte >= 'a' && byte <= 'z') // `toupper` would ask the user's locale
            byte += 'A' - 'a';
    return text;
}
