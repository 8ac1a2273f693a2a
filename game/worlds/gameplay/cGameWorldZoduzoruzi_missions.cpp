/*
 * Counts down mission goals and draws the pointers that lead to mission places. Kills and finished
 * scripts lower counters in the user data, flag the slot in mMissionProgressed and refresh the
 * labels. initMissionAreas gives each actor of an active mission an arrow near the car and a
 * marker at the window's edge. updateMissionAreas then fades and places both from frame to frame,
 * and mMissionTime, which runs only during play, times the arrow's sweep.
 */
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

#include "engine/render/cRenderNodeCamera.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/app/widgets/layout.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/level/logic/cActorMission.h"

using namespace Zelk;

// A full fade takes half a second, as opacity runs from 0 to 1.
static constexpr float POINTER_FADE_RATE = 2.0f; // a second

// The arrow shows the way to a slow car. When a run begins it sweeps out once, so that it is noticed.
static constexpr float ARROW_MAX_SPEED = 12.0f;                // metres a second
static constexpr float ARROW_MIN_DISTANCE = 10.0f;             // metres; nearer places speak for themselves
static constexpr float ARROW_LEAD = 8.0f, ARROW_SWEEP = 30.0f; // metres
static constexpr float SWEEP_START = 1.0f, SWEEP_END = 3.0f;   // seconds

// --- counting -------------------------------------------------------------------------------------------------------

const sMission* cGameWorldZoduzoruzi::getActiveMission(int slot)
{
    const cMapData* map = userData().getCurrentMapData();
    return map ? map->getMissionByID(userData().getActiveMissionID(slot)) : nullptr;
}

static bool wantsKills(const sMission* mission)
{
    // A finished mission may still sit in its slot with its counter at 0, and it takes no more
    // kills.
    return mission && mission->type == eMissionType::Kill && userData().getMissionCounter(mission->id) > 0;
}

void cGameWorldZoduzoruzi::updateKillMissionIdForZombieType()
{
    // Built anew each time, so a type whose mission has just been finished falls back to NONE or
    // to a later slot that wants it.
    mKillMissionIdForType.fill(sMission::NONE);
    // With slots 0 and 1 both after the same type, slot 1 is written first and slot 0 replaces it.
    // Negative targets cannot index the table and are left out.
    for (int slot = cUserData::MISSION_SLOTS - 1; slot >= 0; slot--) // the first slot has the last word
        if (const sMission* mission = getActiveMission(slot); wantsKills(mission) && mission->target >= 0)
            mKillMissionIdForType[mission->target] = mission->id;
}

void cGameWorldZoduzoruzi::onKilledMission(eZombieType::Enum type)
{
    // One kill counts in every slot that wants it, so a mission for this type and one for any type
    // both move on.
    for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
    {
        const sMission* mission = getActiveMission(slot);
        if (!wantsKills(mission) || (mission->target != type && mission->target != eZombieType::Any))
            continue;
        // The table lists only missions with kills left, so it is rebuilt when decMissionCounter
        // returns true.
        if (userData().decMissionCounter(mission->id))
            updateKillMissionIdForZombieType();
        mMissionProgressed[slot] = true;
    }
    refreshMissionLabels();
}

void cGameWorldZoduzoruzi::onScriptCompleted(int missionId)
{
    const cMapData* map = userData().getCurrentMapData();
    const sMission* mission = map ? map->getMissionByID(missionId) : nullptr;
    if (!mission)
        return;

    const bool scripted = mission->type == eMissionType::Script || mission->type == eMissionType::Convoy;
    // The test for a counter above 0 keeps a script that completes again from counting below zero.
    if (scripted && userData().getMissionCounter(missionId) > 0)
    {
        userData().decMissionCounter(missionId);
        onScriptCounterDecremented(missionId);
    }
    else
        refreshMissionLabels();
}

void cGameWorldZoduzoruzi::onScriptCounterDecremented(int missionId)
{
    const int slot = userData().findSlot(missionId);
    // Outside play only a counter that reached 0 is flagged: 3 to 2 passes silently, 1 to 0 does
    // not.
    if (slot != cUserData::NO_SLOT && (isPlaying() || userData().getMissionCounter(missionId) == 0))
        mMissionProgressed[slot] = true; // it is no news that ruins count again each morning
    refreshMissionLabels();
}

void cGameWorldZoduzoruzi::tuneActorForDifficulty(cActor* actor)
{
    if (const cMapData* map = userData().getCurrentMapData())
        scaleZombie(actor, map->mZombieHpMod, map->mZombieDamageMod, map->getZombieCoinsWorthMul());
}

void cGameWorldZoduzoruzi::scaleZombie(cActor* actor, float health, float damage, float coins)
{
    // Any actor may be passed in, null too: the cast gives null for all but zombies, and those are
    // left alone.
    auto* zombie = dynamic_cast<cActorZombie*>(actor);
    if (zombie && zombie->getKind() == eActorKind::Zombie && zombie->needsTuneForDifficulty())
        zombie->scaleDifficulty(health, damage, coins);
}

// --- showing the way ------------------------------------------------------------------------------------------------

cSprite* cGameWorldZoduzoruzi::addPointer(const sGuiVec2& anchor, const sGuiColor3f& color) const
{
    // The sprite hangs in the view port, so it is scaled by hand: a window twice as wide as
    // DESIGN_SIZE.x gives a scale of 2.
    cSprite* pointer = addSprite(
        mView.getViewPort(), "images/indicator.png",
        {.anchor = anchor, .scale = guiManager().getWindowSize().x / DESIGN_SIZE.x, .color = color, .opacity = 0.0f});
    pointer->setVisible(false);
    return pointer;
}

/// Both in fractions of the window.
static void placePointer(cSprite& pointer, const sGuiVec2& position, const sGuiVec2& direction)
{
    // The angle must be taken in pixels, as fractions are skewed unless the window is square. In a
    // window of 1600 by 800, {0.1, 0.1} becomes {160, 80} and an angle of about -0.46, where the
    // bare fractions would give -0.79.
    const sGuiVec2 pixels = direction * guiManager().getWindowSize();
    pointer.setPosition(position * guiManager().getWindowSize());
    pointer.setRotation(std::atan2(-pixels.y, pixels.x));
}

static void fadePointer(cSprite& pointer, float step)
{
    // The clamp to 0..1 lets a step of -1 hide a pointer at once, whatever its opacity.
    pointer.setOpacity(saturate(pointer.getOpacity() + step));
    pointer.setVisible(pointer.getOpacity() > 0.0f);
}

static bool showsTheWay(const cActorMission& actor)
{
    // A finish position is still shown when the mission's counter has come down to 0; other places
    // are not.
    return actor.isActive() && actor.getShowIndicator() && actor.getEventCounter() > 0 &&
           (userData().getMissionCounter(actor.getMissionId()) > 0 || actor.getFinishPositionIndicator());
}

void cGameWorldZoduzoruzi::initMissionAreas()
{
    // The sprites are children of the view port, so they are detached before the list that knows
    // them is cleared.
    for (const sMissionArea& area : mMissionAreas)
    {
        area.arrow->removeFromParent();
        area.marker->removeFromParent();
    }
    mMissionAreas.clear();

    std::array<int, cUserData::MISSION_SLOTS> places = {};
    for (const shared_ptr<cActor>& actor : mActors)
    {
        auto* mission = dynamic_cast<cActorMission*>(actor.get());
        if (!mission || mission->getMissionId() == sMission::NONE)
            continue;
        const int slot = userData().findSlot(mission->getMissionId());
        if (slot == cUserData::NO_SLOT)
            continue;

        // Only places with something left to do are counted; a finish position is no task of its
        // own.
        if (mission->getEventCounter() > 0 && !mission->getFinishPositionIndicator())
            places[slot]++;
        mMissionAreas.push_back({mission, flat(mission->getPosition()), addPointer(ANCHOR_CENTER, MISSION_COLORS[slot]),
                                 addPointer(ANCHOR_RIGHT, MISSION_COLORS[slot])});
    }

    for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
        if (places[slot] > 1) // all of them must be done in one day
            userData().setMissionCounter(userData().getActiveMissionID(slot), places[slot]);
}

void cGameWorldZoduzoruzi::updateMissionAreas(float dt)
{
    if (!userData().isOnLastUnlockedMap()) // no other has missions
        return;
    if (isPlaying())
        mMissionTime += dt;

    const float fade = POINTER_FADE_RATE * dt;
    for (const sMissionArea& area : mMissionAreas)
    {
        if (!showsTheWay(*area.actor))
        {
            fadePointer(*area.arrow, -1.0f);
            fadePointer(*area.marker, -1.0f);
            continue;
        }
        // The arrow goes first, because updateMissionMarker looks at whether it is still visible.
        fadePointer(*area.arrow, placeMissionArrow(area) ? fade : -fade);
        updateMissionMarker(area, fade);
    }
}

bool cGameWorldZoduzoruzi::placeMissionArrow(const sMissionArea& area)
{
    const bool wanted = mPhase == ePhase::WaitingForStart || area.actor->getFinishPositionIndicator() ||
                        (isPlaying() && (mMissionTime < SWEEP_END || mPlayerVehicle->getSpeed() < ARROW_MAX_SPEED));
    // When the arrow is not wanted it is not moved either, and fades out where it last stood.
    return wanted && pointTheWay(*area.arrow, area.position);
}

bool cGameWorldZoduzoruzi::pointTheWay(cSprite& arrow, const vec3& place) const
{
    const vec3 car = getPlayerPos();
    const vec3 way = flat(place - car);
    // This also keeps a zero vector from normalized below.
    if (length(way) <= ARROW_MIN_DISTANCE)
        return false;

    // At 2 seconds the lead is 8 + 30 * 0.5^0.8, about 25 metres; at 3 seconds it is 38, and after
    // that it drops back to 8.
    float lead = ARROW_LEAD;
    if (mMissionTime >= SWEEP_START && mMissionTime <= SWEEP_END)
        lead += ARROW_SWEEP * std::pow((mMissionTime - SWEEP_START) / (SWEEP_END - SWEEP_START), 0.8f);

    sGuiVec2 from, to;
    mView.getCamera().project(car, from.x, from.y);
    if (!mView.getCamera().project(car + normalized(way) * lead, to.x, to.y))
        return false;
    placePointer(arrow, to, to - from);
    return true;
}

void cGameWorldZoduzoruzi::updateMissionMarker(const sMissionArea& area, float fade)
{
    constexpr sGuiVec2 CENTER = {0.5f, 0.5f};

    // The marker waits until the arrow has faded out fully, so the two do not compete.
    if (area.arrow->getVisible() || length(area.position - getPlayerPos()) >= area.actor->getShowIndicatorDistance())
    {
        fadePointer(*area.marker, -fade);
        return;
    }
    sGuiVec2 point;
    // A coordinate that saturate leaves unchanged lies within 0..1, so the place is on the screen
    // and needs no marker.
    if (mView.getCamera().project(area.position, point.x, point.y) && point.x == saturate(point.x) &&
        point.y == saturate(point.y))
    {
        fadePointer(*area.marker, -1.0f);
        return;
    }

    // The place may lie behind the camera, so a step towards it from the middle of the view is projected instead.
    vec3 eye, ahead;
    mView.getCamera().unproject(CENTER.x, CENTER.y, eye, ahead);
    // Follows the view's middle ray to the height of the place. From an eye at height 20 with
    // ahead.y at -0.5 and the place at height 0, the factor is 40. The camera must not look level,
    // or ahead.y would be zero.
    const vec3 middle = eye + ahead * ((area.position.y - eye.y) / ahead.y);
    // Z_AXIS stands in when the place is exactly at the middle and gives no direction.
    if (!mView.getCamera().project(middle + normalizedOr(area.position - middle, Z_AXIS), point.x, point.y))
        return;

    const sGuiVec2 way = point - CENTER;
    // Stretches the longer side to half a window, which puts the marker on the edge. For a point
    // at {0.7, 0.6} the way is {0.2, 0.1}, the factor 2.5 and the position {1.0, 0.75}.
    placePointer(*area.marker, CENTER + way * (0.5f / std::max(std::abs(way.x), std::abs(way.y))), way);
    fadePointer(*area.marker, fade);
}
