generated_content(SCRIPT generators/sounds/sounds.py)
