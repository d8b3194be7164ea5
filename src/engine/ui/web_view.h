#pragma once

#include "engine/scene/event.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace engine {

class WebPage;

/// Shows simple HTML, without scripts, in its node's rectangle: text, pictures, style sheets and links.
/// It loads http, https and file URLs; a page from the network can reach no file. Disable it to hide it.
class WebView final : public Graphic, public PointerHandler, public DragHandler, public WheelHandler {
public:
    WebView();
    ~WebView() override;

    /// Raised with the URL, in a later frame than the load began in.
    Event<std::string> onLoaded;
    /// Raised with the reason; the view then shows a short notice.
    Event<std::string> onError;
    /// Raised with the address of a followed link that is no page, such as "game:close".
    Event<std::string> onMessage;

    void LoadUrl(std::string url);
    /// Shows the given page; `url` is what its links are relative to.
    void LoadHtml(std::string_view html, std::string url = "");
    bool IsLoading() const;
    std::string Url() const;
    /// The words on the page.
    std::string PlainText() const;

    bool CanGoBack() const { return current_ > 0; }
    bool CanGoForward() const { return current_ + 1 < static_cast<int>(history_.size()); }
    /// Both do nothing at the end of the history.
    void GoBack();
    void GoForward();

    /// From the top of the page, in units. A page begins at the element that its address names, as in "a.html#help".
    float ScrollOffset();
    void SetScrollOffset(float offset);

    void Bind(Fields& f) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnWheel(const PointerEvent& event) override;

private:
    bool TakeChange() override;
    void Build(Rect area, std::vector<Quad>& quads) override;
    void Show(std::string html, std::string url);
    float PageHeight() const;
    void Visit(int index);
    void Follow(const std::string& link);

    std::unique_ptr<WebPage> page_;
    std::vector<std::string> history_;
    int current_ = -1;
    float scroll_ = 0;
    bool loading_ = false, scrolled_ = false;
    Scope load_;
    std::tuple<std::uint64_t, float> seen_;
};

}  // namespace engine
