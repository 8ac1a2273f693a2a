generated_content(NAME models SCRIPT generators/models/make.py DEPENDS
    generators/models/baking.py
    generators/models/clips.py
    generators/models/figures.py
    generators/models/formats.py
    generators/models/land.py
    generators/models/models.py
    generators/models/shapes.py
    generators/models/things.py
    generators/models/vehicles.py)
