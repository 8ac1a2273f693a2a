#include "platform/jni/JniBridge.h"

#include <gtest/gtest.h>

#include <thread>

/// With a real virtual machine, and Java's own classes to talk to.
class JniBridge : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        JavaVMOption options[] = {{const_cast<char*>("-Xcheck:jni"), nullptr}};
        JavaVMInitArgs arguments{JNI_VERSION_1_4, std::size(options), options, false};
        JavaVM* vm = nullptr;
        JNIEnv* env = nullptr;
        ASSERT_EQ(JNI_CreateJavaVM(&vm, reinterpret_cast<void**>(&env), &arguments), JNI_OK);
        setJavaVM(vm);
    }
};

TEST_F(JniBridge, TextsCrossAndComeBack)
{
    static const struct
    {
        const char* sent;
        const char* back;
    } cases[] = {
        {"", ""},
        {"Ätsch, 100 €", "Ätsch, 100 €"},
        {"\U0001F9DF and \U0001F697", "\U0001F9DF and \U0001F697"}, // a zombie and a car, outside the basic plane
        {"cut \xF0\x9F\xA7", "cut \uFFFD\uFFFD\uFFFD"},
        {"\xC0\xAF \xED\xA0\x80 \xF8", "\uFFFD\uFFFD \uFFFD\uFFFD\uFFFD \uFFFD"}, // overlong, half a pair, no start
    };
    for (const auto& [sent, back] : cases)
    {
        const jstring text = toJavaString(sent);
        EXPECT_EQ(fromJavaString(text), back);
        getJNIEnv()->DeleteLocalRef(text);
    }
    EXPECT_EQ(toJavaString(nullptr), nullptr);
}

TEST_F(JniBridge, StaticCallsAnswerOrFallBack)
{
    cJavaStatic parseInt("java/lang/Integer", "parseInt", "(Ljava/lang/String;I)I");
    EXPECT_EQ(parseInt.callInt(-1, "ff", 16), 255);
    EXPECT_EQ(parseInt.callInt(-1, "no number", 16), -1); // Java throws

    cJavaStatic sum("java/lang/Float", "sum", "(FF)F");
    EXPECT_EQ(sum.callFloat(0.0f, 1.5f, 2.0f), 3.5f);
    EXPECT_EQ(cJavaStatic("java/lang/Float", "sum", "(F)F").callFloat(-1.0f, 1.5f), -1.0f);
    EXPECT_TRUE(cJavaStatic("no/such/Class", "isAnything", "()Z").callBool(true));

    cJavaStatic toHexString("java/lang/Long", "toHexString", "(J)Ljava/lang/String;");
    EXPECT_EQ(toHexString.callString(jlong(1) << 40), "10000000000");
}

TEST_F(JniBridge, AnInstanceIsBoundAndCalled)
{
    cJavaInstance calendar;
    EXPECT_FALSE(calendar.bind("java/util/Optional")); // has no getInstance
    EXPECT_FALSE(calendar.callBool(calendar.getMethod("isPresent", "()Z")));

    ASSERT_TRUE(calendar.bind("java/util/Calendar"));
    calendar.callVoid(calendar.getMethod("setLenient", "(Z)V"), false);
    EXPECT_FALSE(calendar.callBool(calendar.getMethod("isLenient", "()Z")));

    std::string type = "as it was";
    EXPECT_FALSE(calendar.callString(nullptr, type));
    EXPECT_EQ(type, "as it was");
    EXPECT_TRUE(calendar.callString(calendar.getMethod("getCalendarType", "()Ljava/lang/String;"), type));
    EXPECT_EQ(type, "gregory");
}

TEST_F(JniBridge, NativeThreadsMayCallAndEnd)
{
    int answer = 0;
    std::thread([&answer] {
        answer = cJavaStatic("java/lang/Integer", "parseInt", "(Ljava/lang/String;)I").callInt(-1, "42");
    }).join();
    EXPECT_EQ(answer, 42);
}
