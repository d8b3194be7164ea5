/*
 * Builds the confirm boxes that lead from costumes and teams to another scene. Each box tells its
 * choices apart by button id or type, and the costume boxes change scene only after they have
 * finished hiding. A cancelled box leaves everything as it was.
 */
#include "ui/flows/costume_flows.h"

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "ui/flows/popup_flows.h"
#include "ui/navigation/scene_links.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;
using Kp::SceneID;

namespace {

// Adds to the size that the box already has, so it must come after the box is created.
void Enlarge(ConfirmDialog& box, Vec2 by) { box.SetSize(box.GetSize().x + by.x, box.GetSize().y + by.y); }

}  // namespace

bool CostumeUtil::CheckAndShowCostumeOverAlertDialog() {
    if (!IsCostumeBoxOver()) return false;
    const auto box = ConfirmDialog::CreateDialog(
        "戦衣所持数オーバー",
        Format("戦衣の最大所持数をオーバーしています\n"
               "戦衣枠の拡張、強化合成、売却のいずれかを行って\n"
               "戦衣枠に空きを作ってください\n\n"
               "所持数：<color=red>{0}</color>/{1}",
               GameData::userCostumeList.size(), GameData::maxCostumeCount),
        {ButtonArgment::Ok(nullptr, "戦衣枠拡張"), ButtonArgment::Ok(nullptr, "強化合成").WithId(1),
         ButtonArgment::Ok(nullptr, "売却").WithId(2)});
    const auto leave = [](int id, ButtonType type) {
        // Indexed by button id: 1 leads to COSTUMEPOWERUP and 2 to COSTUMESELL. The first button
        // sets no id and relies on the default being 0. A new button needs an entry at its own id,
        // or `at` throws.
        static constexpr std::array kScenes{SceneID::SHOPCOSTUME, SceneID::COSTUMEPOWERUP, SceneID::COSTUMESELL};
        if (type == ButtonType::OK) PushFromHome(kScenes.at(id));
    };
    box->onFinishedHideAction = {box, leave};
    Enlarge(*box, {180, 60});
    box->Show();
    return true;
}

void CostumeUtil::ShowSelectWindow(int possessionId) {
    constexpr int kCostumes = 1, kItems = 2;
    const auto box =
        ConfirmDialog::CreateDialog("素材種類選択", "対象と合成する素材の種類をどちらにしますか？",
                                    {ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, "戦衣").WithId(kCostumes),
                                     ButtonArgment::Ok(nullptr, "アイテム").WithId(kItems)});
    // Captures only the id; the record is looked up when the box has closed and is therefore the
    // current one.
    const auto leave = [possessionId](int id, ButtonType type) {
        if (type != ButtonType::OK) return;
        SceneControlHelper::PushScene(SceneID::COSTUMEPOWERUPMATERIALS);
        using Args = CostumePowerupArgments;
        // The arguments are static and outlive a visit to the scene. Materials, response and list
        // positions are all reset, or those chosen for an earlier costume would turn up with this
        // one.
        Args::firstViewType = id == kItems ? Args::SelectMaterialType::Item : Args::SelectMaterialType::Costume;
        Args::powerupMaterialCostumes = nullptr;
        Args::powerupMaterialItems.clear();
        Args::confirmPowerupResponse = nullptr;
        Args::powerupCostume = GetUserCostume(possessionId);
        Args::costumeListRequestPageUserCostumeId = Args::itemListRequestPageItemId = 0;
    };
    box->onFinishedHideAction = {box, leave};
    Enlarge(*box, {200, 60});
    box->Show();
}

void DeckUtil::ShowConfirmBattleStartTeam(Const::DeckTeamID teamId, Action okButtonAction) {
    static constexpr std::array kNames{"A", "B", "C"};
    const auto box = ConfirmDialog::CreateDialog(
        "出撃チーム確認", Format("チーム{0}で出撃しますか？", kNames.at(static_cast<std::size_t>(teamId))),
        {ButtonArgment::Cancel(), ButtonArgment::Ok().WithSound(orsol::SoundHelper::SeID::GoBattle)});
    ShowThen(box, std::move(okButtonAction));
}
