/*
 * Shows the picture of a catalogue entry, chosen by its type, with a lock mark when it stands for
 * a locked item.
 */
#include "screens/room/editor/object_icon.h"

#include "app/asset_pack_resources.h"
#include "ui/costume/icons.h"

ENGINE_COMPONENT(ObjectIcon);

void ObjectIcon::Bind(Fields& f) {
    f("iconImage", iconImage_);
    f("lockMark", lockMark_);
    f.Handler("OnTap", this, &ObjectIcon::OnTap);
}

void ObjectIcon::SetData(Diorama::Stare stares, Diorama::Item cd) {
    using enum StaresListType;
    ControllerData = std::move(cd);
    // Sets the lock mark at once, not only at the next update.
    OnUpdate();
    // The lists call this again on each refresh, so the picture is fetched only when the entry
    // differs from the last one.
    if (std::exchange(Stares, stares) == stares) return;
    const auto type = Diorama::TypeOf(stares);
    if (type == Chara)
        AssetPackResources::GetCharaIcon(stares->iconId, false, iconImage_);
    else if (type == Bg || type == Unique || type == Object)
        AssetPackResources::GetItemIcon(stares->iconId, iconImage_);
    else
        PictureSlot::Clear(iconImage_);
}

void Diorama::SetSelectedMark(const Handle<Node>& mark, Node& slot) {
    PlaceCursor(mark, slot);
    mark->SetAsFirstSibling();
    mark->SetActive(true);
}
