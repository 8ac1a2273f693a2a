#include "engine/core/cClassInfo.h"

#include <benchmark/benchmark.h>

using namespace Zelk;

// A level that places 5,000 things by the name of their class, each with ten properties as text. The last of 200
// classes and the last of 40 properties take the longest to find. Setting the fields directly is the reference.

namespace
{
class cThing : public cObject
{
    CLASS_DECL2(cThing, "cObject")

public:
    vec3 mPlace;
    float mSize = 0.0f;
};

void cThing::registerClass()
{
    for (int i = 0; i < 200; i++)
        cClassManager::addClass(("cOther" + std::to_string(i)).c_str(), "cObject", cObject::newInstance);
    cClassInfo& info = addClass();
    for (int i = 0; i < 38; i++)
        info.property(("Property" + std::to_string(i)).c_str(), &cThing::mSize);
    info.property("Place", &cThing::mPlace);
    info.property("Size", &cThing::mSize);
}
} // namespace

static void PlaceThings(benchmark::State& state)
{
    if (!cThing::mClassInfo)
        cThing::registerClass();
    for (auto _ : state)
        for (int i = 0; i < 5000; i++)
        {
            const shared_ptr<cObject> thing = cClassManager::create("cThing");
            for (int k = 0; k < 5; k++)
            {
                thing->getProperty("Place")->fromString(thing.get(), "100.5 2.25 -7.125");
                thing->getProperty("Size")->fromString(thing.get(), "1.5");
            }
        }
}
BENCHMARK(PlaceThings)->Unit(benchmark::kMillisecond);

static void PlaceThings_Reference(benchmark::State& state)
{
    for (auto _ : state)
        for (int i = 0; i < 5000; i++)
        {
            const shared_ptr<cThing> thing = new cThing;
            for (int k = 0; k < 5; k++)
            {
                PropertyFromString("100.5 2.25 -7.125", thing->mPlace);
                PropertyFromString("1.5", thing->mSize);
            }
        }
}
BENCHMARK(PlaceThings_Reference)->Unit(benchmark::kMillisecond);
