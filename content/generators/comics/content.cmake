generated_content(SCRIPT generators/comics/comics.py USES gui models models/scenery)
