/*
 * Lets the player pick a supporter from tabs by element and passes the choice to Sortie::Confirm.
 * OnCreate wires the tabs and OnStart requests the candidates; until the reply is in, users_ is
 * null and a tab change only records its element. GetSupporters then puts the player at the head
 * of the lists and opens the stage's tab. A tap travels from the panel through
 * SupporterListContents, and the element recorded last goes with it.
 */
#include "screens/quest/supporter_select.h"

#include "app/option_util.h"
#include "data/screen_arguments.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "screens/quest/quest_rules.h"
#include "screens/quest/sortie.h"

namespace {

template <class T>
List<T> Prepended(const T& first, const List<T>& rest) {
    List<T> all{first};
    all.Append(rest);
    return all;
}

}  // namespace

ENGINE_COMPONENT(SupporterListPanel);
ENGINE_COMPONENT(SupporterListContents);
ENGINE_COMPONENT(QuestSupporterSelect);

void SupporterListPanel::Bind(Fields& f) {
    SupporterSummary::Bind(f);
    f("supportStateIcon", supportStateIcon_);
    f("supportStateIcons", supportStateIcons_);
    f("userName", userName_);
    f("userRank", userRank_);
}

void SupporterListPanel::SetData(Ref<OrsolResponse::SupportUser> owner, Ref<OrsolResponse::SupportCostume> offer) {
    ShowSupporter(owner, offer);
    ShowSpriteAt(supportStateIcon_, supportStateIcons_, owner->friendFlag);
    userName_->text = owner->name;
    userRank_->text = Format("Rank {0}", owner->rank);
}

void SupporterListPanel::OnPanelClicked() { onPanelClicked({user, costume}); }

void SupporterListContents::Bind(Fields& f) {
    f("list", list_);
    f("noContentText", noContentText_);
}

void SupporterListContents::SetData(RefList<OrsolResponse::SupportUser> users,
                                    RefList<OrsolResponse::SupportCostume> costumes) {
    // The shorter list sets the count, so each index is valid in both.
    const int count = std::min(users.size(), costumes.size());
    // Entry 0 is the player, so a count of 1 means nobody else is on offer.
    noContentText_->SetActive(count < 2);
    list_->FillWith<SupporterListPanel>(this, [=, this](auto& plate, int index) {
        plate.onPanelClicked = onSupporterSelected;
        plate.SetData(users[index], costumes[index]);
    });
    list_->Show(count);
}

void QuestSupporterSelect::Bind(Fields& f) {
    f("toggles", toggles_);
    f("listContents", listContents_);
}

void QuestSupporterSelect::OnCreate() {
    OptionUtil::Load();
    // The request that enters a map names no element: the supporter comes with what she lends for the stage's.
    if (Const::StageType(QuestArgments::selectStageData->stageType) == Const::StageType::Map)
        for (const auto& toggle : toggles_) toggle->SetActive(toggle == StageTab());
    // Set before the handlers are attached, so it triggers no SetListData; supporterElement_
    // starts at 1 to match.
    toggles_.front()->SetOn(true);
    for (int element = 1; const auto& toggle : toggles_) {
        toggle->onValueChanged.Add({this, [this, element](bool on) {
                                        if (on) SetListData(element);
                                    }});
        ++element;
    }
    listContents_->onSupporterSelected = {
        this, [this](const OrsolResponse::Supporter& supporter) { Sortie::Confirm(supporter, supporterElement_); }};
}

Routine QuestSupporterSelect::GetSupporters() {
    constexpr int kCandidates = 11;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetQuestSupporterList(0, kCandidates, done); });
    if (!reply) co_return;

    const auto own = QuestRules::OwnSupporter(QuestArgments::selectDeckId);
    const OrsolResponse::SupporterList& list = *reply->supporterList;
    users_ = Prepended(own->user, list.users);
    offers_ = {list.element1, list.element2, list.element3, list.element4, list.element5, list.element6};
    // Row i pairs users_[i] with offers[i], so the player's costume has to lead all six lists just
    // as the player leads users_.
    for (auto& offers : offers_) offers = Prepended(own->costume, offers);

    // A tab that is already on has no change to report, so its list is filled directly; otherwise
    // switching it on reaches SetListData through the handler.
    if (const auto tab = StageTab(); tab->IsOn())
        SetListData(supporterElement_);
    else
        tab->SetOn(true);
}

Handle<Toggle> QuestSupporterSelect::StageTab() const {
    const int element = QuestArgments::selectStageData->element;
    // Element 3 gives index 2; with six tabs, 0 and 7 both give index 0.
    return toggles_.at(element < 1 || element > std::ssize(toggles_) ? 0 : element - 1);
}

void QuestSupporterSelect::SetListData(int element) {
    supporterElement_ = element;
    if (users_) listContents_->SetData(users_, offers_.at(element - 1));
}
