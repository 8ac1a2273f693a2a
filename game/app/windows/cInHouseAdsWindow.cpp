/*
 * Shows banners for other games in a popup and keeps them in step with a download that may still
 * be running. The constructor builds the frame, draws the banners known so far and schedules
 * `update`, which watches the list's done time and has `refreshGames` draw everything again when
 * it changes. Each refresh copies the list, finds or decodes a picture for each game within a
 * shared pixel budget, and arranges the banners that have one. The copy, the banner tags and the
 * slide shows belong together and are replaced together.
 */
#include "game/app/windows/cInHouseAdsWindow.h"

#include "engine/core/cTimer.h"
#include "engine/frame/cGameEngine.h"
#include "engine/gui/widgets/cScrollArea.h"
#include "game/app/services/cDeviceAndSystem.h"
#include "game/app/widgets/animations.h"
#include "game/app/widgets/layout.h"
#include "platform/image/image.h"

using namespace Zelk;

static constexpr char CACHED_IMAGE_PREFIX[] = "cache_";
static constexpr double LONGEST_WAIT = 10.0;   // seconds, for the downloads
static constexpr float RELEASE_DELAY = 0.5f;   // seconds after the window has gone
static constexpr float INDICATOR_SPEED = 5.0f; // radians a second

static constexpr sGuiVec2 BASE_SIZE = {1400.0f, 1000.0f};                // layout units
static constexpr float MARGIN = 20.0f, LARGE_GAP = 25.0f, GAP = 12.0f;   // layout units
static constexpr float BANNERS_BOTTOM = 0.10694f, BANNERS_HEIGHT = 0.7f; // of the screen's height
static constexpr float SMALL_BANNER = 0.45f;                             // of the large one's height
static constexpr int64_t MOST_PIXELS = 4096 * 4096; // of all banners together, which come from outside
static constexpr float WIDEST_BANNER = 4.0f;        // times its height; a flat one would push the others out of sight

static uint64_t now()
{
    return cSingleton<cTimer>::mSingleton->getPC();
}

// A free function, because it runs when the window no longer exists. The two prefixes match the
// two places `findImage` takes pictures from, downloaded and packaged.
static void releaseBanners(float)
{
    guiManager().releaseUnusedResourcesWithPrefix(CACHED_IMAGE_PREFIX);
    guiManager().releaseUnusedResourcesWithPrefix(cInHouseAds::PACKAGE_FOLDER);
}

cInHouseAdsWindow::cInHouseAdsWindow(cInHouseAds* ads, bool downloading)
    : cDockLayout(eDockLayout::FitWidthCenterY, BASE_SIZE, true), mAds(ads), mOpenTime(now()),
      mSeenDoneTime(ads->getDoneTime())
{
    addFrame(downloading);
    refreshGames();

    guiRoot()->addChild(this, eLayer::Popup);
    FadeInHier(this, 0.1f, 0.2f, true);
    setEventHandler({this, &cInHouseAdsWindow::eventHandler}, this);
    guiManager().mActionQueue.schedule({this, &cInHouseAdsWindow::update}, this, 0.0f, false);
}

cInHouseAdsWindow::~cInHouseAdsWindow()
{
    // Not now: the banners outlive the window by a frame or two.
    cSingleton<cGameEngine>::mSingleton->mMainQueue.scheduleNonManaged(releaseBanners, RELEASE_DELAY, true);
}

void cInHouseAdsWindow::onRemove()
{
    FadeOutHier(this, 0.0f, 0.2f, true, true);
}

void cInHouseAdsWindow::refreshGames()
{
    // Read before the old scroll area goes; the first time there is none, and the new one starts
    // at the origin.
    const sGuiVec2 scrolled = mScrollArea ? mScrollArea->getVirtualPosition() : sGuiVec2();
    if (mScrollArea)
        mScrollArea->removeFromParent();
    // The slide shows point to sprites inside the scroll area just removed, so they must go with
    // it.
    mSlideShows.clear();
    mPixelsLeft = MOST_PIXELS;
    mGames = mAds->getGames();

    const sGuiVec2 screen = mSafeMax - mSafeMin;
    mScrollArea =
        addWidget(this, new cScrollArea({screen.x, screen.y * BANNERS_HEIGHT}),
                  {.at = {0, mSafeMin.y + screen.y * BANNERS_BOTTOM}, .anchor = ANCHOR_BOTTOM_LEFT, .tag = Banners});
    std::vector<cButton*> banners;
    // The tag counts places in the list, not banners shown. If the second game has no picture, the
    // third still gets 6 + 2 = 8, and a press finds its entry in `mGames`.
    for (size_t i = 0; i < mGames.size(); i++)
        if (cButton* banner = addBanner(mGames[i], FirstGame + int(i)))
            banners.push_back(banner);
    // This sets the size of the scrolled content, so it comes before the old position is restored.
    arrange(banners);
    mScrollArea->setVirtualPosition(scrolled);
}

void cInHouseAdsWindow::addFrame(bool downloading)
{
    const float left = mSafeMin.x, right = mSafeMax.x, top = mSafeMax.y;
    addSprite(this, "images/ourgames/head.jpg", {.at = {(left + right) / 2, top}, .anchor = ANCHOR_TOP});

    cSprite* back =
        addSprite(this, "images/ourgames/back.jpg", {.at = mSafeMin, .anchor = ANCHOR_BOTTOM_LEFT, .z = -1});
    back->setScaleX((right - left) / back->getContentSize().x);
    back->setScaleY((top - mSafeMin.y) / back->getContentSize().y);

    cButton* exit = addButton(this, "images/ourgames/exit.jpg", NO_TEXT,
                              {.at = {left + MARGIN, top - MARGIN}, .anchor = ANCHOR_TOP_LEFT, .z = 1, .tag = Exit},
                              {this, &cInHouseAdsWindow::onButtonPressed});
    exit->mMargins = {MARGIN, MARGIN, MARGIN, MARGIN};
    pressOnBack(exit);

    if (downloading)
        addSprite(this, "images/ourgames/load.jpg", {.at = {right - 46, top - 46}, .tag = Indicator});
}

cButton* cInHouseAdsWindow::addBanner(const sGame& game, int tag)
{
    const shared_ptr<cImage> image = findImage(game);
    if (!image)
        return nullptr;
    // Counted before the checks below, so a picture that is turned down uses up budget as well.
    mPixelsLeft -= int64_t(image->getWidth()) * image->getHeight();
    const sGuiVec2 sheet = {float(image->getWidth()), float(image->getHeight())};
    const sGuiVec2 size = game.frames == 1 ? sheet : sGuiVec2{float(game.frameWidth), float(game.frameHeight)};
    // The frame size comes with the list and may not match the picture, so a frame that is empty
    // or larger than its sheet is refused. The last test limits the shape: 1200 by 300 is just
    // allowed, 1201 by 300 is not.
    const bool fits = size.x > 0.0f && size.y > 0.0f && size.x <= sheet.x && size.y <= sheet.y;
    if (!image->isLoaded() || !fits || size.x > WIDEST_BANNER * size.y)
        return nullptr;

    cButton* banner = addButton(mScrollArea, image.get(), {.anchor = ANCHOR_TOP_LEFT, .tag = tag},
                                {this, &cInHouseAdsWindow::onButtonPressed});
    // For a sheet of frames this narrows the button to one frame; `arrange` scales by this size.
    banner->setContentSize(size);
    if (game.frames > 1)
    {
        banner->setOpacity(0.0f); // it would show the whole sheet
        auto* current =
            addWidget(banner, new cAnimSprite(image.get(), size), {.anchor = ANCHOR_BOTTOM_LEFT, .tag = CurrentFrame});
        // The next frame lies above the current one and starts out invisible. Tile 1 must agree
        // with the initial `nextFrame` of the slide show.
        auto* next = addWidget(banner, new cAnimSprite(image.get(), size),
                               {.anchor = ANCHOR_BOTTOM_LEFT, .z = 1, .tag = NextFrame, .opacity = 0.0f});
        next->setTileIndexInt(1);
        mSlideShows.push_back({game, current, next});
    }
    return banner;
}

void cInHouseAdsWindow::arrange(const std::vector<cButton*>& banners)
{
    const float height = mScrollArea->getContentSize().y;
    float x = mSafeMin.x + MARGIN;
    float end = 0.0f;
    for (size_t i = 0; i < banners.size(); i++)
    {
        const bool large = i == 0;
        // After the large banner, odd places go to the upper row and even ones to the lower. `x`
        // stays put after an upper banner, so the one below it gets the same left edge.
        const bool lowerRow = !large && i % 2 == 0;
        const sGuiVec2 size = banners[i]->getContentSize();
        // Scaled by height alone. With an area 700 high, a small banner of 400 by 200 gets 0.45 *
        // 700 / 200 = 1.575 and becomes 630 by 315, which leaves 35 between the rows.
        const float scale = (large ? 1.0f : SMALL_BANNER) * height / size.y;
        banners[i]->setScale(scale);
        banners[i]->setPosition({x, lowerRow ? height / 2 : height});

        const float right = x + size.x * scale;
        // Kept apart from `x`, which doesn't move on after an upper banner; otherwise a last
        // banner without a partner below would lie outside the scrolled content.
        end = std::max(end, right);
        if (large || lowerRow)
            x = right + (large ? LARGE_GAP : GAP);
    }
    mScrollArea->setVirtualContentSize({end + MARGIN, height}, true);
}

/// What was downloaded goes before what is packaged. It is decoded only once, which takes frames for a large one.
shared_ptr<cImage> cInHouseAdsWindow::findImage(const sGame& game)
{
    const std::string name = CACHED_IMAGE_PREFIX + game.img;
    const bool renewed = mAds->takeRenewal(game.img);
    if (const shared_ptr<cGuiResource> known = guiManager().findResource(eGuiResourceType::Image, name.c_str()))
    {
        // A renewed file has the same name as the old picture, so the loaded one is dropped and
        // the code goes on to decode the new file.
        if (renewed)
            known->unload();
        if (known->isLoaded())
            return guiManager().findOrAddImage(name.c_str());
    }

    const shared_ptr<cFile> file = cInHouseAds::loadCachedImage(game);
    if (!file)
        return cInHouseAds::isImagePackaged(game)
                   ? guiManager().loadImage((cInHouseAds::PACKAGE_FOLDER + game.img).c_str())
                   : nullptr;
    const sImageInfo info = measureImage(file->getData(), file->getSize());
    // The size is measured before decoding, so that an oversized picture never takes up its
    // memory. Of 16777216 pixels the first may use 4194304, say 2048 by 2048; if it does, 12582912
    // are left and the next may use 3145728. Reused and packaged pictures skip this test, but
    // `addBanner` counts them too.
    const bool small = int64_t(info.width) * info.height <= mPixelsLeft / 4; // so there is always room for more
    const sDecodedImage decoded = small ? decodeImage(file->getData(), file->getSize(), 4) : sDecodedImage();
    if (!decoded.pixels)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "Invalid or missing image file: %s", game.img.c_str());
        return nullptr;
    }
    const shared_ptr<cImage> image = guiManager().findOrAddImage(name.c_str());
    image->setBuffered(true); // after a lost graphics device no file of this name could be found
    image->load(decoded.pixels.get(), uint32_t(decoded.width * decoded.height * 4), decoded.width, decoded.height,
                eImageFormat::Rgba8);
    return image;
}

void cInHouseAdsWindow::update(float elapsed)
{
    // Any change of the done time redraws the banners, whether or not the list was answered; only
    // an answer hides the indicator.
    if (mAds->getDoneTime() != mSeenDoneTime)
    {
        mSeenDoneTime = mAds->getDoneTime();
        if (mAds->isListAnswered())
            hideIndicator();
        refreshGames();
    }
    // Measured from the opening by the performance counter, and done once, thanks to `mTimedOut`.
    // A download still running is given up, and the banners are drawn from what has arrived.
    if (!mTimedOut && cTimer::getPCDifference(mOpenTime, now()) > LONGEST_WAIT)
    {
        mTimedOut = true;
        hideIndicator();
        if (mAds->getState() != cInHouseAds::Stopped)
        {
            mAds->cancel();
            refreshGames();
        }
    }

    if (cWidget* indicator = getChildByTag(Indicator); indicator && indicator->getVisible())
        indicator->setRotation(indicator->getRotation() + elapsed * INDICATOR_SPEED);
    // Comes after the refreshes above, so the sprites are those of the present banners.
    for (sSlideShow& show : mSlideShows)
        show.update(elapsed);
}

void cInHouseAdsWindow::hideIndicator()
{
    if (cWidget* indicator = getChildByTag(Indicator))
        indicator->setVisible(false);
}

void cInHouseAdsWindow::onButtonPressed(cButton* button)
{
    if (button->getTag() == Exit)
        removeFromParent();
    else if (const size_t index = size_t(button->getTag() - FirstGame); index < mGames.size())
        cSingleton<cDeviceAndSystem>::mSingleton->openURL(mGames[index].url.c_str());
}

/// The times come from a download and may be anything.
void cInHouseAdsWindow::sSlideShow::update(float elapsed)
{
    // Written as a negation so that NaN is turned away along with zero and negative times.
    if (!(game.totalAnimTime > 0.0f))
        return;
    time += elapsed;
    if (time >= game.totalAnimTime)
    {
        // The remainder is kept, but one update moves on by one frame at most: with 2 seconds a
        // frame, a time of 5.3 becomes 1.3.
        time = std::fmod(time, game.totalAnimTime);
        // The current sprite takes over the picture that has just faded in, before the upper one
        // changes to the following frame. With three frames `nextFrame` runs 1, 2, 0.
        current->setTileIndexInt(nextFrame);
        nextFrame = (nextFrame + 1) % game.frames;
        next->setTileIndexInt(nextFrame);
    }
    const float left = game.totalAnimTime - time;
    // With 3 seconds a frame and a fade of 1, a time of 2.25 leaves 0.75 and gives an opacity of
    // 0.25. `left` is above zero here, so a fade time of zero or less never reaches the division.
    next->setOpacity(left < game.crossFadeTime ? 1.0f - left / game.crossFadeTime : 0.0f);
}
