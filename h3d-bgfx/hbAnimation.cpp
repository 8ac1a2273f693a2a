/*
 * Samples keyframe tracks and blends them into the relative transforms of a model's nodes. A
 * resource turns file data into tracks sorted by name hash, and a controller keeps, for each
 * stage, a list of track pointers that runs parallel to its list of nodes. Setting up a stage or
 * registering a node fills those lists, and new times and weights mark the controller dirty. The
 * next call of animate then looks up stale tracks again, splits times into frame and fraction, and
 * either copies ready matrices or blends poses stage by stage.
 */
#include "h3d-bgfx/hbAnimation.h"

#include "h3d-bgfx/hbDataReader.h"
#include "h3d-bgfx/hbModules.h"

#include <algorithm>
#include <cmath>

namespace h3dBgfx
{

namespace
{

// Files of this version have no byte per track that tells whether it holds a single frame, so
// readFile must not read one.
constexpr uint32_t OLD_VERSION = 2;
constexpr uint32_t NEW_VERSION = 3; // can say that a track has a single frame
constexpr uint32_t NAME_LENGTH = 256;

constexpr float NEGLIGIBLE_WEIGHT = 1e-6f;

// Ten floats without padding: readFile copies this many bytes per frame, so another size would
// shift all that follows in the file.
static_assert(sizeof(AnimPose) == 40, "read from files as it is");

/// Reading the clock takes longer than posing a figure of stiff parts, so one pose in sixteen is measured for all.
class PoseTimer
{
public:
    // The count advances only while statistics are on, and it is shared by all controllers, so
    // small models get their turn as well.
    PoseTimer() : _running(Modules::_engineConfig->timeStats && ++_count % INTERVAL == 0)
    {
        if (_running)
            _timer.setEnabled(true);
    }
    ~PoseTimer()
    {
        if (_running)
        {
            // The one measured pose stands for sixteen: 0.02 ms adds 0.32 ms to the statistics.
            Modules::_statManager->getTimer(EngineStats::AnimationTime)
                ->addTimeMS(_timer.getElapsedTimeMS() * INTERVAL);
        }
    }
    PoseTimer(const PoseTimer&) = delete;
    PoseTimer& operator=(const PoseTimer&) = delete;

private:
    static constexpr uint32_t INTERVAL = 16;
    static inline uint32_t _count = 0;
    const bool _running;
    Timer _timer;
};

} // namespace

// A share of 0 keeps this translation and scale, 1 takes the other's. Moving from 2 towards 6 with
// a share of 0.25 gives 3. The share is not clamped.
void AnimPose::blendTo(const AnimPose& other, float share)
{
    rotation = nlerp(rotation, other.rotation, share);
    translation += (other.translation - translation) * share;
    scale += (other.scale - scale) * share;
}

// Builds the pose with the whole difference added, then goes towards it by the weight.
// Translations differ by subtraction, scales by ratio: a translation of 10 with a sample of 4 and
// a start of 1 aims at 13, and a weight of 0.5 stops at 11.5.
void AnimPose::add(const AnimPose& other, const AnimPose& start, float weight)
{
    const Vec3f stretched = {scale.x * other.scale.x / start.scale.x, scale.y * other.scale.y / start.scale.y,
                             scale.z * other.scale.z / start.scale.z};
    // The turn that leads from the start to the sample. It is the identity when both are equal, so
    // an additive animation changes nothing at its first frame.
    const Quaternion turn = other.rotation * start.rotation.inverted();
    blendTo({rotation * turn, translation + other.translation - start.translation, stretched}, weight);
}

AnimPose AnimResEntity::interpolate(int frame, float fraction) const
{
    // The track must not be empty, as the index is a remainder of its length. With 30 frames, 31
    // becomes 1 and -1 becomes 29.
    const size_t index = getFrameIndex(frame);
    AnimPose pose = frames[index].pose;
    // The last frame has no successor and is not blended towards the first: with 30 frames, time
    // 29.5 gives frame 29 as it is. Tracks with a single frame end up here too.
    if (fraction > 0.0f && index + 1 < frames.size())
        pose.blendTo(frames[index + 1].pose, fraction);
    return pose;
}

// The copy has tracks of its own and counts its revisions from 0, so pointers into the original's
// tracks say nothing about it.
std::unique_ptr<Resource> AnimationResource::clone()
{
    auto copy = std::make_unique<AnimationResource>(getName(), getFlags());
    copy->setFlag(ResourceFlags::Loaded, isLoaded());
    copy->_frameCount = _frameCount;
    copy->_entities = _entities;
    return copy;
}

void AnimationResource::initDefault()
{
    _frameCount = 0;
}

void AnimationResource::release()
{
    _entities.clear();
    // Controllers compare this number before they pose, which keeps them from following pointers
    // to the tracks just cleared.
    _revision++;
}

bool AnimationResource::load(const char* data, int size)
{
    if (!Resource::load(data, size))
        return false;
    // Raised before reading, because both appending and sorting move the tracks in memory.
    _revision++;
    if (const char* error = readFile(data, size))
    {
        // A file that breaks off may have left some tracks behind. They go, so that a failed load
        // leaves an empty animation and not half of one.
        release();
        initDefault();
        Modules::_engineLog->writeError("Animation resource '%s': %s", getName().c_str(), error);
        return false;
    }
    // findEntity searches by bisection and relies on this order; the file may list its tracks in
    // any other.
    std::ranges::sort(_entities, {}, &AnimResEntity::nameId);
    return true;
}

const char* AnimationResource::readFile(const char* data, int size)
{
    static constexpr const char* INVALID = "Invalid animation resource";

    DataReader file(data, size);
    const uint32_t magic = file.read<uint32_t>();
    const uint32_t version = file.read<uint32_t>();
    if (!file.isValid() || std::memcmp(&magic, "H3DA", 4) != 0)
        return INVALID;
    if (version != OLD_VERSION && version != NEW_VERSION)
        return "Unsupported version of animation resource";

    const uint32_t entityCount = file.read<uint32_t>();
    _frameCount = file.read<uint32_t>();
    // The count comes from the file, so the loop also ends as soon as the reader has run out of
    // data.
    for (uint32_t i = 0; i < entityCount && file.isValid(); i++)
    {
        AnimResEntity& entity = _entities.emplace_back();
        entity.nameId = AnimationController::hashName(file.readName(NAME_LENGTH).c_str());
        // The version is tested first so that the byte is read only where the format has it.
        const bool single = version == NEW_VERSION && file.read<uint8_t>() != 0;
        const uint32_t count = single ? 1 : _frameCount;
        const char* poses = file.take(count, sizeof(AnimPose));
        // Without the data for all its frames a track stays empty, and the loop below does not
        // touch the null pointer.
        entity.frames.resize(poses ? count : 0);
        for (Frame& frame : entity.frames)
        {
            std::memcpy(&frame.pose, poses, sizeof(AnimPose));
            // Composed once at loading, so that copyFrames can assign a matrix without any
            // arithmetic.
            frame.baked = Matrix4f::compose(frame.pose.translation, frame.pose.rotation, frame.pose.scale);
            poses += sizeof(AnimPose);
        }
    }
    return file.isValid() ? nullptr : INVALID;
}

int AnimationResource::getElemCount(int elem)
{
    return elem == H3DAnimRes::EntityElem ? int(_entities.size()) : Resource::getElemCount(elem);
}

int AnimationResource::getParamI(int param, int index)
{
    return param == H3DAnimRes::FrameCountI ? int(_frameCount) : Resource::getParamI(param, index);
}

const AnimResEntity* AnimationResource::findEntity(uint32_t nameId) const
{
    // Finds the first track whose hash is not smaller, which may belong to another name; hence the
    // comparison afterwards.
    const auto found = std::ranges::lower_bound(_entities, nameId, {}, &AnimResEntity::nameId);
    return found != _entities.end() && found->nameId == nameId ? &*found : nullptr;
}

// ---------------------------------------------------------------------------------------------------------------------

uint32_t AnimationController::hashName(const char* name)
{
    uint32_t hash = 0;
    // Wraps around at 32 bits. "AB" gives 65 * 65599 + 66 = 4264001. Different names can share a
    // hash and would then share a track.
    for (; *name; name++)
        hash = hash * 65599 + uint8_t(*name);
    return hash;
}

// Keeps pointers to the node and its matrix, so the node must stay where it is until
// clearNodeList. Its parents should be linked already, since a stage with a start node looks for
// it among them here.
void AnimationController::registerNode(IAnimatableNode* node)
{
    _nodes.push_back({node, &node->getANRelTransRef(), hashName(node->getANName().c_str())});
    // Every stage gets an entry, even an unused one, so that entry i belongs to node i.
    for (AnimStage& stage : _stages)
        stage.entities.push_back(findEntity(stage, _nodes.back()));
    _dirty = true;
}

void AnimationController::clearNodeList()
{
    _nodes.clear();
    for (AnimStage& stage : _stages)
        stage.entities.clear();
}

bool AnimationController::setupAnimStage(int stage, AnimationResource* animation, int layer, const char* startNode,
                                         bool additive)
{
    // As an unsigned number a negative stage becomes huge, so one comparison covers both ends.
    if (uint32_t(stage) >= MAX_STAGES)
    {
        Modules::setError("Invalid stage in h3dSetupModelAnimStage");
        return false;
    }
    // Growing may move the stages, and the pointers in the active list are then invalid until
    // updateActiveList rebuilds it below.
    if (size_t(stage) >= _stages.size())
        _stages.resize(size_t(stage) + 1);
    _stages[stage].animation = animation;
    _stages[stage].layer = layer;
    _stages[stage].startNodeId = hashName(startNode);
    _stages[stage].additive = additive;
    // A new setup starts over at frame 0 with full weight, so setAnimParams has to come after it.
    _stages[stage].time = 0.0f;
    _stages[stage].weight = 1.0f;
    mapAnimRes(_stages[stage]);
    updateActiveList();
    return animation != nullptr;
}

bool AnimationController::setAnimParams(int stage, float time, float weight)
{
    if (uint32_t(stage) >= MAX_STAGES)
    {
        Modules::setError("Invalid stage in h3dSetModelAnimParams");
        return false;
    }
    if (size_t(stage) >= _stages.size() || !_stages[stage].animation)
        return false;
    _stages[stage].time = time;
    _stages[stage].weight = weight;
    _dirty = true;
    return true;
}

const AnimResEntity* AnimationController::findEntity(const AnimStage& stage, const AnimNode& node) const
{
    if (!stage.animation)
        return nullptr;
    if (stage.startNodeId != 0)
    {
        const IAnimatableNode* above = node.node;
        // Climbs from the node itself towards the root, so the start node is included. A node that
        // never meets it gets no track.
        while (above && hashName(above->getANName().c_str()) != stage.startNodeId)
            above = above->getANParent();
        if (!above)
            return nullptr;
    }
    return stage.animation->findEntity(node.nameId);
}

void AnimationController::mapAnimRes(AnimStage& stage)
{
    stage.entities.resize(_nodes.size());
    for (size_t i = 0; i < _nodes.size(); i++)
        stage.entities[i] = findEntity(stage, _nodes[i]);
    stage.revision = stage.animation ? stage.animation->getRevision() : 0;
    _dirty = true;
}

void AnimationController::updateActiveList()
{
    _activeStages.clear();
    for (AnimStage& stage : _stages)
    {
        if (stage.animation && !stage.additive)
        {
            // Inserts before the first stage of the same or a lower layer. Stages 0, 1 and 2 with
            // layers 0, 2 and 2 end up in the order 2, 1, 0.
            const auto below = std::find_if(_activeStages.begin(), _activeStages.end(),
                                            [&](const AnimStage* listed) { return listed->layer <= stage.layer; });
            _activeStages.insert(below, &stage);
        }
    }
    for (AnimStage& stage : _stages)
        if (stage.animation && stage.additive)
            _activeStages.push_back(&stage);
}

bool AnimationController::animate(bool interpolate)
{
    // Has to precede the test below: a reloaded animation leaves stale track pointers, and looking
    // them up again is also what marks the controller dirty.
    for (AnimStage* stage : _activeStages)
        if (stage->revision != stage->animation->getRevision())
            mapAnimRes(*stage);
    if (!_dirty || _activeStages.empty())
        return false;
    _dirty = false;

    const PoseTimer timer;
    interpolate |= !Modules::_engineConfig->nearestKeyFrames;
    for (AnimStage* stage : _activeStages)
    {
        // Rounds down, not towards zero, so that the fraction stays positive: -0.25 becomes frame
        // -1 and 0.75, which lies between the last two frames of the motion as it repeats.
        const float whole = std::floor(stage->time);
        stage->frame = int(whole);
        stage->fraction = interpolate ? stage->time - whole : 0.0f;
    }
    if (_activeStages.size() == 1 && !interpolate)
    {
        copyFrames(*_activeStages[0]);
    }
    else
    {
        shareWeights();
        blendFrames();
    }
    return true;
}

void AnimationController::copyFrames(const AnimStage& stage)
{
    size_t length = 0, index = 0; // nearly all tracks of a file are equally long
    for (size_t i = 0; i < _nodes.size(); i++)
    {
        const AnimResEntity* entity = stage.entities[i];
        if (!entity || entity->frames.empty())
            continue;
        // The index depends on the length alone, so the division is saved while the length stays
        // the same. Zero matches no track, as empty ones are skipped.
        if (entity->frames.size() != length)
        {
            length = entity->frames.size();
            index = entity->getFrameIndex(stage.frame);
        }
        *_nodes[i].transform = entity->frames[index].baked;
    }
}

void AnimationController::shareWeights()
{
    float left = 1.0f; // for the layer and all below it
    const AnimStage* above = nullptr;
    for (AnimStage* stage : _activeStages)
    {
        if (stage->additive)
        {
            stage->layerWeight = stage->weight;
        }
        else if (above && above->layer == stage->layer)
        {
            stage->layerWeight = above->layerWeight;
        }
        else
        {
            // Entering a lower layer, what the one above used up is taken away. With a weight of
            // 0.25 above and 1 below, the lower stage gets 0.75 and the upper one keeps 0.25 of
            // the result.
            left *= above ? 1.0f - std::min(above->layerWeight, 1.0f) : 1.0f;
            stage->layerWeight = 0.0f;
            for (const AnimStage* other : _activeStages)
                stage->layerWeight += !other->additive && other->layer == stage->layer ? other->weight : 0.0f;
        }
        // When the weights of a layer add up to 0, this is no usable number; blendFrames skips
        // such stages before it reads the share.
        stage->share = left * stage->weight / stage->layerWeight;
        above = stage;
    }
}

void AnimationController::blendFrames()
{
    for (size_t i = 0; i < _nodes.size(); i++)
    {
        AnimPose pose;
        bool posed = false;
        for (const AnimStage* stage : _activeStages)
        {
            const AnimResEntity* entity = stage->entities[i];
            if (!entity || entity->frames.empty() || stage->layerWeight < NEGLIGIBLE_WEIGHT)
                continue;
            const AnimPose sample = entity->interpolate(stage->frame, stage->fraction);
            if (!posed)
            {
                pose = sample; // whole, whatever its share: no higher layer moves this node
                // An additive stage needs a pose to add to. Where no other stage has a track, the
                // node keeps its transform.
                posed = !stage->additive;
            }
            else if (stage->additive)
            {
                pose.add(sample, entity->frames[0].pose, stage->weight);
            }
            else
            {
                pose.blendTo(sample, stage->share);
            }
        }
        if (posed)
            *_nodes[i].transform = Matrix4f::compose(pose.translation, pose.rotation, pose.scale);
    }
}

} // namespace h3dBgfx
