/*
 * Stores and fetches named blobs through a Java class, with a digest behind each payload that
 * shows damage. A request gets a number and, where an answer matters, an entry in a map; Java
 * returns the number with its answer. The native callbacks post that answer to finishLoad() or
 * finishSave(), which take the entry out and call its callback.
 */
#include "game/app/services/cCloudSave.h"

#include "engine/core/MD5.h"
#include "game/app/services/javaCallback.h"

using namespace Zelk;

static constexpr std::string_view DIGEST_SUFFIX = "wH4v3n#c";
static constexpr size_t DIGEST_LENGTH = 32; // characters

// The last request numbers. They belong to the process, as does Java's queue of answers.
static int gLoadCounter = 0;
static int gSaveCounter = 0;

cCloudSave::cCloudSave(const char* salt) : mSalt(salt)
{
    cSingleton<cCloudSave>::mSingleton = this;
    if (!mJava.bind("com/utils/GPlayService"))
        return;
    mCloudLoadData = mJava.getMethod("cloudLoadData", "(Ljava/lang/String;I)V");
    mCloudSaveData = mJava.getMethod("cloudSaveData", "(Ljava/lang/String;I[B)V");
    mJava.registerNative("onCloudDataLoadedCallback", "(IZ[B)V", onCloudDataLoadedCallback);
    mJava.registerNative("onCloudDataSavedCallback", "(IZ)V", onCloudDataSavedCallback);
}

void cCloudSave::loadData(const char* name, const tLoadCallback& callback, cSmartPtrBase* context)
{
    if (!mJava)
        return;
    // Numbers go on across objects. If one service ended at 3, its successor starts at 4, so a
    // late answer to 3 finds no entry in the new map and is dropped.
    const int requestId = ++gLoadCounter;
    // A load without a callback is still sent, but its answer finds no entry and ends in
    // finishLoad().
    if (callback)
        mPendingLoads[requestId] = {name, callback, context};
    mJava.callVoid(mCloudLoadData, name, requestId);
}

void cCloudSave::saveData(const char* name, const void* bytes, unsigned size, const tSaveCallback& callback,
                          cSmartPtrBase* context)
{
    if (!mJava)
        return;
    const int requestId = ++gSaveCounter;
    mPendingSaves[requestId] = {callback, context};
    // The temporary blob lives until the end of this statement, so its bytes hold for the whole
    // call.
    mJava.callVoid(mCloudSaveData, name, requestId, sJavaBytes{_encryptData(name, bytes, size)->mData});
}

void cCloudSave::getData(const char* name)
{
    cLogger::logInternal(eLogSeverity::ImportantInfo, "cCloudSave::getData");
}

shared_ptr<cCloudSaveData> cCloudSave::_encryptData(const char* name, const void* bytes, unsigned size) const
{
    const std::string_view payload(static_cast<const char*>(bytes), size);
    return new cCloudSaveData(name, std::string(payload) + digest(payload));
}

shared_ptr<cCloudSaveData> cCloudSave::_decryptData(const char* name, const void* bytes, unsigned size) const
{
    // This also guards the unsigned subtraction below. A payload of 100 bytes is stored as 132 and
    // passes; an empty one is stored as 32 and gives null here.
    if (size <= DIGEST_LENGTH)
        return nullptr;
    const std::string_view stored(static_cast<const char*>(bytes), size);
    const std::string_view payload = stored.substr(0, size - DIGEST_LENGTH);
    return stored.ends_with(digest(payload)) ? new cCloudSaveData(name, payload) : nullptr;
}

void cCloudSave::onCloudDataLoadedCallback(JNIEnv*, jobject, jint requestId, jboolean success, jbyteArray stored)
{
    // The bytes are copied now, because the Java array's local reference ends with this native
    // call and the posted function runs after it.
    postTo<cCloudSave>([requestId, success, bytes = fromJavaBytes(stored)](cCloudSave& service) {
        service.finishLoad(requestId, success, bytes);
    });
}

void cCloudSave::onCloudDataSavedCallback(JNIEnv*, jobject, jint requestId, jboolean success)
{
    postTo<cCloudSave>([=](cCloudSave& service) { service.finishSave(requestId, success); });
}

void cCloudSave::finishLoad(int requestId, bool success, std::string_view stored)
{
    // Taking the entry out first lets the callback start another load without disturbing this one,
    // and a repeated answer finds nothing. The extracted node keeps the name and context alive
    // until the function returns.
    const auto pending = mPendingLoads.extract(requestId);
    if (!pending)
        return;
    const sLoadDataCallbackInfo& load = pending.mapped();

    // "There is none yet" must differ from "it cannot be read": only after the first may the caller store its own.
    const bool noneYet = success && stored.empty();
    const shared_ptr<cCloudSaveData> data =
        noneYet ? shared_ptr(new cCloudSaveData(load.name, ""))
                : _decryptData(load.name.c_str(), stored.data(), unsigned(stored.size()));
    // The success flag is passed on as Java gave it, so a damaged blob arrives as success with
    // null data. Callers have to test both.
    load.callback(success, data.get(), load.context.get());
}

void cCloudSave::finishSave(int requestId, bool success)
{
    const auto pending = mPendingSaves.extract(requestId);
    if (pending && pending.mapped().callback)
        pending.mapped().callback(success, pending.mapped().context.get());
}

std::string cCloudSave::digest(std::string_view payload) const
{
    MD5 md5;
    // Saving and checking both hash these pieces in this order. With another salt, suffix or
    // order, blobs stored earlier would come back as damaged.
    for (const std::string_view piece : {std::string_view(mSalt), payload, DIGEST_SUFFIX})
        md5.update(piece.data(), piece.size());
    return md5.finalize().hexdigest();
}
