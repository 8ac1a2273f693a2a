#pragma once

#include "engine/world/cActorMesh.h"
#include "game/level/objects/cBuoyancy.h"

#include <memory>
#include <string>

class cGameWorldHmap;
class cGameWorldZoduzoruzi;
struct sVoxelData;

/// The mesh actor that nearly everything in the game is made of. Its model is an ordinary one or, when the file's name
/// contains ".qb", its own copy of a voxel model. It throws a soft shadow on the terrain, may carry a second model, may
/// float, and can let its "_Top" meshes dissolve while they hide the player's car.
///
/// Unlike the engine's mesh actor it is where its body is: the position follows the physics.
class cActorCubicMesh : public Zelk::cActorMesh
{
    CLASS_DECL2(cActorCubicMesh, "cActorMesh")

public:
    cActorCubicMesh();
    ~cActorCubicMesh() override;

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;

    void setRenderNodeTransform() override; // both models and the shadow
    bool hasRenderNode(const Zelk::cRenderNode* node) const override;
    Zelk::cRenderNodeModel* getRenderNode() const { return mRenderNode.get(); } // null without a model

    virtual void handleBulletHit(const Zelk::vec3& point, const Zelk::vec3& direction, float strength) {}

    // Its world, when that is of this kind; null otherwise, and before the first `create`.
    cGameWorldHmap* getHmapWorld() const;
    cGameWorldZoduzoruzi* getGameplayWorld() const;

    float getVoxelScale() const { return mVoxelScale; }
    void setVoxelScale(float scale) { mVoxelScale = scale; }
    float getModelScale() const { return mScale * mVoxelScale; } // what the model is drawn with
    bool getDeformable() const { return mDeformable; }
    void setDeformable(bool deformable) { mDeformable = deformable; }
    bool getFadeOutTop() const { return mFadeOutTop; }
    void setFadeOutTop(bool fade) { mFadeOutTop = fade; }
    bool getFloats() const { return mFloats; }
    void setFloats(bool floats) { mFloats = floats; }

    // These two count at the next `create`.
    const std::string& getShadowCasterTemplate() const { return mShadowCasterTemplate; }
    void setShadowCasterTemplate(const std::string& name) { mShadowCasterTemplate = name; }
    const std::string& getRenderModel2Filename() const { return mRenderModel2Filename; }
    void setRenderModel2Filename(const std::string& file) { mRenderModel2Filename = file; }

    // For an editor to show.
    int getVoxelCount() const;  // of those that can be seen
    std::string getBBC() const; // centre of the box in the world, from the actor's position
    std::string getBBS() const; // its size

protected:
    static constexpr int NO_SHADOW = -1;

    void createRenderNode() override;
    void replaceVoxelModel(); // by one of the voxels as they are now, at the origin

    void handleWaterBuoyancy(float dt);

    // The soft shadow, for those that place their model themselves.
    void createShadow();
    void placeShadow(const float* matrix, float strength) const;
    void destroyShadow();

    std::unique_ptr<sVoxelData> mVoxels; // null for an ordinary model
    std::unique_ptr<Zelk::cRenderNodeModel> mRenderNode2;
    Zelk::cRenderResMaterial mMaterial; // this model's own uniforms
    int mShadow = NO_SHADOW;            // among the lightmapper's shadow casters
    float mShadowStrength = 1.0f;

    std::string mShadowCasterTemplate;
    std::string mRenderModel2Filename;
    float mVoxelScale = 1.0f;
    bool mDeformable = false; // projectiles dent it
    bool mFadeOutTop = false;
    bool mFloats = false;

private:
    void loadVoxels();
    void followBody();

    void separateTops();
    bool hidesPlayer(const cGameWorldZoduzoruzi& world) const;
    void updateTopFade(float dt);

    std::vector<int> mTopMeshes; // each with a material of its own
    float mTopFade = 1.0f;       // their opacity
    cBuoyancy mBuoyancy;
};
