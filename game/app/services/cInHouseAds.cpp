/*
 * Keeps a list of games and fetches the banners that neither cache nor package holds with the
 * listed digest. start() takes the cached or packaged list at once and asks for a new one, which
 * replaces it if it yields at least one game. Meanwhile update() asks for a missing banner and
 * then rests until an answer sets mState back to ReadyForImage. Downloaded lists and banners go
 * into the cache, where the next start finds them.
 */
#include "game/app/services/cInHouseAds.h"

#include "engine/core/MD5.h"
#include "engine/core/cTimer.h"
#include "engine/frame/cGameEngine.h"
#include "engine/io/cFileManager.h"
#include "engine/io/json.h"
#include "game/app/services/addresses.h"

using namespace Zelk;

static constexpr size_t DIGEST_LENGTH = 32; // characters
static constexpr size_t MOST_GAMES = 200;   // each costs time, and lists come from outside

static cFileManager& files()
{
    return *cSingleton<cFileManager>::mSingleton;
}

static std::string digestOf(const void* data, size_t size)
{
    return MD5().update(data, size).finalize().hexdigest();
}

static bool hasDigest(const shared_ptr<cFile>& file, const std::string& md5)
{
    // The comparison is exact, so the list has to give its digests in lower case, as hexdigest()
    // writes them. A missing or unloaded file simply doesn't match.
    return file && file->isLoaded() && digestOf(file->getData(), file->getSize()) == md5;
}

static cInHouseAds::sGameDescription readGame(json_node entry)
{
    const auto readText = [entry](const char* name) -> std::string {
        const json_node member = entry.child(name);
        return member.type() == JSON_STRING ? member.text() : "";
    };
    const auto readNumber = [entry](const char* name, auto& value, auto convert) {
        // A member that is absent leaves the default of sGameDescription: without "frames" the
        // banner has 1 frame, without "frameWidth" it is 512 pixels wide.
        if (const json_node member = entry.child(name))
            value = std::invoke(convert, member);
    };

    cInHouseAds::sGameDescription game = {readText("url"), readText("img"), readText("md5").substr(0, DIGEST_LENGTH)};
    readNumber("frames", game.frames, &json_node::toInt);
    readNumber("frameWidth", game.frameWidth, &json_node::toInt);
    readNumber("frameHeight", game.frameHeight, &json_node::toInt);
    readNumber("totalAnimTime", game.totalAnimTime, &json_node::toFloat);
    readNumber("crossFadeTime", game.crossFadeTime, &json_node::toFloat);
    return game;
}

cInHouseAds::cInHouseAds(const char* listFileName) : mListFileName(listFileName)
{
    cSingleton<cInHouseAds>::mSingleton = this;
    cSingleton<cGameEngine>::mSingleton->mMainQueue.schedule({this, &cInHouseAds::update}, this, 0.0f, false);
}

void cInHouseAds::start(const char* baseUrl)
{
    mBaseUrl = baseUrl;
    loadCachedOrDefault();
    mState = ReadyForImage;
    // The flag must be cleared before the download: if the request can't even begin, download()
    // calls onJsonReceived() at once, and clearing it afterwards would lose that answer.
    mListAnswered = false;
    download(mListFileName, {this, &cInHouseAds::onJsonReceived});
}

void cInHouseAds::cancel()
{
    mState = Stopped;
    // Parsing again also makes new entries, so the marks of images already requested are gone.
    loadCachedOrDefault();
}

void cInHouseAds::loadCachedOrDefault()
{
    shared_ptr<cFile> list = files().loadCacheData(mListFileName.c_str());
    // Only a list that can't be loaded from the cache is replaced by the packaged one; its content
    // isn't judged here.
    if (!list->isLoaded())
        list = files().load((PACKAGE_FOLDER + mListFileName).c_str());
    parseJson(list->getData(), list->getSize());
}

void cInHouseAds::parseJson(const void* data, unsigned size)
{
    mGames.clear();
    // The parser rewrites its text and takes the last byte for its end.
    std::string text = std::string(std::string_view(static_cast<const char*>(data), size)) + '\n';
    block_allocator arena(1024);
    const json_node root = json_parse(text.data(), uint32_t(text.size()), nullptr, nullptr, nullptr, arena);

    for (const json_node entry : root.child("games"))
    {
        // Only accepted games count, so our own entry, skipped below, takes none of the 200
        // places.
        if (mGames.size() == MOST_GAMES)
            break;
        sGameDescription game = readGame(entry);
        if (game.url == STORE_PAGE_URL)
            continue; // all our games share the list
        if (game.crossFadeTime >= game.totalAnimTime)
            cLogger::logInternal(eLogSeverity::CodeError, "crossFadeTime < totalAnimTime  (%.2f < %.2f)",
                                 game.crossFadeTime, game.totalAnimTime);
        // The game stays in the list without its banner. An empty name keeps update() from asking
        // for it.
        if (!isImageName(game.img))
            game.img.clear();
        // The package is read only when the cached file is missing or has another digest.
        game.imageReady = hasDigest(loadCachedImage(game), game.md5) || isImagePackaged(game);
        mGames.push_back(std::move(game));
    }
}

shared_ptr<cFile> cInHouseAds::loadCachedImage(const sGameDescription& game)
{
    if (game.img.empty())
        return nullptr;
    const shared_ptr<cFile> file = files().loadCacheData(game.img.c_str());
    return file->isLoaded() ? file : nullptr;
}

bool cInHouseAds::isImagePackaged(const sGameDescription& game)
{
    return !game.img.empty() && hasDigest(files().load((PACKAGE_FOLDER + game.img).c_str()), game.md5);
}

void cInHouseAds::update(float elapsed)
{
    if (mState != ReadyForImage)
        return;
    // An image that was requested but failed is passed over, so it gets one attempt for each
    // parsing of the list and can't hold up the others.
    const auto missing = std::ranges::find_if(mGames, [](const sGameDescription& game) {
        return !game.img.empty() && !game.imageReady && !game.imageRequested;
    });
    if (missing == mGames.end())
    {
        mState = Done;
        mDoneTime = cSingleton<cTimer>::mSingleton->getPC();
        return;
    }
    // Both marks must be set before download(), which may report a failure at once through
    // onImageReceived(). Setting WaitingForImage after that would overwrite ReadyForImage, and no
    // further banner would be asked for.
    missing->imageRequested = true;
    mState = WaitingForImage;
    download(missing->img, {this, &cInHouseAds::onImageReceived});
}

void cInHouseAds::download(const std::string& name, const tHttpCallback& callback)
{
    const std::string url = mBaseUrl + "/" + name;
    // A request that doesn't start is reported as an answer of size 0, which both receivers treat
    // as a failure. That way each request takes the same path.
    if (!httpGet(url.c_str(), callback, this))
        callback(url.c_str(), nullptr, 0); // it has failed already
}

void cInHouseAds::onJsonReceived(const char* url, const void* data, unsigned size)
{
    mListAnswered = true;
    // update() may already have reached Done with the earlier list, so it is set going again for
    // the new entries. After cancel() the state stays Stopped, though the list is still taken and
    // cached.
    if (mState != Stopped)
        mState = ReadyForImage;
    if (size == 0)
        return;

    std::vector<sGameDescription> previous = std::move(mGames);
    parseJson(data, size);
    // The bytes are cached only once they have yielded a game, so a useless answer can't displace
    // a good list.
    if (mGames.empty())
        mGames = std::move(previous); // an error page, or half a list
    else
        files().saveCacheData(mListFileName.c_str(), data, size);
}

void cInHouseAds::onImageReceived(const char* url, const void* data, unsigned size)
{
    mState = ReadyForImage;
    if (size == 0)
        return;

    std::string name;
    // The name is recovered from the address, to whose end download() had joined it.
    cFileManager::splitPath(url, nullptr, &name);
    const std::string md5 = digestOf(data, size);
    // The list may have changed while the image was under way, so name and digest are compared
    // with the present entries. Bytes that no entry wants are not stored.
    const auto isWanted = [&](const sGameDescription& game) { return game.img == name && game.md5 == md5; };
    if (std::ranges::none_of(mGames, isWanted) || !files().saveCacheData(name.c_str(), data, size))
        return;
    mRenewedImages.insert(name);
    // Several games may share one banner, and all that match become ready. An entry that was ready
    // before stays so.
    for (sGameDescription& game : mGames)
        game.imageReady |= isWanted(game);
}

/// The name comes from a download. It must not lead out of the cache, name a folder or replace the list.
bool cInHouseAds::isImageName(const std::string& name) const
{
    // "banner.png" passes and "a/b.png" doesn't. An empty name passes too, and stands for no
    // banner everywhere else.
    return name != "." && name != ".." && name != mListFileName && name.find_first_of("/\\") == std::string::npos;
}
