#pragma once

#include <litehtml/litehtml.h>

#include <optional>
#include <string>

#include "engine/core/work_limit.h"

/// Private to the web page. Neither litehtml nor its parser sets any limit, and a few bytes can send them into endless
/// recursion, loops or allocation. So a page is checked as the parser reads it, and then all work on it is metered.
/// Everything here throws `LoadError`.
namespace engine::web {

/// Gives the markup to hand to litehtml, once its tree has been found modest.
std::string CheckedMarkup(std::string_view html);
/// For a sheet that has arrived apart from the page.
void CheckStyleSheet(std::string_view css);

/// The processor time and the memory that one pass over a page (building it, laying it out) may take.
class Meter {
public:
    /// Meters while it lives.
    class Pass {
    public:
        explicit Pass(Meter& meter);
        Pass(const Pass&) = delete;
        ~Pass() { meter_.pass_.reset(); }

    private:
        Meter& meter_;
    };

    void Tick();

private:
    unsigned ticks_ = 0;
    std::optional<WorkLimit> pass_, untilWeighing_;
    std::size_t heapAtStart_ = 0;
};

/// The element that litehtml would make for that tag, but reporting to `meter`, which must outlive it.
litehtml::element::ptr MakeElement(std::string_view tag, const litehtml::document::ptr& document, Meter& meter);

}  // namespace engine::web
