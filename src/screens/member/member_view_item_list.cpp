/*
 * Fills a paged list of buttons with the entries given to SetData, remembers one chosen number for
 * each kind, and runs the script of the entry that is tapped. A tap returns through the button's
 * callback to OnTapIcon, which handles poses and faces at once and leaves a background to a
 * routine. The special pose competes with this list for the stage: starting one clears the
 * remembered pose and face, and tapping a pose or face takes it back.
 */
#include "screens/member/member_view_item_list.h"

#include "app/now_loading.h"
#include "app/sound_helper.h"
#include "data/game_data.h"
#include "screens/member/member_rules.h"
#include "stage/dvn/dvn.h"
#include "ui/popups/picture_picking.h"

using Stares = OrsolResponse::Stares;

ENGINE_COMPONENT(MemberViewStaresBtn);
ENGINE_COMPONENT(MemberViewItemList);

namespace {

Ref<dvn::DvnMain> StartScriptOf(const Stares& entry) {
    return dvn::Scripts().AddStartScript(entry.script,
                                         dvn::Args(GameData::charaDetailsCharaId, StagedMember::kChosenBank, entry.no));
}

}  // namespace

void MemberViewStaresBtn::Bind(Fields& f) {
    f("caption", caption_);
    f.Handler("OnClicked", this, &MemberViewStaresBtn::OnClicked);
}

void MemberViewStaresBtn::SetData(Ref<Stares> entry, Callback<Ref<Stares>> clickedAction) {
    entry_ = std::move(entry);
    clickedAction_ = std::move(clickedAction);
    caption_->text = entry_->name;
}

void MemberViewItemList::Bind(Fields& f) {
    f("pages", pages_);
    f("goSelectedMark", goSelectedMark_);
    f("memberSpecialEvent", memberSpecialEvent_);
}

void MemberViewItemList::OnCreate() {
    pages_->FillWith<MemberViewStaresBtn>(this, [this](MemberViewStaresBtn& button, int index) {
        button.SetData(staresList_[index], {this, &MemberViewItemList::OnTapIcon});
    });
    pages_->onPageShown = {this, [this] { PlaceMark(); }};
    // Reset has erased both choices by the time the special pose ends, so the mark then falls on
    // the first entry unless a new one was chosen.
    memberSpecialEvent_->onPosed = {this, [this] {
                                        if (memberSpecialEvent_->IsPosing()) Reset();
                                        PlaceMark();
                                    }};
}

void MemberViewItemList::SetData(RefList<Stares> list, StaresListType type) {
    // Both fields are stored before ShowAt, because Selected() reads them and the filling callback
    // indexes staresList_.
    staresList_ = list;
    listType_ = type;
    pages_->ShowAt(staresList_, [selected = Selected()](const auto& entry) { return entry->no == selected; });
}

void MemberViewItemList::Reset() {
    selectedNumbers_.erase(StaresListType::Pose);
    selectedNumbers_.erase(StaresListType::Face);
}

int MemberViewItemList::Selected() const {
    // A special pose is none of the entries.
    if (listType_ != StaresListType::Bg && memberSpecialEvent_->IsPosing()) return 0;
    // With nothing chosen and entries numbered 4 and 7, this gives 4; an empty list gives 0.
    const auto chosen = selectedNumbers_.find(listType_);
    return chosen != selectedNumbers_.end() ? chosen->second : staresList_.empty() ? 0 : staresList_.front()->no;
}

void MemberViewItemList::PlaceMark() {
    pages_->PlaceMark<MemberViewStaresBtn>(
        goSelectedMark_, [selected = Selected()](const auto& button) { return button.StaresNo() == selected; });
}

void MemberViewItemList::Select(const Stares& entry) {
    selectedNumbers_[listType_] = entry.no;
    PlaceMark();
}

void MemberViewItemList::OnTapIcon(Ref<Stares> entry) {
    PlayOk();
    if (listType_ == StaresListType::Bg) {
        StartRoutine(ChangeBackground(entry));
        return;
    }
    // Recorded before RemoveAction, so that a PlaceMark set off by the end of the special pose
    // already finds the new number.
    Select(*entry);
    const bool isPose = listType_ == StaresListType::Pose;
    if (isPose) MemberViewModelEvent::StopCostumeReaction();
    memberSpecialEvent_->RemoveAction(isPose ? "pose" : "face");
    StartScriptOf(*entry);
}

Routine MemberViewItemList::ChangeBackground(Ref<Stares> entry) {
    const NowLoading::Guard loading;
    Ref<engine::Texture> picture;
    if (entry->no == MemberRules::READ_BG_NO) {
        picture = co_await Orsol::UI::PickPicture();
        // Giving up the choice of a picture leaves the remembered entry, the mark and the stage as
        // they were.
        if (!picture) co_return;
    }
    Select(*entry);
    const bool staged = co_await dvn::WaitEnd(StartScriptOf(*entry));
    if (!staged || !picture) co_return;
    // The picked picture goes in after the script has ended, so that nothing the script does to
    // the background can replace it.
    const auto background = dvn::Stage().GetController(0, dvn::Type::Bg);
    if (const auto image = background->GetNode().GetInChildren<engine::RawImage>()) image->texture = picture;
}
