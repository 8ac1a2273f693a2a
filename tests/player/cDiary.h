#pragma once

#include "tests/player/cHindrances.h"

struct sRunReport;

/// Keeps count of the story's days: what they brought in each chapter, and how many each mission took.
///
/// A day counts for the mission that he set out for. Kill and collect missions are done on the way, and a day counts
/// for them only when nothing else is open.
class cDiary
{
public:
    void beginDay();                           // in the camp, when the missions are handed out
    std::string endDay(const sRunReport& run); // answers the day's news
    void printSummary() const;                 // a line for each chapter, and the longest mission of all

    static std::vector<int> getDoneMissions(int chapter); // be they paid or not
    static std::string describeOpenMissions();

private:
    struct sChapter
    {
        int days = 0;
        int wrecks = 0;
        int aimless = 0;      // days that went on although no mission was left
        float seconds = 0.0f; // of all its days
        int kills = 0;        // of all its days
        int coins = 0;        // of all its days
        cHindrances hindrances;
        std::map<std::string, int> missionDays; // by name
    };

    std::map<int, sChapter> mChapters;
    int mChapter = 0; // of today
    std::vector<int> mDoneBefore;
};
