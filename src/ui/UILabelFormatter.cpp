#include "ui/UILabelFormatter.h"

#include "engine/ui/UILabel.h"
#include "text/Localizer.h"

namespace game {

RECORD(UIInfoLabelFormatter, fmt, label, key)

String ResolveColorTags(std::string_view text) {
    std::string out;
    for (size_t at = 0; at < text.size();) {
        const size_t tag = text.find("[$", at), end = tag == std::string_view::npos ? tag : text.find(']', tag);
        out += text.substr(at, end == std::string_view::npos ? end : tag - at);
        if (end == std::string_view::npos) break;
        const std::string_view name = text.substr(tag + 2, end - tag - 2);
        const String hex = UIInfoLabelFormatter::colorHex ? UIInfoLabelFormatter::colorHex(name) : String();
        out += '[';
        out += hex.empty() ? "FFFFFF" : hex.c_str();
        out += ']';
        at = end + 1;
    }
    return out;
}

void UIInfoLabelFormatter::Format(std::span<const FormatValue> args) {
    if (!label) return;
    if (!key.empty()) fmt = Localizer::LT(key.View());
    std::string text;
    const bool colored = fmt.find("[$") != std::string::npos;
    const bool fine = FormatTo(text, colored ? ResolveColorTags(fmt.View()).View() : fmt.View(), args);
    if (fine) label->SetText(text);
    else label->SetText(Empty);
}

}  // namespace game
