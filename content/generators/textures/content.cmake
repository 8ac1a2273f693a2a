generated_content(SCRIPT generators/textures/make.py USES models)
