generated_content(SCRIPT generators/effects/effects.py)
