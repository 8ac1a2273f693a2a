#include "game/app/windows/cMessageBox.h"

#include "game/app/widgets/animations.h"
#include "game/app/windows/conversation.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

static constexpr sGuiVec2 PANEL_POSITION = {600.0f, 475.0f};
static constexpr sGuiVec2 PANEL_SIZE = {640.0f, 300.0f}, SMALL_PRINT_PANEL_SIZE = {640.0f, 400.0f};
static constexpr float TEXT_MARGIN = 20.0f;
static constexpr float TEXT_TOP = 50.0f, CENTERED_TEXT_MIDDLE = 120.0f; // below the panel's upper edge
static constexpr float ROW_MARGIN = 0.05f;                              // of the panel's width, at both ends
static constexpr float ROW_HEIGHT = 50.0f;
static constexpr int BUTTON_Z = 1, PANEL_Z = 10, TEXT_Z = 100;

static constexpr float FADE_TIME = 0.2f; // seconds

static constexpr int MECHANIC_RESCUE_MISSION = 2; // of the first map

/// Until the mechanic has come down from his roof, the courier does the talking.
static bool hasMechanicJoined()
{
    return userData().getCurrentMap() >= 1 || userData().hasFinishedMission(MECHANIC_RESCUE_MISSION);
}

cMessageBox::cMessageBox(const cLocalizedString& title, const cLocalizedString& text, eMessageBoxType::Enum type,
                         float verticalOffset)
    : cDockLayout(eDockLayout::FitCenter, DESIGN_SIZE, true)
{
    makeModal(this);
    addDimmer(this);
    mPanel = addPanel(this, type == eMessageBoxType::SmallPrint ? SMALL_PRINT_PANEL_SIZE : PANEL_SIZE,
                      {.at = PANEL_POSITION + sGuiVec2{0.0f, verticalOffset}, .z = PANEL_Z});
    if (type == eMessageBoxType::Conversation)
        buildConversation(text);
    else
        buildNotice(title, text, type);
}

cButtonNormal* cMessageBox::addButton(int tag, const cLocalizedString& text, int key)
{
    cButtonNormal* button = addAnswer(cButtonNormal::DEFAULT_IMAGE, text, {}, tag, key);
    mButtons.push_back(button);
    layOutButtons();
    return button;
}

cButtonNormal* cMessageBox::addCloseButton(int tag, int key)
{
    return addAnswer("images/button_x.png", NO_TEXT, mPanel->getContentSize(), tag, key);
}

void cMessageBox::removeButtons()
{
    for (cButtonNormal* button : std::exchange(mButtons, {}))
        button->removeFromParent();
}

void cMessageBox::show()
{
    if (mButtons.empty())
        addButton(OK, "OK", eGuiKey::Back);
    FadeInHier(this, 0.0f, FADE_TIME, true);
    guiRoot()->addChild(this, eLayer::Popup);
}

void cMessageBox::buildNotice(const cLocalizedString& title, const cLocalizedString& text, eMessageBoxType::Enum type)
{
    const bool smallPrint = type == eMessageBoxType::SmallPrint;
    const sGuiVec2 size = mPanel->getContentSize();
    const float width = size.x - 2.0f * TEXT_MARGIN;

    addHeader(mPanel, title, smallPrint ? FONT_TEXT : FONT_BIG);
    if (type == eMessageBoxType::Centered)
        addText(mPanel, text, FONT_TEXT, width,
                {.at = {TEXT_MARGIN, size.y - CENTERED_TEXT_MIDDLE}, .anchor = ANCHOR_LEFT, .z = TEXT_Z},
                eMultiLabelAlign::Center);
    else
        addText(mPanel, text, smallPrint ? FONT_SMALL : FONT_TEXT, width,
                {.at = {TEXT_MARGIN, size.y - TEXT_TOP}, .anchor = ANCHOR_TOP_LEFT, .z = TEXT_Z});
}

void cMessageBox::buildConversation(const cLocalizedString& text)
{
    const bool mechanic = hasMechanicJoined();
    addHeader(mPanel, mechanic ? "GREG" : "VINCE");
    addPortrait(mPanel, mechanic ? MECHANIC_PORTRAIT : "images/npc/portrait_male1.png");
    mSpeech = addSpeech(mPanel, text);
    mButtons.push_back(addAnswer("images/Button_112.png", "OK", CONVERSATION_OK_POSITION, OK, eGuiKey::Back));
    guiManager().mActionQueue.schedule({this, &cMessageBox::updateConversation}, this, 0.0f, false);
}

cButtonNormal* cMessageBox::addAnswer(const char* image, const cLocalizedString& text, const sGuiVec2& position,
                                      int tag, int key)
{
    cButtonNormal* button = ::addButton(mPanel, image, text, {.at = position, .z = BUTTON_Z, .tag = tag},
                                        {this, &cMessageBox::onButtonPressed});
    button->mKeyCode = key;
    if (key == eGuiKey::Back)
        button->mControllerButton = eGuiControllerButton::Back;
    return button;
}

void cMessageBox::layOutButtons()
{
    const float width = mPanel->getContentSize().x;
    const float share = (1.0f - 2.0f * ROW_MARGIN) * width / float(mButtons.size());
    for (size_t i = 0; i < mButtons.size(); i++)
        mButtons[i]->setPosition({ROW_MARGIN * width + (float(i) + 0.5f) * share, ROW_HEIGHT});
}

void cMessageBox::updateConversation(float dt)
{
    mConversationTime += dt;
    mSpeech->mVisibleChars = int(TYPING_SPEED * mConversationTime);
}

void cMessageBox::onButtonPressed(cButton* button)
{
    mResult = int(button->getTag());
    mFinishedEvent.raiseNow(this);
    FadeOutHier(this, 0.0f, FADE_TIME, true, true);
}
