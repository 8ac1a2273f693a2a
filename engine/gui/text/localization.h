#pragma once

#include <string>

namespace Zelk
{

/// Loads the table of translated texts, once, before any text is made. It is a table of tab-separated cells with one
/// column for each language; the first column holds the keys, which are the English texts. Without a table every text
/// is shown as it is.
void initLocalization(const char* path, const char* language);

/// The text in the player's language. A key that the table lacks comes back as "::key::" and sets `missing`; that text
/// lasts until the next missing key.
const char* localize(const char* key, bool* missing = nullptr);
bool isLocalized(const char* key);

enum FromFLOCHint
{
    FromFLOC, // the text needs no look-up
};

/// A text that is ready to be shown. Made from a key, it is translated.
class cLocalizedString
{
public:
    cLocalizedString(const char* key) : mText(localize(key)) {}
    cLocalizedString(const char* text, FromFLOCHint) : mText(text) {}

    const char* c_str() const { return mText.c_str(); }
    operator const std::string&() const { return mText; }

private:
    std::string mText;
};

/// Formats a text that is not looked up, such as a number. At most 4095 characters.
cLocalizedString LocalizedStringPrintf(const char* format, ...) __attribute__((format(printf, 1, 2)));

} // namespace Zelk
