"""The story, panel by panel. A page opens each chapter and one ends the game; cGSCartoon lays them out."""

from clips import SHRUG, STAND
from places import *
from scene import cubes


def empty_town():
    shot = clouds(Shot(NOON, land(SAND, across)), height=13).put("shop", -17, -9, 8).put("house", -7.5, -10)
    shot.put("water_tower", 1, -15, 20)
    shot.put("depot", 10, -9, -6).put("cottage", 21, -10, -15).put("acacia", -27, -16).put("wreck", -9, 1, 70)
    shot.put("dead_tree", 17, 3)
    shot.strew("tuft", (-22, 22), (3.5, 9), 26).zombie("basic", 3, 2, -70).put("barrel", -2, -4.5)
    shot.look((0, 4, 30), (0, 3.2, 0), 38)
    return shot.caption("THE WORLD ENDED ON A TUESDAY.").caption("MOST PEOPLE TOOK THE REST OF THE WEEK OFF.", (1, 1))


def one_parcel():
    shot = Shot(NOON, land(GRAVEL)).shape(box((14, 6, 0.3), (0, 3, -3), tint(TEAL, -0.25)))
    shot.put("parcel", 0, 0, 22, y=0.2)
    shot.shape(*(box((12, 0.1, 0.9), (0, y, -2.4), PLANK) for y in (0.3, 1.2, 2.1)),
               box((2, 0.2, 2), (0, 0.1, 0), WOOD).turned(y=22))
    shot.shape(*(bar((x, 0, -2), (x, 3, -2), 0.12) for x in (-4.2, -1.6, 1.6, 4.2)))
    shot.shape(notice("TO:\nWRECKHAVEN", 1.6, 0.85, 0.1).turned(x=-14, y=-14).at(1.9, 0, 0.5))
    shot.look((0.5, 4.2, 7), (0.6, 0.9, 0), 5.4)
    return shot.caption("BUT ONE PARCEL WAS STILL DUE.")


def the_keys():
    shot = car(clouds(Shot(NOON, land(SAND))), "buggy", 3.2, -6, -50)
    shot.person("survivor", -0.7, 0, 18, l_arm=(-75, 0, 38), head=(0, 0, 5))
    shot.shape(keys().grown(1.15).at(0.33, 1.2, 0.75)).look((0, 1.7, 6), (0.35, 1.4, 0), 3.9)
    return shot.say("YOU LOOK ALIVE.\nCAN YOU DRIVE?", (0.73, 0.2), (-0.15, 1.65, 0.3))


def the_road():
    shot = hills(clouds(Shot(MORNING, land(GRASS, across, DIRT)), height=11), LEAF)
    shot.row("fence", (-22, -4), (22, -4), 12)
    shot.put("barn", 13, -34, -35).put("wind_pump", 27, -50).row("apple_tree", (-28, -20), (-6, -24), 4)
    shot.shape(*turnips(np.arange(-14, 15, 1.4), (5, 6.6, 8.2)),
               notice("TURNIP\nCOUNTY", 2.8, 1.9, 1.2).at(11.5, 0, -3))
    cubes(shot, (-7.5, 0.5, 0.5), 26, 2.2, 0.55, (BONE, LIME), 1, flat=0.3)
    car(shot, "buggy", -3, 0.5, 84).look((0, 4, 24), (0, 2.2, 0), 27)
    return shot.caption("THE ROAD TO THE SEA RAN THROUGH SOMEBODY'S DINNER.")


def belted_in():
    shot = Shot(MORNING, land(GRASS)).shape(car_seat(), bulb().at(0, 0.6, 0)).look((-1.3, 2, 6), (0, 1.55, 0), 2.9)
    return shot.caption("THE BULB RODE IN FRONT.")


def turnip_field(**limbs):
    """Nell, up a pole."""
    shot = hills(Shot(MORNING, land(SOIL)), LEAF).shape(*turnips(np.arange(-6.6, 7, 1.2), np.arange(-9, 3, 1.5)))
    shot.shape(bar((0, 0, -0.35), (0, 3.2, -0.35), 0.18, WOOD),
               bar((-1.4, 2.75, -0.35), (1.4, 2.75, -0.35), 0.14, WOOD))
    return shot.shape(box((0.9, 0.1, 0.7), (0, 1.5, -0.05), WOOD)).person("farmer", 0, 0, y=1.55, **limbs)


def scarecrow():
    shot = turnip_field(l_arm=(0, 0, 90), r_arm=(0, 0, -90), head=(8, 0, 16)).look((0, 2.2, 11), (0, 2.2, 0), 3.8)
    return shot.caption("A SCARECROW.", (0, 1))


def it_waves():
    shot = turnip_field(r_arm=(0, 0, -150), head=(0, 0, -6)).zombie("basic", -1.5, 0.6, 80)
    shot.zombie("basic_1", 1.5, 0.4, -75)
    shot.zombie("basic_2", 3, -1, -60).look((0.5, 2.8, 10), (1, 2.5, 0), 6.2).caption("IT WAVED.", (0, 1))
    return shot.say("MIND THE\nTURNIPS!", (0.74, 0.22), (0.5, 3.05, 0.3))


def one_bag():
    shot = Shot(MORNING, land(GRASS)).put("wind_pump", 0.6, -13, 20).person("farmer", -0.25, 0, 10)
    shot.shape(suitcase().at(0.5, 0, 0.45)).look((0, 1.5, 8), (0, 2.5, 0), 2.25).caption("NELL PACKED\nONE BAG.")
    return shot.say("I TRAVEL\nLIGHT.", (0.5, 0.42), (-0.2, 2.3, 0))


def two_trucks():
    shot = Shot(MORNING, land(GRASS, ahead, DIRT)).truck("turnip_truck", 0.4, 0, 8).truck("turnip_truck", -0.8, -9, 8)
    shot.shape(*turnips((-3, 3.2), (2, 4.5))).person("mechanic", 2.7, 3.5, -10, **SHRUG)
    shot.look((7, 13, 18), (0.2, 2, -2.6), 8.4)
    return shot.caption("AND TWO TRUCKS\nOF TURNIPS.")


def the_gulch():
    shot = car(canyon(Shot(SUNSET, land(RED_ROCK, winding, DIRT))), "buggy", 1, 2, 205)
    shot.zombie("heavy", -4, -13, 10).horde((-7, 1), (-24, -15), 14).put("dead_tree", 4, -9).put("rock_1", -5, 4)
    shot.put("barrel", 2, -5).look((1, 11, 32), (0, 3.6, -2), 21).caption("THE MAP CALLED IT THE SCENIC ROUTE.")
    return shot.say("I DON'T LIKE\nTHE SCENERY.", (0.24, 0.85), (0, 1.4, 2.4))


def mist():
    shot = car(Shot(MIST._replace(sight=52), land(MARSH, across)), "pickup", 2, 0, 90).truck("turnip_truck", -8, -1, 90)
    shot.row("dead_tree", (-22, -10), (24, -14), 6).shape(beam(12, 2.4, "#eef0cc").at(4.2, 1.2, 0.9), lamp=1)
    return shot.look((0, 2.5, 24), (0, 2.3, 0), 32).caption("THEN CAME THE MIST.")


def the_shore():
    shot = car(Shot(MIST, land(MARSH, across, shore=lambda x, z: x + 4 + 0.3 * z)), "pickup", -7.4, 0, 90)
    shot.truck("turnip_truck", -16, 0, 90)
    shot.put("sign", 0, -2, y=-0.9).put("wreck", 3, 2, 70, y=-0.7).put("cottage", 15, -14, -35, y=-1.2)
    shot.row("pole", (6, -40), (26, -44), 3, scale=0.5)
    return shot.look((0, 4, 30), (0, 1.6, 0), 42).caption("THEN THE ROAD WENT ON WITHOUT US.", (1, 1))


def no_swimming():
    shot = Shot(MIST, land(MARSH, shore=beyond(0)))
    shot.shape(notice("NO\nSWIMMING", 2.4, 1.4, 1, BONE, EMBER).turned(z=4).at(-1.3, 0, 1))
    for kind, x, z in ("basic", 1.3, -1.5), ("corrosive", 3.2, -4), ("basic_2", 1.4, -8):
        shot.put(f"zombie_{kind}", x, z, -15, y=-0.95, pose=STAND).shape(ripple(1).at(x, 0, z))
    return shot.shape(reeds().at(-2.8, 0, 0.3)).look((0, 3, 9), (0, 1.2, 0), 6.4).caption("NOBODY READS SIGNS.", (1, 1))


def ida_rowing():
    shot = Shot(MIST, land(MARSH, shore=open_water)).put("clinic", -11, -26, 20)
    shot.shape(bath_tub(), ripple(1.3).scaled(1.7, 1, 1))
    shot.person("doctor", -0.2, 0, 40, y=-0.05, l_arm=(-60, 0, 15), r_arm=(-60, 0, -15))
    shot.look((1, 2.4, 9), (1.2, 1.15, 0), 7.2)
    return shot.say("HAVE YOU SEEN\nMY PATIENTS?\nTHEY ALL GOT UP.", (0.74, 0.25), (0.4, 1.55, 0.2))


def stop():
    shot = Shot(STORM, land(GRAVEL)).person("soldier", 0.45, 0, -8, r_arm=(-45, 0, -35))
    shot.shape(stop_sign().at(-0.6, -0.15, 0.5))
    return shot.look((0, 1.6, 6), (0, 1.55, 0), 2.5)


def shut_for_the_night():
    shot = gate(Shot(STORM, land(GRAVEL, ahead)), 0, -3)
    shot.shape(dam(110, 8).at(z=-18), board("CLOSED", 4, 1.4, BONE, EMBER).turned(z=-5).at(0, 2, -2.5))
    car(shot.person("soldier", 3.5, 3, -30), "pickup", -5, 4, 120).look((0, 3.5, 30), (-2, 3, 0), 35)
    return shot.say("THE DAM IS SHUT FOR THE NIGHT.\nYOU WILL NEED A FORM.", (0.82, 0.3), (4, 2, 3))


def what_followed():
    shot = clouds(Shot(STORM, land(GRAVEL, across)), "#6b7488", 10).truck("turnip_truck", 9.5, 0, 90)
    shot.zombie("boss", -9, -5, 65, 0.6)
    shot.horde((-17, 0), (-6, 4), 52, 70).shape(*turnips((1.6, 3.2, 4.8), (1.5,))).look((0, 4.2, 24), (0, 2.2, 0), 28)
    return shot.caption("THE TURNIPS HAD BEEN LEAVING A TRAIL.")


def peaks():
    shot = car(mountains(Shot(FROST, land(DRIFTS, across))), "pickup", 9, 0, 90).truck("turnip_truck", -1, 0, 90)
    shot.truck("ambulance", -11, 0, 90).strew("snow_pine", (-45, 45), (-34, -10), 22).look((0, 3, 50), (0, 5, 0), 54)
    return shot.caption("THE LAST ROAD TO THE COAST. NOBODY LEFT FOR MILES.")


def exact_change():
    shot = mountains(Shot(FROST, land(DRIFTS, across))).put("toll_booth", 7, -3, -20)
    shot.row("snow_pine", (-14, -14), (3, -17), 5)
    car(shot, "pickup", -4.2, -1, 80).put("tin_warden", 2.6, 2.5, -25, 1.15)
    shot.shape(barrier(4.2).turned(y=25).at(4.4, 0, -1.2))
    shot.look((0, 2, 14), (0, 1.65, 0), 15.5).say("EXACT CHANGE.", (0.47, 0.42), (2, 1.7, 2.5))
    return shot.caption("NOBODY TO SWITCH THINGS OFF.")


def best_kept_town():
    shot = Shot(EVENING, land(LAWN))
    shot.shape(notice("BEST KEPT TOWN", 6.4, 1.3, 0.55, ENAMEL, PINE),
               box((30, 0.9, 1), (0, 0.45, -2), "#4f8a44", 0.15))
    shot.shape(*(lump(0.2, (EMBER, MUSTARD, ENAMEL)[i % 3], (0.7 * i - 12, 0.5 + 0.2 * (i % 2), -1.4))
                 for i in range(36)))
    return shot.zombie("basic_1", -6.5, 0, 40).zombie("basic", 7, 0, -40).look((0, 1.4, 30), (0, 1.2, 0), 24)


def indicating():
    shot = Shot(EVENING, land(LAWN, across)).put("show_home", 6.5, -7, -20).row("fence", (-4, -9), (0, -9), 2)
    shot.put("town_house", -7.2, -5, 48).shape(breach().at(z=3.3).turned(y=48).at(-7.2, 0, -5))
    cubes(shot, (-3.6, 1.2, -1), 34, 2.8, 0.45, ("#d8a090", BONE, CLAY), 3, flat=0.7)
    car(shot, "tank", 0.3, 0.5, 62, 35)
    shot.shape((rays(0.35, 0.9, 8, ENAMEL) + lump(0.24, FIRE)).at(1.1, 1.35, 3.2), lamp=1)
    shot.look((1, 3.4, 14), (0, 1.9, 0), 13).say("TICK. TOCK.", (0.85, 0.52), (2.1, 1.5, 3.2))
    return shot.caption("WE WENT THROUGH A HOUSE. BUT WE DID INDICATE.")


def dark_tower():
    shot = clouds(headland(DUSK), "#e8b4a8", 15).put("rock_1", 4, -17).put("boat", -16, -14, 60).put("palm", 6, -14)
    for x, z in (22, -60), (40, -75), (52, -50), (-38, -70), (-58, -60):
        shot.put("boat", x, z, x + 50)
    car(shot, "tank", -7, -9, 110).look((0, 7, 60), (0, 5.4, -22), 76).caption("WRECKHAVEN. THE TOWER WAS DARK.")
    return shot.caption("THE BOATS HAD BEEN WAITING SINCE TUESDAY.", (1, 1))


def six_people():
    shot = Shot(DUSK, land(SAND, shore=beyond(-9), water=SEA)).put("bulb_box", 0, 0.5)
    shot.put("lighthouse", 9.5, -7, -20, 0.55)
    for name, x in (("soldier", -4.9), ("doctor", -3.3), ("farmer", -1.7), ("survivor", 1.7), ("mechanic", 3.3),
                    ("mrx", 4.9)):
        shot.person(name, x, 0, -6 * x, **(SHRUG if name == "mrx" else {}))
    shot.look((0, 2, 16), (0.8, 1.6, 0), 17).caption("HOW MANY PEOPLE DOES IT TAKE?")
    return shot.say("I HAD A LADDER\nSOMEWHERE.", (0.89, 0.24), (5.4, 1.7, 0))


def light_on_the_sea():
    shot = Shot(NIGHTFALL, land(SAND, shore=open_water, water=SEA)).put("lighthouse", 26, 0, scale=0.5)
    shot.shape(mesa(4.5, 1, STONE, 1).at(26))
    return lit(shot, 26, 0, 0.5).look((0, 4, 80), (0, 6, 0), 96).caption("AND THERE WAS LIGHT.", (0, 1))


def the_bulb():
    """The panel above hides its upper third."""
    shot = Shot(Weather("#ffffff", "#e0d8c8", "#ee8a2c", "#ee8a2c", 400), land((FIRE, FIRE))).shape(bulb().at(y=40))
    return shot.shape(rays(0.75, 3.4, 16).at(0, 40.85, -0.6), lamp=1).look((0, 41.1, 12), (0, 41.1, 0), 4.9)


def boats():
    """The bulb hides the middle."""
    shot = Shot(NIGHTFALL, land(SAND, shore=open_water, water=SEA))
    for x, z in (-22, 0), (-15, -10), (-37, -36), (13.5, 0), (26, -10), (35, -44):
        shot.put("boat", x, z, 80).shape(lump(0.3, LAMP, (x + 1, 5.3, z + 1)), lamp=1)
    return shot.look((0, 3, 50), (0, 2.6, 0), 56)


def supper():
    shot = Shot(NIGHTFALL, land(SAND, shore=beyond(-7), water=SEA)).shape(table(5.6).at(z=0.9))
    shot.put("boat", -11, -40, 70).put("boat", 13, -52, -60)
    for name, x in ("soldier", -2.2), ("doctor", -0.75), ("farmer", 0.75), ("mechanic", 2.2):
        shot.person(name, x, 0, -7 * x, l_arm=(-65, 0, 5), r_arm=(-65, 0, -5))
    return shot.look((0, 2.2, 9), (0, 1.6, 0), 6.6).caption("THERE WAS SUPPER FOR ALL. IT WAS TURNIPS.")


def sign_here():
    shot = lit(headland(NIGHTFALL), 0, -22, 0.55).person("survivor", -1.15, 0, 40, l_arm=(-75, 0, 15))
    shot.person("mrx", 1.15, 0, -40, r_arm=(-80, 0, -10))
    shot.shape(receipt().turned(z=-6).at(-0.05, 1.2, 0.55)).look((0, 1.6, 7), (0, 1.65, 0), 4.8)
    return shot.say("SIGN HERE.", (0.47, 0.14), (-0.7, 1.9, 0.2))


# For each page the view behind it, then its panels with their sizes. "C0" follows the first chapter.
PAGES = {
    "Intro": (dust_end, (empty_town, 1090, 300), (one_parcel, 540, 320), (the_keys, 536, 320)),
    "C0": (turnip_county, (the_road, 1100, 290), (belted_in, 330, 320), (scarecrow, 266, 320), (it_waves, 460, 310)),
    "C1": (rattle_gulch, (one_bag, 230, 660), (two_trucks, 306, 456), (the_gulch, 570, 480)),
    "C2": (lake_regret, (mist, 900, 186), (the_shore, 1100, 154), (no_swimming, 470, 320), (ida_rowing, 648, 320)),
    "C3": (humdrum_dam, (stop, 300, 220), (shut_for_the_night, 1120, 250), (what_followed, 1120, 260)),
    "C4": (toll_pass, (peaks, 1080, 250), (exact_change, 1080, 250)),
    "C5": (tidy_town, (best_kept_town, 1120, 110), (indicating, 760, 356)),
    "C6": (wreckhaven, (dark_tower, 1120, 264), (six_people, 1120, 250)),
    "C7": (harbour_lit, (light_on_the_sea, 1120, 170), (the_bulb, 400, 200), (boats, 1120, 140), (supper, 540, 300),
           (sign_here, 556, 310)),
}
SHARP_BACKGROUNDS = (tidy_town,)  # the panels leave so much of it free that it tells a part of the story
