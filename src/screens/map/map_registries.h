/*
 * Gives the board's code static access to templates, pictures and parent nodes of the scene, so
 * that they need not be handed from object to object. The getters go through the registry's single
 * instance, which has to exist, with its fields bound, before one of them is called. Templates and
 * containers work together: a caller instantiates a template under one of the container nodes.
 */
#pragma once

#include "data/records/map.h"
#include "ui/battle/hud_controls.h"
#include "ui/widgets/scene_registry.h"

/// What the map scene's layout gives to the board's code. The scene holds one of each registry.
namespace Orsol::Map {

// The getters hand out the template itself and not a copy of it. Making an object is up to the
// caller, as ResultEffect::Create does with the template from ResultEffect().
class MapTemplates : public SceneRegistry<MapTemplates> {
public:
    using Template = Ref<engine::Template>;

    static Template MapCell() { return instance->mapCell_; }
    static Template GoalEffect() { return instance->goalEffect_; }
    static Template RewardEffect() { return instance->rewardEffect_; }
    static Template GoldEffect() { return instance->goldEffect_; }
    static Template BossBattleEffect() { return instance->bossBattleEffect_; }
    static Template FixedBattleEffect() { return instance->fixedBattleEffect_; }
    static Template RandomBattleEffect() { return instance->randomBattleEffect_; }
    static Template HighHealingEffect() { return instance->highHealingEffect_; }
    static Template HealingEffect() { return instance->healingEffect_; }
    static Template DamagingEffect() { return instance->damagingEffect_; }
    static Template RetireEffect() { return instance->retireEffect_; }
    static Template ResultEffect() { return instance->resultEffect_; }
    static Template PauseDialog() { return instance->pauseDialog_; }
    static Template MapInfoDialog() { return instance->mapInfoDialog_; }
    static Template MapInfoNode() { return instance->mapInfoNode_; }

    void Bind(Fields& f) override;

private:
    // Empty until Bind has run, so a getter called earlier returns an empty reference.
    Template mapCell_, goalEffect_, rewardEffect_, goldEffect_, bossBattleEffect_, fixedBattleEffect_,
        randomBattleEffect_, highHealingEffect_, healingEffect_, damagingEffect_, retireEffect_, resultEffect_,
        pauseDialog_, mapInfoDialog_, mapInfoNode_;
};

/// "Open" pictures are lit and "Close" ones unlit.
class MapResources : public SceneRegistry<MapResources> {
public:
    using Picture = Ref<engine::Sprite>;

    static Picture OpenMapCell() { return instance->openMapCell_; }
    static Picture CloseMapCell() { return instance->closeMapCell_; }
    /// Horizontal and vertical passages, by passage value, 1 to 3.
    static Picture OpenMapRootH(int passage) { return instance->openMapRootH_.at(passage - 1); }
    // Passage 1 reads element 0 and passage 3 element 2. A value of 0 is out of range, and at()
    // throws for it, so callers must ask only for passages that exist.
    static Picture OpenMapRootV(int passage) { return instance->openMapRootV_.at(passage - 1); }
    static Picture CloseMapRootH(int passage) { return instance->closeMapRootH_.at(passage - 1); }
    static Picture CloseMapRootV(int passage) { return instance->closeMapRootV_.at(passage - 1); }
    // The type's number is the index into either list, so both need a picture for each type, in
    // the order of the enum. Adding a type means extending both lists in the layout.
    static Picture GetAchievement(OrsolResponse::MapMove::Result::Achievement::Type type, bool cleared) {
        return (cleared ? instance->openAchievement_ : instance->closeAchievement_).at(int(type));
    }
    /// By `orsol::battle::DropItemType`.
    static Picture GetDropItemIcons(int index) { return instance->dropItemIcons_.at(index); }

    void Bind(Fields& f) override;

private:
    Picture openMapCell_, closeMapCell_;
    // Each list has to hold three pictures, one for each passage value.
    std::vector<Picture> openMapRootH_, openMapRootV_, closeMapRootH_, closeMapRootV_;
    std::vector<Picture> closeAchievement_, openAchievement_, dropItemIcons_;
};

// The nodes under which objects made at run time are placed. The choice of node decides whether an
// object moves with the board or stays in place above it.
class MapContainers : public SceneRegistry<MapContainers> {
public:
    /// Holds the cells, and moves with the board.
    static Handle<Node> Field() { return instance->field_; }
    /// Above the board, for effects and the result.
    static Handle<Node> Effect() { return instance->effect_; }

    void Bind(Fields& f) override;

private:
    Handle<Node> field_, effect_;
};

using VolumeButton = orsol::battle::VolumeButton;

}  // namespace Orsol::Map
