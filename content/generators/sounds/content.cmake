generated_content(NAME sounds SCRIPT generators/sounds/sounds.py)
