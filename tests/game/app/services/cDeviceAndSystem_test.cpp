#include "game/app/services/cDeviceAndSystem.h"

#include "tests/support/Phone.h"

#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

/// The desktop's answers, from a real virtual machine.
class cDeviceAndSystemTest : public testing::Test
{
protected:
    /// Moves the device to another country.
    static void travel(const char* language)
    {
        JNIEnv* env = getJNIEnv();
        const jclass locale = env->FindClass("java/util/Locale");
        const jmethodID find =
            env->GetStaticMethodID(locale, "forLanguageTag", "(Ljava/lang/String;)Ljava/util/Locale;");
        const jobject found = env->CallStaticObjectMethod(locale, find, toJavaString(language));
        // JNI allows few calls while an exception is pending, so it is cleared before the next
        // one.
        clearJavaException();
        cJavaStatic("java/util/Locale", "setDefault", "(Ljava/util/Locale;)V").callVoid(found);
    }

    cPhone mPhone;
    cDeviceAndSystem mDevice;
};

TEST_F(cDeviceAndSystemTest, TheFirstCountryHoldsForTheRun)
{
    mPhone.set("country", "host");
    // "und" names no country, so the answer is null and is not kept. DE is the first real answer
    // and outlasts the move to France.
    travel("und");
    EXPECT_EQ(mDevice.getCountryCode(), nullptr);
    travel("de-DE");
    EXPECT_STREQ(mDevice.getCountryCode(), "DE");
    travel("fr-FR");
    EXPECT_STREQ(mDevice.getCountryCode(), "DE");
}

TEST_F(cDeviceAndSystemTest, PagesOpenInTheBrowserAndNothingElseDoes)
{
    // A browser that says much, then writes down what it was asked for.
    const std::filesystem::path folder = testing::TempDir() + "browser_" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    // The script writes 300000 bytes first, more than a Linux pipe holds by default, so it would
    // hang if its output went to a pipe nobody read. Streaming a path puts it in quotes, which the
    // shell needs if it has spaces.
    std::ofstream(folder / "xdg-open") << "#!/bin/sh\n/usr/bin/head -c 300000 /dev/zero\necho \"$@\" >"
                                       << folder / "asked"
                                       << "\n";
    std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
    const std::string path = std::getenv("PATH");
    // The folder replaces the whole PATH, so no real browser can start; this is why the script
    // calls head by its full path.
    setenv("PATH", folder.c_str(), true); // Java looks at it once

    EXPECT_FALSE(mDevice.openURL("https://example.org/unasked"));
    mPhone.set("browser", "on");
    EXPECT_FALSE(mDevice.openURL("file:///etc/passwd"));
    EXPECT_TRUE(mDevice.openURL("https://example.org/?a=1&b=$(id)"));
    std::string asked;
    // The script runs on its own, so its file is awaited for up to 500 * 10 ms, about five
    // seconds.
    for (int tries = 0; tries < 500 && asked.empty(); tries++)
    {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        std::getline(std::ifstream(folder / "asked"), asked);
    }
    EXPECT_EQ(asked, "https://example.org/?a=1&b=$(id)");

    std::filesystem::remove(folder / "xdg-open");
    EXPECT_FALSE(mDevice.openURL("https://example.org/"));
    setenv("PATH", path.c_str(), true);
    std::filesystem::remove_all(folder);
}
