#include "platform/jni/JniBridge.h"

#include <android/log.h>

#include <clocale>

extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* vm, void*)
{
    __android_log_write(ANDROID_LOG_DEBUG, "game", "JNI_OnLoad");
    setJavaVM(vm);
    std::setlocale(LC_NUMERIC, "C"); // the virtual machine took the user's, whose comma would break every data file
    return JNI_VERSION_1_4;
}
