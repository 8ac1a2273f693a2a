/*
 * Measures named nodes and notable events for each frame and keeps them in a ring of frames.
 * ProfileNodeID turns a name into an index, ProfileBegin and ProfileEnd add times to that index in
 * the current frame, and ProfileNextFrame closes the frame and moves on to the next place in the
 * ring. The state is one heap object, made by the first call that needs to store something; the
 * timing and reading functions only look it up and cope with its absence.
 */
#include "engine/core/profiler.h"

#include "engine/core/cLogger.h"
#include "engine/core/cTimer.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <mutex>
#include <string>

namespace Zelk
{

namespace
{

constexpr int FRAME_COUNT = 512; // the current one and the history

struct sProfiler
{
    sProfiler() { frames[0].start = ProfileTime(); }
    sProfileFrame& getCurrent() { return frames[current]; }

    std::mutex mutex; // guards new nodes and the change of frames
    std::array<std::string, sProfileFrame::MAX_NODES> names;
    std::atomic<int> nodeCount = 0;
    std::array<uint64_t, sProfileFrame::MAX_NODES> beginTimes{};
    std::array<sProfileFrame, FRAME_COUNT> frames;
    std::atomic<int> current = 0;
    std::atomic<bool> paused = false;
};

/// Null until somebody measures.
std::atomic<sProfiler*> sInstance = nullptr;

/// Never destroyed: threads may still time something while the process ends.
sProfiler& getOrMakeProfiler()
{
    static sProfiler* const made = new sProfiler;
    // Publishes the object to the functions that must not create it. Later calls store the same
    // pointer again.
    sInstance = made;
    return *made;
}

/// The profiler, if it can time this node.
sProfiler* findProfiler(int node)
{
    // Without a timer the call is dropped silently, while a bad index is logged. The -1 that
    // ProfileNodeID returns when the table is full ends up in the second case.
    if (!cSingleton<cTimer>::mSingleton)
        return nullptr;
    sProfiler* profiler = sInstance;
    if (profiler && node >= 0 && node < profiler->nodeCount)
        return profiler;
    cLogger::logInternal(eLogSeverity::CodeError, "invalid id");
    return nullptr;
}

/// The first frame has no start if it is older than the timer.
float getSecondsInto(const sProfileFrame& frame, uint64_t time)
{
    return frame.start ? float(cTimer::getPCDifference(frame.start, time)) : 0.0f;
}

} // namespace

// --- measuring ------------------------------------------------------------------------------------------------------

int ProfileNodeID(const char* name)
{
    sProfiler& profiler = getOrMakeProfiler();
    const std::lock_guard lock(profiler.mutex);
    const int count = profiler.nodeCount;
    const auto end = profiler.names.begin() + count;
    // Compares the text, so two places that use the same name share one node. The search is linear
    // and takes the lock, which is why callers keep the index.
    const auto found = std::find(profiler.names.begin(), end, name);
    if (found != end)
        return int(found - profiler.names.begin());
    if (count == sProfileFrame::MAX_NODES)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Too many nodes");
        return -1;
    }
    profiler.names[count] = name;
    // The current frame took its count when it began, so it has to learn of the new node here.
    // Older frames keep their smaller count.
    profiler.getCurrent().nodeCount = count + 1;
    // Raised only after the name is stored, because findProfiler and ProfileNodeName check this
    // count without the lock.
    profiler.nodeCount = count + 1;
    return count;
}

void ProfileBegin(int node)
{
    sProfiler* profiler = findProfiler(node);
    if (!profiler)
        return;
    sProfileFrame& frame = profiler->getCurrent();
    const uint64_t now = ProfileTime();
    // Kept outside the frame, so a node may span a change of frames: begun 2 ms before it and
    // ended 3 ms after, it adds 5 ms to the later frame. A second begin before the end overwrites
    // the first.
    profiler->beginTimes[node] = now;
    if (frame.nodes[node].firstBegin == 0.0f)
        frame.nodes[node].firstBegin = getSecondsInto(frame, now);
}

void ProfileEnd(int node)
{
    sProfiler* profiler = findProfiler(node);
    if (!profiler)
        return;
    sProfileFrame& frame = profiler->getCurrent();
    const uint64_t now = ProfileTime();
    sProfileNodeInfo& info = frame.nodes[node];
    info.total += float(cTimer::getPCDifference(profiler->beginTimes[node], now));
    info.count++;
    info.lastEnd = getSecondsInto(frame, now);
}

void ProfileRaw(int node, int count, float seconds)
{
    if (sProfiler* profiler = findProfiler(node))
    {
        sProfileNodeInfo& info = profiler->getCurrent().nodes[node];
        info.count = count;
        info.total += seconds;
    }
}

uint64_t ProfileTime()
{
    // Uses the real clock, so measurements stay true while the timer is driven by hand. 0 means
    // there is no timer.
    const cTimer* timer = cSingleton<cTimer>::mSingleton;
    return timer ? timer->getRealPC() : 0;
}

void ProfileLog(const char* name, const char* text, uint64_t value)
{
    if (!cSingleton<cTimer>::mSingleton)
        return;
    auto& log = getOrMakeProfiler().getCurrent().log;
    // Empty entries have value 0 and so go first. Once the log is full with 200 as its smallest
    // value, 300 replaces that entry and 150 is dropped.
    const auto shortest =
        std::min_element(log.begin(), log.end(), [](const auto& a, const auto& b) { return a.value < b.value; });
    if (shortest->value >= value)
        return;
    std::snprintf(shortest->name, sizeof shortest->name, "%s", name);
    std::snprintf(shortest->text, sizeof shortest->text, "%s", text);
    shortest->value = value;
    shortest->seconds = float(cTimer::getPCDifference(0, value));
}

// --- frames ---------------------------------------------------------------------------------------------------------

void ProfileNextFrame()
{
    sProfiler* profiler = sInstance;
    if (!profiler || !cSingleton<cTimer>::mSingleton)
        return;
    const std::lock_guard lock(profiler->mutex);
    const uint64_t now = ProfileTime();
    // Must come before the move, while the ending frame is still the current one.
    profiler->getCurrent().time = getSecondsInto(profiler->getCurrent(), now);

    // Adds 1 while running, and 511 wraps to 0. Paused it adds 0, so the same frame is cleared and
    // used again.
    const int next = (profiler->current + !profiler->paused) % FRAME_COUNT;
    sProfileFrame& frame = profiler->frames[next];
    frame = {};
    frame.nodeCount = profiler->nodeCount;
    frame.start = now;
    profiler->current = next;
}

void ProfilePause()
{
    getOrMakeProfiler().paused = true;
}

void ProfileResume()
{
    getOrMakeProfiler().paused = false;
}

// --- the history ----------------------------------------------------------------------------------------------------

int ProfileNodeCount()
{
    const sProfiler* profiler = sInstance;
    return profiler ? int(profiler->nodeCount) : 0;
}

const char* ProfileNodeName(int node)
{
    // Without a profiler the count is 0, so the null pointer is never followed.
    return node >= 0 && node < ProfileNodeCount() ? sInstance.load()->names[node].c_str() : nullptr;
}

int ProfileGetFrameCount()
{
    // The frame still being measured is not part of the history.
    return FRAME_COUNT - 1;
}

const sProfileFrame* getFrame(int frame)
{
    const sProfiler* profiler = sInstance;
    if (!profiler || frame < 0 || frame >= ProfileGetFrameCount())
        return nullptr;
    // With current at 5, frame 0 is at index 6 and frame 510 at (5 + 1 + 510) % 512 = 4, just
    // behind the current one. Places not yet reached hold empty frames.
    return &profiler->frames[(profiler->current + 1 + frame) % FRAME_COUNT]; // the oldest follows the current one
}

const sProfileNodeInfo* ProfileGetNodeInfo(int frame, int& count)
{
    const sProfileFrame* found = getFrame(frame);
    count = found ? found->nodeCount : 0;
    return count > 0 ? found->nodes.data() : nullptr;
}

float ProfileGetFrameTime(int frame)
{
    const sProfileFrame* found = getFrame(frame);
    return found ? found->time : 0.0f;
}

const sProfileFrameLogInfo* ProfileGetLog(int frame, int& count)
{
    const sProfileFrame* found = getFrame(frame);
    count = found ? int(std::ranges::count_if(found->log, [](const auto& entry) { return entry.value > 0; })) : 0;
    return found ? found->log.data() : nullptr; // empty ones are replaced first, in order: the others stand in front
}

} // namespace Zelk
