#pragma once

#include "h3d-bgfx/hbMath.h"
#include "h3d-bgfx/hbResource.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace h3dBgfx
{

/// Where a node is, relative to its parent. Files hold these as they are.
struct AnimPose
{
    Quaternion rotation;
    Vec3f translation;
    Vec3f scale;

    void blendTo(const AnimPose& other, float share);

    /// Adds how far `other` is from `start`, weighted.
    void add(const AnimPose& other, const AnimPose& start, float weight);
};

struct Frame
{
    AnimPose pose;
    Matrix4f baked; // the same as a matrix
};

/// The track of one node. Nodes find theirs by the hash of their name.
struct AnimResEntity
{
    uint32_t nameId = 0;
    std::vector<Frame> frames; // the file's frame count, or a single one

    /// Numbers outside the track repeat it.
    size_t getFrameIndex(int frame) const
    {
        const int index = frame % int(frames.size());
        return size_t(index < 0 ? index + int(frames.size()) : index);
    }
    AnimPose interpolate(int frame, float fraction) const; // towards the next frame; the last one stays
};

/// Sampled transformations for the nodes of a model.
class AnimationResource final : public Resource
{
public:
    AnimationResource(const std::string& name, uint32_t flags) : Resource(ResourceTypes::Animation, name, flags) {}

    std::unique_ptr<Resource> clone() override;
    void initDefault() override;
    void release() override;
    bool load(const char* data, int size) override;

    int getElemCount(int elem) override;
    int getParamI(int param, int index) override;

    const AnimResEntity* findEntity(uint32_t nameId) const; // null without a track

    /// Changes whenever the entities do: pointers to them are then stale.
    uint32_t getRevision() const { return _revision; }

private:
    const char* readFile(const char* data, int size); // what is wrong with it, or null

    uint32_t _frameCount = 0;
    std::vector<AnimResEntity> _entities; // by hash
    uint32_t _revision = 0;
};

/// A node that animations can move.
class IAnimatableNode
{
public:
    virtual ~IAnimatableNode() = default;
    virtual const std::string& getANName() const = 0;
    virtual IAnimatableNode* getANParent() const = 0; // null below the model
    virtual Matrix4f& getANRelTransRef() = 0;
};

/// Blends up to sixteen animations into the poses of a model's nodes. Higher layers come first and leave lower ones
/// what is missing to a weight of 1; within a layer the weights share. Additive stages come last and add their
/// difference to their own first frame.
class AnimationController
{
public:
    static constexpr uint32_t MAX_STAGES = 16;

    AnimationController() = default;
    AnimationController(const AnimationController&) = delete;
    AnimationController& operator=(const AnimationController&) = delete;

    static uint32_t hashName(const char* name); // 0 for an empty one

    void registerNode(IAnimatableNode* node);
    void clearNodeList();
    bool hasNodes() const { return !_nodes.empty(); }

    /// A start node restricts the stage to that node and those below it. False without an animation.
    bool setupAnimStage(int stage, AnimationResource* animation, int layer, const char* startNode, bool additive);
    bool setAnimParams(int stage, float time, float weight); // time in frames

    /// Poses the nodes when something has changed. Whole frames are cheaper: with the option `NearestKeyFrames` those
    /// are taken unless `interpolate` is set. Tells whether it moved anything.
    bool animate(bool interpolate);

private:
    struct AnimStage
    {
        SmartResPtr<AnimationResource> animation;
        int layer = 0;
        uint32_t startNodeId = 0; // 0: all nodes
        float time = 0.0f;        // in frames
        float weight = 0.0f;
        bool additive = false;

        std::vector<const AnimResEntity*> entities; // the track of each node, or null
        uint32_t revision = 0;                      // of the animation when its tracks were looked up

        // For the pose that is being made.
        int frame = 0;
        float fraction = 0.0f;    // towards the next frame
        float layerWeight = 0.0f; // of all stages in this one's layer
        float share = 0.0f;       // when it is blended over the stages before it
    };
    struct AnimNode
    {
        IAnimatableNode* node = nullptr;
        Matrix4f* transform = nullptr;
        uint32_t nameId = 0;
    };

    const AnimResEntity* findEntity(const AnimStage& stage, const AnimNode& node) const;
    void mapAnimRes(AnimStage& stage);
    void updateActiveList();

    void copyFrames(const AnimStage& stage);
    void shareWeights();
    void blendFrames();

    std::vector<AnimStage> _stages;        // up to the highest that was set up: most models have none
    std::vector<AnimStage*> _activeStages; // in the order in which they are blended
    std::vector<AnimNode> _nodes;
    bool _dirty = false; // something has changed since the last pose
};

} // namespace h3dBgfx
