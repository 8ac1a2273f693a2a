#pragma once

#include "engine/gui/cWidget.h"
#include "engine/gui/drawing/cImage.h"

#include <string>

namespace Zelk
{

/// Text in the system's own font, for characters that the game's fonts lack. Takes no input.
class cSysLabel : public cWidget
{
    CLASS_DECL2(cSysLabel, "cWidget")

public:
    cSysLabel();
    cSysLabel(const char* text, unsigned fontSize);
    ~cSysLabel() override;

    void setText(const char* text);
    void setFontSize(int size); // pixels

    bool mDropShadow = false;
    void setDropShadowParams(float x, float y, float opacity); // does not switch it on

    void draw(cGuiRenderer* renderer) override;

private:
    void _updateContent();
    void dropImage();

    int mFontSize = 10;
    std::string mText;
    shared_ptr<cImage> mImage; // its own; null while there is nothing to see
    sGuiTransform mShadowTransform = sGuiTransform::translation(-1.0f, -1.0f);
    float mShadowOpacity = 1.0f;
};

} // namespace Zelk
