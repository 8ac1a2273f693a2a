"""From the splash screen to the credits by touches alone, on the content that is shipped.

A script cannot see, so the saved game tells afterwards where it has been. With WRECKHAVEN_PICTURES set, a picture of
every stop is kept in that folder; otherwise the driver takes all that is drawn and paints nothing."""

import json
import os
import pathlib
import re
import shutil
import struct
import sys
import types

import play
import settings

ROOT = pathlib.Path(__file__).resolve().parents[2]
sys.path.append(str(ROOT / "tests/game/data/save"))
from blobs import blob, ints, progress, rows

PICTURES = os.environ.get("WRECKHAVEN_PICTURES")
if not PICTURES:
    os.environ["GALLIUM_NOOP"] = "1"

FRAMES_A_SECOND = 10
SCALE = 0.4  # pixels for each layout unit, in a window that has the layout's own shape
BRIEF_ADS = "--ad-seconds", "0"  # they come by the calendar, and would swallow taps

# Places, in the layout's 1200 x 800 units from the bottom left.
PLAY = STORY = 600, 440
SURVIVAL, TIME_TRIAL = (600, 350), (600, 260)
NEWS_PAGE = 1010, 60
BACK, GO = (90, 757), (1130, 755)
PAGE = 600, 400
SPEAKERS_OK, NOTICES_OK, RATE_LATER = (358, 385), (600, 375), (490, 313)
ENGINE, UPGRADE, BESIDE_THE_PANEL = (600, 130), (830, 380), (120, 600)
SECOND_MAP, MIDDLE_ARENA = (400, 120), (600, 120)
GAS, PAUSE = (1090, 180), (1180, 784)
PAUSED_TO_CAMP, RESULTS_TO_CAMP = (600, 307), (600, 175)

# All that a sound game has to say.
CHATTER = re.compile("native|benchmark|(set )?detail:|AudioEngine|No sound device|showFullScreenAd")


def read_records(name):
    return json.loads(re.sub(r"(?m)^\s*//.*", "", (ROOT / "content" / name).read_text()))


CHAPTERS = list(read_records("levels/missions.json")["maps"].values())
NO_MISSION = -1, -1, -1
BUGGY = read_records("vehicles/vehicles.json")["vehicles"]["buggy"]


def split_chunks(saved):
    chunks, at = {}, 4
    while at < len(saved):
        tag, size = struct.unpack_from("<4sI", saved, at)
        chunks[tag.decode()] = saved[at + 8:at + 8 + size]
        at += 8 + size
    return chunks


class Script:
    """What a player does, one thing after the other."""

    def __init__(self, name):
        self.name, self.frame, self.lines = name, 0, []

    def wait(self, seconds):
        self.frame += round(seconds * FRAMES_A_SECOND)

    def finger(self, command, place):
        self.lines.append(f"{self.frame} {command} {place[0] * SCALE} {(800 - place[1]) * SCALE}")

    def tap(self, place, then=0.6):
        self.finger("tap", place)
        self.wait(then)

    def arrive(self, stop):
        if PICTURES:
            self.lines.append(f"{self.frame - 1} picture {self.name}_{self.frame:04}_{stop}.png")

    def travel(self, place, stop):
        """Taps what leads through the loading window."""
        self.tap(place, then=3)
        self.arrive(stop)

    def start(self, mode):
        self.wait(4)
        self.arrive("menu")
        self.tap(PLAY)
        self.travel(mode, "entered")

    def read_comic(self, stop):
        self.tap(PAGE)
        self.arrive("comic")
        self.travel(PAGE, stop)

    def listen(self, messages):
        """To so many at most. One tap has the words written out, the next answers."""
        for _ in range(2 * messages):
            self.tap(SPEAKERS_OK)

    def drive(self, seconds):
        self.finger("touch 1", GAS)
        self.wait(seconds)
        self.arrive("driven")
        self.finger("lift 1", GAS)
        self.wait(0.2)

    def give_up(self):
        self.tap(PAUSE)
        self.arrive("paused")
        self.travel(PAUSED_TO_CAMP, "returned")

    def go_to_the_menu(self):
        """And leaves a trace there, in what the phone was asked to do."""
        self.tap(BACK, then=1.5)
        self.arrive("menu")
        self.tap(NEWS_PAGE)


class Journey(play.GameTest):
    def follow(self, script):
        """Plays it, and answers what is saved then."""
        script.lines.append(f"{script.frame} quit")
        log = self.play(script.frame + 1, "\n".join(script.lines), "--size", f"{1200 * SCALE:.0f}x{800 * SCALE:.0f}",
                        "--steady", str(FRAMES_A_SECOND), "--seed", "1", *BRIEF_ADS)
        for picture in self.folder.glob("*.png"):
            shutil.copy(picture, PICTURES)
        said = re.findall(r"(?m)^\w/zgame: (.*)", log)
        self.assertEqual([line for line in said if not CHATTER.match(line)], [])

        values = max(settings.read(file) for file in self.data.glob("config.dat*"))[1]
        chunks = split_chunks(values["UserData"][4:])  # after its size
        numbers = {tag: struct.unpack_from(f"<{len(chunk) // 4}i", chunk) for tag, chunk in chunks.items()}
        day, map_played, chapter = numbers["PROG"][:3]
        return types.SimpleNamespace(
            settings=values, chunks=chunks, day=day, map=map_played, chapter=chapter, coins=numbers["CURR"][0],
            parts=numbers["VHCI"][3:7], kills=numbers["GSTA"][0], coins_found=numbers["GSTA"][2],
            finished_on=numbers["STAT"][6], trial=numbers["KILL"][3], arena=numbers["SURV"][2])

    def prepare(self, **chunks):
        shutil.rmtree(self.data, ignore_errors=True)  # the cloud's copy, too
        settings.write(self.data / "config.dat", AutoDetail=1, UserData=blob(**chunks))

    def assert_ended_in_the_menu(self):
        self.assertIn("http", (self.data / "services.log").read_text())

    def test_a_newcomers_first_two_days(self):
        script = Script("first")
        script.wait(3)  # for the measurement
        script.start(STORY)
        script.read_comic("camp")
        script.listen(3)
        script.travel(GO, "day")
        script.drive(BUGGY["fueltuning"]["fueltank"][0] + 8)  # until the tank is dry, or the car a wreck
        script.travel(RESULTS_TO_CAMP, "camp")
        script.listen(4)
        script.tap(GO)
        script.listen(1)
        script.arrive("garage")
        saved = self.follow(script)
        self.assertEqual((saved.day, saved.settings["AutoDetail"], saved.settings["UpgradeTutorial"]), (1, 1, 1))
        self.assertGreater(saved.kills, 0, "the pedal alone finds zombies")
        self.assertGreater(saved.coins, saved.coins_found, "the results pay a bonus")

        # Who never steers doesn't earn an engine in a day.
        price = BUGGY["enginetuning"]["price"]
        self.prepare(**saved.chunks | {"CURR": ints(price)})
        script = Script("second")
        script.start(STORY)
        script.tap(GO)
        script.listen(1)
        script.tap(ENGINE)
        script.tap(UPGRADE)
        script.arrive("purchase")
        script.tap(BESIDE_THE_PANEL)
        script.travel(GO, "day")
        script.drive(4)  # a little later a hint would stop the car
        script.give_up()
        script.listen(4)
        script.go_to_the_menu()
        later = self.follow(script)
        self.assertEqual((later.day, later.parts), (2, (1, 0, 0, 0)))
        self.assertLess(later.coins, price, "the engine was paid for")
        self.assertGreater(later.kills, saved.kills)
        self.assert_ended_in_the_menu()

    def test_both_hubs_lead_to_their_arenas_and_back(self):
        self.prepare(PROG=progress(9, 1, 1, 0, [NO_MISSION] * 3, 0, 0),
                     KILL=ints(0, 1, 1, 0) + rows("iif", (0, 1, 59.0), (1, 0, -1.0)))
        script = Script("hubs")
        script.start(SURVIVAL)
        script.travel(MIDDLE_ARENA, "arena")
        script.drive(2)
        script.give_up()
        script.tap(BACK, then=1.5)
        script.tap(PLAY)
        script.travel(TIME_TRIAL, "hub")
        script.travel(MIDDLE_ARENA, "trial")
        script.drive(2)
        script.give_up()
        script.go_to_the_menu()
        saved = self.follow(script)
        self.assertEqual((saved.arena, saved.trial, saved.day), (1, 1, 9))
        self.assert_ended_in_the_menu()

    def test_the_last_mission_leads_through_the_credits_to_free_roam(self):
        last = len(CHAPTERS) - 1
        *earlier, final = (mission["id"] for mission in CHAPTERS[last]["missions"].values())
        slots = [(0, final, final), NO_MISSION, NO_MISSION]
        self.prepare(PROG=progress(50, last, last, sum(1 << mission for mission in earlier), slots, 0, 0),
                     KILL=ints(0, 1, 1, 0) + rows("iif", (0, 0, -1.0)))
        script = Script("end")
        script.start(STORY)
        script.read_comic("credits")
        script.travel(BACK, "camp")
        script.tap(NOTICES_OK)
        script.tap(SECOND_MAP)
        script.arrive("maps")
        script.tap(GO)
        script.tap(RATE_LATER)
        script.arrive("garage")
        script.travel(GO, "roaming")
        script.drive(4)
        script.give_up()
        script.go_to_the_menu()
        saved = self.follow(script)
        self.assertEqual((saved.finished_on, saved.chapter), (50, len(CHAPTERS)))
        self.assertEqual((saved.day, saved.map), (51, 1))
        self.assert_ended_in_the_menu()


if __name__ == "__main__":
    play.main()
