generated_content(SCRIPT generators/fonts/fonts.py USES gui)
