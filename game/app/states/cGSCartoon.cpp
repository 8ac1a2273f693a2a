/*
 * Shows one comic page for each chapter and moves the story on. When all missions are done,
 * onEnter first unlocks the next chapter, so the page belongs to the chapter that is about to
 * begin. showIntro builds it from the tables by mChapter, with or without fades, and notes in
 * mBuildUpTime whether there is something to skip. In eventHandler a tap rebuilds the page without
 * fades while that time is positive, and otherwise leaves for the camp, or for the credits after
 * the last chapter.
 */
#include "game/app/states/cGSCartoon.h"

#include "game/app/widgets/actions.h"
#include "game/app/widgets/layout.h"
#include "game/audio/cGameMusic.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cAchievementData.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

namespace
{

/// How a part of the page appears. Seconds from the page's beginning.
struct sFade
{
    float delay, duration;
};
// The background is complete at 0.5 + 1.0 = 1.5 s, which is when the title and the drop begin.
constexpr sFade BACKGROUND_FADE = {0.5f, 1.0f}, TITLE_FADE = {1.5f, 1.0f}, DROP = {1.5f, 1.0f};
// Panels that take turns begin at 2.5, 4.7, 6.9 s and so on. Each fade lasts 1.2 s, which leaves a
// second of rest before the next.
constexpr float FIRST_PANEL = 2.5f, PANEL_INTERVAL = 2.2f, PANEL_FADE_TIME = 1.2f;
constexpr float SHADING_FADE_TIME = 1.7f, SKIP_SIGN_FADE_TIME = 0.3f;

constexpr sGuiVec2 TITLE_PLACE = {600.0f, 760.0f};
constexpr float DROP_HEIGHT = 100.0f;

struct sPage
{
    const char* image;
    float shadingDelay = 2.0f; // seconds until the panels' ground darkens
};
// The index is the chapter number that gFrames uses, so both tables must grow together.
constexpr sPage gCartoonBackgrounds[] = {
    {"images/intro/Intro_background.jpg"},    {"images/intro/C0_background.jpg"}, {"images/intro/C1_background.jpg"},
    {"images/intro/C2_background.jpg", 4.2f}, {"images/intro/C3_background.jpg"}, {"images/intro/C4_background.jpg"},
    {"images/intro/C5_background.jpg"},       {"images/intro/C6_background.jpg"}, {"images/intro/C7_background.jpg"},
};

enum class eEntrance
{
    InTurn, // fades in after the one before
    WithBackground,
    Drops,
};
struct sFrame
{
    int chapter;
    const char* image;
    sGuiVec2 center;
    int z = 0;
    eEntrance entrance = eEntrance::InTurn;
};
// Within a chapter, the order of the rows is the order of appearance. Frames with another entrance
// than InTurn use up no turn, so they don't delay those after them.
constexpr sFrame gFrames[] = {
    {0, "images/intro/Intro_01.png", {594, 508}},
    {0, "images/intro/Intro_02.png", {333, 175}},
    {0, "images/intro/Intro_03.png", {879, 183}},

    {1, "images/intro/C0_01.png", {594, 521}},
    {1, "images/intro/C0_02.png", {220, 175}},
    {1, "images/intro/C0_03.png", {526, 193}},
    {1, "images/intro/C0_04.png", {897, 170}},

    {2, "images/intro/C1_01.png", {172, 349}},
    {2, "images/intro/C1_02.png", {449, 243}},
    {2, "images/intro/C1_03.png", {895, 256}},

    {3, "images/intro/C2_01.png", {476, 598}},
    {3, "images/intro/C2_02.png", {601, 420}},
    {3, "images/intro/C2_03.png", {264, 176}},
    {3, "images/intro/C2_04.png", {831, 175}},

    {4, "images/intro/C3_01.png", {202, 594}, 1},
    {4, "images/intro/C3_02.png", {596, 545}},
    {4, "images/intro/C3_03.png", {591, 282}},

    {5, "images/intro/C4_01.png", {627, 465}},
    {5, "images/intro/C4_02.png", {627, 206}},

    {6, "images/intro/C5_01.png", {592, 669}},
    {6, "images/intro/C5_02.png", {791, 194}},

    {7, "images/intro/C6_01.png", {603, 439}},
    {7, "images/intro/C6_02.png", {604, 173}},

    {8, "images/intro/C7_03.png", {594, 428}},
    {8, "images/intro/C7_04.png", {307, 169}},
    {8, "images/intro/C7_05.png", {863, 197}},
    {8, "images/intro/C7_02.png", {573, 517}, 0, eEntrance::Drops},
    {8, "images/intro/C7_01.png", {594, 639}, 0, eEntrance::WithBackground},
};

/// To the opacity that the widget has.
void appear(cWidget* widget, bool animated, const sFade& fade)
{
    if (!animated)
        return;
    // The opacity is read before it is set to 0; the other way round the widget would fade to
    // nothing. The title's backing, for one, ends at its 0.2.
    widget->runAction(after(fade.delay, fadeTo(fade.duration, widget->getOpacity())));
    widget->setOpacity(0.0f);
}

void dropIn(cWidget* panel)
{
    // The target is read before the panel is moved away. One placed at y 517 starts at 617 with no
    // size, and arrives in full size at 1.5 + 1.0 = 2.5 s.
    panel->runAction(after(DROP.delay, moveTo(DROP.duration, panel->getPosition())));
    panel->runAction(after(DROP.delay, scaleTo(DROP.duration, 1.0f)));
    panel->setPosition(panel->getPosition() + sGuiVec2{0.0f, DROP_HEIGHT});
    panel->setScale(0.0f);
}

bool isNewGame()
{
    for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
        if (userData().getActiveMissionID(slot) != sMission::NONE)
            return false;
    // Empty slots alone don't make a new game; the player must also still be at the first map.
    return userData().getLastUnlockedMap() == 0;
}

void finishStory()
{
    userData().recordStoryFinished();

    const int day = userData().getCurrentDay();
    achievements().achievementEventNonIncrement(eAchievementTypes::StoryFinished, 1);
    // The limits overlap: day 45 earns all three achievements, day 80 the first and the last, day
    // 101 only the first.
    if (day <= 60)
        achievements().achievementEventNonIncrement(eAchievementTypes::StoryIn60Days, 1);
    if (day <= 100)
        achievements().achievementEventNonIncrement(eAchievementTypes::StoryIn100Days, 1);
}

void finishChapter()
{
    // After the last of 8 maps this gives 8, one past the end, and other code relies on that:
    // addTitle writes THE END, goToBase leads to the credits, and cGSBase sets the current map
    // back to 0.
    const int next = userData().getLastUnlockedMap() + 1;
    userData().setLastUnlockedMap(next);
    userData().setCurrentMap(next);
    // needToShowCartoon only let us in with the story incomplete, so it takes the new values set
    // above to make this true.
    if (userData().isStoryComplete())
        finishStory();
}

} // namespace

bool cGSCartoon::needToShowCartoon()
{
    // A page is due before the first chapter and whenever a chapter's missions are all finished,
    // but no more once the story is complete.
    return !userData().isStoryComplete() && (userData().hasFinishedAllMission() || isNewGame());
}

void cGSCartoon::onEnter(const char* previousState, const char* parameter)
{
    cSingleton<cGameMusic>::mSingleton->stopMusic();
    // Created even if no page is due, because goToBase makes it modal.
    mPage = guiRoot()->addChild(new cDockLayout(eDockLayout::FitCenter, DESIGN_SIZE, true), eLayer::Popup);
    mPage->setEventHandler({this, &cGSCartoon::eventHandler}, this);

    if (!needToShowCartoon())
        return goToBase();
    // This must come after needToShowCartoon, which would say no once the last chapter is
    // finished, and before mChapter is read, or the old chapter's page would be shown again.
    if (userData().hasFinishedAllMission())
        finishChapter();
    mChapter = userData().getLastUnlockedMap();
    showIntro(true);
}

void cGSCartoon::onExit(const char* nextState)
{
    dismiss(mPage);
}

void cGSCartoon::showIntro(bool animated)
{
    // A chapter beyond the table gets the last page: with 9 entries, chapter 9 is shown on page 8.
    const sPage& page = gCartoonBackgrounds[std::min<size_t>(mChapter, std::size(gCartoonBackgrounds) - 1)];
    addDimmer(mPage.get(), 1.0f, -1);
    appear(addSprite(mPage.get(), page.image, {.at = DESIGN_CENTER}), animated, BACKGROUND_FADE);
    addTitle(animated);

    cWidget* shading = addSprite(mPage.get(), "images/intro/cutscene_gradient.png", {.anchor = ANCHOR_BOTTOM_LEFT});
    shading->setMaterial("multiply.gmt");
    shading->setScaleXY({DESIGN_SIZE.x / shading->getContentSize().x, DESIGN_SIZE.y / shading->getContentSize().y});
    appear(shading, animated, {page.shadingDelay, SHADING_FADE_TIME});

    const float complete = addPanels(animated);
    // Zero tells eventHandler that there is nothing left to skip, so the next tap leaves.
    mBuildUpTime = animated ? complete : 0.0f;

    // Only a sign: the whole page takes the tap.
    const sGuiVec2 corner = {mPage->mSafeMax.x - 4, mPage->mSafeMin.y + 4};
    appear(addSprite(mPage.get(), "images/intro/button_skip_intro.png", {.at = corner, .anchor = ANCHOR_BOTTOM_RIGHT}),
           animated, {complete, SKIP_SIGN_FADE_TIME});
}

void cGSCartoon::addTitle(bool animated)
{
    const cMapData* map = gameData().getMap(mChapter);
    const cLocalizedString text = map ? formatText("CHAPTER %d - %s", mChapter + 1, map->mName.c_str()) : "THE END";
    cLabel* title = addLabel(mPage.get(), text, FONT_BIG, {.at = TITLE_PLACE, .z = 1});
    // Made after the title because its width follows from the text; the title's z of 1 keeps it in
    // front.
    cWidget* backing = addPanel(mPage.get(), {title->getContentSize().x + 40, 60}, {.at = TITLE_PLACE, .opacity = 0.2f},
                                "images/panel_highlight_rounded.png");
    appear(title, animated, TITLE_FADE);
    appear(backing, animated, TITLE_FADE);
}

float cGSCartoon::addPanels(bool animated)
{
    float turn = FIRST_PANEL;
    for (const sFrame& frame : gFrames)
    {
        if (frame.chapter != mChapter)
            continue;
        cWidget* panel = addSprite(mPage.get(), frame.image, {.at = frame.center, .z = frame.z});
        switch (frame.entrance)
        {
        case eEntrance::InTurn:
            appear(panel, animated, {turn, PANEL_FADE_TIME});
            turn += PANEL_INTERVAL;
            break;
        case eEntrance::WithBackground: appear(panel, animated, BACKGROUND_FADE); break;
        case eEntrance::Drops: dropIn(panel); break;
        }
    }
    // The moment at which one more panel would begin. Three in turn give 2.5 + 3 * 2.2 = 9.1 s, a
    // second after the third has faded in at 8.1 s. The skip sign appears then.
    return turn;
}

bool cGSCartoon::eventHandler(cWidget* widget, sGuiEvent& event)
{
    const bool tap = event.kind == eGuiEvent::TouchBegan || isBackPress(event);
    if (tap && mBuildUpTime > 0.0f)
    {
        // Only the children go, with their running fades; the page itself stays and keeps its
        // event handler.
        mPage->removeAllChildren();
        showIntro(false);
    }
    else if (tap)
    {
        goToBase();
    }
    return true;
}

void cGSCartoon::goToBase()
{
    makeModal(mPage.get()); // players tap fast here, and must not leave twice
    if (userData().getCurrentMap() < gameData().getNumMaps())
        changeBehindLoadingWindow("base", "", eLoadingWindowMode::Career);
    else
        changeBehindLoadingWindow("menu", "credits", eLoadingWindowMode::Career);
}
