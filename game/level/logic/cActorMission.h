#pragma once

#include "engine/world/cActorEvent.h"
#include "game/level/logic/cActorVirtualObject.h"
#include "game/level/logic/cGroundMark.h"

#include <optional>

/// One goal of a story mission, at the place to which the world's arrows point. The script counts it down; at 0 it
/// takes one off the mission's count in the save game. Scripts also win and lose the run through it.
class cActorMission : public cActorVirtualObject
{
    CLASS_DECL2(cActorMission, "cActorVirtualObject")

public:
    cActorMission() : cActorVirtualObject("editor/models/mission.h3d") {}

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void setPosition(const Zelk::vec3& position) override;

    // The script's actions.
    void decCounter(); // active or not
    void activate() { setActive(true); }
    void deactivate() { setActive(false); }
    void missionFailed();
    void missionSuccess();

    int getMissionId() const { return mMissionId; }
    void setMissionId(int id) { mMissionId = id; }
    const std::string& getName() const { return mName; }
    void setName(const std::string& name) { mName = name; }
    int getEventCounter() const { return mEventCounter; }
    void setEventCounter(int count) { mEventCounter = count; }
    bool isActive() const { return mActive; }
    void setActive(bool active);

    bool getShowIndicator() const { return mShowIndicator; }
    void setShowIndicator(bool show) { mShowIndicator = show; }
    float getShowIndicatorDistance() const { return mShowIndicatorDistance; }
    void setShowIndicatorDistance(float distance) { mShowIndicatorDistance = distance; }
    bool getFinishPositionIndicator() const { return mFinishPositionIndicator; }
    void setFinishPositionIndicator(bool finish) { mFinishPositionIndicator = finish; }
    bool getShowGroundMark() const { return mShowGroundMark; }
    void setShowGroundMark(bool show) { mShowGroundMark = show; } // at the next `create`
    float getGroundMarkHeightOffset() const { return mGroundMarkHeightOffset; }
    void setGroundMarkHeightOffset(float offset);

    Zelk::cActorEvent mActivatedEvent;
    Zelk::cActorEvent mFinishedEvent;

private:
    void placeGroundMark();

    int mMissionId = -1;          // none
    std::string mName = "NONAME"; // for the editor
    int mEventCounter = 1;        // steps left
    bool mActive = true;          // only then do arrows point to it

    bool mShowIndicator = true;
    float mShowIndicatorDistance = 100.0f; // metres within which the edge of the screen marks it
    bool mFinishPositionIndicator = false; // no goal that counts, but a place that is always pointed to
    bool mShowGroundMark = false;
    float mGroundMarkHeightOffset = 0.1f; // metres
    std::optional<cGroundMark> mGroundMark;
};
