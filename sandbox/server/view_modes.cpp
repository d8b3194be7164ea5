/*
 * Builds one table of everything the viewer and the rooms offer, and answers which of it a player
 * owns. ViewModes multiplies the member rows by the members and adds the room items; FindViewMode
 * and OwnedRoomItems both read that table. The outfits of a member are listed apart from it,
 * straight from the master data.
 */
#include "sandbox/server/view_modes.h"

#include "data/records/member.h"
#include "sandbox/server/endpoint.h"

namespace sandbox {
namespace {

// A "no" in a member row must stay below this. Member 12 with "no" 5 becomes 12005, but a "no" of
// 1005 would become 13005, which belongs to member 13.
constexpr int kNumbersPerMember = 1000;

const DataFile<RefList<ViewModeRow>> memberViews{"member_views"}, roomItems{"room_items"};

const Endpoint getDioramaItems{"/getDioramaItems",
                               [](Call& call) { call.reply.userDioramastareNo = OwnedRoomItems(call.player); }};

void ListOutfits(Call& call) {
    const int charaId = call.Int("chara_id");
    Require(ById(Master::Get().members, charaId), "そのメンバーはいません。");
    for (const int id : call.player.OutfitsOf(charaId)) {
        // The outfit's id serves as its icon too, and its face goes out as actionId.
        const OutfitRow& row = Master::Get().Outfit(id);
        *call.reply.charaModelCostumeList.AddNew() = {.costumeId = id,
                                                      .name = row.name,
                                                      .costumeType = row.type,
                                                      .costumeIcon = id,
                                                      .poseId = row.poseId,
                                                      .actionId = row.faceId};
    }
}
const Endpoint getModelCostumeList{"/getModelCostumeList", ListOutfits};

}  // namespace

const RefList<ViewModeRow>& ViewModes() {
    // Built once, on the first call, so the master data must be ready by then. The reference
    // handed out stays valid afterwards.
    static const auto all = [] {
        RefList<ViewModeRow> rows;
        for (const auto& member : Master::Get().members)
            for (const auto& row : memberViews()) {
                // The row is copied before its numbers change, so the next member starts again
                // from the original "no".
                ViewModeRow& hers = *rows.AddNew() = *row;
                hers.id = member->id;
                hers.no += member->id * kNumbersPerMember;
            }
        rows.Append(roomItems());
        return rows;
    }();
    return all;
}

const ViewModeRow& FindViewMode(int no) { return RowOf("room_items", ViewModes(), no, &ViewModeRow::no); }

List<int> OwnedRoomItems(const Player& player) {
    List<int> owned = kEmptyList;
    for (const auto& row : ViewModes())
        if (row->starter || player.roomItems.contains(row->no)) owned.push_back(row->no);
    return owned;
}

}  // namespace sandbox
