/*
 * Shows web pages in two kinds of panel, each of which creates a web view below its area node when
 * needed and destroys that node on closing. MyWebView keeps one view for as long as it is open,
 * while NewsWebView makes a new one for each page. NewsWebView can also show a page shipped with
 * the program, which is first copied to the data folder.
 */
#include "kp/web_views.h"

#include "engine/platform/files.h"
#include "engine/ui/controls.h"
#include "engine/ui/web_view.h"

using engine::WebView;

ENGINE_COMPONENT(MyWebView);
ENGINE_COMPONENT(NewsWebView);

namespace {

// The view gets a node of its own, so that Discard can destroy it and leave the area in place.
Handle<WebView> MakeWebView(const Handle<Node>& area) {
    const auto node = Node::Create("WebView", area);
    node->GetRect().Fill();
    return node->Add<WebView>();
}

// Clears the caller's handle as well, so later tests find no view. An empty handle is left alone,
// which lets a panel be closed twice.
void Discard(Handle<WebView>& view) {
    if (!view) return;
    view->SetActive(false);
    view->GetNode().Destroy();
    view = nullptr;
}

/// Copies a shipped page and its picture to the data folder and returns the copy's address.
std::optional<std::string> UnpackPage(const std::string& page) {
    const auto shipped = engine::Folders::Install() / "assets";
    const auto source = engine::PathInside(shipped, page);
    // A path that PathInside turns down and a file that can't be read end the same way: an error
    // is logged and nothing is copied.
    const auto html = source ? engine::ReadFile(*source) : std::nullopt;
    if (!html) {
        Log::Error("There is no shipped page \"{0}\".", page);
        return std::nullopt;
    }
    // For "info.html" the picture is "info.jpg". A page without a picture is still copied.
    const auto picture = engine::Replace(page, ".html", ".jpg");
    if (const auto bytes = engine::ReadFile(shipped / picture))
        engine::WriteFile(engine::Folders::Data() / picture, *bytes);
    const auto copy = engine::Folders::Data() / page;
    engine::WriteFile(copy, *html);
    return "file://" + copy.string();
}

}  // namespace

void MyWebView::Bind(Fields& f) {
    f("webViewArea", area_);
    f.Handler("Close", this, &MyWebView::Close);
    f.Handler("GoBack", this, &MyWebView::GoBack);
}

void MyWebView::Open(const std::string& url) {
    SetActive(true);
    // A view that is still open is reused and just loads the new address.
    if (!webViewObject_) webViewObject_ = MakeWebView(area_);
    webViewObject_->LoadUrl(url);
}

void MyWebView::Close() {
    Discard(webViewObject_);
    SetActive(false);
}

void MyWebView::GoBack() {
    // With nothing to go back to, this closes the whole panel.
    if (webViewObject_ && webViewObject_->CanGoBack())
        webViewObject_->GoBack();
    else
        Close();
}

void NewsWebView::Bind(Fields& f) {
    f("closeButton", closeButton_);
    f("backButton", backButton_);
    f("forwardButton", forwardButton_);
    f("webViewArea", area_);
}

void NewsWebView::OnStart() {
    closeButton_->onClick.Add({this, &NewsWebView::Close});
    // The buttons look at webViewObject_ on each click, because Show replaces the view and Close
    // empties the handle.
    backButton_->onClick.Add({this, [this] {
                                  if (webViewObject_) webViewObject_->GoBack();
                              }});
    forwardButton_->onClick.Add({this, [this] {
                                     if (webViewObject_) webViewObject_->GoForward();
                                 }});
}

void NewsWebView::Show(const std::string& url) {
    SetActive(true);
    // Starting with a new view means that the listeners below are added once to each view, not
    // again with every page.
    Discard(webViewObject_);
    webViewObject_ = MakeWebView(area_);
    webViewObject_->onMessage.Add({this, [](const std::string& text) { Log::Info("CallFromJS[{0}]", text); }});
    webViewObject_->onError.Add({this, [](const std::string& text) { Log::Info("CallOnError[{0}]", text); }});
    // Only the last part of the address: base URLs stay out of the log.
    webViewObject_->onLoaded.Add({this, [](const std::string& address) {
                                      // An address ending in "/news/a.html" is logged as "a.html".
                                      // Without a slash, rfind gives npos, adding 1 wraps to 0 and
                                      // the whole text is logged.
                                      Log::Info("CallOnLoaded[{0}]", address.substr(address.rfind('/') + 1));
                                  }});
    // When a shipped page can't be unpacked, nothing is loaded and the panel stays open with an
    // empty view. Spaces are escaped last, so "my page.html" keeps its name on disk and becomes
    // "my%20page.html" only in the address.
    if (const auto address = url.starts_with("http") ? url : UnpackPage(url))
        webViewObject_->LoadUrl(engine::Replace(*address, " ", "%20"));
}

void NewsWebView::Close() {
    Discard(webViewObject_);
    SetActive(false);
}
