#pragma once

#include "game/level/logic/cActorTrigger.h"
#include "game/level/logic/cGroundMark.h"

#include <optional>
#include <string>

namespace Zelk
{
class cLabel;
}

/// What is painted on an activity's cross.
namespace eMarkType
{
enum Enum : int
{
    Search = 0,
    Activate = 1,
    Reload = 2,
};
}

/// A blinking cross on which the car must stay for a while. A label counts the percents; whoever leaves early goes on
/// where he stopped. Done, the trigger leaves the world.
class cActorActivityTrigger : public cActorTrigger
{
    CLASS_DECL2(cActorActivityTrigger, "cActorTrigger")

public:
    cActorActivityTrigger();
    ~cActorActivityTrigger() override;

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void reset() override { mStayTimer = mStayTime; }
    void update(float dt) override;
    void setPosition(const Zelk::vec3& position) override;

    // These fill and empty the timer, which the script's actions leave alone.
    using cActorTrigger::activate;
    using cActorTrigger::deactivate;
    virtual void activate(const std::string& text);
    virtual void deactivate(const std::string& text);

    float getStayTimerEventDelay() const { return mStayTime; }
    void setStayTimerEventDelay(float seconds) { mStayTimer = mStayTime = seconds; }
    int getProgressEventPercent() const { return mProgressEventPercent; }
    void setProgressEventPercent(int percent) { mProgressEventPercent = percent; }
    const std::string& getActivityName() const { return mActivityName; }
    void setActivityName(const std::string& name) { mActivityName = name; }
    float getGroundMarkHeightOffset() const { return mGroundMarkHeightOffset; }
    void setGroundMarkHeightOffset(float offset);
    int getMarkType() const { return mMarkType; }
    void setMarkType(int type) { mMarkType = type; } // for the next `create`; an unknown one shows nothing

    Zelk::cActorEvent mStayTimerFinishedEvent;
    Zelk::cActorEvent mProgressEvent; // "ProgressEventPercent" is reached

protected:
    bool mRemoveAfterFinish = true; // otherwise it can be done again and again

private:
    void work(float dt);
    void finish();
    float getProgress() const { return 1.0f - mStayTimer / mStayTime; }

    void placeMarker();
    void blink(float dt);

    void showActivityUI(const std::string& name, float progress);
    void hideActivityUI(bool animated); // otherwise it is only dimmed
    void updateActivityUIPos(float dt);
    bool placeLabel(); // false when the trigger is behind the camera

    std::string mActivityName;
    float mStayTime = 1.0f;  // seconds
    float mStayTimer = 1.0f; // seconds left
    int mProgressEventPercent = 50;

    int mMarkType = eMarkType::Search;
    float mGroundMarkHeightOffset = 0.1f; // metres
    std::optional<cGroundMark> mMarker;
    float mBlinkTime = 0.0f; // of the current second

    Zelk::shared_ptr<Zelk::cLabel> mLabel; // null until the car has come
};
