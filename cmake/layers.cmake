# Lowest first. A layer includes only itself and those before it, and a screen folder no other.
set(ORSOL_SCREENS story team costume member item shop gacha battle_panel battle map quest social room home title)
list(TRANSFORM ORSOL_SCREENS PREPEND screens/ OUTPUT_VARIABLE screen_folders)
set(ORSOL_LAYERS engine kp data net app stage ui ${screen_folders} client)
