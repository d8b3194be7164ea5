/*
 * Looks a costume up in a local cache, asks the server only on a miss, and opens the status popup
 * from the cached records.
 */
#include "ui/costume/max_param_costumes.h"

#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "ui/costume/costume_specs_window.h"

Routine MaxParamCostumes::GetMaxParamCostume(int costumeId, int charaId) {
    if (!recommendCostumeData_.contains(costumeId)) {
        const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetMaxParamCostume(costumeId, done); });
        // Nothing is cached on failure, so the next call asks again.
        if (!reply) co_return;
        for (const auto& costume : reply->maxParamCostumes) recommendCostumeData_.emplace(costume->costumeId, costume);
        // emplace keeps a member already held from an earlier reply.
        for (const auto& member : reply->userCharaList) recommendCostumeCharaData_.emplace(member->charaId, member);
    }
    const auto costume = recommendCostumeData_.find(costumeId);
    // The reply need not contain the costume that was asked for.
    if (costume == recommendCostumeData_.end()) co_return;
    // A missing member is passed on as null, which the window accepts.
    const auto member = recommendCostumeCharaData_.contains(charaId) ? recommendCostumeCharaData_.at(charaId) : nullptr;
    CostumeSpecsWindow::CreateSingleMaxStatusWindow(member, costume->second)->Show();
}
