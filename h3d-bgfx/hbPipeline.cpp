/*
 * Builds the GPU textures and frame buffers that a parsed pipeline describes, and rebuilds them
 * when the picture's size changes or a reset takes place. Loading joins preamble and file, strips
 * and preprocesses the text, has PipelineData::read fill _data and then creates the targets. The
 * handles live in the entries of _data, so GPU objects have to be released before those entries
 * are cleared or replaced.
 */
#include "h3d-bgfx/hbPipeline.h"

#include "h3d-bgfx/hbHandle.h"
#include "h3d-bgfx/hbMaterial.h"
#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbTokenizer.h"

namespace h3dBgfx
{

namespace
{

// bgfx lists its depth formats at the end of the enum, from D16 on, so one comparison finds them.
bool isDepthFormat(bgfx::TextureFormat::Enum format)
{
    return format >= bgfx::TextureFormat::D16;
}

/// The format itself or, where the device cannot draw depth into it, one that it can.
bgfx::TextureFormat::Enum getDrawableDepth(bgfx::TextureFormat::Enum format)
{
    // The wanted format is kept where it works. A device that cannot draw into D32F gets D24, else
    // D32, else D16 without a check.
    for (const bgfx::TextureFormat::Enum candidate : {format, bgfx::TextureFormat::D24, bgfx::TextureFormat::D32})
        if (bgfx::getCaps()->formats[candidate] & BGFX_CAPS_FORMAT_TEXTURE_FRAMEBUFFER)
            return candidate;
    return bgfx::TextureFormat::D16;
}

uint64_t getTextureFlags(const PipelineRenderTarget& target, bgfx::TextureFormat::Enum format)
{
    uint64_t flags = target.asyncReadBack ? BGFX_TEXTURE_BLIT_DST : 0;
    if (isDepthFormat(format) && target.maxSamples <= 1 && !target.depthIsTexture)
        return flags | BGFX_TEXTURE_RT_WRITE_ONLY; // lets small phones keep it out of their memory
    // Sample counts round down to a step that bgfx offers: 6 gives X4, while 0 and 1 reach the
    // plain flag at the end.
    if (target.maxSamples >= 16)
        return flags | BGFX_TEXTURE_RT_MSAA_X16;
    if (target.maxSamples >= 8)
        return flags | BGFX_TEXTURE_RT_MSAA_X8;
    if (target.maxSamples >= 4)
        return flags | BGFX_TEXTURE_RT_MSAA_X4;
    if (target.maxSamples >= 2)
        return flags | BGFX_TEXTURE_RT_MSAA_X2;
    return flags | BGFX_TEXTURE_RT;
}

bgfx::TextureHandle createTexture(const PipelineRenderTarget& target, bgfx::TextureFormat::Enum format)
{
    if (isDepthFormat(format))
        format = getDrawableDepth(format);
    return bgfx::createTexture2D(uint16_t(target.createdWidth), uint16_t(target.createdHeight), false, 1, format,
                                 getTextureFlags(target, format));
}

} // namespace

PipelineResource::PipelineResource(const std::string& name, uint32_t flags)
    : Resource(ResourceTypes::Pipeline, name, flags)
{}

// bgfx handles are plain numbers, so destroying the vectors alone would leave the GPU objects
// alive.
PipelineResource::~PipelineResource()
{
    release();
}

void PipelineResource::registerCommand(const std::string& keyword, PipelineParseFunc parse, PipelineProcessFunc process)
{
    _registeredCommands.push_back({keyword, parse, process});
}

void PipelineResource::release()
{
    releaseFrameBuffers();
    _data.textures.clear();
    _data.frameBuffers.clear();
    _data.views.clear();
}

// Returns false so that load() can pass the result on. The release drops whatever a failed read
// has already stored.
bool PipelineResource::raiseError(const std::string& message)
{
    release();
    Modules::_engineLog->writeError("Pipeline resource '%s': %s", getName().c_str(), message.c_str());
    return false;
}

bool PipelineResource::load(const char* data, int size)
{
    if (!Resource::load(data, size))
        return false;

    // The line break keeps a directive at the preamble's end apart from the file's first line.
    std::string text = _preamble + "\n";
    // strnlen stops at a null or at size, so the data needs no terminator.
    text.append(data, strnlen(data, size));
    if (!removeComments(text.data()))
        return raiseError("Pipeline: expected */");
    std::string error;
    if (!preprocess(text.data(), error))
        return raiseError("Pipeline preprocess failed: " + error);

    error = _data.read(text.c_str());
    if (!error.empty())
        return raiseError(error);
    createFrameBuffers();
    return true;
}

// True frees the targets, false makes them again. Sampler uniforms are then made from the names
// kept in the commands, as the text is not parsed a second time.
void PipelineResource::reset(bool before)
{
    if (before)
    {
        releaseFrameBuffers();
        return;
    }
    createFrameBuffers();
    for (PipelineView& view : _data.views)
        for (PipelineCommand& command : view.commands)
            if (command.kind == PipelineCommand::BindBuffer)
                command.sampler = bgfx::createUniform(command.name.c_str(), bgfx::UniformType::Sampler);
}

int PipelineResource::getParamI(int param, int index)
{
    return param == H3DPipeRes::GenerationI ? _generation : Resource::getParamI(param, index);
}

void PipelineResource::resize(int width, int height)
{
    _baseWidth = width;
    _baseHeight = height;
    releaseFrameBuffers();
    createFrameBuffers();
}

bool PipelineResource::getRenderTargetData(const std::string& frameBuffer, const std::string& file) const
{
    if (frameBuffer.empty()) // the GPU layer takes pictures of the screen alone
        bgfx::requestScreenShot(BGFX_INVALID_HANDLE, file.c_str());
    return frameBuffer.empty();
}

const PipelineFrameBuffer* PipelineResource::getFrameBuffer(int target) const
{
    // The cast turns -1 into a huge number, so one comparison rejects negative targets as well as
    // too large ones.
    return size_t(target) < _data.frameBuffers.size() ? &_data.frameBuffers[target] : nullptr;
}

void PipelineResource::createFrameBuffers()
{
    ++_generation;
    const auto setSize = [this](PipelineRenderTarget& target) {
        const auto scaled = [&](int size, int baseSize) {
            // A fixed size wins if it stays above zero after scaling, else the base size is used,
            // and the result is at least 1. With scale 0.5, width 512 gives 256, and width 0 with
            // a base of 1280 gives 640.
            const long fixed = std::lround(target.scale * size);
            return int(std::max(fixed > 0 ? fixed : std::lround(target.scale * baseSize), 1l));
        };
        target.createdWidth = scaled(target.width, _baseWidth);
        target.createdHeight = scaled(target.height, _baseHeight);
    };

    // Textures come first because frame buffers that name them need their handles and sizes.
    for (PipelineTexture& texture : _data.textures)
    {
        setSize(texture);
        texture.handle = createTexture(texture, texture.format);
    }
    for (PipelineFrameBuffer& buffer : _data.frameBuffers)
    {
        std::vector<bgfx::TextureHandle> attachments;
        const bool hasOwnTextures = buffer.textureNames.empty();
        if (hasOwnTextures)
        {
            setSize(buffer);
            for (int i = 0; i < buffer.numColBufs; ++i)
                attachments.push_back(createTexture(buffer, buffer.format));
            if (buffer.depthBuf)
                attachments.push_back(createTexture(buffer, bgfx::TextureFormat::D24));
        }
        else
        {
            attachments = findTextures(buffer);
        }
        // The last argument makes bgfx destroy a buffer's own textures along with it. Named ones
        // stay with the pipeline, since several buffers may share them.
        if (!attachments.empty())
            buffer.handle = bgfx::createFrameBuffer(uint8_t(attachments.size()), attachments.data(), hasOwnTextures);
    }
}

std::vector<bgfx::TextureHandle> PipelineResource::findTextures(PipelineFrameBuffer& buffer) const
{
    std::vector<bgfx::TextureHandle> handles;
    for (const std::string& name : buffer.textureNames)
    {
        const auto texture = std::find_if(_data.textures.begin(), _data.textures.end(),
                                          [&](const PipelineTexture& candidate) { return candidate.name == name; });
        // A missing name is logged and left out, so later textures move up: [A, B, C] without B
        // attaches A and C as 0 and 1.
        if (texture == _data.textures.end())
        {
            Modules::_engineLog->writeError("Error in '%s': Texture '%s' not found for framebuffer '%s'",
                                            getName().c_str(), name.c_str(), buffer.name.c_str());
            continue;
        }
        // The first texture found sets the buffer's size. One of another size is logged but still
        // attached.
        if (handles.empty())
        {
            buffer.createdWidth = texture->createdWidth;
            buffer.createdHeight = texture->createdHeight;
        }
        else if (buffer.createdWidth != texture->createdWidth || buffer.createdHeight != texture->createdHeight)
        {
            Modules::_engineLog->writeError("Error in '%s': Texture '%s' size mismatch for framebuffer '%s'",
                                            getName().c_str(), name.c_str(), buffer.name.c_str());
        }
        handles.push_back(texture->handle);
    }
    return handles;
}

void PipelineResource::releaseFrameBuffers()
{
    for (PipelineFrameBuffer& buffer : _data.frameBuffers)
        destroyHandle(buffer.handle);
    for (PipelineTexture& texture : _data.textures)
        destroyHandle(texture.handle);
}

} // namespace h3dBgfx
