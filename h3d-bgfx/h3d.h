#pragma once

#include "h3d-bgfx/hbTypes.h"

/// The way into the renderer for everyone outside. Resources and scene nodes are plain handles, 0 is never valid;
/// types, flags and parameters are the numbers of hbTypes.h; rotations are in degrees, matrices 16 floats by column.
///
/// Nothing fails hard: a call with an invalid handle, parameter or count raises the error flag (`h3dGetError`), leaves
/// a message for `h3dGetMessage` and answers 0, false, an empty text, NaN, or -2147483648 for an integer parameter.
/// Texts may be null, which counts as empty, and returned ones live until the next call. Render thread only.

extern "C"
{
    // Start, frames, options, messages. `h3dInit` comes first, on a running bgfx.

    bool h3dInit(void* platformData);
    void h3dRelease();
    const char* h3dGetVersionString();
    bool h3dCheckExtension(const char* name);

    /// The graphics device is about to go away (true), or is back (false). Afterwards the resources that came from
    /// files wait for their data again.
    void h3dHandleBgfxReset(bool before);

    void h3dRender(int camera);
    void h3dRenderNodes(int camera, const int* nodes, int count); // only these models and lights
    void h3dFinalizeFrame();

    bool h3dGetError(); // clears the flag
    const char* h3dGetMessage(int* level, float* time);
    float h3dGetOption(int option);
    bool h3dSetOption(int option, float value);
    float h3dGetStat(int stat, bool reset);
    int h3dGetCaps(int cap);
    void h3dShowOverlays(const void* overlays); // not supported
    void h3dClearOverlays();                    // not supported

    // Resources. Adding gives the caller a reference, which `h3dRemoveResource` takes back; what nobody references any
    // more goes with `h3dReleaseUnusedResources`.

    int h3dAddResource(int type, const char* name, int flags); // `ResourceFlags`
    void h3dAddResourceRef(int resource);
    int h3dCloneResource(int resource, const char* name);
    int h3dRemoveResource(int resource); // the references that are left
    void h3dReleaseUnusedResources();

    int h3dFindResource(int type, const char* name);
    int h3dGetNextResource(int type, int start);
    int h3dGetResType(int resource);
    const char* h3dGetResName(int resource);

    int h3dQueryUnloadedResource(int index); // what waits for its file
    int h3dGetUnloadedResourceCount();
    bool h3dIsResLoaded(int resource);
    bool h3dLoadResource(int resource, const char* data, int size);
    void h3dUnloadResource(int resource);

    int h3dGetResElemCount(int resource, int elem);
    int h3dFindResElem(int resource, int elem, int param, const char* value);
    int h3dGetResParamI(int resource, int elem, int index, int param);
    void h3dSetResParamI(int resource, int elem, int index, int param, int value);
    float h3dGetResParamF(int resource, int elem, int index, int param, int component);
    void h3dSetResParamF(int resource, int elem, int index, int param, int component, float value);
    const char* h3dGetResParamStr(int resource, int elem, int index, int param);
    void h3dSetResParamStr(int resource, int elem, int index, int param, const char* value);
    void* h3dMapResStream(int resource, int elem, int index, int stream, bool read, bool write);
    void h3dUnmapResStream(int resource);

    // Resources of one type

    bool h3dLoadGeometry(int geometry, int vertexCount, int indexCount); // empty, to be filled through its streams
    /// Flags are `ResourceFlags`. Format 1 is RGBA8; h3d.cpp lists the others.
    int h3dCreateTexture(const char* name, int width, int height, int depth, int format, int flags, const void* pixels);
    bool h3dLoadTexture(int texture, int width, int height, int depth, int format, int flags, const void* pixels);
    bool h3dReadTexture(int texture, int mipLevel, int* width, int* height, int* components, void* destination,
                        int size);

    void h3dSetShaderPreambles(const char* vertex, const char* fragment, const char* contexts);
    bool h3dShaderPreLoadCombination(int shader, uint64_t flags); // bit N is the shader's own flag N
    bool h3dModelCompileShaderCombination(int model, uint64_t flagsToAdd, uint64_t flagsToRemove);

    bool h3dSetMaterialUniform(int material, const char* name, float a, float b, float c, float d, bool create = false);
    bool h3dSetMaterialSampler(int material, const char* name, int texture, int minLOD, bool create);
    bool h3dRemoveMaterialSampler(int material, const char* name);
    bool h3dSetMaterialShaderFlag(int material, const char* flag, bool on);

    void h3dSetPipelinePreamble(const char* text);
    void h3dResizePipelineBuffers(int pipeline, int width, int height);
    bool h3dGetRenderTargetData(int pipeline, const char* target, const char* file);

    // Nodes. The parent of a new one is always the root, handle 1.

    int h3dAddModel(int parent, int modelResource);
    int h3dAddModelNode(int parent, const char* name, int geometry);
    int h3dAddLightNode(int parent, const char* name, int material, const char* lightingContext,
                        const char* shadowContext);
    int h3dAddCameraNode(int parent, const char* name, int pipeline);
    void h3dRemoveNode(int node);
    int h3dRemoveAllNodes();
    int h3dGetNodeCount();

    int h3dGetNodeType(int node);
    int h3dGetNodeParent(int node); // of meshes and joints
    int h3dGetNodeChild(int node, int index);
    int h3dGetNodeWorld(int node);
    void h3dSetNodeWorld(int node, int world);
    int h3dGetNodeFlags(int node);
    void h3dSetNodeFlags(int node, int flags, bool recursive); // `SceneNodeFlags`

    bool h3dCheckNodeTransFlag(int node, bool reset); // has moved since the last call with `reset`
    void h3dGetNodeTransform(int node, float* tx, float* ty, float* tz, float* rx, float* ry, float* rz, float* sx,
                             float* sy, float* sz);
    void h3dSetNodeTransform(int node, float tx, float ty, float tz, float rx, float ry, float rz, float sx, float sy,
                             float sz);
    void h3dGetNodeTransformQ(int node, float* tx, float* ty, float* tz, float* qx, float* qy, float* qz, float* qw,
                              float* sx, float* sy, float* sz);
    void h3dSetNodeTransformQ(int node, float tx, float ty, float tz, float qx, float qy, float qz, float qw, float sx,
                              float sy, float sz);
    void h3dGetNodeTransMats(int node, const float** relative, const float** absolute);
    void h3dSetNodeTransMat(int node, const float* matrix);
    void h3dPrefetchNode(int node); // a hint that it is about to be moved

    int h3dGetNodeParamI(int node, int param);
    void h3dSetNodeParamI(int node, int param, int value);
    float h3dGetNodeParamF(int node, int param, int component);
    void h3dSetNodeParamF(int node, int param, int component, float value);
    const char* h3dGetNodeParamStr(int node, int param);
    void h3dSetNodeParamStr(int node, int param, const char* value);

    void h3dGetNodeAABB(int node, float* minX, float* minY, float* minZ, float* maxX, float* maxY, float* maxZ,
                        bool includeChildren);
    void h3dGetMeshNodeLocalAABB(int mesh, float* minX, float* minY, float* minZ, float* maxX, float* maxY,
                                 float* maxZ);

    // Rays are segments: from the origin to origin + direction.

    int h3dCastRay(int maxResults, float ox, float oy, float oz, float dx, float dy, float dz); // 0: all hits
    bool h3dGetCastRayResult(int index, int* node, float* distance, float* intersection);
    bool h3dCheckIntersection(int node, float ox, float oy, float oz, float dx, float dy, float dz);
    int h3dFrustumTest(int camera, bool, bool); // the flags of this and the next one have no effect
    int h3dGetFrustumTestResult(int index);
    int h3dCheckNodeVisibility(int node, int camera, bool, bool); // 0 visible, -1 culled

    // Nodes of one type

    void h3dSetupModelAnimStage(int model, int stage, int animation, int layer, const char* startNode, bool additive);
    void h3dSetModelAnimParams(int model, int stage, float time, float weight);
    bool h3dSetModelMorpher(int model, const char* target, float weight);
    void h3dUpdateModel(int model, int flags); // `ModelUpdateFlags`
    void h3dSetModelHardwareInstanceData(int model, const float* data, int count, int stride);
    void h3dSetupCameraView(int camera, float fov, float aspect, float near, float far);
    void h3dGetCameraProjMat(int camera, float* matrix);
}

/// Owns one reference on a resource.
class h3dRes
{
public:
    explicit h3dRes(int handle = 0) : mHandle(handle) {}
    h3dRes(const h3dRes&) = delete;
    h3dRes& operator=(const h3dRes&) = delete;
    ~h3dRes()
    {
        if (mHandle != 0)
        {
            h3dRemoveResource(mHandle);
        }
    }

    int mHandle;
};
