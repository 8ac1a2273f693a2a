generated_content(SCRIPT generators/physics/hulls.py)
