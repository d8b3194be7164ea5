/*
 * Declares the tiles and popups that present a battle result, and two scene registries that supply
 * their layouts and sprites. Outside callers get a tile or popup only through its static Create,
 * since Init is private, and so receive it already filled. The actions that a popup takes default
 * to null, and a caller may await the popup instead, as ResultScreen does. The registries are read
 * through static getters, so they have to exist before Create is called.
 */
#pragma once

#include "data/records/battle_result.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/scene_registry.h"
#include "ui/widgets/top_player_plate.h"

/// The tiles and popups of a result screen. Their scene must include the layout "Battle/Result/Registries".
/// A popup's `Create` returns it unshown, and a tile's returns it without a parent.
namespace orsol::battle::result {

using BattleResult = OrsolResponse::BattleResult;

// The getters dereference both the instance and the layout without a test, so the registry has to
// be in the scene and its fields bound by then. They return references to what the registry holds,
// meant for use at once.
class BattleResultTemplates : public SceneRegistry<BattleResultTemplates> {
public:
    // The getters bear the names of the tile and popup classes, so inside this class such a name
    // means the getter and not the type.
    static const engine::Template& RewardUnit() { return *instance->rewardUnit_; }
    static const engine::Template& MvpDialog() { return *instance->mvpDialog_; }
    static const engine::Template& BattleRewardDialog() { return *instance->battleRewardDialog_; }
    static const engine::Template& EventItemDialog() { return *instance->eventItemDialog_; }
    static const engine::Template& EventItemUnit() { return *instance->eventItemUnit_; }
    static const engine::Template& RankUpDialog() { return *instance->rankUpDialog_; }
    static const engine::Template& SupporterDialog() { return *instance->supporterDialog_; }

    void Bind(Fields& f) override;

private:
    Ref<engine::Template> rewardUnit_, mvpDialog_, battleRewardDialog_, eventItemDialog_, eventItemUnit_, rankUpDialog_,
        supporterDialog_;
};

// The sprites are picked by their position, so reordering a list in the scene changes which
// picture is shown.
class BattleResultResources : public SceneRegistry<BattleResultResources> {
public:
    /// Both give nothing for a number that has no sprite.
    static Ref<engine::Sprite> GetRewardContainerIcon(int containerIndex);
    static Ref<engine::Sprite> GetRarityIcon(Const::Rarity rarity);

    void Bind(Fields& f) override;

private:
    // Indexed from 0 by the index of a reward.
    std::vector<Ref<engine::Sprite>> rewardContainerIcons_;
    /// From N upward.
    std::vector<Ref<engine::Sprite>> rarityIcons_;
};

// One reward in the list of a result screen. ResultScreen::AddRewards creates the tiles and puts
// them under their common parent.
class RewardUnit : public Component {
public:
    static Handle<RewardUnit> Create(const BattleResult::Reward& reward);
    void Bind(Fields& f) override;

private:
    // Meant to run once per tile: for a costume, each call would add another icon as a child.
    void Init(const BattleResult::Reward& reward);

    // For a costume rewardIcon_ is cleared, and a separate icon object takes its place.
    Handle<Image> rewardIcon_, containerIcon_;
    Handle<Text> quantity_;
};

// Presents a single reward. The title is left to the caller, as it names the occasion, such as a
// rank-up or a new costume.
class BattleRewardDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<BattleRewardDialog> Create(const std::string& title, const BattleResult::Reward& reward,
                                             Action okAction = nullptr);
    void Bind(Fields& f) override;

private:
    void Init(const BattleResult::Reward& reward);

    Handle<Image> icon_, rarity_;
    // Keeps the text of the layout when the reward brings no message.
    Handle<Text> message_;
};

/// Tells of costume parts that the server has exchanged for their costume.
class ExchangePartsDialog : public Orsol::UI::BaseDialog {
public:
    // Takes no action for its button. A caller that has to go on afterwards can wait for the popup
    // to close.
    static Handle<ExchangePartsDialog> Create(const BattleResult::ExchangedParts& data);
    void Bind(Fields& f) override;

private:
    void Init(const BattleResult::ExchangedParts& data);

    // The item picture is found by an icon id, but the costume picture by the id of the costume
    // itself.
    Handle<Image> itemIcon_, costumeIcon_, rarityIcon_;
    Handle<Text> message_;
};

// One item inside EventItemDialog, which creates the tiles and gives them their parent.
class EventItemUnit : public Component {
public:
    // An additional amount below 1 is left out of the text.
    static Handle<EventItemUnit> Create(int iconId, int quantity, int additional);
    void Bind(Fields& f) override;

private:
    void Init(int iconId, int quantity, int additional);

    Handle<Image> icon_;
    Handle<Text> quantity_;
};

// The height of the window is worked out once, from the number of items given to Create, so the
// list has to be complete by then.
class EventItemDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<EventItemDialog> Create(const RefList<BattleResult::EventItem>& eventItems,
                                          Action okAction = nullptr);
    void Bind(Fields& f) override;

private:
    void Init(const RefList<BattleResult::EventItem>& eventItems);

    // Parent of the item tiles. The height that Init computes relies on this node laying them out
    // two to a row.
    Handle<Node> unitContents_;
};

// Needs the status from both sides of the battle, because each line shows the old value next to
// the new one.
class RankUpDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<RankUpDialog> Create(const BattleResult::Status& before, const BattleResult::Status& after,
                                       Action okAction = nullptr);
    void Bind(Fields& f) override;

private:
    void Init(const BattleResult::Status& before, const BattleResult::Status& after);

    // The stamina line shows the ap of the status.
    Handle<Text> rank_, stamina_, friend_;
};

/// Offers a friend request to the borrowed supporter. The button that accepts is of type Other.
class SupporterDialog : public Orsol::UI::BaseDialog {
public:
    // Both actions may be left out. ResultScreen::OfferFriendship passes neither and reads the
    // choice from the awaited popup.
    static Handle<SupporterDialog> Create(const BattleResult::Supporter& supporter, Action okAction = nullptr,
                                          Action cancelAction = nullptr);
    void Bind(Fields& f) override;

private:
    void Init(const BattleResult::Supporter& supporter);

    Handle<Node> iconRoot_;
    Handle<Text> rank_, name_, lastPlay_;
};

/// The host and the best players of a raid.
class MvpDialog : public Orsol::UI::BaseDialog {
public:
    using Plate = TopPlayerPlate;

    static Handle<MvpDialog> Create(const BattleResult::Mvp& mvp, Action okAction = nullptr);
    void Bind(Fields& f) override;

private:
    void Init(const BattleResult::Mvp& mvp);

    // Held by value as parts of this popup, and bound along with its other fields.
    Plate host_, mvp_, qmvp_;
};

}  // namespace orsol::battle::result
