/*
 * Registers a small family of classes and then works on their objects only through names, text and
 * property descriptions, as an editor or a script would. Each registerClass fills a class
 * description, the class manager creates objects from it by name, and the properties found on an
 * object read, write or call its members. The registry is shared by all tests of the process, so
 * classes are registered once per suite, parents first. The last test needs no registry and checks
 * only the conversion between text and values.
 */
#include "engine/core/cClassInfo.h"

#include <gtest/gtest.h>

using namespace Zelk;

// The world defines these for real. The registry only passes them on.
struct Zelk::sActorLink
{
    std::string text;
};
class Zelk::cActorRef
{
public:
    int uid;
};
enum Zelk::eActorEventParamType::Enum : int
{
    Text = 2,
};

namespace
{

enum class eColor
{
    Red,
    Green,
};

struct sEvent
{
    std::string links;
    void add(const sActorLink& link) { links += link.text; }
};

class cMachine : public cObject
{
    CLASS_DECL2(cMachine, "cObject")

public:
    virtual vec3 getPosition() const { return mPosition; }
    virtual void setPosition(const vec3& position) { mPosition = position; }
    const char* getModel() const { return mModel.c_str(); }
    void setModel(const char* model) { mModel = model; }
    int getParts() const { return 12; }
    // The parameter is untyped, so it may be read as a string only when the type says Text; any
    // other type empties the model.
    void stop(eActorEventParamType::Enum type, const void* parameter)
    {
        mModel = type == eActorEventParamType::Text ? static_cast<const char*>(parameter) : "";
    }
    void reset() { mPower = 0; }
    void follow(const cActorRef& actor) { mLeader = actor.uid; }

    vec3 mPosition;
    std::string mModel;
    int mPower = 3;
    bool mRunning = false;
    float mSpeed = 1.5f;
    eColor mColor = eColor::Red;
    sEvent mStarted;
    int mLeader = -1;
};

/// Moves twice as far as it is told.
class cRobot : public cMachine
{
    CLASS_DECL2(cRobot, "cMachine")

public:
    void setPosition(const vec3& position) override { mPosition = position * 2.0f; }

    quat mTurn;
    float mParts = 0.5f;
};

/// Registered as a machine, but none.
class cGhost : public cObject
{
    // The parent is given as text and need not match the C++ base. The ghost thus gets the
    // properties of cMachine without having its members.
    CLASS_DECL2(cGhost, "cMachine")
};

void cMachine::registerClass()
{
    cClassInfo& info = addClass();
    info.property("Position", &cMachine::getPosition, &cMachine::setPosition);
    info.property("Model", &cMachine::getModel, &cMachine::setModel).setGroup("Look");
    info.property("Parts", &cMachine::getParts);
    // The range does not clamp what is set from text: the tests write 0x1F and read back 31.
    info.property("Power", &cMachine::mPower).setRange(0.0f, 9.0f);
    info.property("Running", &cMachine::mRunning);
    info.property("Speed", &cMachine::mSpeed);
    info.property("Color", &cMachine::mColor).editorEnum({{"Red", 0}, {"Green", 1}});
    info.event("Started", &cMachine::mStarted);
    info.action("stop", &cMachine::stop);
    info.action("reset", &cMachine::reset);
    info.link("Leader", &cMachine::follow);
}

void cRobot::registerClass()
{
    cClassInfo& info = addClass();
    info.property("Turn", &cRobot::mTurn);
    // Has the same name as an inherited property. Both stay in the list, and a search by name
    // meets the inherited one first.
    info.property("Parts", &cRobot::mParts);
}

void cGhost::registerClass()
{
    addClass();
}

class Registry : public testing::Test
{
protected:
    // Parents come before children, because a class takes over its parent's properties at the
    // moment it is added. Running once per suite matters too, as a second registration only logs a
    // complaint.
    static void SetUpTestSuite()
    {
        cObject::registerClass();
        cMachine::registerClass();
        cRobot::registerClass();
        cGhost::registerClass();
    }

    template <class T>
    shared_ptr<T> make(const char* name)
    {
        // Gives null when the name is unknown or the object is of another type, so callers can
        // test the result.
        return dynamic_cast<T*>(cClassManager::create(name));
    }
};

template <class T>
const T* find(const cObject& object, const char* name)
{
    return dynamic_cast<const T*>(object.getProperty(name));
}

template <class T>
T parse(const char* text)
{
    T value;
    PropertyFromString(text, value);
    return value;
}

} // namespace

TEST_F(Registry, CreatesObjectsByName)
{
    const shared_ptr<cRobot> robot = make<cRobot>("cRobot");
    ASSERT_TRUE(robot);
    EXPECT_EQ(robot->getClass()->mName, "cRobot");
    EXPECT_EQ(robot->getClass()->mParent, cMachine::mClassInfo);
    // Names are case sensitive.
    EXPECT_EQ(cClassManager::create("crobot"), nullptr);
}

TEST_F(Registry, SetsAndReadsPropertiesAsText)
{
    // The expected text often differs from the one written. "1 2" lacks a third number, which
    // becomes 0, and the robot's setter doubles the rest to 2 4 0. An event has no text, so
    // writing to it changes nothing and reading gives an empty string.
    const struct
    {
        const char *name, *text, *expected;
    } cases[] = {
        {"Position", "1 2", "2.000000 4.000000 0.000000"}, // through the override
        {"Model", "crate 7.h3d", "crate 7.h3d"},
        {"Power", "0x1F", "31"},
        {"Running", "True", "true"},
        {"Speed", "2.5", "2.500000"},
        {"Color", "1", "1"},
        {"Turn", "0 1 0 0", "0.000000 1.000000 0.000000 0.000000"},
        {"Parts", "5", "12"}, // read-only, and found before the one of the same name below
        {"Started", "1", ""},
    };
    const shared_ptr<cRobot> robot = make<cRobot>("cRobot");
    for (const auto& [name, text, expected] : cases)
    {
        const cProperty* property = robot->getProperty(name);
        ASSERT_TRUE(property) << name;
        property->fromString(robot.get(), text);
        EXPECT_EQ(property->toString(robot.get()), expected) << name;
    }
    EXPECT_EQ(robot->getProperty("power"), nullptr);
    EXPECT_EQ(robot->mColor, eColor::Green);
    EXPECT_EQ(robot->getProperty("Parts")->mAttributes.mFlags, cAttributes::ReadOnly);
}

TEST_F(Registry, CopiesAValueBetweenObjects)
{
    const shared_ptr<cMachine> a = make<cMachine>("cMachine"), b = make<cMachine>("cMachine");
    a->mSpeed = 7.0f;
    // The target comes first, the source second.
    a->getProperty("Speed")->set(b.get(), a.get());
    EXPECT_EQ(b->mSpeed, 7.0f);
}

TEST_F(Registry, AnObjectThatIsNotOfTheDescribedClassIsLeftAlone)
{
    const shared_ptr<cGhost> ghost = make<cGhost>("cGhost");
    // These are the properties of cMachine, whose members a ghost lacks. Writing through them must
    // do nothing, and reading must not give back the "1".
    for (const cProperty* property : ghost->getClass()->mProperties)
    {
        property->fromString(ghost.get(), "1");
        EXPECT_NE(property->toString(ghost.get()), "1") << property->mName;
    }
}

TEST_F(Registry, ScriptsReachEventsActionsAndLinks)
{
    const shared_ptr<cMachine> machine = make<cMachine>("cMachine");
    find<cPropertyActorEvent>(*machine, "Started")->set(machine.get(), sActorLink{"alarm"});
    find<cPropertyActorLink>(*machine, "Leader")->set(machine.get(), cActorRef{7});
    find<cPropertyActorAction>(*machine, "stop")->call(machine.get(), eActorEventParamType::Text, "wreck");
    // Actions without parameters are called the same way; type and text are simply not passed on
    // to reset.
    find<cPropertyActorAction>(*machine, "reset")->call(machine.get(), eActorEventParamType::Text, "");

    EXPECT_EQ(machine->mStarted.links, "alarm");
    EXPECT_EQ(machine->mLeader, 7);
    EXPECT_EQ(machine->mModel, "wreck");
    EXPECT_EQ(machine->mPower, 0);
    // 10, 18 and 34 are 2 plus 8, 16 and 32: the three kinds share one bit, and each has another
    // of its own.
    EXPECT_EQ(machine->getProperty("Started")->mAttributes.mFlags, 10u);
    EXPECT_EQ(machine->getProperty("stop")->mAttributes.mFlags, 18u);
    EXPECT_EQ(machine->getProperty("Leader")->mAttributes.mFlags, 34u);
}

TEST_F(Registry, AClassRegisteredTwiceOrBeforeItsParent)
{
    // The parent is not known yet. Adding it later fills in the link, but the properties are not
    // handed down afterwards, so the child's list stays empty.
    cClassInfo* orphan = cClassManager::addClass("cChild", "cLateParent", cObject::newInstance);
    cClassInfo* parent = cClassManager::addClass("cLateParent", "cMachine", cObject::newInstance);
    EXPECT_EQ(orphan->mParent, parent);
    EXPECT_TRUE(orphan->mProperties.empty());
    EXPECT_EQ(parent->mProperties, cMachine::mClassInfo->mProperties);

    testing::internal::CaptureStderr();
    // The second definition is refused even though it names another parent; the first stays in
    // force.
    cClassManager::addClass("cChild", "cObject", cObject::newInstance);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "I/zgame: multiple definition of class:cChild\n");
    EXPECT_EQ(cClassManager::getClassInfo("cChild"), orphan);
}

TEST(PropertyText, ReadsWhatPeopleWrite)
{
    EXPECT_EQ(parse<int>("12abc"), 12);
    EXPECT_EQ(parse<int>("0X10"), 16);
    EXPECT_EQ(parse<int>("abc"), 0);
    EXPECT_TRUE(parse<bool>("TRUE"));
    EXPECT_TRUE(parse<bool>("2"));
    EXPECT_FALSE(parse<bool>("no"));
    EXPECT_EQ(parse<vec3>("1 2 x"), (vec3{1.0f, 2.0f, 0.0f}));
    // Each number has at least 37 digits before its point, so four of them need more than 148
    // characters and the text is cut at 127.
    EXPECT_EQ(PropertyToString(vec4{1e37f, 1e37f, 1e37f, 1e37f}).size(), 127u);
}
