generated_content(NAME effects SCRIPT generators/effects/effects.py DEPENDS
    generators/effects/effectfile.py
    generators/effects/sprites.py)
