#pragma once

#include "tests/support/Phone.h"

/// The tests' phone with the native part of its shell, so that Java finds all that it calls.
struct cBenchPhone : cPhone
{
    cBenchPhone()
    {
        cJavaStatic("com/wreckhaven/shell/Main", "loadLibrary", "(Ljava/lang/String;)V")
            .callVoid("libwreckhaven_shell.so");
    }
};
