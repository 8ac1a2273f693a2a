/*
 * Turns property values into the text that levels store and back, and fills in some of a
 * property's editor attributes. Typed properties call these overloads; other vector-like types
 * pass through the header's templates, which recast them as float2, float3 or float4 and end here.
 */
#include "engine/core/cProperty.h"

#include <cstdio>
#include <cstdlib>
#include <strings.h>

namespace Zelk
{

// Only reports: the caller goes on and replaces the earlier value.
static void checkFirst(bool isFirst)
{
    if (!isFirst)
        cLogger::logInternal(eLogSeverity::CodeError, "only one editorEnum attribute is allowed.");
}

cAttributes& cAttributes::editorEnum(std::initializer_list<std::pair<const char*, int>> choices)
{
    checkFirst(mEnum.empty());
    // The pairs are copied but not the label texts, which must outlive the attributes, as string
    // literals do.
    mEnum = choices;
    return *this;
}

cAttributes& cAttributes::editorTemplateSelector(const char* category)
{
    checkFirst(!mTemplateSelector);
    mTemplateSelector = category;
    return *this;
}

/// A text form has at most 127 characters.
static std::string format(const char* format, ...) __attribute__((format(printf, 1, 2)));
static std::string format(const char* format, ...)
{
    char text[128];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    return text;
}

std::string PropertyToString(int value)
{
    return format("%d", value);
}

std::string PropertyToString(bool value)
{
    return value ? "true" : "false";
}

std::string PropertyToString(float value)
{
    // Six decimals are kept, so 0.0000001 becomes "0.000000" and reads back as 0.
    return format("%f", value);
}

std::string PropertyToString(const std::string& value)
{
    return value;
}

std::string PropertyToString(const float2& value)
{
    return format("%f %f", value.v[0], value.v[1]);
}

std::string PropertyToString(const float3& value)
{
    return format("%f %f %f", value.v[0], value.v[1], value.v[2]);
}

std::string PropertyToString(const float4& value)
{
    return format("%f %f %f %f", value.v[0], value.v[1], value.v[2], value.v[3]);
}

void PropertyFromString(const char* text, int& value)
{
    // atoi would stop at the x and give 0. strtoul covers all 32 bits, so "0xffffffff" becomes -1.
    const bool hexadecimal = text[0] == '0' && (text[1] == 'x' || text[1] == 'X');
    value = hexadecimal ? int(std::strtoul(text, nullptr, 16)) : std::atoi(text);
}

void PropertyFromString(const char* text, bool& value)
{
    // "TRUE" and "2" are true; "yes" is neither the word nor a number, so it is false.
    value = strcasecmp(text, "true") == 0 || std::atoi(text) != 0;
}

void PropertyFromString(const char* text, float& value)
{
    value = float(std::atof(text));
}

void PropertyFromString(const char* text, std::string& value)
{
    value = text;
}

void PropertyFromString(const char* text, float2& value)
{
    value = {};
    std::sscanf(text, "%f %f", &value.v[0], &value.v[1]);
}

void PropertyFromString(const char* text, float3& value)
{
    // sscanf leaves alone what it can't read, so "1 2" gives 1, 2, 0 only because of this reset.
    value = {};
    std::sscanf(text, "%f %f %f", &value.v[0], &value.v[1], &value.v[2]);
}

void PropertyFromString(const char* text, float4& value)
{
    value = {};
    std::sscanf(text, "%f %f %f %f", &value.v[0], &value.v[1], &value.v[2], &value.v[3]);
}

} // namespace Zelk
