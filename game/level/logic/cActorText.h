#pragma once

#include "engine/world/cActorMesh.h"

/// A sign: its text is written in capitals into a texture of its own, which takes a sampler's place on the model. The
/// font must be one that keeps its page in memory. Once the model is there, every setter writes the sign anew.
class cActorText : public Zelk::cActorMesh
{
    CLASS_DECL2(cActorText, "cActorMesh")

public:
    void create(Zelk::cGameWorld* world) override;
    void destroy() override;

    const std::string& getText() const { return mText; }
    void setText(const std::string& text);
    const std::string& getFontFileName() const { return mFontFileName; }
    void setFontFileName(const std::string& file);
    int getTextureWidth() const { return mTextureWidth; }
    void setTextureWidth(int pixels);
    int getTextureHeight() const { return mTextureHeight; }
    void setTextureHeight(int pixels);
    const std::string& getTextureSlotName() const { return mTextureSlotName; }
    void setTextureSlotName(const std::string& sampler);

private:
    void generateAndReplaceTexture(); // nothing without a model
    Zelk::cRenderResTexture generateTexture() const;

    std::string mText = "HELLO WORLD!";
    std::string mFontFileName;
    std::string mTextureSlotName = "albedoMap";
    int mTextureWidth = 128;
    int mTextureHeight = 128;
};
