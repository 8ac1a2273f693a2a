#include "engine/core/cEvent.h"

#include <gtest/gtest.h>

#include <string>

using namespace Zelk;

namespace
{

/// Writes down who was called.
struct sListener : cSmartPtrBase
{
    sListener(std::string& journal, char name) : journal(journal), name(name) {}
    void hear(int) { journal += name; }

    std::string& journal;
    char name;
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
    event.addHandler({&d, &sListener::hear}, &d);
    event.raiseNow(3);
    EXPECT_EQ(journal, "abc"
                       "ac"
                       "adc");
}
