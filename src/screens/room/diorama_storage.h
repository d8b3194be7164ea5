#pragma once

#include "screens/room/diorama_slot_panel.h"

namespace Diorama {

/// The list of the player's room slots, and the way from it into the editor.
class DioramaStorage : public Component {
public:
    /// Builds the list, up to the first slot that is locked. Later calls do nothing.
    void Init(Ref<OrsolResponse::DioramaTop> topResponse);
    /// Shows that slot as the store holds it now.
    void ResetPlate(int slot);

    void Bind(Fields& f) override { f("listParent", listParent_); }

private:
    void SelectPlate(Handle<DioramaSlotPanel> panel);
    void OpenEditor(int slot) const;
    Routine NewDataDownload(int slot);

    Handle<Node> listParent_;
    Ref<OrsolResponse::DioramaTop> topResponse_;
    std::vector<Handle<DioramaSlotPanel>> panels_;
};

}  // namespace Diorama
