/*
 * Checks the order in which the widget tree draws and offers events, the z order given to children
 * on top, and changes made to the tree while it is being walked. The first test reads the order
 * from a journal its widgets write to. The last one grows a random tree whose widgets add, move
 * and remove each other from their own draws, events and actions, and counts constructions against
 * destructions.
 */
#include "engine/gui/guiactions.h"
#include "engine/gui/guitweens.h"
#include "tests/engine/gui/GuiFixture.h"

#include <random>

namespace
{

class WidgetTest : public GuiFixture
{};

/// Writes its name down when it is drawn and when it is offered an event, which it takes only if told so.
struct sNamed : cWidget
{
    sNamed(std::string& journal, char name) : journal(journal), name(name) {}
    void draw(cGuiRenderer*) override { journal += name; }
    bool handleEvent(sGuiEvent&) override
    {
        journal += name;
        return takesEvents;
    }

    std::string& journal;
    char name;
    bool takesEvents = false;
};

} // namespace

TEST_F(WidgetTest, DrawsFromTheBackAndOffersEventsFromTheFront)
{
    std::string journal;
    const shared_ptr<sNamed> parent = new sNamed(journal, 'p');
    mRoot->addChild(parent.get());
    // Sorted by z the children are a(-2), b(-1), c(0), d(5), e(5), equal ones in the order they
    // were added. The parent draws itself after the negative ones, hence abpcde.
    parent->addChild(new sNamed(journal, 'd'), 5);
    parent->addChild(new sNamed(journal, 'b'), -1);
    parent->addChild(new sNamed(journal, 'c'), 0);
    parent->addChild(new sNamed(journal, 'a'), -2);
    parent->addChild(new sNamed(journal, 'e'), 5);

    draw();
    EXPECT_EQ(journal, "abpcde");
    journal.clear();
    EXPECT_FALSE(touch(eGuiEvent::TouchBegan, 1, 1));
    EXPECT_EQ(journal, "edcpba");

    journal.clear();
    // Index 2 is c, as the children are sorted by z. The event ends there, so p, b and a are not
    // asked.
    static_cast<sNamed*>(parent->getChild(2))->takesEvents = true;
    EXPECT_TRUE(touch(eGuiEvent::TouchBegan, 1, 1));
    EXPECT_EQ(journal, "edc");
    // d has z 5 already; setting it again puts it behind its equal e, and so it is drawn later.
    parent->reorderChild(parent->getChild(3), 5);
    journal.clear();
    draw();
    EXPECT_EQ(journal, "abpced");

    parent->setActive(false);
    journal.clear();
    touch(eGuiEvent::TouchBegan, 1, 1);
    EXPECT_EQ(journal, "");
}

TEST_F(WidgetTest, ChildrenOnTopLieOverAllThatCount)
{
    const shared_ptr<cWidget> parent = new cWidget;
    const auto addOnTop = [&] {
        auto* child = new cWidget;
        parent->addChild(child, cWidget::ON_TOP);
        return child->getZOrder();
    };
    EXPECT_EQ(addOnTop(), 1001);
    // From here 2000 is the highest z that counts, so the next child on top gets 2001 in spite of
    // the one at 5000.
    parent->addChild(new cWidget, 2000);
    auto* uncounted = new cWidget;
    uncounted->setStateEnabled(eWidgetState::NotCountedOnTop, true);
    parent->addChild(uncounted, 5000);
    EXPECT_EQ(addOnTop(), 2001);
}

/// Handlers, actions and draws change the tree they are called from, thousands of times. The sanitizers watch; at the
/// end every widget must be gone.
TEST_F(WidgetTest, SurvivesAnyChangeFromInside)
{
    // Static, because a local struct cannot use the test's ordinary variables. They outlive the
    // test, so they are set afresh below; the fixed seed gives the same numbers in each run.
    static int alive;
    static std::mt19937 random;
    static cWidget* root;
    alive = 0;
    random.seed(1);
    root = mRoot.get();

    struct sWild : cWidget
    {
        sWild() { alive++; }
        ~sWild() override { alive--; }

        static cWidget* pick() // anywhere in the tree
        {
            cWidget* at = root;
            while (at->getChildCount() && random() % 4)
                at = at->getChild(random() % at->getChildCount());
            return at;
        }
        static void change(cWidget* self, float = 0.0f)
        {
            // Holds the widget while it is out of the tree; without this reference, case 5 could
            // lose it between removing and adding it.
            const shared_ptr<cWidget> other = pick();
            switch (random() % 12)
            {
            case 0:
            case 1:
            case 2:
                if (alive < 300)
                    other->addChild(new sWild, int(random() % 5) - 2, int(random() % 20));
                break;
            case 3:
                if (other.get() != root)
                    other->removeFromParent();
                break;
            case 4: self->removeFromParent(); break;
            case 5: // to another parent, but not below itself
            {
                const shared_ptr<cWidget> parent = pick();
                const cWidget* above = parent.get();
                // Walks up from the new parent. Meeting other on the way means it would become its
                // own ancestor, so the move is given up.
                while (above && above != other.get())
                    above = above->getParent();
                if (above || other.get() == root)
                    break;
                other->removeFromParent();
                parent->addChild(other.get(), int(random() % 5) - 2);
                break;
            }
            case 6: other->stopAllActions(); break;
            case 7: other->stopActionByTag(int(random() % 3)); break;
            case 8: other->setStateEnabled(random() % 2 ? 0x800 : 0x1800, true); break;
            case 9: other->removeChildByTag(int64_t(random() % 20)); break;
            case 10:
                if (other->getParent())
                    other->getParent()->reorderChild(other.get(), int(random() % 5) - 2);
                break;
            case 11: {
                auto* action = new cGuiSequence({new cGuiDelay(float(random() % 10) * 0.01f),
                                                 new cGuiActionCallback(&change), new cGuiDelay(0.01f)});
                action->mTag = int(random() % 3);
                other->runAction(action);
                break;
            }
            }
        }
        void draw(cGuiRenderer*) override
        {
            if (random() % 16 == 0)
                change(this);
        }
        bool handleEvent(sGuiEvent&) override
        {
            // change() may have removed and destroyed this widget, so nothing after it touches a
            // member.
            if (random() % 4 == 0)
                change(this);
            return random() % 8 == 0;
        }
    };

    for (int i = 0; i < 10000; i++)
    {
        mGui.frame();
        // Refills a tree that has shrunk: with 45 alive, 15 are added.
        for (int missing = 60 - alive; missing > 0; missing--)
            sWild::pick()->addChild(new sWild, int(random() % 5) - 2);
        touch(eGuiEvent::Enum(eGuiEvent::TouchBegan + random() % 4), 1, 1);
        mGui.update(0.016f);
        mGui.draw();
        if (i % 64 == 0)
            mDevice.finishFrame();
    }
    EXPECT_GT(alive, 0);
    // Gives up both references to the root, the manager's and the test's, so that the whole tree
    // can go.
    mGui.setRootWidget(nullptr);
    mRoot.reset();
    mGui.update(0.0f);
    EXPECT_EQ(alive, 0);
}
