#include "data/diorama_argments.h"

#include "data/game_data.h"
#include "data/resettable.h"

DEFINE_RESETTABLE(DioramaArgments::Mode);
DEFINE_RESETTABLE(DioramaArgments::ProductId);
DEFINE_RESETTABLE(DioramaArgments::InvitationId);
DEFINE_RESETTABLE(DioramaArgments::SlotNo);
DEFINE_RESETTABLE(DioramaArgments::OpensBackup);
DEFINE_RESETTABLE(DioramaArgments::DioramaData);
DEFINE_RESETTABLE(DioramaArgments::Iine);
DEFINE_RESETTABLE(DioramaArgments::UploadNum);

void DioramaArgments::InitEdit(int slotNo, int uploadNum, bool opensBackup) {
    Mode = Diorama::ViewerMode::Edit;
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
    DioramaData = std::move(dioramaData);
    Iine = iine;
}
