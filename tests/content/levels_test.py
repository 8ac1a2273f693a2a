"""The language of levels. Arguments: the folder of its programs, and the catalogue of the game's templates."""

import subprocess
import sys
import tempfile
import unittest
from pathlib import Path

PROGRAMS, CATALOGUE = map(Path, sys.argv[1:3])
sys.path.insert(0, str(PROGRAMS))

import catalogue
import numpy as np
from language import *
from places import seen_from
from refusal import Refusal

Level.templates.update(catalogue.load(CATALOGUE))


def yard():
    level = Level(65)
    level.rim(Circle((0, 0), 45))
    return level


class Refusals(unittest.TestCase):
    def test_what_cannot_work_is_refused_by_its_name(self):
        cases = {
            'no template "barel". Perhaps barrel': lambda level: level.put("barel", (0, 0)),
            'property "Helth"': lambda level: level.put("barrel", (0, 0), Helth=3),
            'template "zombie_nice"': lambda level: level.spawn(Circle((0, 0), 5), 3, "nice"),
            'event "Rescued"': lambda level: level.trigger((0, 0)).on("Rescued", level.timer(1), "activate"),
            'action "explode"': lambda level: level.trigger((0, 0)).on("Enter", level.timer(1), "explode"),
            "leads to None": lambda level: level.trigger((0, 0)).on("Enter", None, "activate"),
            "no thing of this level": lambda level: level.trigger((0, 0)).on("Enter", yard().timer(1), "activate"),
            r'"barrel" at \(50, 0\) lies outside the rim': lambda level: level.put("barrel", (50, 0)),
            "outside the map": lambda level: level.put("pine", (70, 0), backdrop=True),
            "two conditions": lambda level: level.put("barrel", (0, 0)).after(1).until(2),
            "never crosses the rim": lambda level: level.close(level.road((0, 0), (20, 0))),
            "find room": lambda level: level.pack((0, 0), 30, radius=3),
        }
        for sentence, mistake in cases.items():
            with self.subTest(sentence), self.assertRaisesRegex(Refusal, sentence):
                level = yard()
                mistake(level)
                level.settle()

    def test_the_build_is_told_file_and_line(self):
        with tempfile.TemporaryDirectory() as folder:
            source = Path(folder, "typo.py")
            source.write_text('from language import *\nlevel = Level(17)\nlevel.put("barel", (0, 0))\n')
            command = (sys.executable, PROGRAMS / "make.py", "level", folder, CATALOGUE, source, "typo",
                       source.with_suffix(".png"))
            run = subprocess.run(command, capture_output=True, text=True)
        self.assertEqual((run.returncode, run.stderr.count("\n")), (1, 1))
        self.assertTrue(run.stderr.startswith(f"{source}:3: "), run.stderr)


class Placing(unittest.TestCase):
    def test_ids_outlast_edits(self):
        def ids(edited):
            level = yard()
            if edited:
                level.pack((-20, 0), 9)
                level.message("greg", "Something new.")
            kept = (level.put("house", (20, 0)), level.put("shed", (0, 25 if edited else 20), name="store"),
                    level.message("nell", "Hello."))
            return [thing.id for thing in kept]

        self.assertEqual(ids(edited=False), ids(edited=True))

    def test_things_stand_on_the_land_as_it_is_in_the_end(self):
        level = yard()
        tree, zombie = level.put("pine", (0, 0)), level.put("zombie_basic", (0, 0))
        level.flatten(Circle((0, 0), 8), 2.5)
        level.settle()
        self.assertAlmostEqual(tree.y, 2.5, 3)
        self.assertAlmostEqual(zombie.y, 2.5 + zombie.template.size[1] / 2, 1)

    def test_trees_keep_off_roads_and_out_of_the_water(self):
        level = yard()
        level.lake(Circle((22, 0), 14))
        level.road((0, -40), (0, 40))
        trees = level.scatter("pine", level.inside, 80)
        self.assertEqual(len(trees), 80)
        self.assertGreater(min(abs(tree.spot.x) for tree in trees), 3.5)
        self.assertGreater(min(level.height(tree) for tree in trees), level.water)

    def test_a_rim_stands_outside_and_has_no_gap(self):
        for region in (Circle((0, 0), 45), Box((0, 0, 20), 80, 60),
                       Area((-50, -40), (0, -15), (50, -40), (40, 45), (-45, 40))):
            level = Level(65)
            level.rim(region)
            x, z, _ = np.array(region.outline.every(0.25)).T
            beyond = np.full(len(x), np.inf)
            for wall in level.things:
                self.assertGreater(region.distance(wall.spot.x, wall.spot.z), 0)
                (ahead, right), (thickness, _, length) = seen_from(wall.spot, x, z), wall.properties["ScaleMod"]
                beyond = np.minimum(beyond, np.maximum(np.abs(ahead) - length / 4, np.abs(right) - thickness / 4))
            self.assertLess(beyond.max(), 1.1)

    def test_spawners_add_up_to_their_count(self):
        spawners = yard().spawn(Circle((0, 0), 9), 17, {"armored": 14, "exploding": 8, "charger": 8, "thrower": 1})
        self.assertEqual(sum(spawner.value("ChildLimit") for spawner in spawners), 17)


unittest.main(argv=sys.argv[:1])
