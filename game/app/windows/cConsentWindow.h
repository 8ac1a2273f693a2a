#pragma once

#include "engine/core/cEvent.h"
#include "engine/gui/widgets/cDockLayout.h"

namespace Zelk
{
class cButton;
}

/// Asks for consent to the advertisements' terms, where the law wants that. The only way out is to tick the box and
/// press OK, which is saved at once.
class cConsentWindow : public Zelk::cDockLayout
{
public:
    enum eTag
    {
        Policy = -99,
        Accept = -98,
        Ok = -97,
    };

    cConsentWindow();
    void show();

    Zelk::cEvent<cConsentWindow*> mAcceptedEvent;

private:
    void onButtonPressed(Zelk::cButton* button);
    void setAgreed(bool agreed);
    void confirm();

    bool mAgreed = false;
    cWidget* mTick = nullptr;
    Zelk::cButton* mOkButton = nullptr;
};
