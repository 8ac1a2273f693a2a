/*
 * Gives out files by name from mounted packages, packaged assets and the file system, blobs that
 * Java keeps, and cache files in a directory that Java names. Each load fills a new file object
 * and settles its state, so a failure comes back as a file that is not loaded, not as null. The
 * constructor comes first, since it fetches the Java methods, the cache directory and the asset
 * manager that the other calls lean on. The path helpers at the end work on text alone.
 */
#include "engine/io/cFileManager.h"

#include "engine/core/cLogger.h"
#include "engine/io/cLowFile.h"
#include "engine/io/cPackage.h"
#include "platform/jni/JniBridge.h"

#include <android/asset_manager_jni.h>

namespace Zelk
{

namespace
{

/// The Java side of the files. It stays for the whole process, whatever becomes of the manager.
struct sFileHelper
{
    cJavaInstance java;
    jmethodID readPersistentData = nullptr;
    jmethodID writePersistentData = nullptr;
    jmethodID erasePersistentData = nullptr;
    std::string cacheDirectory; // ends with a separator
};
sFileHelper gHelper;

void readWhole(cFile& file, const char* path)
{
    cLowFile source(path);
    const int64_t size = source.GetSize();
    // The order matters: a source that opened, a size that fits in 32 bits, memory for it, then
    // all its bytes. An empty source counts as loaded, with size 0.
    file.setLoaded(source.IsValid() && size <= UINT32_MAX && file.allocate(static_cast<uint32_t>(size)) &&
                   source.Read(file.getData(), file.getSize()));
}

} // namespace

cFileManager::cFileManager()
{
    cSingleton<cFileManager>::mSingleton = this;
    platformInit();
}

cFileManager::~cFileManager()
{
    platformDeinit();
    cSingleton<cFileManager>::mSingleton = nullptr;
}

void cFileManager::platformInit()
{
    JNIEnv* env = getJNIEnv();
    // The first test keeps an earlier binding, so a second manager reuses the methods and the
    // directory.
    if (gHelper.java || !env || !gHelper.java.bind("com/utils/FileHelper"))
        return; // without Java there are still the packages and the file system

    gHelper.readPersistentData = gHelper.java.getMethod("readPersistentData", "(Ljava/lang/String;)[B");
    gHelper.writePersistentData = gHelper.java.getMethod("writePersistentData", "(Ljava/lang/String;[B)Z");
    gHelper.erasePersistentData = gHelper.java.getMethod("erasePersistentData", "(Ljava/lang/String;)V");
    gHelper.java.callString(gHelper.java.getMethod("getCacheDir", "()Ljava/lang/String;"), gHelper.cacheDirectory);

    const jmethodID getAssets = gHelper.java.getMethod("getAssets", "()Landroid/content/res/AssetManager;");
    if (jobject assets = gHelper.java.callObject(getAssets))
    {
        // The native asset manager lives as long as the Java object does.
        cLowFile::setAssetManager(AAssetManager_fromJava(env, env->NewGlobalRef(assets)));
        env->DeleteLocalRef(assets);
    }
}

// The first package that has the name decides: if its entry cannot be read, the answer is a file
// that is not loaded, and no other source is tried. A null path skips the packages and ends as not
// loaded.
shared_ptr<cFile> cFileManager::load(const char* path)
{
    shared_ptr<cFile> file = new cFile;
    for (const auto& package : mPackages)
        if (path && package->loadFile(*file, path))
            return file;
    readWhole(*file, path);
    return file;
}

// The list holds pointers, so the returned package stays put when later ones make the list grow.
cPackage* cFileManager::loadPackage(const char* path, ePackageMode::Enum mode)
{
    return mPackages.emplace_back(std::make_unique<cPackage>(path, mode)).get();
}

bool cFileManager::isPackageLoaded(const char* path) const
{
    const auto found = std::ranges::find(mPackages, path, &cPackage::getPath);
    return found != mPackages.end() && (*found)->isLoaded();
}

// True as well when no package is mounted.
bool cFileManager::isAllPackageLoaded() const
{
    return std::ranges::all_of(mPackages, &cPackage::isLoaded);
}

shared_ptr<cFile> cFileManager::loadPersistentData(const char* name)
{
    shared_ptr<cFile> file = new cFile;
    const auto bytes = static_cast<jbyteArray>(gHelper.java.callObject(gHelper.readPersistentData, name));
    if (!bytes)
    {
        file->setLoaded(false);
        return file;
    }

    JNIEnv* env = getJNIEnv();
    const jsize size = env->GetArrayLength(bytes);
    if (size > 0 && file->allocate(static_cast<uint32_t>(size)))
        env->GetByteArrayRegion(bytes, 0, size, reinterpret_cast<jbyte*>(file->getData()));
    env->DeleteLocalRef(bytes);
    // An empty array and a failed allocation both leave size 0, and so both count as not loaded.
    file->setLoaded(file->getSize() > 0);
    return file;
}

bool cFileManager::savePersistentData(const char* name, const void* data, uint32_t size)
{
    JNIEnv* env = getJNIEnv();
    if (!env)
        return false;
    const jbyteArray bytes = env->NewByteArray(static_cast<jsize>(size));
    // A failed allocation leaves a Java exception pending, and most JNI calls are forbidden until
    // it is cleared.
    if (clearJavaException() || !bytes)
        return false;
    env->SetByteArrayRegion(bytes, 0, static_cast<jsize>(size), static_cast<const jbyte*>(data));
    const bool saved = gHelper.java.callBool(gHelper.writePersistentData, name, bytes);
    env->DeleteLocalRef(bytes);
    return saved;
}

void cFileManager::erasePersistentData(const char* name)
{
    gHelper.java.callVoid(gHelper.erasePersistentData, name);
}

shared_ptr<cFile> cFileManager::loadCacheData(const char* name)
{
    shared_ptr<cFile> file = new cFile;
    readWhole(*file, (gHelper.cacheDirectory + name).c_str());
    return file;
}

bool cFileManager::saveCacheData(const char* name, const void* data, uint32_t size)
{
    // Beside it, then over it: half a file would hide what is packaged under its name.
    const std::string path = gHelper.cacheDirectory + name, fresh = path + ".new";
    if (std::FILE* file = std::fopen(fresh.c_str(), "wb"))
    {
        const bool written = std::fwrite(data, 1, size, file) == size;
        // Closing writes out what is still buffered, so a full disk may show only here. The rename
        // replaces the old file in one step; if anything fails before it, the old file stays as it
        // was.
        if (std::fclose(file) == 0 && written && std::rename(fresh.c_str(), path.c_str()) == 0)
            return true;
        std::remove(fresh.c_str());
    }
    cLogger::logInternal(eLogSeverity::AssetError, "saveCacheData failed (%s)", name);
    return false;
}

void cFileManager::eraseCacheData(const char* name)
{
    std::remove((gHelper.cacheDirectory + name).c_str());
}

// Trims blanks at both ends and slashes at the tail, so " a\b/ " becomes "a/b". Backslashes are
// turned first, so that a mixed pair of slashes is found too.
std::string cFileManager::cleanPath(std::string path)
{
    path.erase(0, path.find_first_not_of(' '));
    path.erase(path.find_last_not_of(" /\\") + 1);
    std::ranges::replace(path, '\\', '/');
    if (const size_t pair = path.find("//"); pair != std::string::npos)
        path.erase(pair, 1);
    return path.c_str();
}

void cFileManager::splitPath(const std::string& path, std::string* directory, std::string* name, std::string* extension)
{
    std::string file;
    splitPath(path, directory, &file);
    // The first dot splits: "maps/a.tar.gz" gives "maps", "a" and "tar.gz". Without a dot the
    // whole file name is the name.
    const size_t dot = file.find('.');
    if (name)
        *name = file.substr(0, dot);
    if (extension && dot != std::string::npos)
        *extension = file.substr(dot + 1);
}

void cFileManager::splitPath(const std::string& path, std::string* directory, std::string* file)
{
    // The last slash goes to neither part: "a/b/c.txt" gives "a/b" and "c.txt". Without one the
    // directory is empty.
    const size_t slash = path.rfind('/');
    const bool found = slash != std::string::npos;
    if (directory)
        *directory = found ? path.substr(0, slash) : "";
    if (file)
        *file = found ? path.substr(slash + 1) : path;
}

} // namespace Zelk
