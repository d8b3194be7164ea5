/*
 * Remembers the slot of each connected port and empties them all on an engine reset.
 */
#include "kp/port.h"

#include "engine/engine.h"

namespace Kp {
namespace {

std::set<std::shared_ptr<void>*> connectedPorts;

const engine::OnReset disconnectPorts{[] {
    // The set is emptied first, so a destructor that connects a port cannot change the set being
    // walked.
    for (auto* slot : std::exchange(connectedPorts, {})) slot->reset();
}};

}  // namespace

void detail::ClearOnReset(std::shared_ptr<void>& slot) { connectedPorts.insert(&slot); }

}  // namespace Kp
