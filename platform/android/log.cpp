/*
 * Writes each message as one line with a priority letter and tag; formatted messages are expanded
 * first.
 */
#include <android/log.h>

#include <cstdarg>
#include <cstdio>

int __android_log_write(int priority, const char* tag, const char* text)
{
    return std::fprintf(stderr, "%c/%s: %s\n", priority == ANDROID_LOG_DEBUG ? 'D' : 'I', tag, text);
}

int __android_log_print(int priority, const char* tag, const char* format, ...)
{
    // Longer messages are cut to 1023 characters.
    char text[1024];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    return __android_log_write(priority, tag, text);
}
