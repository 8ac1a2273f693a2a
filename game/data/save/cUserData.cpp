// The save game's life and its blob. All numbers are little-endian and four bytes wide, but for the start time's eight.
// A zero stands first, then the chunks of `writeBlob`, of which a reader takes any in any order.

#include "game/data/save/cUserData.h"

#include "engine/gui/cGuiManager.h"
#include "game/app/services/clock.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/saveBlob.h"
#include "game/data/save/settings.h"

using namespace Zelk;
using namespace saveBlob;

namespace
{

using tLayouts = std::array<vec2, eControlButtons::Count>[eControlScheme::Count];

constexpr float LARGE_SCREEN_WIDTH = 5.0f; // inches
constexpr vec2 UNUSED_BUTTON = {-1.0f, -1.0f};
constexpr int END_OF_BUTTONS = -1; // in the place of a scheme

constexpr tLayouts LARGE_SCREEN_LAYOUTS = {
    {{{94, 163}, {232, 93}, {1100, 152}, {960, 86}}},
    {{{164, 130}, UNUSED_BUTTON, {1100, 152}, {960, 86}}},
};
constexpr tLayouts SMALL_SCREEN_LAYOUTS = {
    {{{96, 173}, {290, 114}, {1078, 205}, {924, 94}}},
    {{{174, 100}, UNUSED_BUTTON, {1078, 205}, {924, 94}}},
};

bool isScreenLarge()
{
    const cGuiManager* gui = cSingleton<cGuiManager>::mSingleton;
    return gui && gui->getWindowSize().x > LARGE_SCREEN_WIDTH * float(gui->getDensity());
}

bool isUsed(const vec2& button)
{
    return button.x >= 0.0f && button.y >= 0.0f;
}

bool isScheme(int scheme)
{
    return scheme >= 0 && scheme < eControlScheme::Count;
}

} // namespace

cUserData::cUserData()
{
    cSingleton<cUserData>::mSingleton = this;
    for (tControlLayout& layout : mControlLayouts)
        layout.fill(UNUSED_BUTTON);
}

cUserData::~cUserData()
{
    cSingleton<cUserData>::mSingleton = nullptr;
}

// --- loading --------------------------------------------------------------------------------------------------------

void cUserData::loadFromConfig()
{
    resetControlScheme(eControlScheme::Buttons);
    resetControlScheme(eControlScheme::Pad);

    const void* blob;
    uint32_t size;
    if (!config().getBlob(NAME, &blob, &size))
    {
        mStory.init();
        mControlScheme = eControlScheme::Buttons;
        return;
    }
    mStory.init(blob, size);
    forEachChunk(blob, size, [this](uint32_t tag, cChunkReader& chunk) { readChunk(tag, chunk); });
}

void cUserData::changePlayer()
{
    const auto ofThisPhone = std::tuple(mAdConsent, mControlScheme, mControlLayouts);
    loadFromConfig();
    std::tie(mAdConsent, mControlScheme, mControlLayouts) = ofThisPhone;
}

void cUserData::sStoryData::init(const void* blob, uint32_t size)
{
    init();
    forEachChunk(blob, size, [this](uint32_t tag, cChunkReader& chunk) {
        switch (tag)
        {
        case CLOUD: return read(chunk, resetStories[0], resetStories[1]); // older versions know no others
        case RESET_STORIES: return read(chunk, resetStories);
        case CURRENCY: return read(chunk, currency);
        case PROGRESS:
            read(chunk, currentDay, currentMap, lastUnlockedMap, finishedMissions, slots, convoyUpgradeLevel);
            if (chunk.getChunkRemaining() >= sizeof startTime) // old saves end here
                read(chunk, startTime);
            return;
        case ACTORS: return read(chunk, actorSet, actorValues);
        case VEHICLES: return read(chunk, currentVehicle, vehicles);
        case WEAPONS: return read(chunk, currentWeapon, weapons);
        case STORY_STATISTICS: return read(chunk, statistics);
        }
    });
}

void cUserData::sKillemallData::read(cChunkReader& chunk)
{
    saveBlob::read(chunk, vehicle, vehicles, weapons, map, records);
}

void cUserData::sSurvivalData::read(cChunkReader& chunk)
{
    saveBlob::read(chunk, vehicle, vehicles, map, records);
}

void cUserData::readChunk(uint32_t tag, cChunkReader& chunk)
{
    std::array<uint32_t, 2> resetStories; // the story has read them
    switch (tag)
    {
    case CLOUD: return read(chunk, resetStories, mCloudSaveEnabled);
    case AD_CONSENT: return read(chunk, mAdConsent);
    case KILLEMALL: return mKillemall.read(chunk);
    case SURVIVAL: return mSurvival.read(chunk);
    case FREEROAM_MAP: return read(chunk, mFreeroamMap);
    case GLOBAL_STATISTICS: return read(chunk, mGlobalStatistics);
    case CONTROLS: return readControls(chunk);
    case FREEROAM_RECORDS: return read(chunk, mFreeroamRecords);
    }
}

void cUserData::readControls(cChunkReader& chunk)
{
    const int current = chunk.readInt32(eControlScheme::Buttons);
    mControlScheme = isScheme(current) ? eControlScheme::Enum(current) : eControlScheme::Buttons;

    for (int scheme; (scheme = chunk.readInt32(END_OF_BUTTONS)) != END_OF_BUTTONS;)
    {
        int button;
        vec2 position;
        read(chunk, button, position.x, position.y);
        if (isScheme(scheme) && button >= 0 && button < eControlButtons::Count)
            mControlLayouts[scheme][button] = position;
    }
}

// --- saving ---------------------------------------------------------------------------------------------------------

void cUserData::saveToConfig()
{
    // When the mission file is broken every story looks complete, and the game moves it on accordingly. What is stored
    // must stay as it is until the file is mended.
    if (const cGameData* records = cSingleton<cGameData>::mSingleton; records && records->getNumMaps() == 0)
        return;
    mCloud.prepareSave();
    if (mStory.startTime == 0 && mCloud.isMerged()) // other phones may have it from now on
        mStory.startTime = getUnixTime();

    cChunkWriter blob;
    writeBlob(blob);
    config().setBlob(NAME, blob.getData(), blob.getDataSize());
    mCloud.send(blob.getData(), blob.getDataSize());
}

void cUserData::writeBlob(cChunkWriter& blob) const
{
    const sStoryData& story = mStory;

    write(blob, 0);
    writeChunk(blob, CLOUD, story.resetStories[0], story.resetStories[1], mCloudSaveEnabled);
    writeChunk(blob, AD_CONSENT, mAdConsent);
    writeChunk(blob, CURRENCY, story.currency);
    writeChunk(blob, PROGRESS, story.currentDay, story.currentMap, story.lastUnlockedMap, story.finishedMissions,
               story.slots, story.convoyUpgradeLevel, story.startTime);
    writeChunk(blob, ACTORS, story.actorSet, story.actorValues);
    writeChunk(blob, VEHICLES, story.currentVehicle, story.vehicles);
    writeChunk(blob, WEAPONS, story.currentWeapon, story.weapons);
    writeChunk(blob, STORY_STATISTICS, story.statistics);
    writeChunk(blob, KILLEMALL, mKillemall.vehicle, mKillemall.vehicles, mKillemall.weapons, mKillemall.map,
               mKillemall.records);
    writeChunk(blob, SURVIVAL, mSurvival.vehicle, mSurvival.vehicles, mSurvival.map, mSurvival.records);
    writeChunk(blob, FREEROAM_MAP, mFreeroamMap);
    writeChunk(blob, GLOBAL_STATISTICS, mGlobalStatistics);
    writeControls(blob);
    writeChunk(blob, FREEROAM_RECORDS, mFreeroamRecords);
    writeChunk(blob, RESET_STORIES, story.resetStories);
}

void cUserData::writeControls(cChunkWriter& chunk) const
{
    chunk.writeChunkBegin(CONTROLS);
    write(chunk, int(mControlScheme));
    for (int scheme = 0; scheme < eControlScheme::Count; scheme++)
        for (int button = 0; button < eControlButtons::Count; button++)
            if (const vec2& position = mControlLayouts[scheme][button]; isUsed(position))
                write(chunk, scheme, button, position.x, position.y);
    write(chunk, END_OF_BUTTONS);
    chunk.writeChunkEnd();
}

// --- the buttons on the screen --------------------------------------------------------------------------------------

vec2 cUserData::getControlButtonPosition(eControlScheme::Enum scheme, eControlButtons::Enum button) const
{
    return mControlLayouts[scheme][button];
}

void cUserData::setControlButtonPosition(eControlScheme::Enum scheme, eControlButtons::Enum button,
                                         const vec2& position)
{
    mControlLayouts[scheme][button] = position;
}

void cUserData::resetControlScheme(eControlScheme::Enum scheme)
{
    const tControlLayout& defaults = (isScreenLarge() ? LARGE_SCREEN_LAYOUTS : SMALL_SCREEN_LAYOUTS)[scheme];
    for (int button = 0; button < eControlButtons::Count; button++)
        if (isUsed(defaults[button]))
            mControlLayouts[scheme][button] = defaults[button];
}
