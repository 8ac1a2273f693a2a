"""What all camps share: the car on a lay-by, and the party's things behind it.

The camera circles the car 15 m out and 5 m up, so nothing tall may stand between 11 and 20 m."""

from language import *

# From the car, away from where the camera begins: `VIEW.step(ahead, right)` is as the player sees it.
VIEW = Spot(0, 0, 145)
EYE = VIEW.step(-16)
AROUND = Circle((0, 0), 60) - Circle((0, 0), 21)

DUST_END, TURNIP_COUNTY, RATTLE_GULCH, LAKE_REGRET, HUMDRUM_DAM, TOLL_PASS, TIDY_TOWN, WRECKHAVEN = range(8)

# Who comes along: the chapter and the id of the mission in which they are met, if any, and where they stand.
PARTY = {
    "survivor": (DUST_END, None, VIEW.step(-0.5, -7)),
    "mechanic": (DUST_END, 2, VIEW.step(0, 4.2)),
    "farmer": (TURNIP_COUNTY, 0, VIEW.step(4, 11)),
    "doctor": (LAKE_REGRET, 0, VIEW.step(3.5, -11.5)),
    "soldier": (HUMDRUM_DAM, None, VIEW.step(8, 1.5)),
    "mrx": (WRECKHAVEN, None, VIEW.step(9, 8.5)),
}


def pitch_camp(level, chapter, road="asphalt", ground="dirt"):
    """Answers the road, which runs past behind the camp from left to right."""
    level.flatten(Circle((0, 0), 19), 0, slope=10)
    level.cover(Circle(VIEW.step(3), 11), ground, ragged=2)
    level.keep_clear(Circle((0, 0), 12))
    level.plants(Circle((0, 0), 8), 0)
    bends = (-20, -70), (10, -36), (18, 0), (14, 36), (-12, 70)
    way = level.road(*(VIEW.step(*bend) for bend in bends), kind=road, height=0)
    level.stain((0.4, -1), 1.6, "#4a4038", 0.35)

    level.put("playerStartPos", (0, 0))
    shelter = VIEW.step(6, -6).facing(EYE.step(0, 8))
    level.put("awning", shelter)
    level.put("armchair", shelter.step(0.2, 0.9, turn=15))
    level.put("bulb_box", shelter.step(0.3, -1, turn=-20))
    level.put("campfire", VIEW.step(5, 7.5))
    level.stain(VIEW.step(5, 7.5), 1.6, "#3d3937", 0.6)
    level.put("tyres", VIEW.step(9, -11.5, turn=70))
    level.each("crate", [VIEW.step(9.5, 5, turn=20), VIEW.step(9.7, 6.3, turn=-10), VIEW.step(-3, 9, turn=40)])

    for who, (met_in, mission, place) in PARTY.items():
        if met_in <= chapter:
            person = level.put(f"npc_{who}", place.facing(EYE), WanderAreaScale=(1.5, 1, 1.5))
            if met_in == chapter and mission is not None:
                person.after(mission)
    return way


def enclose(level, height, radius=42):
    """Hills hide where the map ends."""
    level.rim(Circle((0, 0), radius), height, slope=16)


def plant(level, templates, count, region=AROUND, sizes=(0.9, 1.4)):
    level.scatter(templates, region, count, gap=0.5, sizes=sizes, backdrop=True)


def line_with_poles(level, way):
    level.each("pole", way.every(20, 16, way.length - 10, right=-5.5), backdrop=True)
