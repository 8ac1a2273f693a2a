generated_content(SCRIPT generators/models/make.py USES models/scenery)
