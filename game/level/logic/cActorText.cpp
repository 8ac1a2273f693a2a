/*
 * Draws a text into a new texture and puts it in a sampler of the model's material. The setters,
 * `create` and the engine's text event all lead to `generateAndReplaceTexture`, which does the
 * whole job again from the stored fields. Before the model exists it does nothing, so properties
 * can be set in any order and `create` draws the result once.
 */
#include "game/level/logic/cActorText.h"

#include "engine/core/cClassInfo.h"
#include "engine/frame/cGameEngine.h"
#include "engine/gui/text/cFont.h"
#include "game/app/widgets/formatting.h"
#include "game/app/widgets/layout.h"
#include "game/level/logic/lettering.h"

using namespace Zelk;

static cEvent<>& textEvent()
{
    return cSingleton<cGameEngine>::mSingleton->mTextEvent;
}

void cActorText::registerClass()
{
    using T = cActorText;
    cClassInfo& info = addClass();
    info.property("Text", &T::getText, &T::setText);
    info.property("FontFileName", &T::getFontFileName, &T::setFontFileName);
    info.property("TextureWidth", &T::getTextureWidth, &T::setTextureWidth);
    info.property("TextureHeight", &T::getTextureHeight, &T::setTextureHeight);
    info.property("TextureSlotName", &T::getTextureSlotName, &T::setTextureSlotName);
}

void cActorText::create(cGameWorld* world)
{
    cActorMesh::create(world);
    generateAndReplaceTexture();
    textEvent().addHandler({this, &cActorText::generateAndReplaceTexture}, this);
}

void cActorText::destroy()
{
    cActorMesh::destroy();
    // Undoes the registration in `create`, with the same object and method, so the text event no
    // longer redraws this sign.
    textEvent().removeHandler({this, &cActorText::generateAndReplaceTexture});
}

void cActorText::setText(const std::string& text)
{
    // The capitals replace the original, so `getText` returns them too.
    mText = ToUpper(text);
    generateAndReplaceTexture();
}

void cActorText::setFontFileName(const std::string& file)
{
    mFontFileName = file;
    generateAndReplaceTexture();
}

void cActorText::setTextureWidth(int pixels)
{
    mTextureWidth = pixels;
    generateAndReplaceTexture();
}

void cActorText::setTextureHeight(int pixels)
{
    mTextureHeight = pixels;
    generateAndReplaceTexture();
}

void cActorText::setTextureSlotName(const std::string& sampler)
{
    // Replacing the material drops the texture set under the old name. It has to happen before the
    // redraw, which writes to the material that is then in place.
    if (mRenderNode)
        mRenderNode->setMaterial(cRenderResMaterial("")); // the old sampler gets its own picture back
    mTextureSlotName = sampler;
    generateAndReplaceTexture();
}

void cActorText::generateAndReplaceTexture()
{
    if (!mRenderNode)
        return;
    // `setTexture` needs a material to write to, so a model without one gets an empty one first.
    if (!mRenderNode->getMaterial())
        mRenderNode->setMaterial(cRenderResMaterial(""));
    mRenderNode->getMaterial().setTexture(mTextureSlotName, generateTexture(), 0, /*create*/ true);
}

cRenderResTexture cActorText::generateTexture() const
{
    // A side of zero or less gives an empty texture instead of an allocation.
    if (mTextureWidth <= 0 || mTextureHeight <= 0)
        return cRenderResTexture("");

    cRenderResTexture texture("", mTextureWidth, mTextureHeight, 0);
    const sCanvas canvas = {static_cast<uint8_t*>(texture.mapImage(0)), mTextureWidth, mTextureHeight};
    if (!canvas.pixels)
        return texture;
    // Pixels take four bytes, so 128 by 128 clears 65536. The lettering then starts from zeroed
    // memory.
    std::memset(canvas.pixels, 0, sizeof(uint32_t) * canvas.width * canvas.height);

    const shared_ptr<cFont> font = guiManager().load<cFont>(eGuiResourceType::Font, mFontFileName.c_str());
    // Without a usable font the error is logged and the sign stays blank. There is no early
    // return, because the texture still has to be unmapped.
    if (font && font->getImage())
        drawLettering(*font, mText, canvas);
    else
        cLogger::logInternal(eLogSeverity::AssetError, "Invalid FontFileName:%s", mFontFileName.c_str());
    texture.unmap();
    return texture;
}
