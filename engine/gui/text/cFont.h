#pragma once

#include "engine/gui/drawing/cGuiResource.h"

namespace Zelk
{

class cImage;
struct sGuiRenderQuad;

/// Turns text into quads of its page image. Coordinates are pixels from the start of the text and the line's bottom.
class cFont : public cGuiResource
{
public:
    // Pixels.
    virtual int getWidth(const char* text, uint32_t count) const = 0; // of the first `count` characters
    virtual int getHeight() const = 0;                                // of a line
    virtual int getRowSpacing() const = 0;                            // between two lines

    /// `count` is the text's length in bytes, and that many quads are filled: one for each character, then empty ones.
    virtual void processString(const char* text, sGuiRenderQuad* quads, uint32_t count) const = 0;

    virtual cImage* getImage() const = 0; // the page; null while there is none

    /// The first character whose right edge lies beyond `x`; the text's length when none does.
    unsigned getStringIndexAt(const char* text, int x) const;

protected:
    using cGuiResource::cGuiResource;
};

} // namespace Zelk
