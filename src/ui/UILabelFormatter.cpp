#include "ui/UILabelFormatter.h"

#include "engine/ui/UILabel.h"
#include "text/Localizer.h"

namespace game {

RECORD(UIInfoLabelFormatter, fmt, label, key)

void UIInfoLabelFormatter::Format(std::span<const FormatValue> args) {
    if (!label) return;
    if (!key.empty()) fmt = Localizer::LT(key.View());
    std::string text;
    const bool fine = FormatTo(text, Localizer::ResolveColors(fmt.View()).View(), args);
    if (fine) label->SetText(text);
    else label->SetText(Empty);
}

}  // namespace game
