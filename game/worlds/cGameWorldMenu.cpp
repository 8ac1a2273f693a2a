/*
 * Runs the scene behind the main menu: a fixed camera, files of walkers crossing the view, and
 * groans at random intervals. The constructor takes the camera's place and target from marks in
 * the level. After that `update` counts down two independent timers, one for `sendWalkers` and one
 * for the groans. `mWaveCount` alone decides a file's direction and the human's place in it. The
 * key frame option belongs to the shared renderer, so constructor and destructor switch it as a
 * pair.
 */
#include "game/worlds/cGameWorldMenu.h"

#include "engine/core/random.h"
#include "engine/core/scalar.h"
#include "engine/render/cRenderNodeCamera.h"
#include "engine/render/cRenderRoot.h"
#include "game/actors/people/cActorMenuNpc.h"
#include "game/audio/sounds.h"
#include "game/level/nodes/cLevel.h"
#include "game/worlds/levelRules.h"

using namespace Zelk;

namespace
{

constexpr float FIELD_OF_VIEW = 45.0f; // degrees

// Metres.
constexpr float VIEW_RANGE = 1500.0f, SUN_SHADOW_RANGE = 40.0f, SOFT_SHADOW_REACH = 30.0f;
// The 45 m between them take the first walker 15 seconds at `WALK_SPEED`. Those behind him start
// further out and need longer.
constexpr vec3 WEST_END = {-21.0f, 1.0f, -1.9f}, EAST_END = {24.0f, 1.0f, -1.9f}; // of the path, both out of sight
constexpr float PATH_HALF_WIDTH = 1.0f;
constexpr float GAP_BEHIND_ZOMBIE = 3.2f, GAP_BEHIND_HUMAN = 6.5f; // and up to one more
constexpr float WALK_SPEED = 3.0f;                                 // a second

// Seconds.
constexpr float WAVE_INTERVAL = 25.0f;
constexpr float FIRST_GROAN = 2.0f, GROAN_INTERVAL = 0.5f, GROAN_SPREAD = 4.0f;

constexpr int WALKERS = 8;       // in a file
constexpr int SURELY_BASIC = 50; // percent of the zombies; the others are of any kind
constexpr int SKINS = 4;         // side by side in the basic zombie's texture

// The defaults suit the humans, who name only a model.
struct sWalker
{
    const char* model;
    const char* shadow = "rescue_npc";
    const char* clips = "models/Npc/anim_npc.json";
    float heightOffset = 0.0f;
};
constexpr sWalker HUMANS[] = {
    {"models/Npc/doctor.h3d"}, {"models/Npc/farmer.h3d"},  {"models/Npc/mechanic.h3d"},
    {"models/Npc/mrx.h3d"},    {"models/Npc/soldier.h3d"}, {"models/Npc/survivor.h3d"},
};
// clang-format off
constexpr sWalker ZOMBIES[] = {
    {"models/Enemies/Zombies/zombie_basic.h3d",     "zombie",           "models/Enemies/Zombies/anim.json"},
    {"models/Enemies/Zombies/zombie_armored.h3d",   "zombie_armored",   "models/Enemies/Zombies/anim_armored.json", -0.1f},
    {"models/Enemies/Zombies/zombie_corrosive.h3d", "zombie_corrosive", "models/Enemies/Zombies/anim_corrosive.json"},
    {"models/Enemies/Zombies/zombie_exploding.h3d", "zombie_exploding", "models/Enemies/Zombies/anim_exploding.json"},
    {"models/Enemies/Zombies/zombie_heavy.h3d",     "zombie_heavy",     "models/Enemies/Zombies/anim_heavy.json", -0.1f},
};
// clang-format on
constexpr const sWalker& BASIC_ZOMBIE = ZOMBIES[0];

// Answers a reference into the tables, never to a copy, because `sendWalkers` recognises the basic
// zombie by its address.
const sWalker& pickWalker(bool human)
{
    if (human)
        return HUMANS[randomInt(std::size(HUMANS))];
    // The second draw can give the basic one too, which makes it 50 + 50 / 5 = 60 percent in all.
    return randomPercent(SURELY_BASIC) ? BASIC_ZOMBIE : ZOMBIES[randomInt(std::size(ZOMBIES))];
}

/// Where the level has put its last node of that template.
vec3 findMark(const cLevel& level, std::string_view templateName, vec3 place)
{
    // Runs through all nodes without stopping, so the last match wins. Without a match the given
    // place comes back.
    for (const shared_ptr<cNode>& node : level.getNodes())
        if (isOfTemplate(*node, templateName))
            place = node->getPosition();
    return place;
}

void snapToKeyFrames(bool on)
{
    cSingleton<cRenderRoot>::mSingleton->setOption(eRenderOption::NearestKeyFrames, on ? 1.0f : 0.0f);
}

} // namespace

cGameWorldMenu::cGameWorldMenu()
    : cGameWorldBackdrop("levels/menu/menu.lvl", FIELD_OF_VIEW, VIEW_RANGE),
      mGroanTimer(FIRST_GROAN + randomFloat(0.0f, GROAN_SPREAD))
{
    mLevel->create();

    const vec3 eye = findMark(*mLevel, "playerStartPos", Y_AXIS), target = findMark(*mLevel, "hpbox", {});
    matrix4 view;
    matrix4SetLookAtTransform(view, eye, target, Y_AXIS);
    mCamera->setViewTransform(view);

    setSunShadowRange(SUN_SHADOW_RANGE);
    laySoftShadowsAround(target, SOFT_SHADOW_REACH);
    snapToKeyFrames(false); // from so near, steps between an animation's frames would show
}

cGameWorldMenu::~cGameWorldMenu()
{
    // Other worlds share the renderer and would otherwise keep this menu's setting.
    snapToKeyFrames(true);
}

void cGameWorldMenu::update(float dt)
{
    cGameWorldBackdrop::update(dt);

    // The timer starts at 0, so the first file sets out in the first update.
    if (mWaveTimer <= 0.0f)
    {
        sendWalkers();
        mWaveTimer = WAVE_INTERVAL;
        // Counted after the call, since `sendWalkers` reads the number of files before its own: 0
        // for the first.
        mWaveCount++;
    }
    mWaveTimer -= dt;

    mGroanTimer -= dt;
    if (mGroanTimer <= 0.0f)
    {
        playSound(eSoundTypes::ZombieTaunt);
        // The first groan comes after 2 to 6 seconds, later ones after 0.5 to 4.5. The timer is
        // set and not added to, so a long frame brings one groan, not several.
        mGroanTimer = GROAN_INTERVAL + randomFloat(0.0f, GROAN_SPREAD);
    }
}

void cGameWorldMenu::sendWalkers()
{
    const bool eastward = mWaveCount % 2 == 0;
    const vec3 forward = eastward ? X_AXIS : -X_AXIS, destination = eastward ? EAST_END : WEST_END;
    // The human leads two files and ends the third. As the direction changes with every file, the
    // pattern repeats after six: files 2 and 5 have him last, one eastward and one westward.
    const int human = mWaveCount % 3 == 2 ? WALKERS - 1 : 0;

    vec3 place = eastward ? WEST_END : EAST_END;
    for (int i = 0; i < WALKERS; i++)
    {
        const sWalker& kind = pickWalker(i == human);
        auto* walker = new cActorMenuNpc;
        walker->setRenderModelFilename(kind.model);
        walker->setShadowCasterTemplate(kind.shadow);
        walker->setAnimFile(kind.clips);
        // Only this texture holds several skins. The offsets are 0, 0.25, 0.5 and 0.75, and walker
        // 4 begins again at 0.
        if (&kind == &BASIC_ZOMBIE)
            walker->setTextureVarianceOffset(float(i % SKINS) / SKINS);
        walker->setOrientation({Y_AXIS, headingOf(forward)});
        // Only the start is shifted sideways; all head for the same point.
        walker->setWanderParams(place + Z_AXIS * randomSpread(PATH_HALF_WIDTH), destination, WALK_SPEED,
                                kind.heightOffset);
        addActor(walker);

        // Each next walker starts further back, away from the destination. A leading human gets a
        // head start of 6.5 to 7.5 m; at the end he is as close as any zombie, for the gap after
        // him is never used.
        place = place - forward * ((i == human ? GAP_BEHIND_HUMAN : GAP_BEHIND_ZOMBIE) + randomFloat());
    }
}
