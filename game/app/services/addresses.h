#pragma once

// Every address of ours. The game goes to no other, but for the links of the promotion list.

/// This game's page in the store. The promotion list leaves out the entry with this link.
inline constexpr char STORE_PAGE_URL[] = "https://store.wreckhaven.example/games/wreckhaven";
inline constexpr char MAKER_PAGE_URL[] = "https://store.wreckhaven.example/games"; // all of our games
inline constexpr char PRIVACY_POLICY_URL[] = "https://www.wreckhaven.example/privacy";

// The social pages.
inline constexpr char COMMUNITY_PAGE_URL[] = "https://www.wreckhaven.example/community";
inline constexpr char NEWS_PAGE_URL[] = "https://www.wreckhaven.example/news";

/// The folder in which the promotion list and its banners lie side by side.
inline constexpr char PROMOTION_BASE_URL[] = "https://files.wreckhaven.example/inhouseads";
