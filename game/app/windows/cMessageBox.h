#pragma once

#include "engine/core/cEvent.h"
#include "engine/gui/sGuiEvent.h"
#include "engine/gui/text/localization.h"
#include "engine/gui/widgets/cDockLayout.h"

#include <vector>

class cButtonNormal;
namespace Zelk
{
class cButton;
class cMultiLabel;
} // namespace Zelk

namespace eMessageBoxType
{
enum Enum
{
    Plain = 0,
    Centered = 1,
    Conversation = 2, // somebody in the camp speaks: his name is the title, and the text types itself
    SmallPrint = 3,   // on a taller panel
};
}

/// A question or notice over the dimmed screen. It reports the first button that is pressed and then goes by itself:
///
///     auto* box = new cMessageBox("EXIT", "DO YOU REALLY WANT TO QUIT?", eMessageBoxType::Centered);
///     box->addButton(No, "NO");
///     box->addButton(Yes, "YES");
///     box->mFinishedEvent.addHandler({this, &cMainMenuWindow::onExitDialogFinished}, this);
///     box->show();
class cMessageBox : public Zelk::cDockLayout
{
public:
    static constexpr int NO_RESULT = -1;
    static constexpr int OK = 0; // tag of the button that a box has by itself

    cMessageBox(const Zelk::cLocalizedString& title, const Zelk::cLocalizedString& text, eMessageBoxType::Enum type,
                float verticalOffset = 0.0f);

    /// In one row, from left to right.
    cButtonNormal* addButton(int tag, const Zelk::cLocalizedString& text, int key = Zelk::eGuiKey::None);
    cButtonNormal* addCloseButton(int tag, int key); // on the corner, and no part of the row
    void removeButtons();                            // of the row

    /// An empty row gets "OK", which the back key presses, too.
    void show();

    int getResult() const { return mResult; } // the pressed button's tag
    cWidget* getPanel() const { return mPanel; }

    Zelk::cEvent<cMessageBox*> mFinishedEvent;

private:
    void buildNotice(const Zelk::cLocalizedString& title, const Zelk::cLocalizedString& text,
                     eMessageBoxType::Enum type);
    void buildConversation(const Zelk::cLocalizedString& text);
    cButtonNormal* addAnswer(const char* image, const Zelk::cLocalizedString& text, const Zelk::sGuiVec2& position,
                             int tag, int key);
    void layOutButtons();
    void updateConversation(float dt);
    void onButtonPressed(Zelk::cButton* button);

    cWidget* mPanel = nullptr;
    std::vector<cButtonNormal*> mButtons;
    int mResult = NO_RESULT;
    Zelk::cMultiLabel* mSpeech = nullptr; // of a conversation
    float mConversationTime = 0.0f;       // seconds
};
