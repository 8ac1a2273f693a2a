#pragma once

/// What the menu asks of the full-screen panel that it shows. Panels are widgets, and are owned as such.
class IPanel
{
public:
    /// The panel that the back button leads to; empty for no back button.
    virtual const char* getOnBackPanelName() { return ""; }
    /// The back button was pressed, and the panel is about to change.
    virtual void onBackAction() {}
    /// Another panel comes, or the menu ends: this one takes itself off the screen.
    virtual void onRemove() {}

protected:
    ~IPanel() = default;
};
