"""How a level is told that it asks for something impossible."""

import difflib


class Refusal(Exception):
    """One sentence for the writer of the level."""


def known(name, names, what):
    """The name, if it is one of these."""
    if name in names:
        return name
    alike = difflib.get_close_matches(str(name), [str(each) for each in names], 3, 0.5) or sorted(map(str, names))[:12]
    raise Refusal(f'There is no {what} "{name}".' + (f" Perhaps {', '.join(alike)}?" if alike else ""))
