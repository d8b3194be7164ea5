/*
 * Limits the work and memory that one page can demand of gumbo and litehtml, and throws
 * `LoadError` when a limit is passed. `CheckedMarkup` comes first: it parses the page once with
 * gumbo, under a cap on memory and time, checks the tree and its style sheets, and returns the
 * markup. While litehtml works, the elements from `MakeElement` report to a shared `Meter`, which
 * counts only during a `Pass`. Once styles are known, the root element's `init` has `BoxCheck`
 * judge tables and nested boxes.
 */
#include "engine/ui/web_limits.h"

#include <gumbo.h>
#include <litehtml/el_anchor.h>
#include <litehtml/el_base.h>
#include <litehtml/el_body.h>
#include <litehtml/el_break.h>
#include <litehtml/el_div.h>
#include <litehtml/el_font.h>
#include <litehtml/el_image.h>
#include <litehtml/el_link.h>
#include <litehtml/el_para.h>
#include <litehtml/el_table.h>
#include <litehtml/el_td.h>
#include <litehtml/el_title.h>
#include <litehtml/el_tr.h>
#include <malloc.h>

#include <memory_resource>
#include <span>
#include <utility>

#include "engine/core/error.h"
#include "engine/core/text.h"

namespace engine::web {
namespace {

namespace lh = litehtml;

constexpr std::size_t kLargestPage = 256 << 10, kLargestSheet = 64 << 10, kLongestRule = 4 << 10,
                      kLongestAttribute = 4 << 10;
// The first caps the sum of all requests in one parse, the second the growth of the heap during
// one pass.
constexpr std::size_t kMostParserBytes = 32 << 20, kMostPassBytes = 128 << 20;
constexpr double kMostParserSeconds = 0.1, kMostPassSeconds = 0.7, kSecondsPerWeighing = 0.02;
constexpr int kDeepestElement = 128, kMostElements = 20'000, kMostAtRules = 128;
constexpr long kWidestSpan = 1000, kMostTableCells = 100'000, kLargestListNumber = 100'000;
/// litehtml lays out a box that shrinks to its content twice, so each one inside another doubles the work.
constexpr int kMostNestedShrinkingBoxes = 12;

void Require(bool condition, const char* problem) {
    if (!condition) throw LoadError(problem);
}

std::size_t HeapInUse() {
    // glibc counts large blocks that it maps separately in `hblkhd`; without them big allocations
    // would go unseen. The sum is for the whole process, so only differences of it say something
    // about a page.
    const auto heap = mallinfo2();
    return heap.uordblks + heap.hblkhd;
}

/// The parser aborts on some misplaced foreign content and templates. litehtml shows none of them, so they are
/// renamed to elements that it does not know.
std::string WithoutForeignContent(std::string_view html) {
    // Only the comparison uses lower case, and the output copies the original: `<SVG>` becomes
    // `<x-SVG>` and `</svg>` becomes `</x-svg>`. Both strings share one index, so lowering must
    // keep the length in bytes.
    const std::string lower = ToLower(html);
    std::string plain;
    for (std::size_t i = 0; i < html.size(); ++i) {
        const std::string_view before(lower.data(), i), rest = std::string_view(lower).substr(i);
        if (before.ends_with('<') || before.ends_with("</"))
            for (const auto* name : {"svg", "math", "template", "isindex"})
                if (rest.starts_with(name)) plain += "x-";
        plain += html[i];
    }
    return plain;
}

/// Holds all that the parser allocates, so that it can be left at any point by an exception.
struct ParserArena {
    // gumbo's allocator callback. `used` only grows, since nothing is given back before the arena
    // goes, so memory that the parser has dropped still counts. The clock is looked at once in 256
    // calls.
    static void* Allocate(void* self, std::size_t size) {
        auto& arena = *static_cast<ParserArena*>(self);
        Require((arena.used += size) <= kMostParserBytes, "it is too large");
        if (++arena.calls % 256 == 0) Require(!arena.time.IsOver(), "it is too intricate");
        // Without an alignment argument the memory suits any fundamental type, as that of `malloc`
        // does.
        return arena.memory.allocate(std::max<std::size_t>(size, 1));
    }

    std::pmr::monotonic_buffer_resource memory;
    std::size_t used = 0, calls = 0;
    WorkLimit time{kMostParserSeconds};
};

// gumbo stores its lists as untyped pointers. `T` must be what the list really holds, and the view
// lasts no longer than the parse tree.
template <class T>
std::span<T* const> Entries(const GumboVector& vector) {
    return {reinterpret_cast<T* const*>(vector.data), vector.length};
}

void CheckAttribute(std::string_view name, const char* value) {
    Require(std::string_view(value).size() <= kLongestAttribute, "an attribute is too long");
    // Reads leading digits, so "12px" is 12. Text without a number gives 0, which passes, and a
    // number too big for `long` becomes its largest value, which fails the ranges below.
    const long number = std::strtol(value, nullptr, 10);
    if (name == "colspan" || name == "rowspan") Require(number >= 0 && number <= kWidestSpan, "a table is too wide");
    if (name == "start" || name == "list_index")
        Require(number >= -kLargestListNumber && number <= kLargestListNumber, "a list is too long");
}

struct TreeCheck {
    void Visit(const GumboNode& node, int depth) {
        if (node.type != GUMBO_NODE_ELEMENT) return;
        // Tested before going down to the children, so it also bounds this function's own
        // recursion.
        Require(depth <= kDeepestElement, "it nests too deeply");
        Require(++elements <= kMostElements, "it has too many elements");
        for (const auto* attribute : Entries<GumboAttribute>(node.v.element.attributes))
            CheckAttribute(attribute->name, attribute->value);
        for (const auto* child : Entries<GumboNode>(node.v.element.children)) {
            // Style sheets inside the page get their check here, as the walk reaches their text.
            if (node.v.element.tag == GUMBO_TAG_STYLE && child->type == GUMBO_NODE_TEXT)
                CheckStyleSheet(child->v.text.text);
            Visit(*child, depth + 1);
        }
    }

    int elements = 0;
};

/// Runs once the styles are known, for they can make any element a cell or a shrinking box.
struct BoxCheck {
    // `shrinking` is passed by value and so counts along one path from the root, not among
    // siblings. At the limit of 12 the innermost content may be laid out 2^12 = 4096 times; a
    // thirteenth box throws.
    void Visit(const lh::element& element, int shrinking) {
        const auto display = element.get_display();
        // Adds at most 1 for an element, even if it is, say, both floating and an inline block.
        // Positions above relative are the absolute and fixed ones.
        shrinking += display == lh::display_table_cell || display == lh::display_inline_block ||
                     element.get_float() != lh::float_none ||
                     element.get_element_position() > lh::element_position_relative;
        Require(shrinking <= kMostNestedShrinkingBoxes, "its boxes nest too deeply");

        const bool isTable = display == lh::display_table || display == lh::display_inline_table;
        // A table starts with an empty grid and puts the outer one back at the end, so that a
        // table inside a cell does not disturb the row around it.
        const Grid outer = isTable ? std::exchange(grid, {}) : Grid();
        // A row starts with the columns that may hang down into it. After a cell with colspan 3
        // and rowspan 2, a second row of two plain cells reaches 3 + 2 = 5 columns, and the table
        // counts 2 * 5 = 10 cells.
        if (display == lh::display_table_row) grid = {grid.rows + 1, grid.widest, grid.hanging, grid.hanging};
        if (display == lh::display_table_cell) {
            // A span of 0 or without a number counts as one column.
            const long columns = std::max(std::atol(element.get_attr("colspan", "1")), 1L);
            // Never taken back when the span ends, so the estimate of the width errs upward.
            if (std::atol(element.get_attr("rowspan", "1")) > 1) grid.hanging += columns;
            grid.widest = std::max(grid.widest, grid.columns += columns);
        }
        for (int i = 0; i < static_cast<int>(element.get_children_count()); ++i)
            Visit(*element.get_child(i), shrinking);
        if (!isTable) return;
        // Summed over all tables of the page: a single one of 100 rows and 1000 columns just
        // passes.
        Require((cells += grid.rows * grid.widest) <= kMostTableCells, "its tables are too large");
        grid = outer;
    }

    /// `hanging` counts the columns that cells of earlier rows may still cover.
    struct Grid {
        long rows = 0, widest = 0, hanging = 0, columns = 0;
    } grid;
    long cells = 0;
};

/// Every loop of litehtml's that a page can prolong passes through one of these.
template <class Element>
class Metered : public Element {
public:
    Metered(const lh::document::ptr& document, Meter& meter) : Element(document), meter_(meter) {}

    using Element::select;
    int select(const lh::css_element_selector& selector, bool applyPseudo) override {
        // Counted before the work is passed on, so a limit that is reached throws from here and
        // leaves litehtml in the middle of its pass.
        meter_.Tick();
        return Element::select(selector, applyPseudo);
    }
    const char* get_style_property(const char* name, bool inherited, const char* fallback) const override {
        meter_.Tick();
        return Element::get_style_property(name, inherited, fallback);
    }
    int render(int x, int y, int maxWidth, bool secondPass) override {
        meter_.Tick();
        return Element::render(x, y, maxWidth, secondPass);
    }
    int place_element(const lh::element::ptr& element, int maxWidth) override {
        meter_.Tick();
        return Element::place_element(element, maxWidth);
    }
    /// litehtml looks for the table around a row or a cell, also where there is nothing around it.
    void parse_styles(bool again) override {
        Element::parse_styles(again);
        // An element without a parent becomes a block, so that search is not started from it; a
        // hidden one stays hidden.
        if (!this->have_parent() && this->m_display != lh::display_none) this->m_display = lh::display_block;
    }
    /// This is where the tables' grids are made.
    void init() override {
        // Only the root starts the check, which covers the whole tree in one walk. It must come
        // before `Element::init`, or the grids would be built before their size is judged.
        if (!this->have_parent()) BoxCheck().Visit(*this, 0);
        Element::init();
    }

private:
    // Not owned: the meter must outlive the elements.
    Meter& meter_;
};

}  // namespace

std::string CheckedMarkup(std::string_view html) {
    Require(html.size() <= kLargestPage, "it is too large");
    // The renamed copy is what gets parsed and returned, so litehtml has to be given the result
    // and not the original page.
    std::string markup = WithoutForeignContent(html);
    ParserArena arena;
    GumboOptions options = kGumboDefaultOptions;
    options.allocator = ParserArena::Allocate;
    // Does nothing, for the arena frees all at once when this function is left, by return or by
    // exception. The tree lives in it, so no pointer into the tree may be kept.
    options.deallocator = [](void*, void*) {};
    options.userdata = &arena;
    // litehtml reads up to the first zero.
    const auto* tree =
        gumbo_parse_with_options(&options, markup.c_str(), std::char_traits<char>::length(markup.c_str()));
    TreeCheck().Visit(*tree->root, 0);
    return markup;
}

void CheckStyleSheet(std::string_view css) {
    Require(css.size() <= kLargestSheet, "a style sheet is too large");
    // Taken out as litehtml does it, which never gets to the end of a comment that is left open.
    std::string rules(css);
    for (std::size_t start; (start = rules.find("/*")) != rules.npos;) {
        const std::size_t end = rules.find("*/", start + 2);
        Require(end != rules.npos, "a style sheet ends inside a comment");
        rules.erase(start, end + 2 - start);
    }
    // Blocks and selectors are parsed by recursion, before there is an element to meter.
    Require(std::ranges::count(rules, '@') <= kMostAtRules, "a style sheet has too many @ rules");
    // A piece runs from one brace to the next, so it holds the declarations of one rule together
    // with the selector of the following one.
    for (const auto& rule : Split(rules, "{")) Require(rule.size() <= kLongestRule, "a style rule is too long");
}

// Starts the clock and notes the heap, so time and growth are measured from here and not from the
// loading of the page.
Meter::Pass::Pass(Meter& meter) : meter_(meter) {
    meter.pass_.emplace(kMostPassSeconds);
    meter.untilWeighing_.emplace(kSecondsPerWeighing);
    meter.heapAtStart_ = HeapInUse();
}

// Kept cheap because it runs in litehtml's inner loops: mostly it just counts. Every 256th call
// looks at the clock, and the heap is weighed only if 0.02 seconds have gone by since the last
// time.
void Meter::Tick() {
    constexpr unsigned kTicksPerLook = 256;
    // Outside a pass nothing is limited, and the count stands still.
    if (!pass_ || ++ticks_ % kTicksPerLook != 0) return;
    Require(!pass_->IsOver(), "it takes too long");
    if (!untilWeighing_->IsOver()) return;
    untilWeighing_.emplace(kSecondsPerWeighing);
    Require(HeapInUse() < heapAtStart_ + kMostPassBytes, "it takes too much memory");
}

lh::element::ptr MakeElement(std::string_view tag, const lh::document::ptr& document, Meter& meter) {
    if (tag == "a") return std::make_shared<Metered<lh::el_anchor>>(document, meter);
    if (tag == "body") return std::make_shared<Metered<lh::el_body>>(document, meter);
    if (tag == "div") return std::make_shared<Metered<lh::el_div>>(document, meter);
    if (tag == "font") return std::make_shared<Metered<lh::el_font>>(document, meter);
    if (tag == "img") return std::make_shared<Metered<lh::el_image>>(document, meter);
    if (tag == "p") return std::make_shared<Metered<lh::el_para>>(document, meter);
    if (tag == "table") return std::make_shared<Metered<lh::el_table>>(document, meter);
    if (tag == "td" || tag == "th") return std::make_shared<Metered<lh::el_td>>(document, meter);
    if (tag == "tr") return std::make_shared<Metered<lh::el_tr>>(document, meter);
    if (tag == "br") return std::make_shared<Metered<lh::el_break>>(document, meter);
    if (tag == "base") return std::make_shared<Metered<lh::el_base>>(document, meter);
    if (tag == "link") return std::make_shared<Metered<lh::el_link>>(document, meter);
    if (tag == "title") return std::make_shared<Metered<lh::el_title>>(document, meter);
    // These two have no styles and no boxes.
    if (tag == "style" || tag == "script") return nullptr;
    // Unknown tags are metered too, among them the `x-` names that `WithoutForeignContent` makes.
    return std::make_shared<Metered<lh::html_tag>>(document, meter);
}

}  // namespace engine::web
