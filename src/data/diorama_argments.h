#pragma once

#include "data/room_file.h"

/// What the room scene opens with. Whoever pushes it then calls one of the two functions.
struct DioramaArgments {
    static Diorama::ViewerMode Mode;
    /// The posted room.
    static int ProductId;
    /// The owner's; for a posted room it may be empty.
    static std::string InvitationId;
    static int SlotNo;
    /// The slot's room opens as the automatic backup has it.
    static bool OpensBackup;
    /// The posted room's file. Shared, for the back stack notes it with every scene that is left.
    static Ref<const Bytes> DioramaData;
    static int Iine;
    /// Posts left today.
    static int UploadNum;

    /// One of the player's own slots.
    static void InitEdit(int slotNo, int uploadNum, bool opensBackup = false);
    static void InitView(int productId, std::string invitationId, Bytes dioramaData, int iine);
};
