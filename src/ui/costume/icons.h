#pragma once

#include "app/picture_slot.h"
#include "engine/ui/text.h"

/// Shows entry `index` of a layout's sprite list, or nothing when there is none: the index comes from the server.
void ShowSpriteAt(const Handle<engine::Image>& image, const std::vector<Ref<engine::Sprite>>& sprites, int index);
/// Centres a list's one cursor on a node, as its last child.
void PlaceCursor(const Handle<Node>& cursor, const Handle<Node>& on);
/// A loader's target that leaves the image's old picture up until the new one has arrived or failed.
PictureCallback ReplacePicture(const Handle<engine::Image>& image);

class ItemIcon : public Component {
public:
    using IconTapDelegate = Callback<Handle<ItemIcon>>;
    static Ref<engine::Template> LoadTemplate() {
        return engine::BuiltIn().Load<engine::Template>("Prefabs/UI/Icon/ItemIcon");
    }

    static Handle<ItemIcon> Create(const Handle<Node>& parent);

    /// `icon` is the item master's icon id. Both count texts get the count; the caller shows the one it needs.
    void SetData(int itemId, int icon, int count, IconTapDelegate clickedAction = nullptr);
    int ItemId() const { return itemId_; }
    int Count() const { return count_; }
    void ShowCountText(bool isShow) { countText_->SetActive(isShow); }
    void ShowPossessionCountText(bool isShow) { possessionCountText_->GetNode().Parent()->SetActive(isShow); }
    void SetCountTextScale(float x, float y) { countText_->GetNode().SetLocalScale({x, y, 1}); }
    void ShowFavoriteMark(bool isShow) { goFavoriteMark_->SetActive(isShow); }

    void Bind(Fields& f) override;

private:
    Handle<engine::Image> iconImage_;
    Handle<engine::Text> possessionCountText_, countText_;
    Handle<Node> goFavoriteMark_;
    int itemId_ = 0, count_ = 0;
    IconTapDelegate onTapped_;
    bool listening_ = false;
};

class ItemInfoPanel : public Component {
public:
    void SetData(int iconId, std::string name, std::string description);
    void Bind(Fields& f) override;

private:
    Handle<engine::Image> icon_;
    Handle<engine::Text> name_, description_;
};

/// A member's face.
class CharaIcon : public Component {
public:
    static Ref<engine::Template> LoadTemplate() {
        return engine::BuiltIn().Load<engine::Template>("Prefabs/UI/Icon/CharaIcon");
    }

    Callback<Handle<CharaIcon>> onTapped;

    static Handle<CharaIcon> Create(const Handle<Node>& parent);

    /// The badge changes when the picture arrives.
    void SetData(int charaId, bool isShowSilhouette = false, bool isShowBadge = false);
    int CharaId() const { return charaId_; }

    void Bind(Fields& f) override;

private:
    Handle<engine::Image> icon_;
    Handle<Node> goBadge_;
    int charaId_ = 0;
    bool listening_ = false;
};

/// A member's face in the story and room choosers; a silhouette while she is not owned.
class StoryMemberIcon : public Component {
public:
    static constexpr const char* kTemplate = "Prefabs/UI/Icon/StoryMemberIcon";

    /// Gets the icon's node and the member's id.
    Callback<Handle<Node>, int> tapAction;

    void SetData(int memberId, int isPossession);
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    Handle<engine::Image> iconImage_;
    int memberId_ = 0;
};

class SkillIcon : public Component {
public:
    /// Id 0 hides the picture and leaves the lock mark as it is. The level is not shown.
    void SetIcon(int id, int level, bool isAvailable);
    void Bind(Fields& f) override;

private:
    Handle<engine::Image> icon_;
    Handle<Node> goLockMark_;
};

/// A place in a ranking: a medal for the first three, a numbered plate after them.
class RankIcon : public Component {
public:
    static Ref<engine::Template> LoadTemplate() {
        return engine::BuiltIn().Load<engine::Template>("Prefabs/UI/Icon/RankIcon");
    }

    static Handle<RankIcon> CreateFromTemplate(const Handle<Node>& parent = nullptr);

    void SetData(int rank);
    void Bind(Fields& f) override;

private:
    Handle<engine::Image> icon_;
    std::vector<Ref<engine::Sprite>> icons_;
    Handle<engine::Text> rankNo_;
};
