generated_content(NAME physics SCRIPT generators/physics/hulls.py)
