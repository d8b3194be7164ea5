/*
 * Stores what the room scene is to show in statics that the back stack can note and put back. Each
 * function writes the fields of its own mode and leaves those of the other as they were, so
 * readers must check the mode first.
 */
#include "data/diorama_argments.h"

#include "data/game_data.h"
#include "data/hand_over.h"

DEFINE_HAND_OVER(DioramaArgments::Mode);
DEFINE_HAND_OVER(DioramaArgments::ProductId);
DEFINE_HAND_OVER(DioramaArgments::InvitationId);
DEFINE_HAND_OVER(DioramaArgments::SlotNo);
DEFINE_HAND_OVER(DioramaArgments::OpensBackup);
// Starts as a reference to empty bytes, not a null one.
DEFINE_HAND_OVER(DioramaArgments::DioramaData, MakeRef<const Bytes>());
DEFINE_HAND_OVER(DioramaArgments::Iine);
DEFINE_HAND_OVER(DioramaArgments::UploadNum);

void DioramaArgments::InitEdit(int slotNo, int uploadNum, bool opensBackup) {
    Mode = Diorama::ViewerMode::Edit;
    // An edited room belongs to the player, so the owner is taken from the session.
    InvitationId = GameData::userData->invitationId;
    SlotNo = slotNo;
    OpensBackup = opensBackup;
    UploadNum = uploadNum;
    Iine = 0;
}

void DioramaArgments::InitView(int productId, std::string invitationId, Bytes dioramaData, int iine) {
    Mode = Diorama::ViewerMode::View;
    ProductId = productId;
    InvitationId = std::move(invitationId);
    DioramaData = MakeRef<const Bytes>(std::move(dioramaData));
    Iine = iine;
}
