/*
 * Checks in real processes that settings survive damage, failing writes and a sudden kill. start()
 * forks a session that creates a Java virtual machine, hands it the test's folder and runs the
 * given function on a fresh cConfig; play() waits for it and turns the exit code into a result.
 * What one session leaves to the next are the files in mFolder. A failed EXPECT in a session would
 * not reach the test, so the functions return a bool.
 */
#include "engine/io/cConfig.h"
#include "engine/io/cFileManager.h"
#include "platform/android/asset_root.h"
#include "platform/jni/JniBridge.h"

#include <gtest/gtest.h>

#include <sys/resource.h>
#include <sys/wait.h>

#include <csignal>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <functional>

using namespace Zelk;

namespace
{

/// Saved data that outlives processes: every session is one of its own, with a real virtual machine.
class cConfigInJava : public testing::Test
{
protected:
    /// Starts a session and returns at once.
    pid_t start(const std::function<bool(cConfig&)>& play)
    {
        std::filesystem::create_directories(mFolder);
        // The fork comes before the virtual machine, since a child keeps just the thread that
        // called fork(). The parent returns with the process number; the child does not get past
        // the _exit() calls below.
        const pid_t session = fork();
        if (session != 0)
            return session;

        JavaVMOption classPath = {const_cast<char*>("-Djava.class.path=java"), nullptr};
        JavaVMInitArgs arguments{JNI_VERSION_1_4, 1, &classPath, false};
        JavaVM* vm = nullptr;
        JNIEnv* env = nullptr;
        if (JNI_CreateJavaVM(&vm, reinterpret_cast<void**>(&env), &arguments) != JNI_OK)
            _exit(2);
        setJavaVM(vm);
        const jclass file = env->FindClass("java/io/File");
        const jobject folder = env->NewObject(file, env->GetMethodID(file, "<init>", "(Ljava/lang/String;)V"),
                                              toJavaString(mFolder.c_str()));
        const jobject path = env->CallObjectMethod(folder, env->GetMethodID(file, "toPath", "()Ljava/nio/file/Path;"));
        cJavaStatic("com/utils/FileHelper", "useFolder", "(Ljava/nio/file/Path;)V").callVoid(path);

        cFileManager files;
        cConfig config("config.dat", "salt");
        // _exit() runs no destructors and no exit handlers, so the session neither deletes the
        // folder nor prints buffered output of gtest a second time.
        _exit(play(config) ? 0 : 1);
    }

    /// Whether the session ended well.
    bool play(const std::function<bool(cConfig&)>& play)
    {
        int status = 0;
        waitpid(start(play), &status, 0);
        return WIFEXITED(status) && WEXITSTATUS(status) == 0;
    }

    ~cConfigInJava() override { std::filesystem::remove_all(mFolder); }

    // The number is that of the parent, taken before the fork, so the sessions of one test meet in
    // the same folder.
    const std::string mFolder = testing::TempDir() + "settings_" + std::to_string(getpid()) + "/";
};

void setAll(cConfig& config, int value)
{
    config.setInt("int", value);
    config.setFloat("float", static_cast<float>(value) / 2);
    config.setString("string", std::to_string(value).c_str());
    config.setBlob("blob", &value, sizeof value);
}

/// The number that all four types agree on, or -1.
int getAll(const cConfig& config)
{
    const int value = config.getInt("int", -1);
    const char* text = "";
    const void* data = "";
    uint32_t size = 0;
    // With nothing stored, value is -1 and the float's fallback of -1 differs from the expected
    // -0.5, so the result is -1. The sizes are compared before memcmp() reads that many bytes.
    const bool same = config.getFloat("float", -1.0f) == static_cast<float>(value) / 2 &&
                      config.getString("string", &text) && text == std::to_string(value) &&
                      config.getBlob("blob", &data, &size) && size == sizeof value && !std::memcmp(data, &value, size);
    return same ? value : -1;
}

} // namespace

TEST_F(cConfigInJava, ADamagedCopyCostsOneSave)
{
    EXPECT_TRUE(play([](cConfig& config) {
        if (config.load()) // the first start
            return false;
        for (int i = 1; i <= 3; ++i)
        {
            setAll(config, i);
            config.save();
        }
        return true;
    }));
    EXPECT_TRUE(play([](cConfig& config) { return config.load() && getAll(config) == 3; }));

    // B holds 3 and A holds 2. One wrong byte in B breaks its digest, so the load falls back to A.
    std::fstream(mFolder + "config.datB").seekp(20).put('!'); // the copies have taken turns: B, A, B
    EXPECT_TRUE(play([](cConfig& config) { return config.load() && getAll(config) == 2; }));
}

TEST_F(cConfigInJava, AFailedSaveCostsNothing)
{
    EXPECT_TRUE(play([](cConfig& config) {
        setAll(config, 1);
        config.save();
        config.save();
        rlimit limit;
        getrlimit(RLIMIT_FSIZE, &limit);
        const rlimit full = {10, limit.rlim_max};
        // Files cannot grow beyond 10 bytes now, much as on a full disk. Just the soft limit is
        // lowered, so it can be raised again.
        setrlimit(RLIMIT_FSIZE, &full);
        setAll(config, 2);
        // After a failed save a second one is tried, so the old settings have to outlast two
        // failures in a row.
        const bool saved = config.save() || config.save();
        setrlimit(RLIMIT_FSIZE, &limit);
        return !saved && config.load() && getAll(config) == 1 && config.save();
    }));
}

TEST_F(cConfigInJava, TheProcessMayDieAtAnyMoment)
{
    for (int i = 0; i < 5; ++i)
    {
        const pid_t session = start([](cConfig& config) {
            // Counts on from the stored number and saves without end until the kill. Stored values
            // that do not agree give -1, which leaves the loop at once.
            for (int value = config.load() ? getAll(config) : 0; value >= 0; ++value)
            {
                setAll(config, value);
                config.save();
            }
            return false;
        });
        while (!std::filesystem::exists(mFolder + "config.dat"))
            usleep(1000);
        // Strikes after 300, 307 and so on up to 328 milliseconds, to hit different moments of a
        // save.
        usleep(300'000 + 7'000 * i);
        kill(session, SIGKILL);
        waitpid(session, nullptr, 0);

        EXPECT_TRUE(play([](cConfig& config) {
            cFileManager& files = *cSingleton<cFileManager>::mSingleton;
            // Both copies have to be whole, not just the one that load() would take.
            return config.checkFile(files.loadPersistentData("config.dat"), nullptr) &&
                   config.checkFile(files.loadPersistentData("config.datB"), nullptr) && config.load() &&
                   getAll(config) >= 0;
        }));
    }
}

TEST_F(cConfigInJava, JavaTellsWhereAssetsAndCacheLie)
{
    std::filesystem::create_directories(mFolder + "assets");
    std::ofstream(mFolder + "assets/car.json") << "car";
    EXPECT_TRUE(play([this](cConfig&) {
        setAssetRoot((mFolder + "assets").c_str());
        cFileManager& files = *cSingleton<cFileManager>::mSingleton;
        return files.load("car.json")->getSize() == 3 && files.saveCacheData("list.json", "1234", 4) &&
               files.loadCacheData("list.json")->getSize() == 4;
    }));
    EXPECT_TRUE(std::filesystem::exists(mFolder + "cache/list.json"));
}
