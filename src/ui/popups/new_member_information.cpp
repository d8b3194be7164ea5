#include "ui/popups/new_member_information.h"

#include "app/asset_pack_resources.h"
#include "ui/popups/base_dialog.h"

namespace orsol::battle {

ENGINE_COMPONENT(NewMemberInformation);

void NewMemberInformation::Bind(Fields& f) {
    f("icon", icon_);
    f("memberName", name_);
    f.Handler("Hide", this, &NewMemberInformation::Hide);
}

void NewMemberInformation::Show(int iconId, std::string name, Action closed) {
    AssetPackResources::GetCharaIconL(iconId, icon_);
    name_->text = std::move(name);
    closed_ = std::move(closed);
    SetActive(true);
    // A popup before it leaves its dimming up for a moment, which would darken the panel.
    Orsol::UI::BaseDialog::GetDialogRoot()->Get<Orsol::UI::DialogRoot>()->LightUp();
}

void NewMemberInformation::Hide() {
    // First, so that the callback may show the next member.
    SetActive(false);
    std::exchange(closed_, nullptr)();
}

}  // namespace orsol::battle
