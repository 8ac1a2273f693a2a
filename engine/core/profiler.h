#pragma once

#include <array>
#include <cstdint>

/// The profiler: how long named nodes of a frame take, and a history of the last frames for the profiler's screen.
///
///     static const int node = ProfileNodeID("physics");
///     ProfileBegin(node);
///     ...
///     ProfileEnd(node);
///
/// Until somebody makes a node or an entry of the log, there is no history and a frame costs nothing. Threads may time
/// nodes that existed before they started, each thread its own. Nothing is measured without a `cTimer`.

namespace Zelk
{

/// What one node did in one frame. All times in seconds, the last two since the frame's start.
struct sProfileNodeInfo
{
    float total = 0.0f;
    int count = 0;
    float firstBegin = 0.0f; // 0: not yet begun
    float lastEnd = 0.0f;
};

/// Something out of the ordinary that took its time, such as a file that was loaded.
struct sProfileFrameLogInfo
{
    char name[64] = {};
    char text[128] = {};
    uint64_t value = 0; // performance-counter ticks; 0: empty
    float seconds = 0.0f;
};

struct sProfileFrame
{
    static constexpr int MAX_NODES = 128;

    std::array<sProfileNodeInfo, MAX_NODES> nodes;
    int nodeCount = 0;
    uint64_t start = 0; // performance counter
    float time = 0.0f;  // seconds, once the frame has ended
    std::array<sProfileFrameLogInfo, 8> log;
};

// Measuring. What names no node is logged and ignored.
int ProfileNodeID(const char* name); // makes the node when the name is new; -1: there are too many
void ProfileBegin(int node);
void ProfileEnd(int node);
void ProfileRaw(int node, int count, float seconds); // what was measured elsewhere
uint64_t ProfileTime();
/// Keeps the entry if it is among the frame's longest.
void ProfileLog(const char* name, const char* text, uint64_t value);

/// Ends the frame. While paused its measurements are dropped and the history stands still.
void ProfileNextFrame();
void ProfilePause();
void ProfileResume();

// The history: frame 0 is the oldest, the last one the frame that ended last.
int ProfileNodeCount();
const char* ProfileNodeName(int node); // null: no such node
int ProfileGetFrameCount();
const sProfileFrame* getFrame(int frame); // null: there is none
const sProfileNodeInfo* ProfileGetNodeInfo(int frame, int& count);
float ProfileGetFrameTime(int frame);
const sProfileFrameLogInfo* ProfileGetLog(int frame, int& count); // the entries that are not empty

/// What the player's fourth finger or a key calls. The game keeps its profiler closed: this does nothing.
inline void ProfileScreenToggle() {}

} // namespace Zelk
