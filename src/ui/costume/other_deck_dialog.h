#pragma once

#include "data/records/quest.h"
#include "ui/popups/base_dialog.h"

class OtherDeckCostumeGroup;
class TabBar;

/// The teams with which other players cleared a stage, one a tab.
class OtherDeckDialog : public Orsol::UI::BaseDialog {
public:
    /// It is already asking the server; the caller shows it.
    static Handle<OtherDeckDialog> CreateDialog(const std::string& title, int questId, int stageId);

    void SetRecords(RefList<OrsolResponse::StageClearInfo> records);
    void OnTabButton(int index);

    void Bind(Fields& f) override;

private:
    static Routine Connect(Handle<OtherDeckDialog> dialog, int questId, int stageId);
    void SetData(const OrsolResponse::StageClearInfo& record);

    std::vector<Handle<OtherDeckCostumeGroup>> panels_;
    Handle<Node> noDataObject_, deckBase_;
    Handle<TabBar> deckSelectRoot_;
    Handle<Text> userNameText_;

    RefList<OrsolResponse::StageClearInfo> stageClearInfoList_;
};
