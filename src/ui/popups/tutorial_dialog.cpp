/*
 * Builds a paged picture guide and decides whether it may open. A request by topic finds its
 * pictures in a fixed table, may be turned down by the player's rank or by an earlier showing
 * noted in the local save, and otherwise ends in a popup with one cloned page per picture. The
 * scroll view's hIndex is the shared state: the turn buttons move it, and each update derives the
 * buttons and the pager from it.
 */
#include "ui/popups/tutorial_dialog.h"

#include "app/asset_pack_resources.h"
#include "data/game_data.h"
#include "kp/local_save.h"
#include "ui/widgets/paging.h"

using namespace Orsol::UI;

namespace {

struct Topic {
    // Key in the local save that marks the topic as seen. Renaming one makes its help appear once
    // more for players who have seen it.
    const char* saveName;
    bool beginnersOnly;
    std::vector<std::string> fileNames;
};

// Rows are found by the number of the enum value, so they must stay in the order of HelpID: Home
// is 4 and finds "HelpPanelHome". A value without a row throws from at().
const Topic& TopicOf(HelpPanel::HelpID id) {
    static const std::vector<Topic> kTopics{
        {"HelpPanelMemberDetail", true, {"member01", "member02"}},
        {"HelpPanelDeckMake1", true, {"costume01", "costume02", "costume03"}},
        {"HelpPanelDeckMake2", true, {"team01"}},
        {"HelpPanelRaidSelect", true, {"raid01", "raid02"}},
        {"HelpPanelHome", true, {"home01"}},
        {"Map", true, {"map01"}},
        {"Warehouse", false, {"warehouses01", "warehouses02"}},
        {"DioramaTop", false, {"diorama_top01", "diorama_top04"}},
        {"DioramaCreate", false, {"diorama_top02", "diorama_top03", "diorama_top05"}},
        {"DioramaLayout", false, {"diorama_layout01", "diorama_layout02", "diorama_layout03", "diorama_layout04"}},
        {"DioramaLock", false, {"diorama_lock"}},
        {"DioramaAll",
         true,
         {"diorama_layout01", "diorama_layout02", "diorama_layout03", "diorama_layout04", "diorama_lock"}},
        {"Corridor", true, {"mission01", "mission02"}},
        {"VoteTop", false, {"vote01", "vote02", "vote03"}},
        {"ExtremeTop", false, {"extreme01", "extreme02", "extreme03"}},
    };
    return kTopics.at(static_cast<std::size_t>(id));
}

void LoadPage(const std::string& name, const Handle<Image>& image) {
    const std::string path = "Tutorial/HelpImage/" + name;
    // Captures the path by value because the callback can outlive this call, and it must dispose
    // exactly the pack that was loaded.
    const PictureCallback release{image, [path] { Kp::AssetPackManager::Instance()->Dispose(path); }};
    AssetPackResources::LoadAsset(path, PictureSlot::Request(image, release));
}

}  // namespace

ENGINE_COMPONENT(TutorialDialog);

Handle<TutorialDialog> TutorialDialog::CreateOkDialog(const std::string& title,
                                                      const std::vector<std::string>& helpImageList, Action okAction) {
    const auto popup = LoadTemplate<TutorialDialog>("Prefabs/UI/Dialog/TutorialDialog");
    const auto addTurn = [&](void (TutorialDialog::*turn)(), const char* label) {
        return popup->AddButton(ButtonArgment::Of(ButtonType::Other, {popup.Get(), turn}, label).KeepingOpen());
    };
    popup->Create(title);
    popup->prev_ = addTurn(&TutorialDialog::OnPrevAction, "前へ");
    popup->next_ = addTurn(&TutorialDialog::OnNextAction, "次へ");
    popup->close_ = popup->AddButton(ButtonArgment::Ok(std::move(okAction), "閉じる"));
    // Comes after the three buttons, since CreateTutorial ends in SetButton, which uses prev_,
    // next_ and close_.
    popup->CreateTutorial(helpImageList);
    return popup;
}

void TutorialDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("helpImageNode", helpImageNode_);
    f("goContent", goContent_);
    f("page", page_);
    f("pager", pager_);
}

void TutorialDialog::CreateTutorial(const std::vector<std::string>& helpImageList) {
    for (const auto& name : helpImageList) {
        const auto page = helpImageNode_->Clone(goContent_);
        page->SetActive(true);
        LoadPage(name, page->Get<Image>());
    }
    // The page count has to be set before Init and before SetButton, which finds the last page
    // from it.
    page_->horizontalPages = static_cast<int>(helpImageList.size());
    page_->Init();
    if (page_->horizontalPages > 1) pager_->CreatePages(page_->horizontalPages);
    SetButton();
}

void TutorialDialog::SetButton() {
    // With three pages, hIndex 2 gives 3 >= 3 and enables closing. An empty list gives 1 >= 0, so
    // that popup can be closed too.
    const bool onLastPage = page_->hIndex + 1 >= page_->horizontalPages;
    prev_->SetInteractable(page_->hIndex > 0);
    next_->SetInteractable(!onLastPage);
    close_->SetInteractable(onLastPage);
    pager_->UpdateIndex(page_->hIndex);
}

Handle<TutorialDialog> HelpPanel::ShowHelpPanel(HelpID id, bool immediately) {
    using Kp::Utility::LocalSave;
    const Topic& topic = TopicOf(id);
    if (GameData::IsReview) return nullptr;
    // A topic turned down here is not marked as seen.
    if (topic.beginnersOnly && GameData::userData->rank > Const::HelpShowingPlayerRank) return nullptr;
    if (!LocalSave::GetString(topic.saveName).empty()) return nullptr;
    // Marked before the popup exists and also when `immediately` is false, so the topic counts as
    // seen even if the caller does not show it.
    LocalSave::SetString(topic.saveName, "ok");
    return Show(id, immediately);
}

Handle<TutorialDialog> HelpPanel::Show(HelpID id, bool immediately) {
    const auto popup = TutorialDialog::CreateOkDialog("ヘルプ", TopicOf(id).fileNames);
    if (immediately) popup->Show();
    return popup;
}
