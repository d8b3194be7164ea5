/*
 * Shows a member's outfits as pages of icons and dresses her in the chosen one. SetData stores the
 * list, selects the worn outfit and opens its page; a tap then moves only the selection, its name
 * and its mark. The change button sends the selection to the server, and only after a reply are
 * the record, the worn mark and the model on stage brought up to date. The accessory switch keeps
 * the same order of request, record, button and model.
 */
#include "screens/member/member_costume_change_list.h"

#include "app/now_loading.h"
#include "app/sound_helper.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "net/member_endpoints.h"
#include "net/request_chain.h"
#include "screens/member/member_rules.h"
#include "stage/dvn/dvn.h"

using MemberRules::ChosenMember;
using Outfit = OrsolResponse::MemberModelCostume;

ENGINE_COMPONENT(MemberCostumeChangeList);

namespace {

/// The look settings of a model, which a new outfit would lose.
class Gaze {
public:
    // For an SD costume only the enabled flag is taken, and holds_ stays empty. The values are
    // copied, so they outlast the model they came from.
    explicit Gaze(orsol::controller::CharaController& chara) : enabled_(chara.HeadLookController().Enable()) {
        if (chara.Costume() && chara.Costume()->IsSD) return;
        for (const auto& segment : chara.HeadLookController().SegmentList())
            holds_.push_back({segment->hold, segment->holdPos});
    }

    void Restore(orsol::controller::model::HeadLookController& look) const {
        using SegmentId = orsol::controller::model::HeadLookController::SegmentId;
        look.SetEnable(enabled_);
        for (const SegmentId id : {SegmentId::Head, SegmentId::Eye}) {
            // The segment id doubles as the index into holds_, so SegmentList has to be in the
            // order of the enum. With one saved segment, an id of value 1 fails 1 < 1 and gets a
            // default Hold, which is off.
            const Hold hold = int(id) < std::ssize(holds_) ? holds_[int(id)] : Hold();
            look.SetHold(id, hold.on, hold.position);
        }
    }

private:
    struct Hold {
        bool on = false;
        Vec3 position{0};
    };
    bool enabled_;
    std::vector<Hold> holds_;
};

}  // namespace

void MemberCostumeChangeList::Bind(Fields& f) {
    f("pages", pages_);
    f("costumeNameText", costumeNameText_);
    f("goSelectedMark", goSelectedMark_);
    f("goButtonAccessory", goButtonAccessory_);
    f("memberViewItemList", memberViewItemList_);
    f("memberViewSpecialEvent", memberViewSpecialEvent_);
    f.Handler("OnClickChangeCostume", this, &MemberCostumeChangeList::OnClickChangeCostume);
    f.Handler("OnClickButtonAccessory", this, &MemberCostumeChangeList::OnClickButtonAccessory);
}

void MemberCostumeChangeList::OnCreate() {
    // The icons are filled from costumeList_ and wearingCostumeId_ as they stand at that moment,
    // so both must be current before Show or Refresh is called.
    pages_->FillWith<ModelCostumeIcon>(this, [this](ModelCostumeIcon& icon, int index) {
        const Outfit& costume = *costumeList_[index];
        icon.SetData(costume.costumeId, {this, &MemberCostumeChangeList::OnTapIcon}, costume.costumeIcon);
        icon.ShowWearingMark(costume.costumeId == wearingCostumeId_);
    });
    // The mark belongs to one icon, so it is placed anew for the page that has come up.
    pages_->onPageShown = {this, [this] { ShowSelection(); }};
}

Ref<Outfit> MemberCostumeChangeList::Find(int costumeId) const {
    return costumeList_.Find([=](const auto& costume) { return costume->costumeId == costumeId; });
}

void MemberCostumeChangeList::SetData(RefList<Outfit> costumes, int wearingCostumeId) {
    costumeList_ = costumes;
    wearingCostumeId_ = wearingCostumeId;
    selectCostume_ = Find(wearingCostumeId);
    if (selectCostume_) memberViewSpecialEvent_->SetCostume(selectCostume_);
    // The worn outfit in third place gives index 2.
    const auto worn = std::ranges::find(costumeList_, selectCostume_);
    pages_->Show(costumeList_.size(), static_cast<int>(worn - costumeList_.begin()));
    SetButtonAccessory();
}

void MemberCostumeChangeList::ShowSelection() {
    costumeNameText_->text = selectCostume_ ? selectCostume_->name : "";
    // Without a selection the test fails for each icon, so none is picked for the mark.
    pages_->PlaceMark<ModelCostumeIcon>(goSelectedMark_, [this](const ModelCostumeIcon& icon) {
        return selectCostume_ && icon.CostumeId() == selectCostume_->costumeId;
    });
}

void MemberCostumeChangeList::OnTapIcon(Handle<ModelCostumeIcon> icon) {
    PlayOk();
    selectCostume_ = Find(icon->CostumeId());
    ShowSelection();
}

void MemberCostumeChangeList::OnClickChangeCostume() {
    if (!selectCostume_) return;
    PlayOk();
    StartRoutine(SetModelCostume(selectCostume_));
}

// The outfit is held by value: a tap during the request may replace selectCostume_, but what is
// recorded and put on is still the outfit that was asked for.
Routine MemberCostumeChangeList::SetModelCostume(Ref<Outfit> costume) {
    const NowLoading::Guard loading;
    const int charaId = GameData::charaDetailsCharaId, costumeId = costume->costumeId;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::SetModelCostume(charaId, costumeId, done); });
    if (!reply) co_return;
    ChosenMember()->equippedCostumeId = wearingCostumeId_ = costumeId;
    memberViewSpecialEvent_->SetCostume(costume);
    for (const auto& entry : GameData::homeChara)
        if (const auto chara = CharaUtil::GetUserChara(entry->homeChara->charaId)) entry->homeChara = chara;
    // wearingCostumeId_ has changed by now, so the redrawn icons move the worn mark.
    pages_->Refresh(costumeList_.size());
    co_await SetCostume(costumeId, reply->changeCostumeResult->reaction);
}

Routine MemberCostumeChangeList::SetCostume(int costumeId, int reactionId) {
    // Must be taken before the script starts, since the script changes the outfit.
    const Gaze gaze(*MemberViewModelEvent::Chara());
    if (loadScript_) loadScript_->RemoveAll();
    loadScript_ = dvn::Scripts().AddStartScript(
        MemberViewModelEvent::kChangeCostumeScript,
        dvn::Args(GameData::charaDetailsCharaId, costumeId, reactionId, StagedMember::kChosenBank));
    // The callback has its own copy of the gaze and asks for the model again, so the settings go
    // to whichever model is on stage once she is dressed.
    const auto onDressed = [this, gaze] {
        memberViewItemList_->Reset();
        gaze.Restore(MemberViewModelEvent::Chara()->HeadLookController());
    };
    loadScript_->VariableData()->EventAction.Add({this, onDressed});
    co_await dvn::WaitEnd(loadScript_);
}

Routine MemberCostumeChangeList::OnClickButtonAccessory() {
    PlayOk();
    // Turns 0 into 1 and 1 into 0; the flag must hold no other value.
    return SetAccessory(1 - ChosenMember()->equipedAccessoryFlag);
}

Routine MemberCostumeChangeList::SetAccessory(int flag) {
    const Reply reply =
        co_await Request([&](auto done) { NetworkAPI::SetAccessory(GameData::charaDetailsCharaId, flag, done); });
    // A request given up leaves the flag, the button and the model as they were.
    if (!reply) co_return;
    ChosenMember()->equipedAccessoryFlag = flag;
    SetButtonAccessory();
    const auto model = MemberViewModelEvent::Chara();
    model->EnableAccessory(model->GetAccessaryFlag(false));
}

void MemberCostumeChangeList::SetButtonAccessory() {
    goButtonAccessory_->SetSwapped(ChosenMember()->equipedAccessoryFlag == 0);
}
