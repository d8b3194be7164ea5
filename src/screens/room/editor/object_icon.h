#pragma once

#include "engine/ui/ui.h"
#include "screens/room/editor/controller_data.h"

/// The icon of a catalogue entry, or of a placed item with its lock.
class ObjectIcon : public Component {
public:
    static Ref<engine::Template> LoadTemplate() {
        return engine::BuiltIn().Load<engine::Template>("Prefabs/UI/Icon/ObjectIcon");
    }

    Callback<Handle<ObjectIcon>> onTapped;
    Diorama::Stare Stares;
    Diorama::Item ControllerData;

    void SetData(Diorama::Stare stares, Diorama::Item cd = nullptr);
    void Bind(Fields& f) override;

private:
    void OnUpdate() override { lockMark_->SetActive(ControllerData && ControllerData->Lock); }
    void OnTap() { onTapped(this); }

    Handle<Image> iconImage_;
    Handle<Node> lockMark_;
};

namespace Diorama {

/// Moves a list's one frame onto a slot, beneath what that shows.
void SetSelectedMark(const Handle<Node>& mark, Node& slot);

}  // namespace Diorama
