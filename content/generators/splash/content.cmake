generated_content(NAME splash SCRIPT generators/splash/splash.py
    DEPENDS generators/gui/kit.py generators/models/models.py)
