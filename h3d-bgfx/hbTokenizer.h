#pragma once

#include <string>

namespace h3dBgfx
{

/// Reader behind every text format of the renderer. The formats share one set of delimiters; each delimiter is a token
/// of its own, and a quoted text is one token, without its quotes. Letter case never matters to the checks.
///
///     Tokenizer tokens(text);
///     while (!tokens.atEnd())
///         if (tokens.checkSetting("scale"))
///             scale = tokens.getFloat(1.0f);
///
/// The text must be zero-terminated and outlive the tokenizer. Reading past its end yields empty tokens.
class Tokenizer
{
public:
    explicit Tokenizer(const char* text, const char* delimiters = " \t\n\r{}()[]<>=,;|");

    const char* current() const { return mToken; }
    bool atEnd() const { return mAtEnd; }
    int line() const { return mLine; } // of the current token, counted from 1

    void getNextToken();

    /// Whether the current token is this word. A match is consumed, unless the caller only wants to peek.
    bool checkToken(const char* word, bool peekOnly = false);
    /// The same for a word that a value follows; consumes the "=" between them, too.
    bool checkSetting(const char* word);
    /// The index of the first matching word of a list that ends with a null pointer, or -1.
    int checkTokens(const char* const* words);

    /// Looks the current token up in pairs of words and what they stand for. A match is consumed.
    template <class Table, class Value>
    bool checkWord(const Table& words, Value& value)
    {
        for (const auto& [word, meaning] : words)
        {
            if (checkToken(word))
            {
                value = meaning;
                return true;
            }
        }
        return false;
    }

    /// The getters consume the current token and return it. One that holds a character which its kind does not allow
    /// stays where it is, and the answer is the default; only `getIdentifier` moves on all the same. A returned text
    /// lives until the next getter is called.
    const char* getToken(const char* allowedCharacters = nullptr);
    const char* getIdentifier(const char* defaultText = "");
    int getInt(int defaultValue = 0);
    float getFloat(float defaultValue = 0.0f);
    bool getBool(bool defaultValue = false);

private:
    static constexpr int MAX_LENGTH = 127; // longer tokens are cut

    char mToken[MAX_LENGTH + 1];
    char mPrevious[MAX_LENGTH + 1];
    const char* mCursor; // behind the current token
    const char* mDelimiters;
    int mLine = 1;
    bool mAtEnd = false; // tells the end from an empty quoted text
};

/// Replaces comments by spaces. The line breaks inside a block comment go with it. False when a block comment is open
/// at the end of the text.
bool removeComments(char* text);

/// Evaluates #define, #undef, #if, #ifdef, #ifndef, #elif, #else and #endif, and replaces these lines and all that they
/// switch off by spaces, so that nothing moves. A definition with a value is meant for the shader compiler and stays.
/// Conditions know `defined(NAME)`, numbers, `!`, `&&`, `||` and parentheses. On failure `error` says why.
bool preprocess(char* text, std::string& error);

} // namespace h3dBgfx
