#include "tests/player/cDiary.h"

#include "game/data/records/cGameData.h"
#include "tests/player/cRunPlayer.h"

static constexpr float LONGEST_FAREWELL = 10.0f; // seconds from a chapter's last mission to the end of its run

static bool isDoneOnTheWay(const sMission& mission)
{
    return mission.type == eMissionType::Kill || mission.type == eMissionType::Collect;
}

static std::string describeDays(int days)
{
    return days == 0 ? "on the way" : "in " + std::to_string(days) + (days == 1 ? " day" : " days");
}

void cDiary::beginDay()
{
    mChapter = userData().getCurrentMap();
    mDoneBefore = getDoneMissions(mChapter);

    const auto& missions = gameData().getMap(mChapter)->mMissions;
    const bool hasGoal = std::ranges::any_of(
        missions, [](const sMission& each) { return !isDoneOnTheWay(each) && getLeftToDo(each.id) > 0; });
    for (const sMission& mission : missions)
        if (getLeftToDo(mission.id) > 0 && !(hasGoal && isDoneOnTheWay(mission)))
            mChapters[mChapter].missionDays[mission.name]++;
}

std::string cDiary::endDay(const sRunReport& run)
{
    sChapter& chapter = mChapters[mChapter];
    chapter.days++;
    chapter.wrecks += run.ending == "wrecked" || run.ending == "drowned";
    chapter.aimless += run.aimless > LONGEST_FAREWELL;
    chapter.seconds += run.seconds;
    chapter.kills += run.kills;
    chapter.coins += run.coins;
    chapter.hindrances.add(run.hindrances);

    std::string news;
    for (const int id : getDoneMissions(mChapter))
        if (std::ranges::count(mDoneBefore, id) == 0)
        {
            const std::string& name = gameData().getMap(mChapter)->getMissionByID(id)->name;
            news += (news.empty() ? "done: " : ", ") + name + " " + describeDays(chapter.missionDays[name]);
        }
    if (const std::string open = describeOpenMissions(); !open.empty())
        news += (news.empty() ? "open: " : "; open: ") + open;
    if (run.aimless > LONGEST_FAREWELL)
        news += "; aimless for " + std::to_string(std::lround(run.aimless)) + " s";
    return news;
}

void cDiary::printSummary() const
{
    std::pair<std::string, int> longestOfAll;
    for (const auto& [number, chapter] : mChapters)
    {
        const auto longest =
            std::ranges::max_element(chapter.missionDays, {}, [](const auto& each) { return each.second; });
        if (longest == chapter.missionDays.end())
            continue;
        std::printf("%-14s %2d days, %d wrecks, %d aimless; a day: %3.0f s %4d kills %4d coins; stood %d %%; longest: "
                    "%s %s\n",
                    gameData().getMap(number)->mName.c_str(), chapter.days, chapter.wrecks, chapter.aimless,
                    chapter.seconds / float(chapter.days), chapter.kills / chapter.days, chapter.coins / chapter.days,
                    chapter.hindrances.getStandingShare(), longest->first.c_str(),
                    describeDays(longest->second).c_str());
        if (longest->second > longestOfAll.second)
            longestOfAll = *longest;
    }
    if (longestOfAll.second > 0)
        std::printf("longest mission: %s %s\n", longestOfAll.first.c_str(), describeDays(longestOfAll.second).c_str());
}

std::vector<int> cDiary::getDoneMissions(int chapter)
{
    std::vector<int> done;
    for (const sMission& mission : gameData().getMap(chapter)->mMissions)
        if (userData().getLastUnlockedMap() > chapter || userData().hasFinishedMission(mission.id) ||
            userData().isMissionActiveWithZeroCounter(mission.id))
            done.push_back(mission.id);
    return done;
}

std::string cDiary::describeOpenMissions()
{
    std::string text;
    if (userData().isStoryComplete())
        return text;
    for (const sMission& mission : userData().getCurrentMapData()->mMissions)
        if (const int left = getLeftToDo(mission.id); left > 0)
            text += (text.empty() ? "" : ", ") + mission.name + " " + std::to_string(left);
    return text;
}
