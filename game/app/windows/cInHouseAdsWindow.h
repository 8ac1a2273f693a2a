#pragma once

#include "engine/gui/widgets/cDockLayout.h"
#include "game/app/services/cInHouseAds.h"
#include "game/app/windows/IPanel.h"

namespace Zelk
{
class cAnimSprite;
class cButton;
class cImage;
class cScrollArea;
} // namespace Zelk

/// Our other games, as banners that scroll sideways: the first one large, the others in two rows. A tap opens the
/// game's page in the store. While the list is downloaded it shows what there is, and again when all has come. It shows
/// itself and belongs to the GUI.
class cInHouseAdsWindow : public IPanel, public Zelk::cDockLayout
{
public:
    enum eTag
    {
        Banners = 1,
        Indicator = 2,
        Exit = 3,
        CurrentFrame = 4,
        NextFrame = 5,
        FirstGame = 6, // and the others by their place in the list
    };

    cInHouseAdsWindow(cInHouseAds* ads, bool downloading);
    ~cInHouseAdsWindow() override;

    const char* getOnBackPanelName() override { return "inhouseads"; }
    void onRemove() override;

    /// Makes the banners anew, scrolled as they were.
    void refreshGames();

private:
    using sGame = cInHouseAds::sGameDescription;

    /// The frames of a banner, each fading in over the last.
    struct sSlideShow
    {
        void update(float elapsed);

        sGame game;
        Zelk::cAnimSprite* current;
        Zelk::cAnimSprite* next;
        int nextFrame = 1;
        float time = 0.0f; // seconds of the current frame
    };

    void addFrame(bool downloading);
    Zelk::cButton* addBanner(const sGame& game, int tag); // null without a picture that can be shown
    void arrange(const std::vector<Zelk::cButton*>& banners);
    Zelk::shared_ptr<Zelk::cImage> findImage(const sGame& game);

    void update(float elapsed);
    void hideIndicator();
    bool eventHandler(cWidget* widget, Zelk::sGuiEvent& event) { return true; }
    void onButtonPressed(Zelk::cButton* button);

    cInHouseAds* mAds;
    std::vector<sGame> mGames; // as they were drawn: the list itself may change under the banners
    std::vector<sSlideShow> mSlideShows;
    Zelk::cScrollArea* mScrollArea = nullptr;
    uint64_t mOpenTime;      // performance counter
    uint64_t mSeenDoneTime;  // the list's, when the banners were made
    int64_t mPixelsLeft = 0; // for banners not yet drawn
    bool mTimedOut = false;
};
