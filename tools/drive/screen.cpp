/*
 * Reads the live UI tree to answer what is shown, what can be pressed and where. Each query
 * collects the active nodes afresh, from back to front, and that order also decides what lies
 * behind what. A target is first matched to nodes by path, text or 3D object, and then each match
 * is tested for a point where a press would arrive. The remaining functions use the same
 * collection to list controls, compare screens and describe them in messages.
 */
#include "tools/drive/screen.h"

#include "app/now_loading.h"
#include "engine/ui/ui.h"
#include "engine/ui/web_view.h"
#include "stage/dvn/dvn.h"
#include "tools/drive/objects.h"

namespace drive {
namespace {

using namespace engine;

// Puts a parent before its children and drops the whole branch below an inactive node. Nested
// canvases are left out because `UiNodes` visits each canvas itself; otherwise their nodes would
// be listed twice and out of order.
void CollectActive(Node& node, std::vector<Node*>& nodes) {
    if (!node.IsActiveSelf()) return;
    nodes.push_back(&node);
    for (int i = 0; i < node.ChildCount(); ++i)
        if (Node& child = node.Child(i); child.HasRect() && !child.Get<Canvas>()) CollectActive(child, nodes);
}

/// Back to front.
std::vector<Node*> UiNodes() {
    std::vector<Node*> nodes;
    for (Canvas* canvas : Canvas::BackToFront()) CollectActive(canvas->GetNode(), nodes);
    return nodes;
}

std::string ShownText(Node& node) {
    if (const auto text = node.Get<Text>()) return text->IsVisible() ? std::string(Trim(text->PlainText())) : "";
    const auto page = node.Get<WebView>();
    return page && page->IsVisible() ? page->PlainText() : "";
}

// A fully transparent group on any ancestor hides the node, even where its own bounds are visible.
bool IsOnScreen(Node& node) {
    const Rect bounds = VisibleBounds(node);
    if (bounds.width <= 0 || bounds.height <= 0) return false;
    for (auto above = Handle<Node>(node); above; above = above->Parent())
        if (const auto group = above->Get<CanvasGroup>(); group && group->alpha <= 0) return false;
    return true;
}

/// A loading tip may hold any word.
bool IsInOverlay(Node& node) {
    const auto overlay = NowLoading::Existing();
    return overlay && node.IsInside(overlay->GetNode());
}

/// The path's last name is the node's; the others are among its ancestors, in that order.
bool HasPath(Node& node, std::span<const std::string> names) {
    // Ancestors between the names may be left out: "Footer/Button" matches Footer/Row/Button, as
    // Row is passed over and Footer brings `left` to 0.
    if (names.empty() || node.Name() != names.back()) return false;
    std::size_t left = names.size() - 1;
    for (auto above = node.Parent(); above && left > 0; above = above->Parent())
        left -= above->Name() == names[left - 1];
    return left == 0;
}

// Nodes with a rect belong to the UI and are not collected, but the search still goes on below
// them.
void CollectObjects(Node& node, std::span<const std::string> names, std::vector<Node*>& found) {
    if (!node.IsActiveSelf()) return;
    if (!node.HasRect() && HasPath(node, names)) found.push_back(&node);
    for (int i = 0; i < node.ChildCount(); ++i) CollectObjects(node.Child(i), names, found);
}

/// Whole texts go before those that only contain the wanted one.
std::vector<Node*> Matches(const Target& target, const std::vector<Node*>& nodes) {
    std::vector<Node*> whole, partial;
    const auto names = Split(target.name, "/", false);
    if (target.kind == Target::Kind::Object) {
        for (const auto& root : Scene::Roots()) CollectObjects(*root, names, whole);
    } else if (target.kind == Target::Kind::Path) {
        for (Node* node : nodes)
            if (HasPath(*node, names) && IsOnScreen(*node)) whole.push_back(node);
    } else {
        for (Node* node : nodes)
            if (const std::string text = ShownText(*node); Contains(text, target.name))
                (text == target.name ? whole : partial).push_back(node);
    }
    // Partial matches count only when no text is whole: with "OK" and "OK, go on" on the screen,
    // the target "OK" means just the first. The ordinal starts at 1 and counts within the chosen
    // list; 0 keeps all matches, and one past the end gives none.
    auto& matches = whole.empty() ? partial : whole;
    if (target.ordinal == 0) return matches;
    return target.ordinal <= std::ssize(matches) ? std::vector{matches[target.ordinal - 1]} : std::vector<Node*>{};
}

// Tests the centre of the node's visible part. Whatever the pointer hits there must lie inside the
// control that takes the node's presses, or inside the node itself if it has no such control.
Aim AimAtNode(Node& node, const std::vector<Node*>& nodes) {
    if (IsInOverlay(node)) return {std::nullopt, "it is on the loading overlay"};
    const Vec2 point = VisibleBounds(node).Center();
    const auto hit = Pointer::Raycast(point);
    const auto control = Pointer::PressTarget(node);
    if (hit && !hit->GetNode().IsInside(control ? *control : node)) {
        // A bare text may lie over the thing that takes its taps.
        const bool behind = std::ranges::find(nodes, &hit->GetNode()) < std::ranges::find(nodes, &node);
        // For a node without a control, a hit earlier in the back-to-front list is accepted, since
        // the press goes through to it. A hit that is missing from the list counts as in front.
        if (control || !behind) return {std::nullopt, "it is covered by " + hit->GetNode().Path()};
    }
    if (control && (!hit || !Pointer::IsEnabled())) return {std::nullopt, "it takes no touches"};
    // Looks at what was hit rather than at the node, so a bare text over a disabled button is
    // refused too.
    const auto pressed = hit ? Pointer::PressTarget(hit->GetNode()) : nullptr;
    if (const auto selectable = pressed ? pressed->Get<Selectable>() : nullptr;
        selectable && !selectable->IsInteractable())
        return {std::nullopt, "it is disabled"};
    return {point};
}

// A label inside a button is no control, since its press target is the button.
bool IsControl(Node& node) { return Pointer::PressTarget(node) == Handle<Node>(node) && IsOnScreen(node); }

std::string Label(Node& control) {
    std::vector<Node*> nodes;
    CollectActive(control, nodes);
    for (Node* node : nodes)
        if (std::string text = ShownText(*node); !text.empty()) return text;
    return "";
}

}  // namespace

// The first match that can be pressed wins. If none can, the reason given is that of the last
// match tried.
Aim AimAt(const Target& target) {
    if (target.kind == Target::Kind::Point) return {target.point};
    const auto nodes = UiNodes();
    Aim aim{std::nullopt, "it is not on the screen"};
    for (Node* node : Matches(target, nodes))
        if (aim = target.kind == Target::Kind::Object ? AimAtObject(*node) : AimAtNode(*node, nodes); aim.point) break;
    return aim;
}

// Does not ask whether a press would arrive: covered or disabled nodes count, and so does an
// active 3D object out of the camera's view.
bool IsShown(const Target& target) { return !Matches(target, UiNodes()).empty(); }

std::vector<Control> ReachableControls() {
    const auto nodes = UiNodes();
    std::vector<Control> controls;
    for (Node* node : nodes)
        if (const auto point = IsControl(*node) ? AimAtNode(*node, nodes).point : std::nullopt)
            controls.push_back({node->Path(), Label(*node), *point});
    return controls;
}

bool IsVeiled() {
    constexpr float kOpaque = 0.9f;
    if (const auto overlay = NowLoading::Existing(); overlay && overlay->IsOpen()) return true;
    // Asked first so that the stage is used only when its manager exists.
    if (!dvn::DvnManager::Existing()) return false;
    const auto fade = dvn::Stage().GetController(0, dvn::Type::Screen)->GetComponent<Image>();
    return fade->IsVisible() && fade->color.a > kOpaque;
}

// Joins the texts without separators, which is enough for comparing one moment with another. The
// overlay is left out so that a new loading tip does not look like a change.
std::string VisibleTexts() {
    std::string texts;
    for (Node* node : UiNodes())
        if (!IsInOverlay(*node)) texts += ShownText(*node);
    return texts;
}

std::string DumpScreen() {
    const auto nodes = UiNodes();
    std::string dump;
    for (Node* node : nodes) {
        // Cut and escaped so that each node stays on one line of the dump.
        const std::string text = Replace(Substring(ShownText(*node), 0, 60), "\n", "\\n");
        const bool control = IsControl(*node);
        if (text.empty() && !control) continue;
        const Rect box = VisibleBounds(*node);
        dump += Format("{0} [{1:0} {2:0} {3:0}x{4:0}]", node->Path(), box.x, box.y, box.width, box.height);
        if (!text.empty()) dump += Format(" \"{0}\"", text);
        if (control) dump += AimAtNode(*node, nodes).point ? " (control)" : " (control, out of reach)";
        dump += '\n';
    }
    return dump;
}

// Empty when nothing is wrong. Each flaw starts with a line break, so the result can follow a
// heading directly; a text with both flaws is reported only as lacking a glyph.
std::string TextFlaws() {
    std::string flaws;
    for (Node* node : UiNodes())
        if (const auto text = node->Get<Text>(); text && text->IsVisible() && (text->Overflows() || text->LacksGlyph()))
            flaws += Format("\n{0} {1}: \"{2}\"", node->Path(), text->LacksGlyph() ? "lacks a glyph" : "overflows",
                            text->PlainText());
    return flaws;
}

}  // namespace drive
