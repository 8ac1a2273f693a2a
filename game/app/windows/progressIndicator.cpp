#include "game/app/windows/progressIndicator.h"

#include "game/app/widgets/actions.h"
#include "game/app/widgets/layout.h"

using namespace Zelk;

static constexpr int STORE_PAGE_TAG = 797;
static constexpr sGuiVec2 BASE_SIZE = {480.0f, 320.0f}; // layout units
static constexpr float HALF_TURN = 0.3f;                // seconds

static void onProgressCancelled(cButton* button)
{
    guiRoot()->removeChildByTag(button->getTag());
}

void showProgressIndicator(int tag, float cancelDelay)
{
    auto* layer = new cDockLayout(eDockLayout::FitCenter, BASE_SIZE, true);
    guiRoot()->addChild(layer, eLayer::Popup, tag);
    makeModal(layer);
    addDimmer(layer);
    addSprite(layer, "images/progress_indicator.png", {.at = BASE_SIZE * 0.5f, .z = 1001, .scale = 0.7f})
        ->runAction(new cGuiRepeatForever(new cGuiLinearBy(HALF_TURN, cWidget::getPropertyRotation(), PI)));
    if (cancelDelay < 0.0f)
        return;

    cButton* cancel = addWidget(layer, new cButtonNormal("CANCEL"), {.at = {240, 100}, .tag = tag, .scale = 0.375f});
    cancel->mOnPressed.addHandler(onProgressCancelled, layer);
    cancel->setVisible(false);
    cancel->runAction(after(cancelDelay, new cGuiSet(cWidget::getPropertyVisible(), true)));
}

void hideProgressIndicator(int tag)
{
    guiRoot()->removeChildByTag(tag);
}

void storePageWaitingURL(bool waiting)
{
    if (waiting)
        showProgressIndicator(STORE_PAGE_TAG, NO_CANCEL);
    else
        hideProgressIndicator(STORE_PAGE_TAG);
}
