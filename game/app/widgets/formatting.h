#pragma once

#include <string>

/// Times and numbers as labels show them. Times are rounded to their last digit; negative ones begin with "-".

int digitCount(int number); // 1 to 4

std::string FormatTime(float seconds); // "01:23.457"
std::string FormatTime(int milliseconds);
std::string FormatTimeShort(float seconds); // "1:15.250", below a minute "05.250"
std::string FormatTimeShort(int milliseconds);
std::string FormatTimeShortSecOnly(float seconds); // "01:02:05", below an hour "02:05"
std::string FormatTimeSecOnly(float seconds);      // "00:02:05"; negative times take the short form

std::string ToUpper(std::string text);
