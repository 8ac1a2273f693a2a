#pragma once

#include "engine/core/cSmartPtr.h"
#include "engine/render/cRenderNodeModel.h"

#include <vector>

namespace Zelk
{

/// The render nodes of one game world. Shapes for debugging can be drawn by simply asking for them anew each frame.
/// Main thread only.
class cRenderWorld : public cSmartPtrBase
{
public:
    static constexpr int SCENE_ROOT = 1; // the parent of all nodes

    cRenderWorld();
    ~cRenderWorld() override; // deletes the nodes that are left

    // Nodes enter and leave by themselves.
    void registerChild(cRenderNode* node) { mNodes.push_back(node); }
    void unregisterChild(cRenderNode* node);
    void addChild(cRenderNode* node); // takes it over from its old world

    static int findModel(int node); // the model that a mesh or joint belongs to

    /// The first model on the way from the origin to origin + direction. The results may be null, and are 0 without it.
    int pickH3DNode(const vec3& origin, const vec3& direction, float* distance, vec3* hit) const;
    cRenderNode* pickNode(const vec3& origin, const vec3& direction, float* distance, vec3* hit) const;

    // Shapes for this frame only.
    void cube(const vec3& position, const vec3& size, const quat& orientation, const vec3& color);
    void line(const vec3& from, const vec3& to, float width, const vec3& color);

    /// Hides the shapes again. The engine calls it when the frame has been drawn.
    void imFrame(float dt);

private:
    /// Models that are used again and again; they stay until the world goes.
    struct sShapePool
    {
        std::vector<cRenderNodeModel*> shapes;
        size_t used = 0; // in this frame
    };
    void show(sShapePool& pool, cRenderResModel (*makeModel)(), const matrix4& transform, const vec3& color);

    std::vector<cRenderNode*> mNodes;
    sShapePool mBoxes;
    sShapePool mLines;
};

} // namespace Zelk
