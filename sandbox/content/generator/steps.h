#pragma once

#include "sandbox/content/generator/catalog.h"
#include "sandbox/content/generator/output.h"

/// The steps of the content build. Each writes packs of its own and reads none of another's.
namespace content {

/// Members, accessories, motions, monsters and backgrounds.
void MakeModels(const Catalog& catalog, const Output& output);
/// Everything that shows a model: icons, panels, banners, help pages and the line-up.
void MakePortraits(const Catalog& catalog, const Output& output);
/// What rooms are made of, with its icons.
void MakeFurniture(const Catalog& catalog, const Output& output);
/// The files of the room that a new slot starts from, and of the sample posts.
void MakeRooms(const Catalog& catalog, const Output& output);
/// Icons drawn from symbols.
void MakeIcons(const Catalog& catalog, const Output& output);
/// The popularity vote's entry, title, banners, period icons and posters.
void MakeVote(const Catalog& catalog, const Output& output);
/// Particle effects, drops and battlefields.
void MakeEffects(const Catalog& catalog, const Output& output);
void MakeSounds(const Catalog& catalog, const Output& output);
/// Scripts, facial data, costume presets, web pages and hand-made packs. The build lets those replace generated ones.
void MakeScripts(const Catalog& catalog, const Output& output);

}  // namespace content
