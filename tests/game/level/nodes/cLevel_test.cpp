#include "engine/io/cChunkReader.h"
#include "engine/io/cChunkWriter.h"
#include "engine/render/cRenderNodeLight.h"
#include "engine/world/cActorEvent.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cLevelResourceHelper.h"
#include "game/level/nodes/cNode_Actor.h"
#include "game/level/nodes/cNode_Group.h"
#include "game/level/nodes/cNode_ScriptLink.h"
#include "game/level/nodes/cResourceProject.h"
#include "game/level/nodes/sEnvironmentParams.h"
#include "game/level/voxels/cVoxelFileCache.h"
#include "tests/support/EngineFixture.h"
#include "tests/support/tempFiles.h"

#include <algorithm>
#include <set>

namespace
{

class cActorBell : public cActor
{
    CLASS_DECL2(cActorBell, "cActor")

public:
    void ring() { mRings++; }
    void reset() override { mRings = 0; }
    void setNext(const cActorRef& next) { mNext = next; }

    cActorEvent mHitEvent;
    cActorRef mNext;
    int mRings = 0, mPitch = 0, mWeight = 0;
    std::string mShadow;
};

void cActorBell::registerClass()
{
    cClassInfo& info = addClass();
    info.property("Pitch", &cActorBell::mPitch);
    info.property("Weight", &cActorBell::mWeight);
    info.property("ShadowCasterTemplate", &cActorBell::mShadow);
    info.event("Hit", &cActorBell::mHitEvent);
    info.action("ring", &cActorBell::ring);
    info.link("Next", &cActorBell::setNext);
}

class cLevelComponent_Wind : public cLevelComponent
{
    CLASS_DECL2(cLevelComponent_Wind, "cLevelComponent")

public:
    void readFromFile(cChunkReader& reader, const char*) override { mSpeed = reader.readFloat(0.0f); }
    void saveToFile(cChunkWriter& writer, const char*, bool) override { writer.writeFloat(mSpeed); }

    float mSpeed = 0.0f;
};

void cLevelComponent_Wind::registerClass()
{
    addClass();
}

const char NODES[] = R"({
name_prefix: "town:"
things: {
    classless: { Pitch: 1 }
    crate: { type: "mesh"  RenderModelFilename: "editor/models/group.h3d" }
    sound: { type: "sound" }
}
bells: {
    bell: { class: "cActorBell"  Scale: 2  Pitch: 440  Weight: 5 }
}
})";
const char PREFABS[] = R"({
towers: {
    belfry: [
        { node: "town:bell"  position: [1, 2]  orientation: [0, 1, 0, 0, 5]  Pitch: 220 }
        { node: "town:crate"  position: [1, 2, 3]  scale: 3 }
        { source: "0"  target: 1.7  sourceEvent: "Hit"  oneShot: "true" }
    ]
}
})";
const char DUSK[] = R"({
sunLight: { altitude: 30  azimuth: 90  color: "ff8000"  colorIntensity: 2 }
postBloom: { skydomeIntensity: 0.01 }
})";

class Level : public EngineFixture
{
protected:
    static void SetUpTestSuite()
    {
        cActorBell::registerClass();
        cLevelComponent::registerClass();
        cLevelComponent_Wind::registerClass();
    }

    static std::string writeProject()
    {
        writeFile("town/nodes.json", NODES);
        writeFile("town/prefabs.json", PREFABS);
        writeFile("town/environments/default.env", DUSK);
        writeFile("town/environments/clear.env", "{ fog: {} }");
        return testing::TempDir() + "town/";
    }

    void TearDown() override
    {
        mLevel.destroy(true);
        EngineFixture::TearDown();
    }

    cNode* place(const char* name, const vec3& position = {})
    {
        cNode* node = mLevel.addNode(cNodeTemplate::get(name)->mID, 0);
        node->setPosition(position, false);
        return node;
    }
    cNode_Actor* placeBell(const vec3& position = {})
    {
        return static_cast<cNode_Actor*>(place("town:bell", position));
    }

    void link(cNode* source, const char* event, cNode* target, const char* action)
    {
        auto* link = new cNode_ScriptLink(nullptr, source, target, 0);
        link->mEvent = event;
        link->mAction = action;
        link->mOneShot = false;
        mLevel.addNode(link);
    }

    /// Two bells with a crate between them. Striking the first rings both; their ids are 1 and 3.
    std::string makeTown()
    {
        cNode_Actor* first = placeBell({1, 2, 3});
        first->setProperty("Pitch", "880");
        first->setProperty("ShadowCasterTemplate", "other");
        first->setOrientation({0.0f, 0.6f, 0.0f, -0.8f}, false);
        place("town:crate", {5, 0, 0});
        cNode_Actor* second = placeBell();
        link(first, "Hit", second, "ring");
        link(first, "Hit", first, "ring");
        link(second, "Next", first, "");

        auto* wind = new cLevelComponent_Wind;
        wind->mSpeed = 7.0f;
        mLevel.addComponent(wind);
        return mLevel.saveToFile("", false);
    }

    bool load(const std::string& image) { return mLevel.loadFromFile(writeFile("town.lvl", image).c_str()); }
    cActorBell& bell(int uid) { return dynamic_cast<cActorBell&>(*mWorld->getActorByUID(uid)); }
    bool hasLogged(const char* text) { return mLog.take().find(text) != std::string::npos; }

    std::optional<cResourceProject> mProject{writeProject()};
    cLevel mLevel{mWorld.get()};
};

std::array<float, 4> getUniform(const cRenderResMaterial& material, const char* name)
{
    std::array<float, 4> v = {};
    material.getUniform(name, &v[0], &v[1], &v[2], &v[3]);
    return v;
}

} // namespace

TEST_F(Level, TemplatesAndPrefabsAreRead)
{
    EXPECT_EQ(cNodeTemplate::get("bell"), nullptr);
    EXPECT_EQ(cNodeTemplate::get(1u), nullptr);
    EXPECT_EQ(cNodeTemplate::get(2u), cNodeTemplate::get("town:crate"));
    const auto& bell = dynamic_cast<cNodeTemplate_Actor&>(*cNodeTemplate::get(3u));
    EXPECT_EQ(bell.mScale, 2.0f);
    EXPECT_EQ(bell.mProperties, (tNodeProperties{{"Pitch", "440"}, {"Weight", "5"}}));
    EXPECT_STREQ(mProject->mNodeTemplates.getGroupName(bell.mGroup), "bells");

    const auto& belfry = dynamic_cast<cNodeTemplate_Prefab&>(*cNodeTemplate::get(0x10000001u));
    EXPECT_EQ(belfry.mNodes.at(0).position, vec3());
    EXPECT_EQ(belfry.mNodes.at(0).orientation, quat(0, 1, 0, 0));
    EXPECT_EQ(belfry.mNodes.at(0).properties, (tNodeProperties{{"Pitch", "220"}}));
    EXPECT_EQ(belfry.mNodes.at(1).position, (vec3{1, 2, 3}));
    EXPECT_EQ(belfry.mLinks.at(0).target, 1u);
    EXPECT_TRUE(belfry.mLinks.at(0).oneShot);
    EXPECT_EQ(mLevel.addNode(belfry.mID, 0), nullptr);

    writeFile("town/nodes.json", "{ things: { ] } }");
    mProject->mNodeTemplates.load();
    EXPECT_TRUE(hasLogged("Error in parsing"));
    EXPECT_EQ(cNodeTemplate::get("town:bell"), &bell);
}

TEST_F(Level, ActorsAreValuedAndWiredEachTimeItIsCreated)
{
    ASSERT_TRUE(load(makeTown()));
    for (int round = 0; round < 2; round++)
    {
        mLevel.create();
        EXPECT_EQ(bell(1).mPitch, 880);
        EXPECT_EQ(bell(1).mWeight, 5);
        EXPECT_EQ(bell(1).mShadow, "town:bell");
        EXPECT_EQ(bell(1).getScale(), 2.0f);
        EXPECT_EQ(bell(1).getPosition(), (vec3{1, 2, 3}));
        EXPECT_NEAR(dot(bell(1).getOrientation(), {0.0f, -0.6f, 0.0f, 0.8f}), 1.0f, 1e-5f);
        EXPECT_EQ(bell(3).mPitch, 440);
        EXPECT_EQ(bell(3).mNext.get(mWorld.get()), &bell(1));

        bell(1).mHitEvent.raise(mWorld.get());
        EXPECT_EQ(bell(3).mRings, 1);
        EXPECT_EQ(bell(1).mRings, 1);

        mLevel.resetNodes();
        EXPECT_EQ(bell(3).mRings, 0);
        EXPECT_EQ(mWorld->mActors.size(), 2u);

        mLevel.destroy(false);
        frame();
        EXPECT_TRUE(mWorld->mActors.empty());
    }
}

TEST_F(Level, MistakesInTheScriptAreLoggedAndTheActorStillComes)
{
    cNode_Actor* node = placeBell();
    node->setProperty("Colour", "red");
    link(node, "Hit", node, "sing");
    node->mLinkIDs = {1, 99};
    node->create();

    const std::string said = mLog.take();
    for (const char* text :
         {"Invalid node property name:Colour", "Invalid targetNodeAction:sing", "Link ID, invalid type"})
        EXPECT_NE(said.find(text), std::string::npos) << text;
    EXPECT_TRUE(bell(1).mHitEvent.mLinks.empty());
}

TEST_F(Level, SavedLoadedAndSavedItIsTheSame)
{
    const std::string image = makeTown();
    ASSERT_TRUE(load(image));
    EXPECT_EQ(mLevel.getComponent<cLevelComponent_Wind>()->mSpeed, 7.0f);
    mLevel.getNodes()[0]->setOrientation({0.0f, 0.6f, 0.0f, -0.8f}, false); // packing rounds
    EXPECT_TRUE(mLevel.saveToFile("", false) == image);

    ASSERT_TRUE(load(image + image.substr(image.find("COMP"))));
    EXPECT_TRUE(hasLogged("is singleton component"));
    EXPECT_EQ(mLevel.getComponents().size(), 1u);
}

TEST_F(Level, AnOldFileGetsIdsAndAnUnknownTemplateKeepsItsRecordNumber)
{
    cChunkWriter file;
    file.writeChunkBegin(chunkTag("LVLH"));
    file.writeInt32(5);
    file.writeChunkEnd();
    file.writeChunkBegin(chunkTag("NODE"));
    for (const char* name : {"gone", "town:bell", "old:town:bell"})
    {
        const float place[7] = {0, 0, 0, 0, 0, 0, 1};
        file.writeInt32(1);
        file.writeString(name);
        file.writeRaw(place, sizeof place);
        file.writeUInt32(0);
    }
    file.writeInt32(0);
    file.writeChunkEnd();
    file.writeChunkBegin(chunkTag("LINK"));
    file.writeUInt32(3);
    for (const int source : {0, -1, 1})
    {
        file.writeInt32(source);
        file.writeInt32(2);
        for (const char* text : {"Hit", "ring", ""})
            file.writeString(text);
        file.writeFloat(0.0f);
        file.writeInt32(1);
    }
    file.writeChunkEnd();

    ASSERT_TRUE(load({static_cast<const char*>(file.getData()), file.getDataSize()}));
    EXPECT_EQ(std::ranges::count(mLog.take(), '\n'), 3);
    ASSERT_EQ(mLevel.getNodes().size(), 3u);
    EXPECT_EQ(mLevel.getNodes()[2]->getUID(), 3u);

    mLevel.resetNodes();
    bell(1).mHitEvent.raise(mWorld.get());
    bell(1).mHitEvent.raise(mWorld.get());
    EXPECT_EQ(bell(2).mRings, 1);
}

TEST_F(Level, AFileCutWithinAChunkIsRefusedWithOneMessage)
{
    const std::string image = makeTown();
    EXPECT_FALSE(load(""));
    for (size_t length = 1; length < image.size(); length++)
    {
        if (std::set<std::string>{"NODE", "GRUP", "LINK", "SKYD", "ENVI", "COMP"}.contains(image.substr(length, 4)))
            continue; // a whole file, with less in it
        ASSERT_FALSE(load(image.substr(0, length))) << length;
        ASSERT_EQ(std::ranges::count(mLog.take(), '\n'), 1) << length;
    }
    EXPECT_TRUE(mLevel.saveToFile("", false) == image);
}

TEST_F(Level, NoCountIsBelievedBeyondItsChunk)
{
    mLevel.addNode(new cNode_Group(nullptr, {place("town:crate")}, cNode::NO_TEMPLATE));
    const std::string image = makeTown();
    cLevel edited(mWorld.get(), true);
    for (const char* most : {"\xff\xff\xff\x7f", "\xff\xff\xff\xff"})
    {
        for (size_t word = 0; word < image.size(); word += 4)
        {
            edited.loadFromFile(writeFile("town.lvl", std::string(image).replace(word, 4, most)).c_str());
            EXPECT_LT(edited.getNodes().size(), 20u) << word;
            EXPECT_LT(std::ranges::count(mLog.take(), '\n'), 40) << word;
        }
    }

    // Four billion properties, and a name that never ends.
    std::string endless = image.substr(0, image.find("GRUP"));
    const size_t count = endless.find("Pitch") - 4;
    std::fill(endless.begin() + ptrdiff_t(count), endless.end(), '\xff');
    EXPECT_TRUE(load(endless));
    EXPECT_LT(std::ranges::count(mLog.take(), '\n'), 40);
}

TEST_F(Level, GroupsAreForTheEditorAndGoWithTheirMembers)
{
    cNode *left = placeBell(), *right = placeBell({4, 0, 0});
    mLevel.resetNodes();
    auto* group = new cNode_Group(nullptr, {left, right}, cNode::NO_TEMPLATE);
    mLevel.addNode(group);
    link(left, "Hit", right, "ring");
    EXPECT_EQ(group->getPosition(), (vec3{2, 0.5f, 0}));

    const std::string path = writeFile("grouped.lvl", mLevel.saveToFile("", false));
    for (const bool editorMode : {false, true})
    {
        cLevel other(mWorld.get(), editorMode);
        other.loadFromFile(path.c_str());
        EXPECT_EQ(other.getNodes().size(), editorMode ? 4u : 3u);
    }

    mWorld->mShowLogic = true;
    cNode* replacement = cNode::create(right->getTemplateID(), 0);
    mLevel.replaceNode(right, replacement);
    mLevel.resetNodes();
    const auto& rod = static_cast<cNode_ScriptLink&>(*mLevel.getNodes().back());
    EXPECT_EQ(rod.getTarget(), replacement);
    mLevel.removeNode(left);
    EXPECT_TRUE(rod.empty());
    EXPECT_FALSE(group->empty());
    mLevel.removeNode(replacement);
    ASSERT_TRUE(load(mLevel.saveToFile("", false)));
    EXPECT_TRUE(mLevel.getNodes().empty());
}

TEST_F(Level, TheEnvironmentReachesTheShaders)
{
    mLevel.createEnvironment();
    const sEnvironmentParams& dusk = *mProject->getEnvironmentParams("default.env");
    const auto toSun = getUniform(dusk.globalMaterial, "uview_sunDirection");
    EXPECT_NEAR(toSun[0], -0.866f, 1e-3f);
    EXPECT_NEAR(toSun[1], 0.5f, 1e-3f);
    EXPECT_EQ(mLevel.getSun()->getColor(), (vec3{2, 256.0f / 255.0f, 0}));
    EXPECT_FLOAT_EQ(getUniform(dusk.globalMaterial, "uview_fogDensity")[0], 0.01f);
    EXPECT_FLOAT_EQ(getUniform(dusk.bloomMaterial, "bloomParams")[3], 0.05f);

    mLevel.mEnvironmentName = "clear.env";
    mLevel.createEnvironment();
    EXPECT_EQ(getUniform(dusk.globalMaterial, "uview_fogDensity"), (std::array<float, 4>{0, 1, 0, 0}));

    mLevel.mEnvironmentName = "missing.env";
    mLevel.createEnvironment();
    EXPECT_TRUE(hasLogged("Invalid env:missing.env"));
    EXPECT_EQ(mLevel.getSun(), nullptr);
}

TEST_F(Level, ItsModelsStayLoadedUntilAnotherLevelComes)
{
    const auto isThere = [&] {
        frame();
        return h3dFindResource(h3dBgfx::ResourceTypes::Model, "editor/models/group.h3d") != 0;
    };
    cVoxelFileCache voxels;
    cLevelResourceHelper helper;
    makeTown();
    helper.cacheResources("town", &mLevel);
    mLevel.destroy(true);
    helper.cacheResources("town", &mLevel);
    EXPECT_TRUE(isThere());
    helper.cacheResources("desert", &mLevel);
    EXPECT_FALSE(isThere());
}

TEST_F(Level, RadiiAreMeasuredAndLookedUp)
{
    EXPECT_FLOAT_EQ(cLevelResourceHelper::getTemplateRadius("waypoint"), 0.866f);
    EXPECT_EQ(cLevelResourceHelper::getTemplateRadius("unicorn"), 100.0f);
    EXPECT_TRUE(hasLogged("Cannot find unicorn"));

    const std::filesystem::path table = writeFile("Source/Game/LevelResourceHelperData.h", "old");
    cRenderResModel("editor/models/group.h3d").loadWithGeometry(); // while the content is in reach
    const std::filesystem::path home = std::filesystem::current_path();
    std::filesystem::current_path(table.parent_path().parent_path());
    cLevelResourceHelper::generateTemplateInfos(&mLevel);
    std::filesystem::current_path(home);
    EXPECT_TRUE(readFile(table).ends_with(", 0.866f}, // town:bell\n};\n")) << readFile(table);
}

/// The content's generators share no code with the reader. Terrain is another room's.
TEST_F(Level, ReadsWhatTheGeneratorsWrite)
{
    mProject.reset();
    mProject.emplace("levels/");
    ASSERT_TRUE(mLevel.loadFromFile("levels/test/countryside.lvl"));
    const std::string said = mLog.take();
    EXPECT_TRUE(said.ends_with("invalid component class name:cLevelComponent_Heightmap\n")) << said;
    EXPECT_EQ(std::ranges::count(said, '\n'), 1) << said;
    EXPECT_GT(mLevel.getNodes().size(), 400u);

    mLevel.createEnvironment();
    frame(); // any file that the environment names in vain is logged
    EXPECT_NE(mLevel.getSun(), nullptr);
}
