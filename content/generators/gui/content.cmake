generated_content(NAME gui SCRIPT generators/gui/images.py DEPENDS generators/gui/kit.py)
