#pragma once

#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

namespace Zelk
{
class cSlider;
}

/// What convoy and base defence have in common: a day of the story with something to guard, whose health is shown at
/// the bottom of the screen. Such a day can be failed.
class cGameWorldGuardDuty : public cGameWorldZoduzoruzi
{
public:
    using cGameWorldZoduzoruzi::cGameWorldZoduzoruzi;

    void update(float dt) override;

protected:
    virtual float getGuardedHealth() const = 0; // 0 to 1

    void createHealthPanel(const Zelk::cLocalizedString& caption);
    void win();
    bool isLost() const { return mPhase == ePhase::Wrecked || mPhase == ePhase::Failed; }

private:
    void createResultsTitle() override;

    // They lie among the controls.
    Zelk::cWidget* mHpPanel = nullptr;
    Zelk::cSlider* mHpSlider = nullptr;
};
