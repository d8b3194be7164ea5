/*
 * Turns HTML into quads by serving as the host that litehtml calls for fonts, text widths,
 * pictures, style sheets and painting. Building a page parses it and tries one layout; Arrange
 * then lays it out for the real view, and Paint draws it through the callbacks, which append to
 * the caller's list. Pictures and sheets arrive in later frames: a picture marks the layout stale,
 * a sheet has the whole page parsed again, and the next Arrange picks up both. So Arrange must run
 * before Paint and before Start is read. A page that costs too much to lay out or paint gives way
 * to a built-in notice.
 */
#include "engine/ui/web_page.h"

#include <litehtml/litehtml.h>
#include <litehtml/url.h>

#include "engine/core/log.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"
#include "engine/platform/url.h"
#include "engine/render/texture.h"
#include "engine/ui/atlas.h"
#include "engine/ui/font.h"
#include "engine/ui/text_layout.h"
#include "engine/ui/web_limits.h"

namespace engine {
namespace {

namespace lh = litehtml;

constexpr std::size_t kLargestDownload = std::size_t{16} << 20;
constexpr std::size_t kMostPictures = 128, kMostSheets = 8;
// For the pictures of a page together: 16 << 20 is 16,777,216 pixels, which a single picture of
// 4096 by 4096 uses up.
constexpr std::int64_t kMostPixels = 16 << 20;
constexpr int kDefaultFontSize = 20;
constexpr int kBoldWeight = 600;
// Stands in for the view's width in the layout that Parse tries before the first Arrange has told
// the real one.
constexpr int kTrialWidth = 1000;
/// What one view of a page may paint, in square units. Boxes can be piled up without limit, and every glyph of a pile
/// would be rasterised and every layer blended.
constexpr float kMostGlyphArea = 4'000'000, kMostFilledArea = 24'000'000;

// Shared by the pages rather than kept in each, so that a page which replaces another cannot show
// the number its forerunner had. The first number given out is 1, which leaves 0 for a page not
// yet arranged.
std::uint64_t lastVersion = 0;

bool IsFileUrl(const std::string& url) { return ToLower(url).starts_with("file://"); }

// A file that is absent and one that cannot be read both end as a reason that is not empty. The
// last call to `done` stands outside the try, so that an error thrown by the receiver is not taken
// for a failed read.
void ReadFileUrl(const std::string& url, const Callback<const Bytes&, const std::string&>& done) {
    std::optional<Bytes> bytes;
    try {
        bytes = ReadFile(PercentDecode(lh::url(url).path()));
    } catch (const FileError& error) {
        return done("", error.what());
    }
    done(bytes.value_or(""), bytes ? "" : "no such file");
}

Color ToColor(lh::web_color c) { return Color::FromBytes(c.red, c.green, c.blue, c.alpha); }

// Takes text from the leaves alone, in document order, so that no words are gathered twice through
// their parents. A hidden element cuts off its whole subtree.
void AppendWords(const lh::element::ptr& element, std::string& text) {
    if (element->get_display() == lh::display_none) return;
    const int count = static_cast<int>(element->get_children_count());
    if (count == 0 && !element->is_comment()) element->get_text(text);
    for (int i = 0; i < count; ++i) AppendWords(element->get_child(i), text);
}

/// Where the element with that id begins; `reached` tells that it has been found. Some have no box, such as an empty
/// anchor or a table's row: they begin where the next thing does, or on the last line of the block that they end.
std::optional<int> TopOf(const lh::element::ptr& element, std::string_view id, bool& reached) {
    // Stays true once set, through the rest of the walk, so the next element with a box can answer
    // for one that has none. An element without an id reads as "", so an empty `id` would match
    // the first element visited; callers must rule it out.
    reached |= id == element->get_attr("id", "");
    const bool hasBox = !element->skip() && !element->get_position().empty();
    // The placement is that of the content, so padding and border are taken off to reach the outer
    // edge: content at 310 with 8 of padding and 2 of border begins at 300.
    if (reached && hasBox) return element->get_placement().y - element->padding_top() - element->border_top();
    for (int i = 0, count = static_cast<int>(element->get_children_count()); i < count; ++i)
        if (const auto top = TopOf(element->get_child(i), id, reached)) return top;
    // Here the id lies inside this element, but nothing with a box followed it there. The answer
    // is the block's last line, though never above its top: a box from 100 to 300 with lines of 24
    // gives 276, while one from 100 to 110 gives 100.
    if (!reached || !hasBox) return std::nullopt;
    const lh::position box = element->get_placement();
    return std::max(box.y, box.bottom() - element->line_height());
}

}  // namespace

std::string ResolveUrl(const std::string& base, const std::string& reference) {
    const lh::url target(Replace(Trim(reference), " ", "%20"));
    if (target.has_scheme() || base.empty()) return target.string();
    const lh::url from(base);
    const lh::url to = lh::resolve(from, target);
    const auto path = (std::filesystem::path("/") / to.path()).lexically_normal();
    return from.scheme() + "://" + to.authority() + path.string() + (to.has_query() ? "?" + to.query() : "") +
           (to.has_fragment() ? "#" + to.fragment() : "");
}

// Schemes are compared without regard to case. Any other scheme gives false, which is how the view
// tells a message such as "game:close" from a page to load.
bool MayLoad(const std::string& from, const std::string& url) {
    const std::string lower = ToLower(url);
    return lower.starts_with("http://") || lower.starts_with("https://") || (IsFileUrl(url) && IsFileUrl(from));
}

// Both ways pass on the caller's owner, so that renewing the scope behind `done` also drops a
// fetch under way.
void FetchUrl(const std::string& url, Callback<const Bytes&, const std::string&> done) {
    const Owner owner = done.GetOwner();
    if (IsFileUrl(url)) {
        // Put off although the file could be read at once, so that `done` does not run inside the
        // caller, just as with the network.
        After(0, {owner, [url, done] { ReadFileUrl(url, done); }});
        return;
    }
    Http::Send({.url = url, .maxResponseBytes = kLargestDownload},
               {owner, [done](const HttpResponse& response) { done(response.body, response.error); }});
}

/// What litehtml measures, loads and paints through.
class WebPage::Container final : public lh::document_container {
public:
    // `base_` copies the member `url`, not the argument, which has been moved from by then. That
    // works because `url` is declared before it.
    Container(std::string html, std::string pageUrl) : url(std::move(pageUrl)), html_(std::move(html)), base_(url) {
        // Must come before Parse, which hands the context with these default styles to litehtml.
        context_.load_master_stylesheet(BuiltIn().Read("web/default.css").value().c_str());
        Parse();
    }
    virtual ~Container() = default;

    float Arrange(Vec2 view) {
        // The exchange stands first so that the new size is stored even when the page is stale
        // anyway. With the same size and nothing new, the call costs no layout, so callers may use
        // it freely to ask for the height.
        if (std::exchange(view_, view) != view || stale_) {
            try {
                Render();
            } catch (const LoadError& error) {
                ShowErrorPage(error);
            }
            version = ++lastVersion;
        }
        return static_cast<float>(document->height());
    }

    void Paint(Rect area, float scroll, std::vector<Quad>& quads) {
        // Remembers where this page's quads begin, so that a drawing broken off halfway can be
        // taken back without touching what the caller had added before.
        const std::size_t first = quads.size();
        quads_ = &quads;
        area_ = area;
        try {
            Draw(scroll);
        } catch (const LoadError& error) {
            quads.resize(first);
            ShowErrorPage(error);
            // Paint runs after the view has compared versions, so a new number is needed for it to
            // notice that the page was replaced.
            version = ++lastVersion;
            Draw(0);
        }
    }

    std::string Resolve(const char* reference, const char* base = nullptr) const {
        return ResolveUrl(base && *base ? base : base_, reference);
    }

    // The handle is the font's place in `fonts_` counted from one, so zero is never given out.
    // Fonts are not removed, so handles stay good when the page is parsed again.
    lh::uint_ptr create_font(const char*, int size, int weight, lh::font_style style, unsigned decoration,
                             lh::font_metrics* metrics) override {
        const float points = static_cast<float>(Clamp(size, 1, ui::kLargestFontSize));
        fonts_.push_back({{points, weight >= kBoldWeight, style == lh::fontStyleItalic}, decoration});
        metrics->height = RoundToInt(points * ui::kLineHeight);
        metrics->ascent = RoundToInt(points * ui::kBaseline);
        // Taken as the remainder, not rounded by itself, so that ascent and descent add up to the
        // height exactly.
        metrics->descent = metrics->height - metrics->ascent;
        metrics->x_height = size / 2;
        return fonts_.size();
    }

    int text_width(const char* text, lh::uint_ptr font) override {
        meter_.Tick();
        const ui::GlyphStyle& style = fonts_.at(font - 1).style;
        float width = 0;
        for (const char32_t c : ToUtf32(text)) width += AdvanceOf(c, style);
        // Rounded once for the whole text, so that errors do not pile up: three glyphs of 10.4
        // give 31, not 30.
        return RoundToInt(width);
    }

    // A word ends at a space or wherever a break is allowed between two characters, so text
    // written without spaces can still wrap. Each space is handed over by itself: "ab  cd" gives a
    // word, two spaces and a word. Control characters such as tabs and line ends count as spaces.
    void split_text(const char* text, const std::function<void(const char*)>& onWord,
                    const std::function<void(const char*)>& onSpace) override {
        std::u32string word;
        for (const char32_t c : ToUtf32(text)) {
            meter_.Tick();
            const bool space = c <= U' ';
            // The exchange empties `word` before the call, so the character in hand starts a new
            // one.
            if (!word.empty() && (space || MayBreakBetween(word.back(), c)))
                onWord(ToUtf8(std::exchange(word, {})).c_str());
            if (space)
                onSpace(ToUtf8({&c, 1}).c_str());
            else
                word += c;
        }
        if (!word.empty()) onWord(ToUtf8(word).c_str());
    }

    void draw_text(lh::uint_ptr, const char* text, lh::uint_ptr font, lh::web_color color,
                   const lh::position& at) override {
        const auto& [style, decoration] = fonts_.at(font - 1);
        const int baseline = RoundToInt(style.size * ui::kBaseline);
        // However small a glyph is, rasterising it takes time.
        const float side = std::max(style.size, 16.f);
        const std::size_t first = quads_->size();
        // litehtml counts down from the top, while quads count up. With the area's top at 500, a
        // text at 100 and a baseline of 16, the pen stands at 384.
        Vec2 pen(area_.x + at.x, area_.Max().y - at.y - baseline);
        for (const char32_t c : ToUtf32(text)) {
            // What lies beyond the right edge would be clipped away anyway, so it is neither
            // rasterised nor charged.
            if (pen.x > area_.Max().x) break;
            if (!IsInvisible(c)) {
                // Charged before the glyph is made, so that the one which breaks the limit is not
                // rasterised. At size 20 a view may hold 4,000,000 / 400 = 10,000 glyphs; at 16
                // and below, 15,625.
                Spend(glyphAreaLeft_, side * side);
                ui::AddGlyph(*quads_, c, style, pen, ToColor(color));
            }
            pen.x += AdvanceOf(c, style);
        }
        ui::ClipQuads(*quads_, first, clips_.back());
        if (decoration & lh::font_decoration_underline) Fill({at.x, at.y + baseline + 3, at.width, 1}, color);
        if (decoration & lh::font_decoration_linethrough) Fill({at.x, at.y + at.height / 2, at.width, 1}, color);
    }

    // Whatever kind of marker the list asks for, it is drawn as a dot in the marker's colour.
    void draw_list_marker(lh::uint_ptr, const lh::list_marker& marker) override {
        const ui::Region dot = ui::Atlas::Of(*Sprite::Named("circle"), 0.25f);
        Add(ui::MakeQuad(ToLocal(marker.pos), dot, ToColor(marker.color)), clips_.back());
    }

    void draw_background(lh::uint_ptr, const lh::background_paint& paint) override {
        // The root's colour fills the view, not the page's box, so that a page shorter than the
        // view leaves no bare strip. The extra unit makes up for a fraction lost in the
        // conversion.
        Fill(paint.is_root ? lh::position(0, 0, ToInt(area_.width) + 1, ToInt(area_.height) + 1) : paint.clip_box,
             paint.color);
        if (paint.image.empty()) return;
        // Null while the picture is on its way or when it failed; then the colour alone is
        // painted.
        if (Texture* picture = PictureAt(Resolve(paint.image.c_str(), paint.baseurl.c_str()))) {
            const lh::position place(paint.position_x, paint.position_y, paint.image_size.width,
                                     paint.image_size.height);
            Add(ui::MakeQuad(ToLocal(place), {picture}), ui::Intersection(clips_.back(), ToLocal(paint.clip_box)));
        }
    }

    void draw_borders(lh::uint_ptr, const lh::borders& borders, const lh::position& box, bool) override {
        const auto side = [this](const lh::border& border, const lh::position& strip) {
            // The styles after `hidden` are the visible ones, and each is drawn as a plain strip.
            if (border.style > lh::border_style_hidden) Fill(strip, border.color);
        };
        side(borders.top, {box.x, box.y, box.width, borders.top.width});
        side(borders.bottom, {box.x, box.bottom() - borders.bottom.width, box.width, borders.bottom.width});
        side(borders.left, {box.x, box.y, borders.left.width, box.height});
        side(borders.right, {box.right() - borders.right.width, box.y, borders.right.width, box.height});
    }

    void load_image(const char* source, const char* base, bool) override {
        const std::string address = Resolve(source, base);
        // The order matters: an address takes a place among the pictures once it has passed the
        // other two checks. The empty entry made here keeps a later layout or parse from asking
        // for the same picture again, even when the fetch fails.
        if (!MayLoad(url, address) || pictures_.size() >= kMostPictures || !pictures_.try_emplace(address).second)
            return;
        FetchUrl(address, {scope_, [this, address](const Bytes& bytes, const std::string& error) {
                               if (error.empty()) TakePicture(address, bytes);
                           }});
    }

    // Gives zero until the picture is there. TakePicture then marks the layout stale, and the next
    // one asks again and gets the real size.
    void get_image_size(const char* source, const char* base, lh::size& size) override {
        const Texture* picture = PictureAt(Resolve(source, base));
        size.width = picture ? picture->Width() : 0;
        size.height = picture ? picture->Height() : 0;
    }

    /// The page is parsed again when a sheet has arrived. Only the page's own sheets load, not those they import.
    void import_css(lh::tstring& text, const lh::tstring& source, lh::tstring& base) override {
        // `base` names the sheet that holds the import, so a base found among the loaded sheets
        // means a nested import.
        if (!base.empty() && sheets_.contains(base)) return;
        const std::string address = Resolve(source.c_str());
        // Handed back to litehtml, so that addresses inside the sheet are relative to the sheet
        // and not to the page.
        base = address;
        if (const auto known = sheets_.find(address); known != sheets_.end()) {
            text = known->second;
        } else if (MayLoad(url, address) && sheets_.size() < kMostSheets) {
            // Entered before the fetch, so that parsing again for another sheet finds this one,
            // still empty, and does not fetch it twice.
            sheets_[address] = "";
            FetchUrl(address, {sheetScope_, [this, address](const Bytes& bytes, const std::string& error) {
                                   if (error.empty()) TakeSheet(address, bytes);
                               }});
        }
    }

    void set_clip(const lh::position& box, const lh::border_radiuses&, bool, bool) override {
        // Cut by the clip around it, so a nested box can narrow what shows but not widen it.
        clips_.push_back(ui::Intersection(clips_.back(), ToLocal(box)));
    }
    void del_clip() override {
        // The first clip is the painted area itself, set by Draw. It must stay, because every
        // drawing call reads the last one.
        if (clips_.size() > 1) clips_.pop_back();
    }

    void get_client_rect(lh::position& client) const override { client = {0, 0, ToInt(view_.x), ToInt(view_.y)}; }
    void get_media_features(lh::media_features& media) const override {
        media.type = lh::media_type_screen;
        media.width = media.device_width = ToInt(view_.x);
        media.height = media.device_height = ToInt(view_.y);
        media.color = 8;
        media.resolution = 96;
    }
    void get_language(lh::tstring& language, lh::tstring&) const override { language = "ja"; }
    // Resolved against the page's own address and not the current `base_`, since each parse calls
    // this again: a base of "img/" would otherwise become "img/img/" the second time.
    void set_base_url(const char* base) override { base_ = ResolveUrl(url, base ? base : ""); }
    void transform_text(lh::tstring& text, lh::text_transform transform) override {
        if (transform == lh::text_transform_uppercase) text = ToUpper(text);
        if (transform == lh::text_transform_lowercase) text = ToLower(text);
    }
    // In whole pixels, rounded down: 12 points give 16, and 10 give 13.
    int pt_to_px(int points) const override { return points * 4 / 3; }
    int get_default_font_size() const override { return kDefaultFontSize; }
    const char* get_default_font_name() const override { return "sans-serif"; }

    void delete_font(lh::uint_ptr) override {}
    void set_caption(const char*) override {}
    void set_cursor(const char*) override {}
    void link(const lh::document::ptr&, const lh::element::ptr&) override {}
    void on_anchor_click(const char*, const lh::element::ptr&) override {}
    lh::element::ptr create_element(const char* tag, const lh::string_map&, const lh::document::ptr& owner) override {
        return web::MakeElement(tag, owner, meter_);
    }

    const std::string url;
    std::uint64_t version = 0;
    float start = 0;

private:
    struct Font {
        ui::GlyphStyle style;
        unsigned decoration;
    };

    static float AdvanceOf(char32_t c, const ui::GlyphStyle& style) {
        return IsInvisible(c) ? 0 : ui::MeasureGlyph(c, style.bold).advance * style.size;
    }

    // Checks the markup, builds the document and tries a layout, and `document` changes after all
    // three have succeeded. A failure thus leaves the earlier page in place, which TakeSheet
    // relies on. Whatever goes wrong comes out as a `LoadError`.
    void Parse() {
        try {
            const std::string markup = web::CheckedMarkup(html_);
            const web::Meter::Pass pass(meter_);
            const auto parsed = lh::document::createFromUTF8(markup.c_str(), this, &context_);
            // Now, so that a page too intricate to lay out is refused rather than replaced.
            parsed->render(view_.x > 0 ? ToInt(view_.x) : kTrialWidth);
            document = parsed;
        } catch (const std::exception& problem) {
            throw LoadError(Format("the web page cannot be shown: {0}", problem.what()));
        }
        // The layout just tried may have had the wrong width and found no start, so Arrange must
        // still run Render.
        stale_ = true;
    }

    void Render() {
        const web::Meter::Pass pass(meter_);
        stale_ = false;
        // Before the layout, since rules that depend on the width of the view may now apply or
        // cease to.
        document->media_changed();
        document->render(ToInt(view_.x));
        const std::string id = PercentDecode(lh::url(url).fragment());
        bool reached = false;
        // An address without a fragment, or with one that names no element, begins at the top.
        start = static_cast<float>(id.empty() ? 0 : TopOf(document->root(), id, reached).value_or(0));
    }

    void Draw(float scroll) {
        // Set afresh each time, for a drawing that was broken off leaves its clips behind. The
        // allowances below are likewise for one view, not for the life of the page.
        clips_ = {area_};
        glyphAreaLeft_ = kMostGlyphArea;
        filledAreaLeft_ = kMostFilledArea;
        const lh::position visible(0, 0, ToInt(area_.width), ToInt(area_.height));
        document->draw(0, 0, -RoundToInt(scroll), &visible);
    }

    static void Spend(float& left, float area) {
        // Reaching exactly zero is still allowed. The words are a fragment because the log puts
        // them after a colon.
        if ((left -= area) < 0) throw LoadError("it paints too much");
    }

    void ShowErrorPage(const LoadError& reason) {
        Log::Warning("A web page cannot be shown: {0}", reason.what());
        // Replaces the stored markup too, so that a sheet which arrives later parses the notice
        // again and not the page that was refused.
        html_ = BuiltIn().Read("web/error.html").value();
        Parse();
        Render();
    }

    void TakeSheet(const std::string& address, const Bytes& bytes) {
        try {
            web::CheckStyleSheet(bytes);
            // Must be stored before the parse, which fetches it from here through import_css.
            sheets_[address] = bytes;
            Parse();
        } catch (const LoadError& error) {
            // Emptied rather than erased, so that the address still counts as known and is not
            // fetched again.
            sheets_[address].clear();
            // The sheets still on their way could each cost as much again.
            sheetScope_.Renew();
            Log::Warning("A style sheet is left out, for with it {0}", error.what());
        }
    }

    void TakePicture(const std::string& address, const Bytes& bytes) {
        try {
            constexpr auto kName = "a picture of a web page";
            // Counted before decoding, so that a picture which goes past the limit is not decoded.
            if ((pixels_ += CountPixels(bytes, kName)) > kMostPixels)
                throw LoadError("a web page has too many pictures");
            pictures_[address] = MakeRef<Texture>(DecodePicture(bytes, kName));
            stale_ = true;
        } catch (const LoadError& error) {
            Log::Warning("{0}", error.what());
        }
    }

    Texture* PictureAt(const std::string& address) const {
        const auto found = pictures_.find(address);
        return found == pictures_.end() ? nullptr : found->second.Get();
    }

    // Turns a box that counts down into a rectangle that counts up: with the area's top at 400, a
    // box at 30 of height 20 spans 350 to 370. Both corners are snapped, rather than one corner
    // and the size, so boxes that share an edge still meet without a gap.
    Rect ToLocal(const lh::position& box) const {
        const Vec2 corner(area_.x + box.x, area_.Max().y - box.bottom());
        return ui::Between(ui::Atlas::Snap(corner), ui::Atlas::Snap(corner + Vec2(box.width, box.height)));
    }

    // Charges the part inside the clip, before the quad is added. In a view of 1000 by 600 a full
    // layer costs 600,000, so 40 of them fit and the next one throws.
    void Add(const Quad& quad, Rect clip) {
        const Rect covered = ui::Intersection(clip, ui::Between(quad.corners[0], quad.corners[2]));
        Spend(filledAreaLeft_, covered.width * covered.height);
        quads_->push_back(quad);
        ui::ClipQuads(*quads_, quads_->size() - 1, clip);
    }

    void Fill(const lh::position& box, lh::web_color color) {
        // An invisible fill adds no quad and costs nothing.
        if (color.alpha > 0) Add(ui::MakeQuad(ToLocal(box), ui::Atlas::White(), ToColor(color)), clips_.back());
    }

    std::string html_, base_;
    lh::context context_;
    std::vector<Font> fonts_;
    // A null texture marks a picture that was asked for and has not arrived, or failed.
    std::map<std::string, Ref<Texture>> pictures_;
    std::map<std::string, std::string> sheets_;
    // Apart, so that dropping the sheets still on their way does not also drop the pictures.
    Scope scope_, sheetScope_;
    web::Meter meter_;
    std::int64_t pixels_ = 0;
    Vec2 view_{0};
    bool stale_ = true;
    /// These hold while painting.
    std::vector<Quad>* quads_ = nullptr;
    Rect area_;
    std::vector<Rect> clips_;
    float glyphAreaLeft_ = 0, filledAreaLeft_ = 0;

public:
    /// Last, because it calls back while it is destroyed.
    lh::document::ptr document;
};

WebPage::WebPage(std::string html, std::string url)
    : container_(std::make_unique<Container>(std::move(html), std::move(url))) {}
// Defined here because the header knows `Container` by name alone, and destroying it needs the
// whole type.
WebPage::~WebPage() = default;

const std::string& WebPage::Url() const { return container_->url; }
std::uint64_t WebPage::Version() const { return container_->version; }
float WebPage::Arrange(Vec2 view) { return container_->Arrange(view); }
float WebPage::Start() const { return container_->start; }
void WebPage::Paint(Rect area, float scroll, std::vector<Quad>& quads) { container_->Paint(area, scroll, quads); }

std::string WebPage::PlainText() const {
    std::string text;
    if (const auto root = container_->document->root()) AppendWords(root, text);
    return text;
}

std::string WebPage::LinkAt(Vec2 point) const {
    const auto root = container_->document->root();
    const int x = ToInt(point.x), y = ToInt(point.y);
    // The element under the point is often a text or picture inside the anchor, so the search
    // climbs until an ancestor has an address.
    for (auto element = root ? root->get_element_by_point(x, y, x, y) : nullptr; element; element = element->parent())
        if (const char* href = element->get_attr("href")) return container_->Resolve(href);
    return "";
}

}  // namespace engine
