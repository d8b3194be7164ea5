/*
 * Turns layout XML into a tree of elements in which widgets, includes, repeats, conditions, slots,
 * styles and dollar values are already worked out. ParseLayout wraps the text in a Document, and
 * an Expander walks it by recursion, passing attribute text through a Substitution. Constants,
 * styles and widgets come from the theme, which is read from the built-in assets on first use and
 * then shared. The Expander's counters for depth, elements and text run over the whole parse and
 * end one that grows too large. Problems are thrown as LoadError with a file and line.
 */
#include <charconv>
#include <cmath>
#include <pugixml.hpp>

#include "engine/core/format.h"
#include "engine/scene/layout.h"
#include "engine/scene/layout_element.h"

namespace engine {
namespace {

using Kind = LayoutElement::Kind;
using Variables = std::map<std::string, std::string, std::less<>>;

// One bound for theme imports, nested elements, widgets and styles, so that a cycle among them
// ends in an error instead of exhausting the stack.
constexpr int kDeepestNesting = 100;
constexpr int kMostElements = 200'000;
/// Values made of other values can double at every step.
constexpr std::size_t kLongestValue = 1 << 20, kMostText = 32 << 20;

/// A parsed XML file that can tell the line of each element.
class Document {
public:
    Document(std::string_view xml, std::string file, std::string_view rootName)
        : file_(std::make_shared<const std::string>(std::move(file))) {
        for (std::size_t at = 0; (at = xml.find('\n', at)) != std::string_view::npos; ++at) lineEnds_.push_back(at);
        const auto result = xml_.load_buffer(xml.data(), xml.size(), pugi::parse_default, pugi::encoding_utf8);
        if (!result) PlaceAt(result.offset).Fail(result.description());
        if (Root().name() != rootName) PlaceOf(Root()).Fail(Format("the outermost element must be <{0}>", rootName));
    }

    pugi::xml_node Root() const { return xml_.document_element(); }
    LayoutPlace PlaceOf(pugi::xml_node node) const { return PlaceAt(node.offset_debug()); }

private:
    LayoutPlace PlaceAt(std::ptrdiff_t offset) const {
        return {file_, static_cast<int>(std::ranges::lower_bound(lineEnds_, offset) - lineEnds_.begin()) + 1};
    }

    std::shared_ptr<const std::string> file_;
    std::vector<std::ptrdiff_t> lineEnds_;
    pugi::xml_document xml_;
};

/// A widget of the theme, or a layout that is included.
struct Definition {
    // Keeps the XML alive, since node is a mere handle into the document's memory.
    std::shared_ptr<const Document> document;
    pugi::xml_node node;
};

struct Theme {
    Variables constants;
    std::map<std::string, Definition, std::less<>> styles, widgets;
};

bool IsNameCharacter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

std::string_view TakeName(std::string_view& text) {
    const auto name = text.substr(0, std::ranges::find_if_not(text, IsNameCharacter) - text.begin());
    text.remove_prefix(name.size());
    return name;
}

/// Replaces the `$` forms of an attribute's value.
class Substitution {
public:
    // Keeps references to its arguments, so one made from temporaries must be used within the same
    // expression, as in ApplyTheme.
    Substitution(const Theme& theme, const Variables& variables, const LayoutPlace& place)
        : theme_(theme), variables_(variables), place_(place) {}

    // Each form moves rest_ past what it used, and the scan resumes there. Inserted values are not
    // scanned again, so a dollar sign inside a variable's value stays. "$$5" gives "$5".
    std::string Apply(std::string_view text) {
        std::string result;
        for (std::size_t dollar; (dollar = text.find('$')) != std::string_view::npos;) {
            result += text.substr(0, dollar);
            rest_ = text.substr(dollar + 1);
            result += rest_.starts_with('$')   ? (rest_.remove_prefix(1), "$")
                      : rest_.starts_with('(') ? Bracket()
                                               : ValueOf(TakeName(rest_));
            if (result.size() > kLongestValue) place_.Fail("a value is too long");
            text = rest_;
        }
        return result.append(text);
    }

private:
    const std::string& ValueOf(std::string_view name) const {
        for (const Variables* table : {&variables_, &theme_.constants})
            if (const auto found = table->find(name); found != table->end()) return found->second;
        place_.Fail(Format("unknown name ${0}", name));
    }

    // A lone name in brackets is inserted as text and need not be a number; anything else is
    // calculated. Operand then starts at the opening bracket and stops behind the matching one, so
    // the text after it is kept. With i at 2, "$(i + 1) - x" calculates 3 and leaves " - x".
    std::string Bracket() {
        std::string_view after = rest_.substr(1);
        const auto name = TakeName(after);
        if (!after.starts_with(')') || ParseFloat(name)) return ToString(static_cast<float>(Operand()));
        rest_ = after.substr(1);
        return ValueOf(name);
    }

    // Trims the front of rest_ even when the token does not match, which Operand relies on before
    // it looks at the next character.
    bool Take(std::string_view token) {
        rest_ = TrimStart(rest_);
        if (!rest_.starts_with(token)) return false;
        rest_.remove_prefix(token.size());
        return true;
    }

    double Sum() {
        for (double value = Product();;) {
            if (Take("+"))
                value += Product();
            else if (Take("-"))
                value -= Product();
            else
                return value;
        }
    }

    // The double slash has to be tried before the single one, which would match its first half. It
    // rounds down, so -7 // 2 is -4, while % keeps the sign of its left side, so -7 % 2 is -1.
    double Product() {
        for (double value = Operand();;) {
            if (Take("*"))
                value *= Operand();
            else if (Take("//"))
                value = std::floor(value / Operand());
            else if (Take("/"))
                value /= Operand();
            else if (Take("%"))
                value = std::fmod(value, Operand());
            else
                return value;
        }
    }

    double Operand() {
        // Brackets and minus signs recurse through here, so this bounds the stack as well. The
        // count runs over the whole attribute value, not a single bracket.
        if (++operands_ > 1000) place_.Fail("the calculation is too long");
        if (Take("-")) return -Operand();
        if (Take("(")) {
            const double value = Sum();
            if (!Take(")")) place_.Fail("a bracket is not closed");
            return value;
        }
        Take("$");
        double number = 0;
        if (!rest_.empty() && !std::isalpha(static_cast<unsigned char>(rest_[0]))) {
            const auto [end, error] = std::from_chars(rest_.data(), rest_.data() + rest_.size(), number);
            if (error != std::errc()) place_.Fail("a number is missing in a calculation");
            rest_.remove_prefix(end - rest_.data());
            return number;
        }
        const auto name = TakeName(rest_);
        if (const auto value = ParseFloat(ValueOf(name))) return *value;
        place_.Fail(Format("${0} is not a number", name));
    }

    const Theme& theme_;
    const Variables& variables_;
    const LayoutPlace& place_;
    std::string_view rest_;
    int operands_ = 0;
};

// Adds one theme file to the tables, following imports where they stand. A constant is worked out
// at once, so it can use those read before it and no later ones. Styles and widgets are merely
// recorded and get expanded at each use, so their order does not matter.
void ReadTheme(Theme& theme, std::string_view name, const LayoutPlace& from, int depth) {
    const auto file = BuiltIn().Find(name, {".xml"});
    if (!file || depth > kDeepestNesting) from.Fail(Format("cannot import {0}", name));
    const auto document = std::make_shared<const Document>(file->bytes, file->path, "Theme");
    for (const auto node : document->Root().children()) {
        const std::string_view tag = node.name();
        const std::string key = node.attribute("name").value();
        const auto place = document->PlaceOf(node);
        bool isNew = true;
        if (tag == "Import")
            ReadTheme(theme, node.attribute("file").value(), place, depth + 1);
        else if (tag == "Const")
            isNew = theme.constants.emplace(key, Substitution(theme, {}, place).Apply(node.attribute("value").value()))
                        .second;
        else if (tag == "Style" || tag == "Widget")
            isNew = (tag == "Style" ? theme.styles : theme.widgets).emplace(key, Definition{document, node}).second;
        else
            place.Fail(Format("unknown element <{0}>", tag));
        if (!isNew) place.Fail(Format("{0} is defined twice", key));
    }
}

LayoutPlace ThemePlace() { return {std::make_shared<const std::string>("the theme"), 0}; }

// Reads the theme once, even when several threads ask first. If reading throws, nothing is kept
// and the next call tries again.
const Theme& TheTheme() {
    static const Theme theme = [] {
        Theme read;
        ReadTheme(read, "theme", ThemePlace(), 0);
        return read;
    }();
    return theme;
}

/// The later of two attributes holds, except that a style never overrides what is spelt out.
void SetAttribute(LayoutElement& element, LayoutAttribute attribute) {
    // Replacing takes over the flags and place too. A width of 10 on a widget's root gives way to
    // 20 from the user's style, and that to a spelt-out 30; had the 30 come first, the 20 would be
    // dropped.
    const auto existing = std::ranges::find(element.attributes, attribute.name, &LayoutAttribute::name);
    if (existing == element.attributes.end())
        element.attributes.push_back(std::move(attribute));
    else if (existing->fromStyle || existing->fromWidget || !attribute.fromStyle)
        *existing = std::move(attribute);
}

/// Slots stack one file's nesting on another's, so the result can be deeper than any step of the expansion was.
void CheckHeight(LayoutElement& element) {
    for (const auto& child : element.children) element.height = std::max(element.height, child.height + 1);
    if (element.height > kDeepestNesting) element.place.Fail("the layout nests too deeply");
}

// Holds the state of one parse. Expand handles a control element itself, calls Use for a widget or
// include, or builds an element with Plain, and nested content comes back through ExpandChildren.
// A failure does not wind the counters back, so an Expander that has thrown must not be reused.
class Expander {
public:
    /// What an element is read in: its file, its variables, and the child nodes that wait for a <Slot/>.
    struct Context {
        // Not owned. The theme, included_ or ParseLayout's temporary keeps it alive during the
        // expansion.
        const Document* document;
        Variables variables = {};
        std::vector<LayoutElement>* slot = nullptr;
    };

    explicit Expander(AssetSource& source) : source_(source) {}

    std::vector<LayoutElement> ExpandFile(const Document& document) {
        std::vector<LayoutElement> roots;
        ExpandChildren(document.Root(), WithDefaults(document, document.Root(), {}), roots);
        for (const auto& root : roots)
            if (root.kind != Kind::Node) root.place.Fail("only nodes can stand at the top of a layout");
        if (roots.empty()) document.PlaceOf(document.Root()).Fail("the layout is empty");
        return roots;
    }

private:
    std::string Value(std::string_view text, const Context& context, const LayoutPlace& place) {
        std::string value = Substitution(theme_, context.variables, place).Apply(text);
        if ((textSize_ += value.size()) > kMostText) place.Fail("the layout is too large");
        return value;
    }

    static bool IsParameter(pugi::xml_node definition, const std::string& name) {
        return name != "name" && definition.attribute(name.c_str());
    }

    // Fills in the parameters that were not given, in written order, so a default can use given
    // values and the defaults before it. With width="10" and height="$(width * 2)", height is 20,
    // or 60 when the user gives a width of 30.
    Context WithDefaults(const Document& document, pugi::xml_node definition, Variables given) {
        Context context{&document, std::move(given)};
        for (const auto parameter : definition.attributes())
            if (IsParameter(definition, parameter.name()) && !context.variables.contains(parameter.name()))
                context.variables[parameter.name()] = Value(parameter.value(), context, document.PlaceOf(definition));
        return context;
    }

    void ExpandChildren(pugi::xml_node parent, const Context& context, std::vector<LayoutElement>& out) {
        if (++depth_ > kDeepestNesting) context.document->PlaceOf(parent).Fail("the layout nests too deeply");
        for (const auto child : parent.children())
            if (child.type() == pugi::node_element) Expand(child, context, out);
        --depth_;
    }

    void Expand(pugi::xml_node node, const Context& context, std::vector<LayoutElement>& out) {
        const std::string tag = node.name();
        const LayoutPlace place = context.document->PlaceOf(node);
        Count(place);
        const auto attribute = [&](const char* name, const char* fallback = "") {
            return Value(node.attribute(name).as_string(fallback), context, place);
        };

        if (tag == "Repeat") {
            Repeat(node, context, out, attribute);
        } else if (tag == "If" || tag == "Unless") {
            const std::string value = attribute("value");
            if ((!value.empty() && value != "false" && value != "0") == (tag == "If"))
                ExpandChildren(node, context, out);
        } else if (tag == "Slot") {
            // These nodes were already expanded with their user's variables, so they are just
            // moved. The exchange empties the list: a second Slot yields nothing, and Use can tell
            // what is left over.
            if (context.slot) std::ranges::move(std::exchange(*context.slot, {}), std::back_inserter(out));
        } else if (tag == "Include") {
            Use(Included(attribute("layout"), place), node, context, out);
        } else if (const auto widget = theme_.widgets.find(tag);
                   widget != theme_.widgets.end() && !IsInside(node, tag)) {
            Use(widget->second, node, context, out);
        } else {
            out.push_back(Plain(node, context, place));
        }
    }

    /// Inside its own definition a widget's name means the component, so a widget can dress one up.
    static bool IsInside(pugi::xml_node node, std::string_view widget) {
        // Goes by the nearest enclosing Widget in the XML, not by the chain of uses. A widget that
        // names itself therefore ends at the component, while two widgets that use each other run
        // into the depth limit.
        for (auto above = node.parent(); above; above = above.parent())
            if (above.name() == std::string_view("Widget")) return above.attribute("name").value() == widget;
        return false;
    }

    void Count(const LayoutPlace& place) {
        if (++elements_ > kMostElements) place.Fail("the layout is too large");
    }

    // Takes a copy of the context, so the loop's variables end with it. The attribute function
    // still reads the caller's context, so the element's own attributes do not see those
    // variables.
    void Repeat(pugi::xml_node node, Context context, std::vector<LayoutElement>& out, const auto& attribute) {
        const LayoutPlace place = context.document->PlaceOf(node);
        const auto each = Split(attribute("each"), ",", false);
        const auto count = node.attribute("each") ? static_cast<int>(each.size()) : ParseInt(attribute("count"));
        // Shifts the number, not the list. With count="3" and from="5", i is 5, 6, 7; with
        // each="a, b" and from="1", i is a then b while the index variable is 1 then 2.
        const auto from = ParseInt(attribute("from", "0"));
        if (!count || !from) place.Fail("<Repeat> needs a whole number");
        for (int i = 0; i < *count; ++i) {
            // Each pass counts as an element, so a huge count is stopped even when the body is
            // empty.
            Count(place);
            const std::string number = ToString(std::int64_t{*from} + i);
            context.variables[attribute("index")] = number;
            context.variables[attribute("var", "i")] = each.empty() ? number : std::string(Trim(each[i]));
            ExpandChildren(node, context, out);
        }
    }

    // The tag decides the kind: after the Add and Set prefixes, Node and At, a capital first
    // letter means a node with that component, as in Image, and other names are fields.
    LayoutElement Plain(pugi::xml_node node, const Context& context, const LayoutPlace& place) {
        LayoutElement element{Kind::Node, node.name(), {}, {}, place};
        if (element.type.starts_with("Add.") || element.type.starts_with("Set.")) {
            element.kind = element.type[0] == 'A' ? Kind::Add : Kind::Set;
            element.type.erase(0, 4);
        } else if (element.type == "Node" || element.type == "At") {
            element.kind = element.type == "At" ? Kind::At : Kind::Node;
            element.type.clear();
        } else if (!std::isupper(static_cast<unsigned char>(element.type[0]))) {
            element.kind = Kind::Field;
            // The text goes in before the attributes, so a value attribute that is spelt out as
            // well replaces it.
            if (const auto text = Trim(node.child_value()); !text.empty())
                element.attributes.push_back({"value", Value(text, context, place), place});
        }
        for (const auto attribute : node.attributes())
            Apply(element, {attribute.name(), Value(attribute.value(), context, place), place});
        ExpandChildren(node, context, element.children);
        CheckHeight(element);
        return element;
    }

    // Sets one attribute, or unfolds a style into those it holds. Later names in a style list win
    // over earlier ones, as do later attributes within a style, so a base style has to be named
    // before what adjusts it.
    void Apply(LayoutElement& element, LayoutAttribute attribute) {
        if (attribute.name != "style" || element.kind == Kind::Field)
            return SetAttribute(element, std::move(attribute));
        if (++depth_ > kDeepestNesting) attribute.place.Fail("a style is based on itself");
        for (const auto& name : Split(attribute.value, " ,", false)) {
            const auto style = theme_.styles.find(name);
            if (style == theme_.styles.end()) attribute.place.Fail(Format("unknown style {0}", name));
            const auto& [document, node] = style->second;
            const LayoutPlace place = document->PlaceOf(node);
            // Styles are read without variables, so they can use theme constants but not the
            // parameters of the widget around them.
            for (const auto given : node.attributes())
                if (given.name() != std::string_view("name"))
                    Apply(element, {given.name(), Value(given.value(), {document.get()}, place), place, true});
        }
        --depth_;
    }

    const Definition& Included(const std::string& name, const LayoutPlace& place) {
        if (const auto known = included_.find(name); known != included_.end()) return known->second;
        auto file = FindLayoutFile(source_, name);
        if (!file) file = FindLayoutFile(BuiltIn(), name);
        if (!file) place.Fail(Format("there is no layout {0}", name));
        const auto document = std::make_shared<const Document>(file->bytes, file->path, "Layout");
        // The returned reference stays valid while nested includes add entries, because a std::map
        // does not move its elements.
        return included_[name] = {document, document->Root()};
    }

    // Works with two contexts: the user's attributes and children are read with the user's
    // variables, the definition's children with its parameters alone, so a widget cannot see the
    // variables around its use. The first element that the definition yields is the root, which
    // takes the attributes that are not parameters.
    void Use(const Definition& definition, pugi::xml_node use, const Context& context,
             std::vector<LayoutElement>& out) {
        const LayoutPlace place = context.document->PlaceOf(use);
        Variables parameters;
        std::vector<LayoutAttribute> forRoot;
        for (const auto attribute : use.attributes()) {
            LayoutAttribute given{attribute.name(), Value(attribute.value(), context, place), place};
            if (IsParameter(definition.node, given.name))
                parameters[given.name] = given.value;
            else if (given.name != "layout" || use.name() != std::string_view("Include"))
                forRoot.push_back(std::move(given));
        }

        std::vector<LayoutElement> content, nodes, extras, roots;
        // Has to come before the definition is expanded, whose Slot needs the nodes ready. The
        // other kinds, such as fields, bypass the slot and go to the root.
        ExpandChildren(use, context, content);
        for (auto& element : content) (element.kind == Kind::Node ? nodes : extras).push_back(std::move(element));

        Context inner = WithDefaults(*definition.document, definition.node, std::move(parameters));
        inner.slot = &nodes;
        ExpandChildren(definition.node, inner, roots);
        if (roots.empty()) return;

        for (auto& own : roots.front().attributes) {
            // Has to be marked before the user's attributes are applied, or a style among them
            // could not replace the root's own.
            own.fromWidget = true;
            if (own.name == "size" && !roots.front().Find("anchor")) own.fixedAxesOnly = true;
        }
        for (auto& attribute : forRoot) Apply(roots.front(), std::move(attribute));
        // Nodes are left over when no Slot took them; they become children of the root.
        for (auto* rest : {&nodes, &extras}) std::ranges::move(*rest, std::back_inserter(roots.front().children));
        CheckHeight(roots.front());
        std::ranges::move(roots, std::back_inserter(out));
    }

    AssetSource& source_;
    const Theme& theme_ = TheTheme();
    std::map<std::string, Definition> included_;
    int depth_ = 0, elements_ = 0;
    std::size_t textSize_ = 0;
};

}  // namespace

void LayoutPlace::Fail(const std::string& problem) const {
    throw LoadError(Format("{0}:{1}: {2}", *file, line, problem));
}

const LayoutAttribute* LayoutElement::Find(std::string_view name) const {
    const auto found = std::ranges::find(attributes, name, &LayoutAttribute::name);
    return found == attributes.end() ? nullptr : &*found;
}

std::optional<AssetSource::File> FindLayoutFile(AssetSource& source, std::string_view name) {
    return source.Find(Format(&source == &BuiltIn() ? "layouts/{0}" : "{0}", name), {".xml"});
}

// The Document lives until ExpandFile returns. The elements hold their own strings and share the
// file name, so they need nothing of the XML afterwards.
std::vector<LayoutElement> ParseLayout(std::string_view xml, std::string file, AssetSource& source) {
    return Expander(source).ExpandFile(Document(xml, std::move(file), "Layout"));
}

const std::string& ThemeValue(std::string_view name) {
    const auto found = TheTheme().constants.find(name);
    if (found == TheTheme().constants.end()) ThemePlace().Fail(Format("unknown name ${0}", name));
    return found->second;
}

Color ThemeColor(std::string_view name) {
    if (const auto color = Color::Parse(ThemeValue(name))) return *color;
    ThemePlace().Fail(Format("${0} is not a colour", name));
}

// There are no variables here, so a name that is not a theme constant throws LoadError.
std::string ApplyTheme(std::string_view text) { return Substitution(TheTheme(), {}, ThemePlace()).Apply(text); }

}  // namespace engine
