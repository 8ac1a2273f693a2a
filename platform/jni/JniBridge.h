#pragma once

#include <jni.h>

#include <string>

/// The way from native code to Java. Every failed lookup or call clears the Java exception it left, so that the
/// caller gets a neutral answer and the virtual machine stays usable.

void setJavaVM(JavaVM* vm); // once, from JNI_OnLoad

/// The calling thread's environment; a native thread is attached first. Null only without a virtual machine.
JNIEnv* getJNIEnv();

/// Texts cross as UTF-16, because JNI's own "UTF" calls are wrong for characters outside the basic plane.
/// The result is a local reference; a null text gives null.
jstring toJavaString(const char* utf8);
std::string fromJavaString(jstring text); // null gives an empty text

/// Clears a pending Java exception, after writing it to the log. True when there was one.
bool clearJavaException();

/// A static Java method, looked up on first use.
class cJavaStatic
{
public:
    constexpr cJavaStatic(const char* classPath, const char* method, const char* signature) :
        mClassPath(classPath), mMethod(method), mSignature(signature)
    {
    }

    // Without the method these do nothing and answer the fallback.
    void callVoid(...);
    bool callBool(bool fallback, ...);
    int callInt(int fallback, ...);
    float callFloat(float fallback, ...);
    std::string callString(...);

private:
    bool find();

    const char* mClassPath;
    const char* mMethod;
    const char* mSignature;
    jclass mClass = nullptr; // a global reference: FindClass fails later on threads that Java did not start
    jmethodID mId = nullptr;
    bool mSearched = false;
};

/// The single instance of a Java service class (its static "getInstance") and calls on it.
class cJavaInstance
{
public:
    /// False when the class, or its instance, is missing; every call then answers its neutral value.
    bool bind(const char* classPath);

    /// Connects the class's native methods.
    bool registerNatives(const JNINativeMethod* methods, int count);

    /// Null when the method is missing. The calls below accept that.
    jmethodID getMethod(const char* name, const char* signature);

    void callVoid(jmethodID method, ...);
    bool callBool(jmethodID method, ...);           // false on failure
    jobject callObject(jmethodID method, ...);      // a local reference, or null
    bool callString(jmethodID method, std::string& answer, ...); // false when Java answered null

    explicit operator bool() const { return mObject; }

private:
    jclass mClass = nullptr;   // global references
    jobject mObject = nullptr;
};
