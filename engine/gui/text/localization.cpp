/*
 * Reads a table of translations into a map from key to text in one chosen language, and answers
 * look-ups from it. initLocalization cuts the file into rows and the rows into cells, and resolves
 * the escapes of each cell. Until a table is loaded, localize hands every key back unchanged.
 */
#include "engine/gui/text/localization.h"

#include "engine/core/cLogger.h"
#include "engine/io/cFileManager.h"

#include <optional>
#include <string_view>

namespace Zelk
{

namespace
{

constexpr size_t MAX_TEXT = 4096; // with its terminating zero

// Kept apart from an empty table, in which every key would count as missing.
std::optional<std::unordered_map<std::string, std::string>> gTable; // no value: not loaded

/// Cuts the text before the next separator off, and drops the separator.
std::string_view takeUntil(std::string_view& text, std::string_view separator)
{
    const std::string_view taken = text.substr(0, text.find(separator));
    // The last piece has no separator after it, so the sum is limited to what is left: for "abc"
    // and a tab it is 3, not 4.
    text.remove_prefix(std::min(taken.size() + separator.size(), text.size()));
    if (text.starts_with('\n')) // editors put it there when a cell holds several lines
        text.remove_prefix(1);
    return taken;
}

int getHexDigit(char c)
{
    if (c >= '0' && c <= '9')
        return c - '0';
    // Setting this bit turns capitals into small letters, so 'B' and 'b' both give 11. Anything
    // that is no hex digit gives 0.
    c = char(c | 0x20);
    return c >= 'a' && c <= 'f' ? c - 'a' + 10 : 0;
}

std::string resolveEscapes(std::string_view cell)
{
    std::string text;
    for (size_t i = 0; i < cell.size(); i++)
    {
        if (cell[i] != '\\' || i + 1 == cell.size())
        {
            text += cell[i];
            continue;
        }
        const char escape = cell[++i];
        if (escape == 'n')
        {
            text += '\n';
        }
        else if (escape == 'x' && i + 2 < cell.size())
        {
            // "\x41" gives 4 * 16 + 1 = 65, an "A". With fewer than two characters left, the
            // escape is reported below and its "x" is kept.
            text += char(getHexDigit(cell[i + 1]) * 16 + getHexDigit(cell[i + 2]));
            i += 2;
        }
        else
        {
            cLogger::logInternal(eLogSeverity::AssetError, "Unsupported escape sequence:'%c'", escape);
            text += escape;
        }
    }
    return text;
}

std::vector<std::string> splitCells(std::string_view row)
{
    std::vector<std::string> cells;
    bool isLast = false;
    while (!isLast)
    {
        // Asked before the cut, so that "a" with a tab after it gives two cells, the second empty.
        // Escapes are resolved after the cut; a tab written as "\x09" therefore stays in its cell.
        isLast = row.find('\t') == row.npos; // the last cell may be empty
        cells.push_back(resolveEscapes(takeUntil(row, "\t")));
    }
    return cells;
}

} // namespace

void initLocalization(const char* path, const char* language)
{
    const shared_ptr<cFile> file = cSingleton<cFileManager>::mSingleton->load(path);
    std::string_view text(file->getData(), file->getSize());
    if (text.size() <= 3)
        return;
    // The byte order mark would otherwise become part of the first heading.
    if (text.starts_with("\xef\xbb\xbf"))
        text.remove_prefix(3);

    const std::vector<std::string> languages = splitCells(takeUntil(text, "\r\n"));
    // The search runs from the back, so a language named in two headings gets the later column.
    // For the last of three, rend() - found is 3 and the column is 2.
    const auto found = std::find(languages.rbegin(), languages.rend(), language);
    // Without a column for the language the keys themselves are shown.
    const size_t column = found == languages.rend() ? 0 : size_t(languages.rend() - found) - 1;

    gTable.emplace();
    while (!text.empty())
    {
        const std::vector<std::string> cells = splitCells(takeUntil(text, "\r\n"));
        // emplace keeps the first row when a key occurs twice.
        gTable->emplace(cells.front(), column < cells.size() ? cells[column] : "!!MISSING!!");
    }
}

const char* localize(const char* key, bool* missing)
{
    if (!gTable || !*key)
        return key;
    const auto found = gTable->find(key);
    if (missing)
        *missing = found == gTable->end();
    if (found != gTable->end())
        return found->second.c_str();
    // Shared by all calls, so a caller that keeps the text must copy it, as cLocalizedString does.
    static char text[MAX_TEXT];
    std::snprintf(text, sizeof text, "::%s::", key);
    return text;
}

bool isLocalized(const char* key)
{
    return gTable && gTable->contains(key);
}

cLocalizedString LocalizedStringPrintf(const char* format, ...)
{
    char text[MAX_TEXT] = "";
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    return cLocalizedString(text, FromFLOC);
}

} // namespace Zelk
