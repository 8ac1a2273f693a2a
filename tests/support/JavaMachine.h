#pragma once

#include "platform/jni/JniBridge.h"

#include <gtest/gtest.h>

/// A real virtual machine with the shell's classes. A process can have only one, so all its tests share it.
inline void startJavaMachine()
{
    static JavaVM* vm = nullptr;
    if (vm)
        return;
    JavaVMOption classPath = {const_cast<char*>("-Djava.class.path=java"), nullptr};
    JavaVMInitArgs arguments{JNI_VERSION_1_4, 1, &classPath, false};
    JNIEnv* env = nullptr;
    ASSERT_EQ(JNI_CreateJavaVM(&vm, reinterpret_cast<void**>(&env), &arguments), JNI_OK);
    setJavaVM(vm);
}

/// Where the game keeps what it saves.
inline void useSaveFolder(const std::string& folder)
{
    JNIEnv* env = getJNIEnv();
    const jclass file = env->FindClass("java/io/File");
    const jobject object =
        env->NewObject(file, env->GetMethodID(file, "<init>", "(Ljava/lang/String;)V"), toJavaString(folder.c_str()));
    const jobject path = env->CallObjectMethod(object, env->GetMethodID(file, "toPath", "()Ljava/nio/file/Path;"));
    cJavaStatic("com/utils/FileHelper", "useFolder", "(Ljava/nio/file/Path;)V").callVoid(path);
}
