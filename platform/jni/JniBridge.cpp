/*
 * Lets the engine call Java without handling JNI's references, text encodings and exceptions
 * itself. All of it rests on getJNIEnv, which needs setJavaVM first and attaches threads that the
 * virtual machine does not know yet. cJavaStatic finds its method at the first call, while
 * cJavaInstance must be bound before its methods can be looked up and called. Exceptions are
 * cleared right after the call that may throw, because most JNI functions must not be called while
 * one is pending.
 */
#include "platform/jni/JniBridge.h"

#include <android/log.h>

namespace
{

constexpr jint JNI_VERSION = JNI_VERSION_1_4;
constexpr char32_t REPLACEMENT = 0xFFFD; // stands for whatever is no valid text

// While this is null, getJNIEnv gives null and lookups find nothing, so calls end in their
// fallbacks.
JavaVM* gJavaVM = nullptr;

void logDebug(const char* text)
{
    __android_log_write(ANDROID_LOG_DEBUG, "game", text);
}

/// A thread that the bridge attached has to leave the virtual machine before it ends.
struct sThreadAttachment
{
    // Set only for threads that getJNIEnv attached. A thread that Java started must not be
    // detached here.
    bool attached = false;

    ~sThreadAttachment()
    {
        if (attached)
            gJavaVM->DetachCurrentThread();
    }
};
thread_local sThreadAttachment gAttachment;

/// Reads one character and moves on. An invalid byte counts as one character.
char32_t readUtf8(const char*& text)
{
    const auto byte = [&text](int index) { return static_cast<unsigned char>(text[index]); };
    const unsigned char first = byte(0);
    // The first byte tells the length. 0 marks a byte from 0x80 to 0xBF, which can only continue a
    // character.
    const int length = first < 0x80 ? 1 : first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : first >= 0xC0 ? 2 : 0;
    if (length == 1)
    {
        text++;
        return first;
    }

    // The mask drops the length bits. For E2 82 AC it leaves 2; the loop makes that 0x82 and then
    // 0x20AC.
    char32_t character = first & (0x7F >> length);
    int read = 1;
    // The closing zero is no continuation byte, so a character cut off at the end of the text
    // stops the loop there.
    while (read < length && (byte(read) & 0xC0) == 0x80)
        character = character << 6 | (byte(read++) & 0x3F);

    // Indexed by length. It refuses characters written longer than necessary, such as C0 80, which
    // would be a zero in two bytes.
    constexpr char32_t SMALLEST[] = {0, 0, 0x80, 0x800, 0x10000}; // what needs this length
    const bool surrogate = character >= 0xD800 && character < 0xE000;
    if (length == 0 || read < length || character < SMALLEST[length] || character > 0x10FFFF || surrogate)
    {
        // Only one byte is skipped, so that good text after a broken start survives: E2 41 gives a
        // replacement and then an A.
        text++;
        return REPLACEMENT;
    }
    text += length;
    return character;
}

// The reverse of readUtf8: 0x20AC becomes E2 82 AC. Surrogates and values above 0x10FFFF are not
// checked here; the caller has to replace them before.
void appendUtf8(std::string& text, char32_t character)
{
    const auto append = [&text](char32_t bits) { text += static_cast<char>(bits); };
    if (character < 0x80)
        return append(character);
    if (character < 0x800)
    {
        append(0xC0 | character >> 6);
    }
    else
    {
        if (character < 0x10000)
        {
            append(0xE0 | character >> 12);
        }
        else
        {
            append(0xF0 | character >> 18);
            append(0x80 | (character >> 12 & 0x3F));
        }
        append(0x80 | (character >> 6 & 0x3F));
    }
    append(0x80 | (character & 0x3F));
}

/// Arguments in the form that JNI reads.
class cJavaValues
{
public:
    explicit cJavaValues(tJavaArguments arguments)
    {
        mValues.reserve(arguments.size());
        for (const cJavaArgument& argument : arguments)
            mValues.push_back(argument.getValue());
    }

    // The pointer is good only as long as this object. Callers pass a temporary, which lives until
    // the Java call has returned.
    operator const jvalue*() const { return mValues.data(); }

private:
    std::vector<jvalue> mValues;
};

/// Calls a method of a class or an object. The answer is the fallback when there is none, or when Java throws.
template <class Answer, class Target>
Answer call(Answer (JNIEnv::*function)(Target, jmethodID, const jvalue*), Target target, jmethodID method,
            tJavaArguments arguments, Answer fallback)
{
    // Before setJavaVM no lookup succeeds, so this also keeps a null environment from being used
    // below.
    if (!target || !method)
        return fallback;
    const Answer answer = (getJNIEnv()->*function)(target, method, cJavaValues(arguments));
    // After an exception the returned value means nothing, so it is dropped.
    return clearJavaException() ? fallback : answer;
}

/// The text of a local reference, which ends here. Null gives an empty text.
std::string takeJavaString(jobject text)
{
    if (!text)
        return {};
    const std::string result = fromJavaString(static_cast<jstring>(text));
    getJNIEnv()->DeleteLocalRef(text);
    return result;
}

/// A class that outlives the native call it was found in. Null when it does not exist.
jclass findGlobalClass(JNIEnv* env, const char* classPath)
{
    // On a thread that native code attached, Android's FindClass sees only the system's classes.
    // The application's own have to be found first on a thread that came from Java.
    const jclass found = env->FindClass(classPath);
    if (!found)
    {
        env->ExceptionClear(); // not every device has every service, so this is no news
        return nullptr;
    }
    const auto global = static_cast<jclass>(env->NewGlobalRef(found));
    env->DeleteLocalRef(found);
    return global;
}

} // namespace

void setJavaVM(JavaVM* vm)
{
    gJavaVM = vm;
}

JNIEnv* getJNIEnv()
{
    if (!gJavaVM)
        return nullptr;

    JNIEnv* env = nullptr;
    // GetEnv only looks and never attaches. JNI_EDETACHED is the one failure that attaching can
    // cure.
    const jint result = gJavaVM->GetEnv(reinterpret_cast<void**>(&env), JNI_VERSION);
    if (result == JNI_OK)
        return env;
    if (result != JNI_EDETACHED)
    {
        logDebug("Failed to get the environment using GetEnv()");
        return nullptr;
    }

    // As a daemon, so that the virtual machine does not wait for the engine's workers when it ends.
#ifdef __ANDROID__
    const jint attached = gJavaVM->AttachCurrentThreadAsDaemon(&env, nullptr);
#else
    // Desktop headers declare this parameter as void**, Android's as JNIEnv**.
    const jint attached = gJavaVM->AttachCurrentThreadAsDaemon(reinterpret_cast<void**>(&env), nullptr);
#endif
    if (attached != JNI_OK)
    {
        logDebug("Failed to get the environment using AttachCurrentThread()");
        return nullptr;
    }
    // From here on the thread's own gAttachment detaches it when the thread ends.
    gAttachment.attached = true;
    return env;
}

jstring toJavaString(const char* utf8)
{
    JNIEnv* env = getJNIEnv();
    if (!env || !utf8)
        return nullptr;

    // Converted by hand to UTF-16, because NewStringUTF expects Java's modified UTF-8, which
    // writes characters from 0x10000 up differently.
    std::u16string text;
    while (*utf8)
    {
        const char32_t character = readUtf8(utf8);
        if (character >= 0x10000)
        {
            // 0x1F600 less 0x10000 is 0xF600; its upper ten bits give D83D and its lower ten DE00.
            // The second line can skip the subtraction, which does not touch the lower ten bits.
            text += static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
            text += static_cast<char16_t>(0xDC00 + (character & 0x3FF));
        }
        else
        {
            text += static_cast<char16_t>(character);
        }
    }
    // The result is a local reference, which the caller has to release.
    const jstring result = env->NewString(reinterpret_cast<const jchar*>(text.data()), static_cast<jsize>(text.size()));
    return clearJavaException() ? nullptr : result;
}

std::string fromJavaString(jstring text)
{
    JNIEnv* env = getJNIEnv();
    if (!env || !text)
        return {};

    std::u16string units(env->GetStringLength(text), u'\0');
    env->GetStringRegion(text, 0, static_cast<jsize>(units.size()), reinterpret_cast<jchar*>(units.data()));

    const auto isHigh = [](char16_t unit) { return (unit & 0xFC00) == 0xD800; };
    const auto isLow = [](char16_t unit) { return (unit & 0xFC00) == 0xDC00; };
    std::string utf8;
    for (size_t i = 0; i < units.size(); i++)
    {
        char32_t character = units[i];
        // A proper pair becomes one character, and ++i consumes its second half: D83D DE00 gives
        // 0x1F600. Half a pair on its own cannot be written in UTF-8 and is replaced.
        if (isHigh(units[i]) && i + 1 < units.size() && isLow(units[i + 1]))
            character = 0x10000 + ((character & 0x3FF) << 10) + (units[++i] & 0x3FF);
        else if (isHigh(units[i]) || isLow(units[i]))
            character = REPLACEMENT;
        appendUtf8(utf8, character);
    }
    return utf8;
}

jbyteArray toJavaBytes(std::string_view bytes)
{
    JNIEnv* env = getJNIEnv();
    if (!env)
        return nullptr;
    const jbyteArray array = env->NewByteArray(static_cast<jsize>(bytes.size()));
    // Java throws when it has no memory for the array; the caller then gets null.
    if (clearJavaException())
        return nullptr;
    env->SetByteArrayRegion(array, 0, static_cast<jsize>(bytes.size()), reinterpret_cast<const jbyte*>(bytes.data()));
    return array;
}

std::string fromJavaBytes(jbyteArray bytes)
{
    JNIEnv* env = getJNIEnv();
    if (!env || !bytes)
        return {};
    std::string copy(env->GetArrayLength(bytes), '\0');
    env->GetByteArrayRegion(bytes, 0, static_cast<jsize>(copy.size()), reinterpret_cast<jbyte*>(copy.data()));
    return copy;
}

bool clearJavaException()
{
    // Without an environment there can be no exception to clear, so the answer is false.
    JNIEnv* env = getJNIEnv();
    if (!env || !env->ExceptionCheck())
        return false;
    env->ExceptionDescribe();
    env->ExceptionClear(); // a phone's machine leaves it pending after the description
    return true;
}

cJavaArgument::~cJavaArgument()
{
    // A local reference belongs to the thread that made it, so an argument has to be destroyed on
    // the thread that created it.
    if (mLocal)
        getJNIEnv()->DeleteLocalRef(mLocal);
}

void cJavaStatic::find()
{
    JNIEnv* env = getJNIEnv();
    // The environment is checked before the search is marked as done, so a call that comes before
    // setJavaVM does not use up the only search.
    if (!env || mSearched)
        return;
    mSearched = true;
    mClass = findGlobalClass(env, mClassPath);
    if (mClass)
        mId = env->GetStaticMethodID(mClass, mMethod, mSignature);
    // A missing method throws and leaves mId null. Later calls then go straight to their fallback
    // without searching again.
    clearJavaException();
}

void cJavaStatic::invokeVoid(tJavaArguments arguments)
{
    find();
    if (!mId)
        return;
    getJNIEnv()->CallStaticVoidMethodA(mClass, mId, cJavaValues(arguments));
    clearJavaException();
}

bool cJavaStatic::invokeBool(bool fallback, tJavaArguments arguments)
{
    find();
    // The fallback is converted so that it has the same type as JNI's answer, as the template
    // requires.
    return call(&JNIEnv::CallStaticBooleanMethodA, mClass, mId, arguments, jboolean(fallback));
}

int cJavaStatic::invokeInt(int fallback, tJavaArguments arguments)
{
    find();
    return call(&JNIEnv::CallStaticIntMethodA, mClass, mId, arguments, fallback);
}

float cJavaStatic::invokeFloat(float fallback, tJavaArguments arguments)
{
    find();
    return call(&JNIEnv::CallStaticFloatMethodA, mClass, mId, arguments, fallback);
}

std::string cJavaStatic::invokeString(tJavaArguments arguments)
{
    find();
    // The null fallback becomes an empty text, so a caller cannot tell a failure from an empty
    // answer.
    return takeJavaString(call(&JNIEnv::CallStaticObjectMethodA, mClass, mId, arguments, jobject()));
}

bool cJavaInstance::bind(const char* classPath)
{
    JNIEnv* env = getJNIEnv();
    if (!env)
        return false;
    mClass = findGlobalClass(env, classPath);
    if (!mClass)
        return false;

    // For com/utils/SystemText this is ()Lcom/utils/SystemText; so getInstance must be declared to
    // return exactly its own class.
    const std::string signature = std::string("()L") + classPath + ";";
    const jmethodID getInstance = env->GetStaticMethodID(mClass, "getInstance", signature.c_str());
    if (clearJavaException())
        return false;
    const jobject instance = env->CallStaticObjectMethod(mClass, getInstance);
    // After a failure here the class stays set but the object is null, and the invoke methods do
    // nothing or give their defaults.
    if (clearJavaException() || !instance)
        return false;
    mObject = env->NewGlobalRef(instance);
    env->DeleteLocalRef(instance);
    return true;
}

bool cJavaInstance::registerNatives(const JNINativeMethod* methods, int count)
{
    JNIEnv* env = getJNIEnv();
    if (!env || !mClass)
        return false;
    const jint result = env->RegisterNatives(mClass, methods, count);
    // The exception is cleared first, so none stays pending whatever the result was.
    return !clearJavaException() && result == JNI_OK;
}

jmethodID cJavaInstance::getMethod(const char* name, const char* signature)
{
    JNIEnv* env = getJNIEnv();
    if (!env || !mClass)
        return nullptr;
    const jmethodID method = env->GetMethodID(mClass, name, signature);
    return clearJavaException() ? nullptr : method;
}

bool cJavaInstance::invokeVoid(jmethodID method, tJavaArguments arguments)
{
    if (!mObject || !method)
        return false;
    getJNIEnv()->CallVoidMethodA(mObject, method, cJavaValues(arguments));
    // True only when the method ran and threw nothing; a missing object or method gives false
    // above.
    return !clearJavaException();
}

bool cJavaInstance::invokeBool(jmethodID method, tJavaArguments arguments)
{
    return call(&JNIEnv::CallBooleanMethodA, mObject, method, arguments, jboolean());
}

int cJavaInstance::invokeInt(jmethodID method, tJavaArguments arguments)
{
    return call(&JNIEnv::CallIntMethodA, mObject, method, arguments, jint());
}

jobject cJavaInstance::invokeObject(jmethodID method, tJavaArguments arguments)
{
    // The answer is a local reference that now belongs to the caller. Threads that do not return
    // to Java would otherwise collect them.
    return call(&JNIEnv::CallObjectMethodA, mObject, method, arguments, jobject());
}

bool cJavaInstance::invokeString(jmethodID method, std::string& answer, tJavaArguments arguments)
{
    const jobject text = invokeObject(method, arguments);
    // On null the caller's string keeps its old content. takeJavaString ends the reference, so
    // afterwards the pointer is only compared with null.
    if (text)
        answer = takeJavaString(text);
    return text;
}
