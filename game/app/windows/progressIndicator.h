#pragma once

inline constexpr float NO_CANCEL = -1.0f; // as a delay

/// A turning wheel over everything, which takes all input. CANCEL appears after so many seconds. Nothing in the game
/// takes that long yet.
void showProgressIndicator(int tag, float cancelDelay);
void hideProgressIndicator(int tag);

void storePageWaitingURL(bool waiting); // the same while the store's page opens
