#pragma once

#include "stage/dvn/words.h"

namespace dvn {

/// The labels that a script has passed, by name, with the index of their line.
class Label {
public:
    void AddLabel(const std::string& name, int index) { labels_[name] = index; }
    bool IsHitLabel(const std::string& name) const { return labels_.contains(name); }
    const std::map<std::string, int>& LabelDic() const { return labels_; }

    /// The first line that sets the label, passed or not; -1 when there is none. Jumps go by this and not by the
    /// table, for includes move the lines.
    static int SerchLabel(const ScriptLines& lines, std::string_view name) {
        constexpr std::string_view kWord = "#label";
        const auto found = std::ranges::find_if(lines, [&](const ScriptLine& line) {
            const auto text = line.Content();
            return text.size() > kWord.size() && text.starts_with(kWord) && text.substr(kWord.size() + 1) == name;
        });
        return found == lines.end() ? -1 : static_cast<int>(found - lines.begin());
    }

private:
    std::map<std::string, int> labels_;
};

}  // namespace dvn
