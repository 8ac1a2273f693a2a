#pragma once

#include "engine/gui/drawing/cGuiRenderer.h"

#include <string>
#include <vector>

namespace Zelk
{

class cFont;
class cWidget;

/// The text of a label or button: one line in one colour, turned into quads when it is first drawn.
class cTextLine
{
public:
    cTextLine();
    ~cTextLine();

    void setText(const std::string& text);
    const std::string& getText() const { return mText; }
    void setFont(cFont* font);           // null: the font of all widgets
    void setFont(const char* file);      // one that fails to load counts as null
    const char* getFontFilename() const; // empty without a font of its own

    sGuiVec2 getSize() const; // 0 without a text or font

    /// Draws with the widget's colour, opacity and material, from the origin of the renderer's space.
    void draw(cGuiRenderer* renderer, const cWidget& widget);

private:
    cFont* getFontToUse() const;

    shared_ptr<cFont> mFont;
    std::string mText;
    std::vector<sGuiRenderQuad> mQuads; // one for each byte; empty until the text is drawn
};

} // namespace Zelk
