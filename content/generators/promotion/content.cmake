generated_content(SCRIPT generators/promotion/promotion.py USES gui models models/scenery)
