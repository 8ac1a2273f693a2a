#pragma once

#include "game/level/nodes/cLevelComponent.h"
#include "game/level/nodes/cNode.h"

#include <memory>
#include <string>
#include <vector>

namespace Zelk
{
class cGameWorld;
class cRenderNodeLight;
class cRenderNodeModel;
} // namespace Zelk

/// A place to play in: what stands where, how it is wired, its terrain and its light. Loading gives the description;
/// `create` builds it in the world, or the world picks the nodes it wants and calls `createEnvironment` itself. A level
/// must go before its world does. The file's format is told in cLevel_file.cpp.
class cLevel
{
public:
    /// In editor mode groups are read, and links are not handed to their actors.
    explicit cLevel(Zelk::cGameWorld* world, bool editorMode = false);
    ~cLevel();

    /// Replaces all that the level had. What is wrong in a file is logged and left out; false, with the level
    /// untouched, when the file is missing, empty or cut short.
    bool loadFromFile(const char* path);
    /// The bytes of a level file. Writes nothing itself: path and flag are for the components.
    std::string saveToFile(const char* path, bool flag);

    void create();     // components, nodes, environment
    void resetNodes(); // living actors are reset, the others come back
    /// Takes down what `create` built; with `release` the description goes, too.
    void destroy(bool release);

    Zelk::cGameWorld* getWorld() const { return mWorld; }

    // Nodes. The level owns them.
    cNode* addNode(uint32_t templateId, uint32_t uid); // null unless that is a mesh or actor template
    void addNode(cNode* node);
    void removeNode(cNode* node);
    void replaceNode(cNode* oldNode, cNode* newNode); // in groups and links, too
    void removeEmptyGroups();
    const std::vector<Zelk::shared_ptr<cNode>>& getNodes() const { return mNodes; }
    cNode* getNode(const Zelk::cRenderNode* renderNode) const; // whose picture that is, or null
    uint32_t takeUID() { return mNextUID++; }

    // Components.
    /// The level owns it from now on. False for a second singleton of a class, which stays the caller's.
    bool addComponent(cLevelComponent* component);
    void removeComponent(cLevelComponent* component);                  // hands it back to the caller
    cLevelComponent* getComponent(const Zelk::cClassInfo* type) const; // of this very class, or null
    template <class Component>
    Component* getComponent() const
    {
        return static_cast<Component*>(getComponent(Component::mClassInfo));
    }
    const std::vector<std::unique_ptr<cLevelComponent>>& getComponents() const { return mComponents; }

    // Sun and sky.
    void createEnvironment();
    void destroyEnvironment();
    void deleteSunRenderNode();
    void setSkydomeOffsetZ(float offset);
    Zelk::cRenderNodeLight* getSun() const { return mSun.get(); } // null without an environment

    std::string mEnvironmentName = "default.env"; // a file of the resource project

private:
    class cReader;
    class cWriter;

    Zelk::cGameWorld* const mWorld;
    const bool mEditorMode;
    uint32_t mNextUID = 1;
    std::vector<Zelk::shared_ptr<cNode>> mNodes; // actor nodes know their links by the position in here
    std::vector<std::unique_ptr<cLevelComponent>> mComponents;

    std::unique_ptr<Zelk::cRenderNodeLight> mSun;
    std::unique_ptr<Zelk::cRenderNodeModel> mSkydome;
    float mSkydomeOffset = 0.0f; // metres along z
};
