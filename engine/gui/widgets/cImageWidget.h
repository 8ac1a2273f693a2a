#pragma once

#include "engine/gui/cWidget.h"
#include "engine/gui/drawing/cGuiRenderer.h"
#include "engine/gui/drawing/cImage.h"

namespace Zelk
{

/// What the widgets that show an image have in common.
class cImageWidget : public cWidget
{
public:
    void setImage(cImage* image);
    void setImage(const char* file); // null: none
    cImage* getImage() const { return mImage.get(); }

    // The same as a property. Without an image the name is empty.
    void setImageFilename(const char* file) { setImage(file); }
    const char* getImageFilename() const { return mImage ? mImage->getName().c_str() : ""; }

protected:
    static constexpr uint32_t IMAGE_FILE_FLAG = 64; // of a property: tells an editor that the text names an image

    cImageWidget() { setAnchorPoint({0.5f, 0.5f}); }

    virtual void onImageChanged() {}
    sGuiVec2 getImageSize() const; // pixels; 0 without an image

    /// The quad that shows a rectangle of the image, counted from its top-left corner, at its size.
    sGuiRenderQuad makeQuad(const sGuiRectangle& part, const sGuiVec2& position) const;

    shared_ptr<cImage> mImage;
};

} // namespace Zelk
