#pragma once

#include "engine/engine.h"

namespace engine {
class Button;
class WebView;
}  // namespace engine

/// The overlay in which every screen shows web pages.
class MyWebView : public Component {
public:
    void Open(const std::string& url);
    /// Also forgets the pages that were visited.
    void Close();
    /// Empty while closed.
    Handle<engine::WebView> View() const { return webViewObject_; }
    void Bind(Fields& f) override;

private:
    void GoBack();

    Handle<Node> area_;
    Handle<engine::WebView> webViewObject_;
};

/// A news panel with close, back and forward buttons.
class NewsWebView : public Component {
public:
    /// An http(s) address, or the path of a page below the assets folder, with its picture of the same name.
    void Show(const std::string& url);
    void Close();
    Handle<engine::WebView> View() const { return webViewObject_; }
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    Handle<engine::Button> closeButton_, backButton_, forwardButton_;
    Handle<Node> area_;
    Handle<engine::WebView> webViewObject_;
};
