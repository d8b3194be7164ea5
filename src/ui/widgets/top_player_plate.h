#pragma once

#include "app/asset_pack_resources.h"
#include "engine/ui/ui.h"

/// The fields that show a raid's host or one of its best players.
struct TopPlayerPlate {
    Handle<Node> container;
    Handle<Image> icon;
    Handle<Text> rank, name, totalPoint, totalDamage;

    /// Takes the result's record of a player or the raid list's. An absent one hides the plate.
    template <class Player>
    void Show(const Ref<Player>& player) const {
        container->SetActive(static_cast<bool>(player));
        if (!player) return;
        AssetPackResources::GetMemberFaceIcon(player->iconId, icon);
        rank->text = Format("Rank {0}", player->rank);
        name->text = player->name;
        totalPoint->text = Format("総貢献度：{0}", player->totalPoint);
        totalDamage->text = Format("総ダメージ：{0}", player->totalDamage);
    }

    void Bind(Fields& f) {
        f("container", container);
        f("icon", icon);
        f("rank", rank);
        f("userName", name);
        f("totalPoint", totalPoint);
        f("totalDamage", totalDamage);
    }
};
