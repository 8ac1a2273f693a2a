#pragma once

#include "engine/gui/widgets/cButton.h"

namespace Zelk
{
class cLabel;
class cSprite;
} // namespace Zelk

/// A large tile in a list that scrolls sideways: a map, a part of the car. It sinks in under a finger and lets go when
/// the list is dragged. With the focus it wears a frame and comes to the middle of the list.
class cButtonPanel : public Zelk::cButton
{
public:
    cButtonPanel();
    cButtonPanel(const char* imageFile, const Zelk::cLocalizedString& title);

    void setSelectedImage(const char* imageFile); // the frame
    void setTitleColor(const Zelk::sGuiColor3f& color);

    bool handleEvent(Zelk::sGuiEvent& event) override;
    void onStateChanged(uint32_t bits, bool on) override;
    void _updateContentSize() override;

private:
    void addSelection();
    Zelk::sGuiVec2 getMiddle() const; // from its position: maps hang on their middle, parts of the car on a corner
    void sinkIn();                    // shrinks around it
    void springBack();
    bool hasListMoved() const;

    Zelk::cLabel* mTitle = nullptr;
    Zelk::cSprite* mSelection = nullptr;
    Zelk::sGuiVec2 mRestPosition;        // (0, 0) until the first press
    Zelk::sGuiVec2 mParentAnchorAtPress; // a scroll area scrolls by its anchor
};
