#pragma once

#include <cstdint>

/// The numbers by which the host names things through the h3d functions: types, flags, options and parameters. The last
/// letters of a parameter tell how it is read and written: I an integer, F a float, F3 and F4 floats by component, Str
/// a text.

namespace h3dBgfx
{

struct ResourceTypes
{
    enum Enum
    {
        Undefined = 0, // any, where that makes sense
        Model = 1,
        Geometry = 2,
        Animation = 3,
        Material = 4,
        Code = 5,
        Shader = 6,
        Texture = 7,
        Pipeline = 8,
    };
};

struct ResourceFlags
{
    enum Flags : uint32_t
    {
        NotQueried = 0x1, // never reported as waiting for data
        NoTexMipmaps = 0x4,
        TexCubemap = 0x8,
        TexRenderable = 0x20,
        TexSRGB = 0x40,
        Tex3D = 0x80,
        TexSupportMinLOD = 0x100, // keeps copies of a texture file that start at lower mip levels
        GeoDynamic = 0x400,       // drawn from the CPU copies
        GeoDiscardData = 0x800,   // drops the CPU copies once the GPU has the data
        Unnamed = 0x1000,         // with NotQueried: always a new resource, without a name
        Loaded = 0x80000000u,     // set by a successful load only
    };
};

struct SceneNodeTypes
{
    enum Enum
    {
        Undefined = 0,
        Model = 1,
        Mesh = 2,
        Joint = 3,
        Light = 4,
        Camera = 5,
    };
};

struct SceneNodeFlags
{
    enum Enum : uint16_t
    {
        SkipDraw = 0x1,      // not seen by cameras; a light shines on nothing
        SkipShadow = 0x2,    // casts no shadow
        SkipRayQuery = 0x4,  // rays pass through
        SkipLightPass = 0x8, // not lit by light passes; a light shines on nothing
        SkipCulling = 0x10,  // a model that is always drawn
    };
};

struct ModelUpdateFlags
{
    enum Enum
    {
        Animation = 0x1,
        Geometry = 0x2, // morphing and skinning on the CPU
        BoundingBoxes = 0x4,
        Interpolation = 0x8, // between key frames, even where the option says nearest
    };
};

struct EngineOptions
{
    enum Enum
    {
        LogLevelLimit = 1,
        MessageQueueLimit = 2,
        Option4 = 4,
        TextureLoading = 6,
        NearestKeyFrames = 7,
        ShadowMapSize = 8,
        SampleLimit = 9,
        Option12 = 12,
        TimeStats = 13,
        SkipTopMips = 14,
        PlainShadowSampling = 15,
        ReflectionAdjust = 16,
    };
};

struct EngineStats
{
    enum Enum
    {
        TriCount = 100,
        BatchCount = 101,
        LightPassCount = 102,
        FrameTime = 103,      // milliseconds
        AnimationTime = 104,  // milliseconds
        GeoUpdateTime = 105,  // milliseconds
        TextureMemory = 109,  // megabytes
        GeometryMemory = 110, // megabytes
        VisibilityTime = 111, // milliseconds
    };
};

} // namespace h3dBgfx

// Elements and parameters of resources

struct H3DModelRes
{
    enum Enum
    {
        ModelElem = 100,
        GeoResI = 101,
        MeshElem = 102,
        BatchStartI = 103,
        BatchCountI = 104,
        VertRStartI = 105,
        VertREndI = 106,
        MatResI = 107,
    };
};

struct H3DGeoRes
{
    enum Enum
    {
        GeometryElem = 200,
        IndexCountI = 201,
        VertexCountI = 202,
        Indices16I = 203,
        IndexStream = 204,
        PositionStream = 205,     // three floats a vertex
        TangentSpaceStream = 206, // normal, tangent and handedness: seven floats
        StaticStream = 207,       // texture coordinates, joints, weights, colour: 28 bytes
    };
};

struct H3DAnimRes
{
    enum Enum
    {
        EntityElem = 300,
        FrameCountI = 301,
    };
};

struct H3DMatRes
{
    enum Enum
    {
        MaterialElem = 400,
        SamplerElem = 401,
        UniformElem = 402,
        MatLinkI = 403,
        MatShaderI = 404,
        SampNameStr = 405,
        SampTexResI = 406,
        UnifNameStr = 407,
        UnifValueF4 = 408,
    };
};

struct H3DShaderRes
{
    enum Enum
    {
        SamplerElem = 600,
        UniformElem = 601,
        SampNameStr = 602,
        SampDefTexResI = 603,
        UnifNameStr = 604,
        UnifSizeI = 605,
        UnifDefValueF4 = 606,
    };
};

struct H3DTexRes
{
    enum Enum
    {
        TextureElem = 700,
        ImageElem = 701,
        FormatI = 702,
        FaceCountI = 703,
        MemoryI = 704,
        ImgWidthI = 705,
        ImgHeightI = 706,
        ImgPixelStream = 707,
    };
};

struct H3DPipeRes
{
    enum Enum
    {
        GenerationI = 903, // grows whenever the render targets are made anew
    };
};

// Parameters of nodes

struct H3DNodeParams
{
    enum Enum
    {
        NameStr = 1, // of meshes and joints
    };
};

struct H3DModel
{
    enum Enum
    {
        GeoResI = 200,
        SWSkinningI = 201,
        LodDist1F = 202,
        LodDist2F = 203,
        LodDist3F = 204,
        LodDist4F = 205,
        OverrideMatResI = 206,
        DynamicBatchingI = 207,
        InstanceDataF4 = 208,
        SortOffsetF = 209, // added to the distance by which blended meshes are ordered
    };
};

struct H3DMesh
{
    enum Enum
    {
        MatResI = 300,
        BatchStartI = 301,
        BatchCountI = 302,
        VertRStartI = 303,
        VertREndI = 304,
        LodLevelI = 305,
        BatchableI = 306,
    };
};

struct H3DJoint
{
    enum Enum
    {
        JointIndexI = 400,
    };
};

struct H3DLight
{
    enum Enum
    {
        MatResI = 500,
        TypeI = 501,
        RadiusF = 502,
        RadiusF3 = 503,
        FovF = 504, // degrees
        ColorF3 = 505,
        ColorMultiplierF = 506,
        ShadowMapCountI = 507,
        ShadowMapBiasF = 509,
        LightingContextStr = 510,
        ShadowContextStr = 511,
        StabiliseI = 512,
        BoxVolumeI = 513,
        DepthExtensionF = 514,
        ShadowSplitDistF4 = 515,
        StabiliseFactorF = 516,
    };

    enum eType // of TypeI
    {
        Directional = 0,
        Point = 1,
        Spot = 2,
    };
};

struct H3DCamera
{
    enum Enum
    {
        PipeResI = 600,
        OutTexResI = 601,
        LeftPlaneF = 602,
        RightPlaneF = 603,
        BottomPlaneF = 604,
        TopPlaneF = 605,
        NearPlaneF = 606,
        FarPlaneF = 607,
        ViewportXI = 608,
        ViewportYI = 609,
        ViewportWidthI = 610,
        ViewportHeightI = 611,
        OrthographicI = 612,
        FirstViewI = 613,
        CullingScaleF = 615,
        InfiniteFarI = 616,
    };
};
