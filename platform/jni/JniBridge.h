#pragma once

#include <jni.h>

#include <initializer_list>
#include <string>
#include <string_view>

/// The way from native code to Java. Every failed lookup or call clears the Java exception it left, so that the
/// caller gets a neutral answer and the virtual machine stays usable.

void setJavaVM(JavaVM* vm); // once, from JNI_OnLoad

/// The calling thread's environment; a native thread is attached first. Null only without a virtual machine.
JNIEnv* getJNIEnv();

/// Texts cross as UTF-16, because JNI's own "UTF" calls are wrong for characters outside the basic plane.
/// The result is a local reference; a null text gives null.
jstring toJavaString(const char* utf8);
std::string fromJavaString(jstring text); // null gives an empty text

/// The same for bytes.
jbyteArray toJavaBytes(std::string_view bytes);
std::string fromJavaBytes(jbyteArray bytes);

/// Marks an argument as bytes, which Java gets as an array.
struct sJavaBytes
{
    std::string_view bytes;
};

/// Clears a pending Java exception, after writing it to the log. True when there was one.
bool clearJavaException();

/// One argument of a call to Java, with exactly the type that the method's signature names.
/// A text or bytes become a Java object that lives as long as the call.
class cJavaArgument
{
public:
    cJavaArgument(bool value) { mValue.z = value; }
    cJavaArgument(jint value) { mValue.i = value; }
    cJavaArgument(jlong value) { mValue.j = value; }
    cJavaArgument(jfloat value) { mValue.f = value; }
    cJavaArgument(jdouble value) { mValue.d = value; }
    cJavaArgument(jobject value) { mValue.l = value; }
    cJavaArgument(const char* utf8) : mLocal(toJavaString(utf8)) { mValue.l = mLocal; }
    cJavaArgument(sJavaBytes value) : mLocal(toJavaBytes(value.bytes)) { mValue.l = mLocal; }
    ~cJavaArgument();

    cJavaArgument(const cJavaArgument&) = delete;
    cJavaArgument& operator=(const cJavaArgument&) = delete;

    const jvalue& getValue() const { return mValue; }

private:
    jvalue mValue{};
    jobject mLocal = nullptr; // ours to release
};

using tJavaArguments = std::initializer_list<cJavaArgument>;

/// A static Java method, looked up on first use: `showWindow.callVoid("Title", 3)`.
class cJavaStatic
{
public:
    constexpr cJavaStatic(const char* classPath, const char* method, const char* signature)
        : mClassPath(classPath), mMethod(method), mSignature(signature)
    {}

    // Without the method these do nothing and answer the fallback.
    void callVoid(const auto&... arguments) { invokeVoid({arguments...}); }
    bool callBool(bool fallback, const auto&... arguments) { return invokeBool(fallback, {arguments...}); }
    int callInt(int fallback, const auto&... arguments) { return invokeInt(fallback, {arguments...}); }
    float callFloat(float fallback, const auto&... arguments) { return invokeFloat(fallback, {arguments...}); }
    std::string callString(const auto&... arguments) { return invokeString({arguments...}); }

private:
    void invokeVoid(tJavaArguments arguments);
    bool invokeBool(bool fallback, tJavaArguments arguments);
    int invokeInt(int fallback, tJavaArguments arguments);
    float invokeFloat(float fallback, tJavaArguments arguments);
    std::string invokeString(tJavaArguments arguments);

    void find();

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
    bool registerNative(const char* name, const char* signature, auto* function)
    {
        const JNINativeMethod method = {const_cast<char*>(name), const_cast<char*>(signature),
                                        reinterpret_cast<void*>(function)};
        return registerNatives(&method, 1);
    }

    /// Null when the method is missing. The calls below accept that.
    jmethodID getMethod(const char* name, const char* signature);

    // False on failure.
    bool callVoid(jmethodID method, const auto&... arguments) { return invokeVoid(method, {arguments...}); }
    bool callBool(jmethodID method, const auto&... arguments) { return invokeBool(method, {arguments...}); }

    /// 0 on failure.
    int callInt(jmethodID method, const auto&... arguments) { return invokeInt(method, {arguments...}); }

    /// A local reference, or null.
    jobject callObject(jmethodID method, const auto&... arguments) { return invokeObject(method, {arguments...}); }

    /// False when Java answered null; the text then stays as it was.
    bool callString(jmethodID method, std::string& answer, const auto&... arguments)
    {
        return invokeString(method, answer, {arguments...});
    }

    explicit operator bool() const { return mObject; }

private:
    bool invokeVoid(jmethodID method, tJavaArguments arguments);
    bool invokeBool(jmethodID method, tJavaArguments arguments);
    int invokeInt(jmethodID method, tJavaArguments arguments);
    jobject invokeObject(jmethodID method, tJavaArguments arguments);
    bool invokeString(jmethodID method, std::string& answer, tJavaArguments arguments);

    jclass mClass = nullptr; // global references
    jobject mObject = nullptr;
};
