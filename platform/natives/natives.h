#pragma once

#include "platform/jni/JniBridge.h"

// Names of the functions that Java finds for the `native` methods of the shell's classes.
#define SHELL_NATIVE(result, javaClass, method)                                                                        \
    extern "C" JNIEXPORT result JNICALL Java_com_wreckhaven_shell_##javaClass##_##method
