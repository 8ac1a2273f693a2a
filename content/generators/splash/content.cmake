generated_content(SCRIPT generators/splash/splash.py USES gui models models/scenery)
