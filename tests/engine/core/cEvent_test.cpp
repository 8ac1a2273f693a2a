/*
 * Raises events at listeners that each add one letter to a shared journal, so the final string
 * shows who was called and in what order. Raising through the event's own method calls the
 * handlers at once, while the free raiseNow only queues the call until the task manager runs its
 * main thread tasks. The last test leaves events and checks what a weak pointer sees while its
 * object is being deleted.
 */
#include "engine/core/cEvent1.h"

#include <gtest/gtest.h>

#include <string>
#include <thread>

using namespace Zelk;

namespace
{

/// Writes down who was called.
struct sListener : cSmartPtrBase
{
    sListener(std::string& journal, char name) : journal(journal), name(name) {}
    void hear(int) { journal += name; }
    void hearOnce(int)
    {
        journal += name;
        event->removeHandler({this, &sListener::hearOnce});
    }

    std::string& journal;
    char name;
    // Must be set before hearOnce is called; hear does without it.
    cHandlerList<int>* event = nullptr;
};

} // namespace

TEST(cEvent, AGoneOwnerIsSkippedAndItsPlaceReused)
{
    std::string journal;
    cEvent<int> event;
    sListener a(journal, 'a'), c(journal, 'c'), d(journal, 'd');
    event.addHandler({&a, &sListener::hear}, &a);
    {
        sListener b(journal, 'b');
        event.addHandler({&b, &sListener::hear}, &b);
        event.addHandler({&c, &sListener::hear}, &c);
        event.raiseNow(1);
    }
    event.raiseNow(2);
    // Takes the place that b left between a and c, which is why the third round reads "adc" and
    // not "acd".
    event.addHandler({&d, &sListener::hear}, &d);
    event.raiseNow(3);
    EXPECT_EQ(journal, "abc"
                       "ac"
                       "adc");
}

TEST(cEvent, AHandlerMayRemoveItself)
{
    std::string journal;
    cEvent<int> event;
    sListener a(journal, 'a'), b(journal, 'b'), c(journal, 'c');
    a.event = &event;
    event.addHandler({&a, &sListener::hearOnce}, &a);
    event.addHandler({&b, &sListener::hear}, &b);
    event.addHandler({&c, &sListener::hear}, &c);
    event.raiseNow(1); // the one that moves into its place is passed over
    event.raiseNow(2);
    EXPECT_EQ(journal, "ac"
                       "bc");
}

TEST(GameEvent, ReachesTheHandlersOfItsMomentOnTheMainThread)
{
    cTaskManager tasks(0);
    std::string journal;
    cEvent1<int> event;
    sListener a(journal, 'a'), b(journal, 'b'), c(journal, 'c');
    event.addHandler({&a, &sListener::hear}, &a);
    raiseNow(event, 1);
    event.addHandler({&b, &sListener::hear}, &b);
    raiseNow(event, 2);
    // Joined at once, so this raise is surely queued third.
    std::thread([&] { raiseNow(event, 3); }).join();
    EXPECT_EQ(journal, "");

    event.addHandler({&c, &sListener::hear}, &c);
    tasks.runMainThreadTasks();
    EXPECT_EQ(journal, "a"
                       "ab"
                       "abc"); // another thread may not read the list: its event meets those there are on delivery
}

TEST(GameEvent, AHandlerThatRemovesItselfHidesNoOther)
{
    cTaskManager tasks(0);
    std::string journal;
    cEvent1<int> event;
    sListener a(journal, 'a'), b(journal, 'b');
    a.event = &event;
    const auto raise = [&] { raiseNow(event, 1); };
    for (const bool onMainThread : {true, false})
    {
        // Empties the list of the first round, or b would be in it twice. The event keeps its
        // address, so a.event stays valid.
        event = {};
        event.addHandler({&a, &sListener::hearOnce}, &a);
        event.addHandler({&b, &sListener::hear}, &b);
        onMainThread ? raise() : std::thread(raise).join();
        tasks.runMainThreadTasks();
    }
    EXPECT_EQ(journal, "ab"
                       "ab");
}

TEST(SmartPointers, WeakReferrersSeeTheObjectGoneBeforeItIsTornDown)
{
    struct sObject : cSmartPtrBase
    {
        void deleteThis() override
        {
            *reachable = bool(*watcher);
            delete this;
        }
        weak_ptr<sObject>* watcher = nullptr;
        bool* reachable = nullptr;
    };

    // Starts as true, so the test also fails if deleteThis is never called.
    bool reachable = true;
    weak_ptr<sObject> watcher;
    {
        shared_ptr<sObject> owner(new sObject);
        watcher = owner;
        owner->watcher = &watcher;
        owner->reachable = &reachable;
        // The temporary is a second reference to the same object, so letting go of the old one
        // must not delete it.
        owner = shared_ptr<sObject>(owner);
        EXPECT_EQ(watcher.get(), owner.get());
    }
    EXPECT_FALSE(reachable);
    EXPECT_FALSE(watcher);
}
