/*
 * Shows the gem counts and one of two texts, the gems due to expire or those already expired. The
 * counts come from data at hand, while both texts come from one request made at the start. The
 * switch button then just swaps the stored texts, with contentType_ recording which is on view.
 */
#include "screens/shop/menu_purchase_info.h"

#include "app/orsol_helper.h"
#include "app/sound_helper.h"
#include "data/game_data.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"

ENGINE_COMPONENT(MenuPurchaseInfo);

void MenuPurchaseInfo::Bind(Fields& f) {
    f("freeGemsText", freeGemsText_);
    f("paidGemsText", paidGemsText_);
    f("listLabel", label_);
    f("listText", content_);
    f.Handler("OnSwitchButtonClicked", this, &MenuPurchaseInfo::OnSwitchButtonClicked);
    f.Handler("OnClickGemInfoButton", this, &MenuPurchaseInfo::OnClickGemInfoButton);
}

void MenuPurchaseInfo::OnStart() {
    freeGemsText_->text = std::to_string(GameData::userData->freeGem);
    paidGemsText_->text = std::to_string(GameData::userData->paidGem);
    // Sets the label at once. The text below it is still empty until the reply arrives.
    ShowContent(ContentType::Schedule);
    StartRoutine(GetGemLostInfo());
}

// Each entry becomes a block of its date and the amounts above zero: 10 free and 0 paid gems give
// the date and "無償：10" alone. Blocks end in a line break and are joined by two more, which leaves
// two empty lines between them.
std::string MenuPurchaseInfo::Describe(const RefList<OrsolResponse::UserGemsInfo>& entries,
                                       const std::string& otherwise) {
    if (entries.empty()) return "\n\n\n" + otherwise;
    std::vector<std::string> blocks;
    for (const auto& entry : entries) {
        // The reference is good for this pass only, since the next emplace_back may move the
        // blocks.
        std::string& block = blocks.emplace_back(entry->date + "\n");
        if (entry->freeGem > 0) block += Format("無償：{0}\n", entry->freeGem);
        if (entry->paidGem > 0) block += Format("有償：{0}\n", entry->paidGem);
    }
    return engine::Join(blocks, "\n\n");
}

Routine MenuPurchaseInfo::GetGemLostInfo() {
    const Reply reply = co_await Request(NetworkAPI::GetGemLostInfo);
    if (!reply) co_return;
    // A reply without this record is treated as one with empty lists, so both texts say that there
    // is nothing. A failed request leaves them as they were.
    const auto info = reply->gemLostInfo ? *reply->gemLostInfo : OrsolResponse::GemLostInfo{};
    contentSchedule_ = Describe(info.loseSchedule, "失効予定はありません");
    contentLostInfo_ = Describe(info.lostList, "失効済みはありません");
    // Redraws the chosen type and not simply Schedule, because the player may have switched during
    // the request.
    ShowContent(contentType_);
}

void MenuPurchaseInfo::ShowContent(ContentType type) {
    contentType_ = type;
    label_->text = type == ContentType::Schedule ? "失効予定" : "失効済み";
    content_->text = type == ContentType::Schedule ? contentSchedule_ : contentLostInfo_;
}

void MenuPurchaseInfo::OnSwitchButtonClicked() {
    PlayOk();
    ShowContent(contentType_ == ContentType::Schedule ? ContentType::LostInfo : ContentType::Schedule);
}

void MenuPurchaseInfo::OnClickGemInfoButton() {
    PlayOk();
    OrsolHelper::OpenWebview(NetworkConst::GetGemInfo());
}
