generated_content(NAME splash SCRIPT generators/splash/splash.py DEPENDS
    generators/gui/kit.py
    generators/models/baking.py
    generators/models/figures.py
    generators/models/land.py
    generators/models/preview.py
    generators/models/shapes.py
    generators/models/things.py
    generators/models/vehicles.py)
