/*
 * Holds the tables that lead from a request path to its handler. Constructors of `Endpoint` and
 * `Page` objects fill them, and a path registered twice throws. Endpoints match exactly, while
 * pages can also serve all paths below a folder.
 */
#include "sandbox/server/endpoint.h"

namespace sandbox {
namespace {

// The keys are views and the values plain pointers, so an `Endpoint` and its path text must live
// as long as the table is used.
std::map<std::string_view, const Endpoint*>& Endpoints() {
    static std::map<std::string_view, const Endpoint*> endpoints;
    return endpoints;
}

std::map<std::string, Page::Handler>& Pages() {
    static std::map<std::string, Page::Handler> pages;
    return pages;
}

}  // namespace

bool FitsLine(std::string_view name, int longest) {
    // As wide as several letters, unlike anything else.
    constexpr std::string_view kWideDashes[] = {"\u2E3A", "\u2E3B"};
    return !name.empty() && engine::CharacterCount(name) <= longest && name == engine::WithoutControls(name) &&
           std::ranges::none_of(kWideDashes, [&](auto dash) { return engine::Contains(name, dash); });
}

Endpoint::Endpoint(std::string_view path, void (*handler)(Call&), Needs needed, Repeats repeated)
    : handle(handler), needs(needed), repeats(repeated) {
    if (!Endpoints().emplace(path, this).second) throw engine::UsageError(Format("{0} has two handlers", path));
}

const Endpoint* Endpoint::Find(std::string_view path) {
    const auto found = Endpoints().find(path);
    return found == Endpoints().end() ? nullptr : found->second;
}

Page::Page(std::string_view path, Handler handler) {
    if (!Pages().emplace(path, handler).second) throw engine::UsageError(Format("{0} has two handlers", path));
}

Page::Handler Page::Find(std::string_view path) {
    // The map is sorted and the first match wins, so "/a/" comes before "/a/b" and hides it.
    for (const auto& [served, handler] : Pages())
        if (served.ends_with('/') ? path.starts_with(served) : path == served) return handler;
    return nullptr;
}

}  // namespace sandbox
