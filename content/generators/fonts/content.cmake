generated_content(NAME fonts SCRIPT generators/fonts/fonts.py DEPENDS generators/gui/kit.py)
