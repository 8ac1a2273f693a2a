#pragma once

#include "engine/gui/widgets/cDockLayout.h"

#include <array>

namespace Zelk
{
class cButton;
class cLabel;
} // namespace Zelk

/// What lies over the picture of a drive: pedals and arrows for the fingers, what there is to do, and the speed. Keys
/// do the same as the fingers.
class cDriveHud : public Zelk::cDockLayout
{
public:
    cDriveHud();

    enum eControl
    {
        Left,
        Right,
        Brake,
        Gas,
        ControlCount,
    };
    bool isHeld(eControl control) const; // by a finger or a key

    bool isPaused() const { return mPaused; } // by its button

    static constexpr int MISSION_COUNT = 3;
    void setMission(int index, const char* text, int done, int all);
    void setSpeed(int kilometresPerHour);
    void setRevs(float share); // 0 to 1

    bool handleEvent(Zelk::sGuiEvent& event) override;
    void drawHier(Zelk::cGuiRenderer* renderer) override;

private:
    void addControls();
    void addMissions();
    void addGauges();
    void addPause();
    void togglePause(Zelk::cButton*);
    Zelk::cLabel* addLabel(const char* font, const Zelk::sGuiVec2& position, float anchor);

    // All of them are children and live as long as the layout.
    std::array<Zelk::cButton*, ControlCount> mButtons;
    std::array<bool, ControlCount> mKeys = {}; // held down
    std::array<Zelk::cLabel*, MISSION_COUNT> mMissions;
    std::array<Zelk::cWidget*, MISSION_COUNT> mDone; // crosses a mission out
    Zelk::cLabel* mSpeed = nullptr;
    Zelk::cButton* mRevs = nullptr;
    bool mPaused = false;
};
