#pragma once

#include "data/records/item.h"
#include "data/records/member.h"
#include "data/room_file.h"
#include "stage/controller/chara_controller.h"

namespace Diorama {

using orsol::controller::BaseCharaController;
using orsol::controller::BaseController;
using orsol::controller::CharaController;

/// An entry of the room's catalogue.
using Stare = Ref<OrsolResponse::Stares>;
inline StaresListType TypeOf(const Stare& stare) { return static_cast<StaresListType>(stare->type); }

/// A member's chosen entries; either may be absent.
struct StareOptions {
    Stare face, pose;
};

/// Ties a placed object of the stage to its catalogue entry.
class ControllerData {
public:
    /// A member's outfits; empty in a visited room.
    RefList<OrsolResponse::MemberModelCostume> ModelCostumeList = kEmptyList;
    Handle<orsol::controller::BaseController> BaseController;
    Stare Stares;
    /// As at the load.
    StareOptions StaresOption;
    /// 0 for none.
    int FacialNo = 0, MotionNo = 0;
    /// Where drags have taken it, before the rounding to the grid.
    Vec3 Pos{0};
    Vec3 Euler{0};
    /// Touches do not select it.
    bool Lock = false;
    /// A background that shows a picture of the player's own, which no file keeps.
    bool HasOwnPicture = false;

    static dvn::Type StaresListTypeToDvnType(StaresListType type);

    /// Makes a freshly loaded object what the record says.
    Routine InitData(Handle<orsol::controller::BaseController> bc, Stare stare, StareOptions staresOption,
                     StageData save);
    /// The record that brings it back as it is now.
    StageData Save() const;

    /// These start the entry's room script on a member, and note the choice.
    Ref<dvn::DvnMain> StartFace(const Stare& face);
    Ref<dvn::DvnMain> StartPose(const Stare& pose);
    /// Until such a script has ended, `Save` gives what she did before.
    bool IsChanging() const;

    /// Empty for other kinds of object.
    Handle<BaseCharaController> Model() const { return BaseController.As<BaseCharaController>(); }
    Handle<CharaController> Member() const { return BaseController.As<CharaController>(); }
    /// 0 for anything but a member.
    int CostumeId() const;

private:
    Ref<dvn::DvnMain> faceScript_, poseScript_;
};

using Item = Ref<ControllerData>;

/// A snapshot of how one object stands, to put it back later.
class DioramaControllerData {
public:
    Handle<orsol::controller::BaseController> BaseController;
    Vec3 Pos{0};
    Quat Rotation{1, 0, 0, 0};
    Vec3 Scale{1};
    RefList<OrsolResponse::MemberModelCostume> ModelCostumeList;
    RefList<OrsolResponse::Stares> Stares;
    Ref<OrsolResponse::UserChara> Chara;
    int EquippedCostumeId = 0;

    void Save();
    void Load();

private:
    bool headLook_ = false;
    std::array<bool, 2> holds_{};
    std::array<Vec3, 2> holdPos_{Vec3(0), Vec3(0)};
    Ref<dvn::SubBase::Motion> motion_;
    Ref<dvn::SubChara::Facial> facial_;
};

}  // namespace Diorama
