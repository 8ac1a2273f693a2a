#pragma once

#include "engine/core/vecmath.h"
#include "game/level/nodes/cNode_Actor_Property.h"

#include <cstdint>

namespace eNodeTemplateType
{
enum Enum
{
    Mesh = 0,
    Actor = 1,
    Prefab = 2,
};
}

/// A kind of thing that levels place and spawners make: "barn", "zombie_heavy". Files know it by its name, the running
/// game by its id. Templates belong to the resource project.
class cNodeTemplate
{
public:
    virtual ~cNodeTemplate() = default;

    // Null when the project has none, or there is no project.
    static cNodeTemplate* get(std::string_view name);
    static cNodeTemplate* get(uint32_t id);

    virtual eNodeTemplateType::Enum getType() const = 0;
    virtual const char* getModelFilename() const { return ""; } // of what it shows, if anything

    std::string mName;          // with its package's prefix
    uint32_t mPrefixLength = 0; // of that
    uint32_t mID = 0;
    int mGroup = 0; // within its package
};

class cNodeTemplate_Mesh : public cNodeTemplate
{
public:
    eNodeTemplateType::Enum getType() const override { return eNodeTemplateType::Mesh; }
    const char* getModelFilename() const override { return mRenderModelFilename.c_str(); }

    std::string mRenderModelFilename;
};

class cNodeTemplate_Actor : public cNodeTemplate
{
public:
    eNodeTemplateType::Enum getType() const override { return eNodeTemplateType::Actor; }
    const char* getModelFilename() const override { return getPropertyValue("RenderModelFilename", ""); }

    const char* getPropertyValue(std::string_view name, const char* fallback) const
    {
        return findPropertyValue(mProperties, name, fallback);
    }

    std::string mClassName;
    float mScale = 1.0f;
    tNodeProperties mProperties; // in the file's order
};

/// Several nodes and the links between them, for an editor to place at once.
class cNodeTemplate_Prefab : public cNodeTemplate
{
public:
    struct sNode
    {
        uint32_t templateId = 0;
        Zelk::vec3 position;
        Zelk::quat orientation;
        float scale = 1.0f;
        tNodeProperties properties;
    };
    struct sScriptLink
    {
        uint32_t source = 0, target = 0; // positions among the prefab's nodes
        std::string event, action, param;
        float delay = 0.0f; // seconds
        bool oneShot = false;
    };

    eNodeTemplateType::Enum getType() const override { return eNodeTemplateType::Prefab; }

    /// Its position among the nodes.
    uint32_t addNode(uint32_t templateId, const Zelk::vec3& position, const Zelk::quat& orientation, float scale,
                     const tNodeProperties& properties);
    void addLink(uint32_t source, uint32_t target, const char* event, const char* action, const char* param,
                 float delay, bool oneShot);

    std::vector<sNode> mNodes;
    std::vector<sScriptLink> mLinks;
};
