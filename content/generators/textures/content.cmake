generated_content(NAME textures SCRIPT generators/textures/make.py)
