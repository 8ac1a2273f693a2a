/*
 * Checks where cFileManager looks for a file, what it refuses, how it saves and how it takes paths
 * apart. Each test of the fixture works in a folder with packaged assets inside; write() fills it,
 * and load() returns the content as text or the words "not found". Names are tried in the packages
 * first, then in the assets, then as paths on the disk.
 */
#include "engine/io/cFileManager.h"

#include "engine/io/cLowFile.h"
#include "engine/io/cPackage.h"
#include "platform/android/asset_root.h"
#include "tools/pack/packageWriter.h"

#include <android/asset_manager_jni.h>
#include <gtest/gtest.h>

#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <fstream>

using namespace Zelk;

namespace
{

/// A folder of its own with packaged assets below "assets/".
class cFileManagerTest : public testing::Test
{
protected:
    cFileManagerTest()
    {
        std::filesystem::create_directories(mFolder + "assets/sub");
        setAssetRoot((mFolder + "assets").c_str());
        cLowFile::setAssetManager(AAssetManager_fromJava(nullptr, nullptr));
    }
    ~cFileManagerTest() override
    {
        cLowFile::setAssetManager(nullptr);
        std::filesystem::remove_all(mFolder);
    }

    std::string write(const std::string& name, const std::string& bytes) const
    {
        // The stream is a temporary and closes at the end of the statement, so the file is
        // complete when write() returns.
        std::ofstream(mFolder + name, std::ios::binary) << bytes;
        return mFolder + name;
    }

    std::string load(const std::string& path) { return print(mFiles.load(path.c_str())); }

    static std::string print(const shared_ptr<cFile>& file)
    {
        // An empty file that was loaded gives an empty text, which keeps it apart from a missing
        // one.
        return file->isLoaded() ? std::string(file->getData(), file->getSize()) : "not found";
    }

    const std::string mFolder = testing::TempDir() + "files_" + std::to_string(getpid()) + "/";
    cFileManager mFiles;
};

} // namespace

TEST_F(cFileManagerTest, PackagesWinOverAssetsAndAssetsOverFiles)
{
    write("assets/car.json", "asset");
    EXPECT_TRUE(mFiles.isAllPackageLoaded());
    EXPECT_EQ(load("car.json"), "asset");

    const std::string first = write("first.obb", writePackage({{"car.json", "first", 0}}, 0));
    // Cut short, the compressed data can no longer be unpacked.
    const std::string broken = compress("bus").substr(0, 6);
    const std::string second =
        write("second.obb", writePackage({{"car.json", "second", 0}, {"bus.json", broken, package::EntryCompressed}},
                                         package::AlignedData));
    write("assets/bus.json", "asset");
    mFiles.loadPackage(first.c_str(), ePackageMode::HeaderInMemory);
    mFiles.loadPackage(second.c_str(), ePackageMode::FullInMemory);
    EXPECT_TRUE(mFiles.isPackageLoaded(first.c_str()));
    EXPECT_FALSE(mFiles.isPackageLoaded("third.obb"));
    // Both packages hold this name; the one loaded first answers.
    EXPECT_EQ(load("car.json"), "first");
    EXPECT_EQ(load("bus.json"), "not found"); // its package answers for it, even with a broken entry
    // A full path opens the package as a plain file, so its own first bytes come back.
    EXPECT_EQ(load(first).substr(0, 4), "ZPAK");
    EXPECT_EQ(print(mFiles.load(nullptr)), "not found");
}

TEST_F(cFileManagerTest, OnlyRegularFilesAreFiles)
{
    write("assets/sub/Sign.png", "sign");
    write("secret", "secret");
    write("empty", "");
    EXPECT_EQ(load("sub/Sign.png"), "sign");
    EXPECT_EQ(load(mFolder + "secret"), "secret");
    EXPECT_EQ(load(mFolder + "empty"), "");
    // In turn: wrong case, a folder, two ways out of the assets to a file that exists, an empty
    // name and a folder by its full path.
    for (const std::string& path : {std::string("sub/sign.png"), std::string("sub"), std::string("../secret"),
                                    std::string("sub/../../secret"), std::string(), mFolder})
        EXPECT_EQ(load(path), "not found") << path;
}

TEST_F(cFileManagerTest, AFailedCacheFileLeavesTheOldOneAsItWas)
{
    const std::string name = mFolder + "list.json"; // without Java the cache has no folder of its own
    EXPECT_TRUE(mFiles.saveCacheData(name.c_str(), "12345", 5));
    EXPECT_EQ(print(mFiles.loadCacheData(name.c_str())), "12345");

    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    // Writing past the limit raises SIGXFSZ, which ends the process by default. Ignored, it lets
    // the write fail with an error instead, after three of the five bytes.
    const auto oldHandler = std::signal(SIGXFSZ, SIG_IGN);
    const rlimit full = {3, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    const bool saved = mFiles.saveCacheData(name.c_str(), "67890", 5);
    // The limit goes back before the checks, so that it cannot cut off what gtest writes.
    setrlimit(RLIMIT_FSIZE, &limit);
    std::signal(SIGXFSZ, oldHandler);

    EXPECT_FALSE(saved);
    EXPECT_EQ(print(mFiles.loadCacheData(name.c_str())), "12345");
    // No half-written file may stay beside the old one after the failure.
    EXPECT_FALSE(std::filesystem::exists(name + ".new"));
    EXPECT_FALSE(mFiles.saveCacheData((mFolder + "no/folder").c_str(), "", 0));
}

TEST_F(cFileManagerTest, WithoutJavaNothingPersists)
{
    EXPECT_FALSE(mFiles.savePersistentData("config.dat", "1", 1));
    EXPECT_EQ(print(mFiles.loadPersistentData("config.dat")), "not found");
    mFiles.erasePersistentData("config.dat");
}

TEST(cFileManager, CleansPaths)
{
    // Backslashes become slashes, and spaces and slashes fall off the end. Just the first double
    // slash loses one of its two, so a///b still keeps a pair.
    const struct
    {
        const char *path, *clean;
    } cases[] = {
        {"  textures\\grass.png/ ", "textures/grass.png"},
        {"a//b//c", "a/b//c"},
        {"a///b", "a//b"},
        {"   ", ""},
        {"", ""},
        {"a \\ /", "a"},
    };
    for (const auto& test : cases)
        EXPECT_EQ(cFileManager::cleanPath(test.path), test.clean) << test.path;
}

TEST(cFileManager, SplitsPaths)
{
    const struct
    {
        const char *path, *directory, *file, *name, *extension;
    } cases[] = {
        {"levels/map1.lvl", "levels", "map1.lvl", "map1", "lvl"},
        {"a/b.tar.gz", "a", "b.tar.gz", "b", "tar.gz"},
        {"a.b/c", "a.b", "c", "c", "untouched"},
        {"readme", "", "readme", "readme", "untouched"},
    };
    for (const auto& test : cases)
    {
        // The starting values show what is written: the directory is emptied where there is none,
        // but the extension keeps its old text. The name ends at the first dot, so b.tar.gz splits
        // into b and tar.gz, while a dot in the directory does not count.
        std::string directory = "x", file, name, extension = "untouched";
        cFileManager::splitPath(test.path, &directory, &file);
        EXPECT_EQ(directory + "|" + file, std::string(test.directory) + "|" + test.file);
        // With a fourth argument the third receives the name without its extension.
        cFileManager::splitPath(test.path, &directory, &name, &extension);
        EXPECT_EQ(directory + "|" + name + "|" + extension,
                  std::string(test.directory) + "|" + test.name + "|" + test.extension);
        // The outputs may be null; this call just has to return.
        cFileManager::splitPath(test.path, nullptr, nullptr, nullptr);
    }
}
