#pragma once

#include <memory>

#include "engine/core/callback.h"
#include "engine/ui/graphic.h"

namespace engine {

/// Private to the web view. `reference` as seen from the page at `base`.
std::string ResolveUrl(const std::string& base, const std::string& reference);
/// Whether the page at `from` may load `url`: the network always, files only from a file.
bool MayLoad(const std::string& from, const std::string& url);
/// Gives the bytes, or a reason that is not empty, in a later frame.
void FetchUrl(const std::string& url, Callback<const Bytes&, const std::string&> done);

/// One parsed page, which fetches its own pictures and style sheets. Points count from its top-left corner.
class WebPage {
public:
    /// Throws `LoadError` when the page is damaged or too intricate to show.
    WebPage(std::string html, std::string url);
    ~WebPage();

    const std::string& Url() const;
    std::string PlainText() const;
    /// New whenever it looks different.
    std::uint64_t Version() const;

    /// Lays it out for a view of that size, and gives its height.
    float Arrange(Vec2 view);
    /// Once it is laid out, the top of the element that its address names, as in "news.html#help"; 0 without one.
    float Start() const;
    /// The resolved address of the link at a point; empty when there is none.
    std::string LinkAt(Vec2 point) const;
    /// Adds what shows in `area` when it is scrolled down by `scroll`.
    void Paint(Rect area, float scroll, std::vector<Quad>& quads);

private:
    class Container;
    std::unique_ptr<Container> container_;
};

}  // namespace engine
