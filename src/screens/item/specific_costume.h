/*
 * Declares a scene that shows event costumes as a paged list of plates, filled when the scene
 * starts.
 */
#pragma once

#include "data/records/event.h"
#include "ui/costume/costume_icon.h"
#include "ui/widgets/paged_list.h"

// Shows one costume with its bonus rate, if it has one. SetData writes through the handles that
// Bind connects, so Bind has to come first.
class SpecificCostumePlate : public Component {
public:
    void SetData(const Ref<OrsolResponse::EventCostume>& costume);

    void Bind(Fields& f) override;

private:
    Handle<CostumeIconA> costumeIcon_;
    Handle<Text> characterName_, costumeName_, specificType_, specificRate_;
};

/// The scene SPECIFICCOSTUME: the costumes of `SpecificCostumeArgments`, which earn an event's bonus.
class SpecificCostume : public Component {
public:
    void Bind(Fields& f) override { f("costumes", costumes_); }

protected:
    void OnStart() override;

private:
    Handle<PagedList> costumes_;
};
