/*
 * Shows one page at a time in a rectangle, with a history of addresses, scrolling and clicks on
 * links. Visit starts a fetch, and its answer reaches Show, which replaces the page as a whole.
 * TakeChange lays the page out and settles the scroll offset, and Build then paints with that
 * offset. A followed link either becomes a new visit or is handed on as a message.
 */
#include "engine/ui/web_view.h"

#include "engine/scene/fields.h"
#include "engine/ui/atlas.h"
#include "engine/ui/canvas.h"
#include "engine/ui/web_page.h"

namespace engine {
namespace {

constexpr float kWheelStep = 60;
constexpr float kBarWidth = 6, kBarInset = 3, kShortestBar = 24;
constexpr Color kBarColor{0.1f, 0.16f, 0.36f, 0.45f};

}  // namespace

ENGINE_COMPONENT(WebView);

WebView::WebView() = default;
WebView::~WebView() = default;

void WebView::Bind(Fields& f) {
    Graphic::Bind(f);
    f("onLoaded", onLoaded);
    f("onError", onError);
    f("onMessage", onMessage);
    f.Handler("GoBack", this, &WebView::GoBack);
    f.Handler("GoForward", this, &WebView::GoForward);
}

void WebView::LoadUrl(std::string url) {
    // Drops what lay ahead: with three entries and the second showing, the third is replaced by
    // the new address. At first `current_` is -1, so this leaves the history empty.
    history_.resize(current_ + 1);
    history_.push_back(std::move(url));
    Visit(current_ + 1);
}

void WebView::LoadHtml(std::string_view html, std::string url) {
    // A load still under way must not replace this page when it arrives.
    load_.Renew();
    Show(std::string(html), std::move(url));
}

void WebView::GoBack() {
    if (CanGoBack()) Visit(current_ - 1);
}

void WebView::GoForward() {
    if (CanGoForward()) Visit(current_ + 1);
}

void WebView::Visit(int index) {
    current_ = index;
    loading_ = true;
    load_.Renew();
    // A copy, since the history may change before the answer comes.
    const std::string url = history_.at(index);
    FetchUrl(url, {load_, [this, url](const Bytes& bytes, std::string error) {
                       try {
                           if (error.empty()) Show(bytes, url);
                       } catch (const LoadError& failure) {
                           error = failure.what();
                       }
                       if (!error.empty()) Show(BuiltIn().Read("web/error.html").value(), url);
                       // Raised last, when the new page or the notice is in place, so that a
                       // handler can read it or start another load.
                       error.empty() ? onLoaded(url) : onError(error);
                   }});
}

void WebView::Show(std::string html, std::string url) {
    // When the page is refused, this throws before the assignment, and the old page and flags
    // stay.
    page_ = std::make_unique<WebPage>(std::move(html), std::move(url));
    loading_ = scrolled_ = false;
}

void WebView::Follow(const std::string& link) {
    // The next page may have a link in the same place.
    Pointer::DropSecondClick();
    if (MayLoad(page_->Url(), link))
        LoadUrl(link);
    else
        onMessage(link);
}

bool WebView::IsLoading() const { return loading_; }
std::string WebView::Url() const { return page_ ? page_->Url() : ""; }
std::string WebView::PlainText() const { return page_ ? page_->PlainText() : ""; }
float WebView::PageHeight() const { return page_ ? page_->Arrange(GetRect().Size()) : 0; }

float WebView::ScrollOffset() {
    const float end = std::max(PageHeight() - GetRect().Size().y, 0.f);
    // Pictures and style sheets that arrive later move the place where the page begins.
    if (!scrolled_) scroll_ = page_ ? page_->Start() : 0;
    // With a page of 900 in a view of 600 the offset ends at 300, even if the named element lies
    // at 700.
    return scroll_ = Clamp(scroll_, 0, end);
}

void WebView::SetScrollOffset(float offset) {
    scrolled_ = true;
    // Stored as given; ScrollOffset brings it into range when next read.
    scroll_ = offset;
}

void WebView::OnPointerClick(const PointerEvent& event) {
    const auto local = ScreenToLocal(GetNode(), event.position);
    if (event.dragging || !page_ || !local) return;
    const Rect area = GetRect().LocalRect();
    // Pages count down from their top: with the area's top at 300, a click at 250 and a scroll of
    // 100 give 150.
    const std::string link = page_->LinkAt({local->x - area.x, area.Max().y - local->y + ScrollOffset()});
    if (!link.empty()) Follow(link);
}

void WebView::OnDrag(const PointerEvent& event) { SetScrollOffset(ScrollOffset() + event.delta.y); }
void WebView::OnWheel(const PointerEvent& event) { SetScrollOffset(ScrollOffset() - event.wheel * kWheelStep); }

bool WebView::TakeChange() {
    // Comes first because it lays the page out, which may raise the version compared below.
    const float scroll = ScrollOffset();
    return Remember(seen_, std::tuple(page_ ? page_->Version() : 0, scroll));
}

void WebView::Build(Rect area, std::vector<Quad>& quads) {
    quads.push_back(ui::MakeQuad(area, ui::Atlas::White()));
    if (!page_) return;
    page_->Paint(area, scroll_, quads);
    // Asked after painting, which may have put the notice in the page's place.
    const float height = PageHeight();
    if (height <= area.height) return;
    // A view of 600 on a page of 2400 gets a bar of 150. Scrolled by 900 out of 1800, it stands
    // 225 below the top.
    const float length = std::max(area.height * area.height / height, kShortestBar);
    const float above = (area.height - length) * scroll_ / (height - area.height);
    const Rect bar{area.Max().x - kBarWidth - kBarInset, area.Max().y - above - length, kBarWidth, length};
    quads.push_back(ui::MakeQuad(bar, ui::Atlas::White(), kBarColor));
}

}  // namespace engine
