/*
 * Opens a dialog at once and fills it when the server's list of clears arrives. Connect hands the
 * reply to SetRecords, which switches between the empty notice and the team view and opens the
 * first tab. From then on each tab press redraws the same panels from the stored list.
 */
#include "ui/costume/other_deck_dialog.h"

#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "ui/costume/costume_group.h"
#include "ui/flows/popup_flows.h"
#include "ui/widgets/tab_bar.h"

ENGINE_COMPONENT(OtherDeckDialog);

Handle<OtherDeckDialog> OtherDeckDialog::CreateDialog(const std::string& title, int questId, int stageId) {
    const auto dialog = LoadTemplate<OtherDeckDialog>("Prefabs/Dialog/OtherDeckDialog");
    dialog->Create(title, {Orsol::UI::ButtonArgment::Ok()});
    RunInScene(Connect(dialog, questId, stageId));
    return dialog;
}

Routine OtherDeckDialog::Connect(Handle<OtherDeckDialog> dialog, int questId, int stageId) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetStageClearInfo(questId, stageId, done); });
    // The routine runs in the scene and not on the dialog, so the dialog may be gone when the
    // reply comes. The handle is tested after the wait for that reason.
    if (reply && dialog) dialog->SetRecords(reply->stageClearInfoList);
}

void OtherDeckDialog::SetRecords(RefList<OrsolResponse::StageClearInfo> records) {
    // Stored before the first tab is opened, because OnTabButton reads its record from this list.
    stageClearInfoList_ = std::move(records);
    const bool hasRecords = !stageClearInfoList_.empty();
    noDataObject_->SetActive(!hasRecords);
    deckBase_->SetActive(hasRecords);
    deckSelectRoot_->SetActive(hasRecords);
    deckSelectRoot_->ShowFirst(stageClearInfoList_.size());
    if (hasRecords) OnTabButton(0);
}

void OtherDeckDialog::OnTabButton(int index) {
    deckSelectRoot_->Select(index);
    SetData(*stageClearInfoList_.at(index));
}

void OtherDeckDialog::SetData(const OrsolResponse::StageClearInfo& record) {
    userNameText_->text = record.userName;
    // Panels beyond the end of the team get null, so that nothing remains of the tab shown before.
    // With 5 panels and a team of 3, the last two are emptied.
    for (int i = 0; i < std::ssize(panels_); ++i)
        panels_[i]->SetData(i < record.data.size() ? record.data[i] : nullptr);
}

void OtherDeckDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("panels", panels_);
    f("noDataObject", noDataObject_);
    f("DeckBase", deckBase_);
    f("DeckSelectRoot", deckSelectRoot_);
    f("userNameText", userNameText_);
    f.Handler("OnTabButton", this, &OtherDeckDialog::OnTabButton);
}
