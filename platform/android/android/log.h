#pragma once

// Stand-in for the platform's log on machines that are no phone: messages go to the standard error stream.

#ifdef __cplusplus
extern "C"
{
#endif

    enum android_LogPriority
    {
        ANDROID_LOG_DEBUG = 3,
        ANDROID_LOG_INFO = 4,
    };

    int __android_log_write(int priority, const char* tag, const char* text);
    int __android_log_print(int priority, const char* tag, const char* format, ...)
        __attribute__((format(printf, 3, 4)));

#ifdef __cplusplus
}
#endif
