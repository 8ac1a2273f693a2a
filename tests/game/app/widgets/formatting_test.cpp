/*
 * Compares times, digit counts and capitals with the exact texts and numbers expected.
 */
#include "game/app/widgets/formatting.h"

#include <gtest/gtest.h>

TEST(Formatting, TimesRoundToTheirLastDigitAndCarry)
{
    // A float is in seconds, an int in milliseconds: -61001 is minus 1 min 1.001 s. Rounding comes
    // before splitting, so 59.9996 carries into the minutes and 3599.5 into the hours.
    const std::pair<std::string, const char*> cases[] = {
        {FormatTime(83.4567f), "01:23.457"},
        {FormatTime(-1.5f), "-00:01.500"},
        {FormatTime(0.0004f), "00:00.000"},
        {FormatTime(-61001), "-01:01.001"},
        {FormatTimeShort(5.25f), "05.250"},
        {FormatTimeShort(-75.25f), "-1:15.250"},
        {FormatTimeShort(59.9996f), "1:00.000"},
        {FormatTimeShortSecOnly(3599.4f), "59:59"},
        {FormatTimeShortSecOnly(3599.5f), "01:00:00"},
        {FormatTimeSecOnly(3725.0f), "01:02:05"},
        {FormatTimeSecOnly(59.4f), "00:00:59"},
        {FormatTimeSecOnly(-30.0f), "-00:30"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(text, expected);
}

TEST(Formatting, DigitsAreCountedUpToFour)
{
    // A minus sign isn't counted, and 123456 stops at 4.
    for (const auto& [number, digits] : {std::pair{-50, 1}, {9, 1}, {10, 2}, {99, 2}, {100, 3}, {1000, 4}, {123456, 4}})
        EXPECT_EQ(digitCount(number), digits) << number;
}

TEST(Formatting, CapitalsLeaveOtherBytesAlone)
{
    EXPECT_EQ(ToUpper("Café 9x"), "CAFé 9X");
}
