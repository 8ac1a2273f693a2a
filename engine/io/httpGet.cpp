/*
 * Runs downloads through a Java class and hands their results to callbacks on the main thread.
 * httpGet keeps URL, callback and owner in a slot of a fixed table and gives Java the slot's
 * number; the answer brings that number back, and a main-thread task uses it to find the entry,
 * free the slot and call back if the owner is still alive. The table has no lock, so only the main
 * thread may touch it.
 */
#include "engine/io/httpGet.h"

#include "engine/core/cSmartPtr.h"
#include "engine/core/cTaskManager.h"
#include "platform/jni/JniBridge.h"

#include <android/log.h>

namespace Zelk
{

namespace
{

struct sDownload
{
    std::string url;
    tHttpCallback callback; // empty: the slot is free
    cWeakRef owner;
};
std::array<sDownload, 32> gDownloads;

} // namespace

bool httpGet(const char* url, const tHttpCallback& callback, const cWeakPtrBase* owner)
{
    // The slot is taken first, since Java needs its number for the answer.
    const int slot = addHttpCallback(url, callback, owner);
    if (slot < 0)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Too many concurrent http get");
        return false;
    }
    if (httpGetAndroid(url, slot))
        return true;
    gDownloads[slot] = {}; // nobody will answer
    return false;
}

int addHttpCallback(const char* url, const tHttpCallback& callback, const cWeakPtrBase* owner)
{
    const auto free = std::ranges::find(gDownloads, tHttpCallback(), &sDownload::callback);
    if (free == gDownloads.end())
        return -1;
    // Even a result that nobody wants needs its slot, or the next download would get it.
    const tHttpCallback ignore = [](const char*, const void*, unsigned) {};
    *free = {url, callback ? callback : ignore, cWeakRef(owner ? owner : &gDummyEventTarget)};
    return int(free - gDownloads.begin());
}

void callHttpCallback(int slot, const void* bytes, unsigned size)
{
    // The cast turns a negative slot into a huge number, so one comparison rejects -1 as well as
    // 32.
    if (size_t(slot) >= gDownloads.size())
        return;
    // Emptied before the call, so that the callback can begin another download in this very slot.
    // The local copy keeps the URL's text alive meanwhile.
    const sDownload download = std::exchange(gDownloads[slot], {});
    if (download.owner.isAlive())
        download.callback(download.url.c_str(), bytes, size);
}

} // namespace Zelk

static void onFileDownloadFinished(JNIEnv*, jobject, jint slot, jbyteArray data)
{
    // The reference to the Java array ends with this call, so the bytes are taken out here and
    // travel with the task.
    Zelk::runOnMainThread([slot, failed = !data, bytes = fromJavaBytes(data)] {
        Zelk::callHttpCallback(slot, failed ? nullptr : bytes.data(), unsigned(bytes.size()));
    });
}

bool httpGetAndroid(const char* url, int slot)
{
    static cJavaInstance java;
    static jmethodID download = nullptr;
    if (!java)
    {
        if (!java.bind("com/utils/HttpGet"))
        {
            __android_log_write(ANDROID_LOG_INFO, "game", "HttpGet class  not found");
            return false;
        }
        download = java.getMethod("download", "(ILjava/lang/String;)V");
        java.registerNative("onFileDownloadFinished", "(I[B)V", onFileDownloadFinished);
    }
    return java.callVoid(download, slot, url);
}
