#pragma once

#include "data/records/player.h"
#include "engine/ui/controls.h"

/// A costume as a small square. It shares the records of its last fill with the caller, and may be refilled any number
/// of times: only the latest fill's picture is shown.
class BaseCostumeIcon : public Component {
public:
    using Chara = Ref<OrsolResponse::UserChara>;
    using Costume = Ref<OrsolResponse::UserCostume>;
    using IconTapDelegate = Callback<Chara, Costume>;
    ENGINE_MEMBER_ENUM(ShowParamType, None = 0, HP, ATK, Level, Rarity, Element, TotalPower, Chara, ObtainOrder,
                       TeamSkill, SPD)
    ENGINE_MEMBER_ENUM(LabelId, Limitbreak = 0, ExtendCountUp, InDeck, Supporter)

    /// Both get the records of the latest fill. A long press is not also a tap, unless the icon was first filled
    /// without a listener for it.
    IconTapDelegate onTapped, onLongTapped;

    /// With `isCalculated` the record's stats are taken as they stand and `chara` may be absent; otherwise they are
    /// scaled by her synchro rates.
    virtual void SetData(Chara chara, Costume costume, bool isCalculated = false);
    void ShowParam(ShowParamType type, float scale = 1);
    void SetSelectedMark(bool enable);
    void ShowOption(bool enable);
    /// Moves a list's one cursor onto this icon. The caller shows it.
    void ShowCursor(const Handle<Node>& cursor);
    void SetUnselectableColor(bool isOn) { isOn ? GrayColor() : RevertColor(); }
    virtual void RevertColor();
    virtual void GrayColor();
    void SetScale(float scale) { GetNode().SetLocalScale(Vec3(scale)); }

    int UserCostumeId() const { return userCostume_ ? userCostume_->possessionId : 0; }
    bool IsLock() const { return userCostume_ && userCostume_->lockFlag == 1; }
    bool IsCompleteLimitbreak() const;

    void Bind(Fields& f) override;

protected:
    /// The picture, the rarity frame and the element badge.
    void ShowKind(int costumeId, int rarity, int element, bool keepOldPicture = false);

    Costume userCostume_;
    Handle<Node> goLockMark_;

private:
    void Tint(engine::Color color);

    Handle<engine::Image> costume_, rarity_, element_, optRarityFrame_;
    Handle<engine::Text> paramText_;
    Handle<Node> goCursorPosition_, goSelectedMark_;
    std::vector<Ref<engine::Sprite>> swapRarity_, elementSprites_, optRarityFrameSprites_;
    engine::Color grayColor_;

    Chara userChara_;
    int hp_ = 0, atk_ = 0, spd_ = 0;
    int pictureId_ = 0;
    bool listening_ = false;
};

/// The standard icon, with a guide label, a "new" mark and a rare-medal plate.
class CostumeIconA : public BaseCostumeIcon {
public:
    static Ref<engine::Template> LoadTemplate() {
        return engine::BuiltIn().Load<engine::Template>("Prefabs/UI/Icon/CostumeIconA");
    }

    /// An unfilled icon.
    static Handle<CostumeIconA> Create(const Handle<Node>& parent);
    static Handle<CostumeIconA> GetCostumeIcon(Chara chara, Costume costume, const Handle<Node>& parent = nullptr);

    /// Also hides the guide label and the parameter line.
    void SetData(Chara chara, Costume costume, bool isCalculated = false) override;
    /// For a kind of costume that has no owned record. All its stats are 0.
    void SetData(int id, int rarityId, int element, int optRarity, int lockFlag);
    /// Writes into the icon's record; a following `ShowParam` shows it.
    void SetLevel(int level) { userCostume_->level = level; }
    /// Also writes the flag into an owned record.
    void UpdateLockInfo(int lockFlag);
    void ShowNewMark(bool isShow) { goNewMark_->SetActive(isShow); }
    void ShowRareMedal(bool isShow);

    // These share one label, so the last call wins.
    void ShowLimitbreakMark(bool isShow) { ShowGuide(LabelId::Limitbreak, isShow); }
    void ShowSameAsBaseMark(bool isShow) { ShowGuide(LabelId::ExtendCountUp, isShow); }
    void ShowInDeckMark(bool isShow) { ShowGuide(LabelId::InDeck, isShow); }
    void ShowSupporterMark(bool isShow) { ShowGuide(LabelId::Supporter, isShow); }

    void Bind(Fields& f) override;

private:
    void ShowGuide(LabelId label, bool isShow);

    Handle<engine::Text> rareMedalText_;
    Handle<Node> goNewMark_;
    /// By `LabelId`.
    std::vector<Handle<Node>> guideLabels_;
    /// Absent while the icon shows only a kind.
    Costume costumeData_;
};

/// Picture and frame only.
class CostumeIconALite : public BaseCostumeIcon {
public:
    static Ref<engine::Template> LoadTemplate() {
        return engine::BuiltIn().Load<engine::Template>("Prefabs/UI/Icon/CostumeIconALite");
    }

    static Handle<CostumeIconALite> GetCostumeIcon(Chara chara, Costume costume, const Handle<Node>& parent = nullptr);
    static Handle<CostumeIconALite> GetCostumeIcon(int id, int rarityId, int elementId,
                                                   const Handle<Node>& parent = nullptr);

    void SetData(Chara chara, Costume costume, bool isCalculated = false) override;
    /// Keeps no record and reports no tap.
    void SetData(int id, int rarityId, int elementId) { ShowKind(id, rarityId, elementId); }
};

/// An outfit that a member's model can wear.
class ModelCostumeIcon : public Component {
public:
    using ClickAction = Callback<Handle<ModelCostumeIcon>>;
    static Ref<engine::Template> LoadTemplate() {
        return engine::BuiltIn().Load<engine::Template>("Prefabs/UI/Icon/ModelCostumeIcon");
    }

    static Handle<ModelCostumeIcon> GetCostumeIcon(int costumeId, ClickAction clickedAction, int iconId,
                                                   const Handle<Node>& parent = nullptr);

    void SetData(int costumeId, ClickAction clickedAction, int iconId);
    int CostumeId() const { return costumeId_; }
    void ShowWearingMark(bool isShow) { goWearingMark_->SetActive(isShow); }
    void ShowCursor(const Handle<Node>& cursor);
    void OnClicked() { clickedAction_(this); }

    void Bind(Fields& f) override;

private:
    Handle<engine::Image> iconImage_;
    Handle<Node> goWearingMark_;
    int costumeId_ = 0;
    ClickAction clickedAction_;
    bool listening_ = false;
};
