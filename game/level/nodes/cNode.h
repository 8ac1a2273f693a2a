#pragma once

#include "engine/core/cSmartPtr.h"
#include "engine/core/vecmath.h"

class cLevel;
class cNodeTemplate;

namespace Zelk
{
class cRenderNode;
class cRenderWorld;
} // namespace Zelk

namespace eNodeType
{
enum Enum
{
    Mesh = 0,
    Actor = 1,
    Group = 2,
    ScriptLink = 3,
};
}

/// One placed thing of a level. The node is its description and lasts as long as the level; what it stands for is built
/// by `create` and taken down by `destroy`, any number of times. Main thread only.
class cNode : public Zelk::cSmartPtrBase
{
public:
    static constexpr uint32_t NO_TEMPLATE = 0xFFFFFFFF;

    /// A new node of the template's kind, in no level and owned by nobody. Null for a prefab and for an unknown id.
    static cNode* create(uint32_t templateId, uint32_t uid);

    virtual eNodeType::Enum getType() const = 0;
    uint32_t getTemplateID() const { return mTemplateID; }
    cNodeTemplate* getTemplate() const; // or null
    uint32_t getUID() const { return mUID; }

    /// A node without an id takes the level's next. Null detaches.
    void setLevel(cLevel* level);
    cLevel* getLevel() const { return mLevel; }

    virtual void create() = 0;
    virtual void destroy() = 0;

    // Place. With `update` what was created follows at once.
    virtual void setPosition(const Zelk::vec3& position, bool update);
    virtual void setOrientation(const Zelk::quat& orientation, bool update);
    virtual void setScale(float scale, bool update);
    virtual void updateTransform() = 0;
    const Zelk::vec3& getPosition() const { return mPosition; }
    const Zelk::quat& getOrientation() const { return mOrientation; }
    float getScale() const { return mScale; }

    // What was created.
    virtual void getWorldBB(Zelk::vec3& center, Zelk::vec3& size) const = 0;
    virtual void getLocalBB(Zelk::vec3& center, Zelk::vec3& size) const = 0;
    virtual bool hasRenderNode(const Zelk::cRenderNode* node) const = 0;

    // For an editor: hidden nodes create nothing.
    bool mHidden = false;
    static inline bool mAllHidden = false;

protected:
    static constexpr Zelk::vec3 UNIT_SIZE = {1.0f, 1.0f, 1.0f}; // of what has no size of its own

    cNode(cLevel* level, uint32_t templateId);

    bool isHidden() const { return mHidden || mAllHidden; }
    Zelk::cRenderWorld* getRenderWorld() const;
    static bool isInLevel(const cNode* node) { return node && node->mLevel; }
    static void splitBox(const Zelk::bbox2& box, Zelk::vec3& center, Zelk::vec3& size);

    cLevel* mLevel = nullptr;
    const uint32_t mTemplateID;
    uint32_t mUID = 0; // within the level, and that of the node's actor; 0: none yet
    Zelk::vec3 mPosition;
    Zelk::quat mOrientation;
    float mScale = 1.0f;
};
