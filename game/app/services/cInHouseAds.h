#pragma once

#include "engine/core/cSingleton.h"
#include "engine/io/cFile.h"
#include "engine/io/httpGet.h"

#include <set>
#include <string>
#include <vector>

/// The list of our other games, with a banner for each. It is downloaded with the banners that are missing, one after
/// the other, and kept in the cache; until then the copy in the package serves. Main thread only.
///
///     {"games": [{"url": "...", "img": "banner.png", "md5": "...", "frames": 4, "frameWidth": 512, ...}, ...]}
class cInHouseAds : public Zelk::cWeakPtrBase
{
public:
    static constexpr char PACKAGE_FOLDER[] = "images/ourgames/inhouseads/";

    enum eState
    {
        Created = 0,
        ReadyForImage = 1, // the next frame asks for a missing one
        WaitingForImage = 2,
        Done = 3,
        Stopped = 4,
    };

    struct sGameDescription
    {
        std::string url; // its page in the store
        std::string img; // the banner's file name; empty when the list gives none that could be one
        std::string md5;
        bool imageReady = false; // cache or package has it, with that digest
        bool imageRequested = false;
        int frames = 1;       // 1 is a still banner
        int frameWidth = 512; // pixels
        int frameHeight = 512;
        float totalAnimTime = 2.0f; // seconds for each frame,
        float crossFadeTime = 0.5f; // of which the last so many fade the next one in
    };

    explicit cInHouseAds(const char* listFileName);
    ~cInHouseAds() override { cSingleton<cInHouseAds>::mSingleton = nullptr; }

    /// Downloads from the folder with this address. Meanwhile the list is the cached or packaged one.
    void start(const char* baseUrl);
    /// Asks for no more images, unless the one that is under way still comes.
    void cancel();
    void loadCachedOrDefault();
    void parseJson(const void* data, unsigned size);

    const std::vector<sGameDescription>& getGames() const { return mGames; }
    eState getState() const { return mState; }
    bool isListAnswered() const { return mListAnswered; }
    uint64_t getDoneTime() const { return mDoneTime; }

    // A game's banner; null when there is none. The cached one may be an older picture of that name.
    static Zelk::shared_ptr<Zelk::cFile> loadCachedImage(const sGameDescription& game);
    static bool isImagePackaged(const sGameDescription& game);

    /// Whether new bytes were stored under this name since the last time that was asked.
    bool takeRenewal(const std::string& img) { return mRenewedImages.erase(img); }

private:
    void update(float elapsed);
    void download(const std::string& name, const Zelk::tHttpCallback& callback);
    void onJsonReceived(const char* url, const void* data, unsigned size);
    void onImageReceived(const char* url, const void* data, unsigned size);

    bool isImageName(const std::string& name) const;

    eState mState = Created;
    std::vector<sGameDescription> mGames;
    uint64_t mDoneTime = 0; // the performance counter when the last image had been asked for and answered
    std::string mBaseUrl;
    std::string mListFileName;
    bool mListAnswered = false; // with or without data
    std::set<std::string> mRenewedImages;
};
