#pragma once

#include <cstdint>

/// Reads one character and returns where the next one begins. What is no valid character gives UINT32_MAX. Stops at the
/// text's end, also in the middle of a character.
const char* utf8Codepoint(const char* text, uint32_t& codepoint);
