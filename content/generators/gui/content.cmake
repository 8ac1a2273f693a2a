generated_content(SCRIPT generators/gui/images.py)
