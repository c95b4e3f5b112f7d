/*
 * Fills labels from formats and reads enumerations' names out of their declaration's text, so that
 * templates can name their values.
 */
#include "ui/UILabelFormatter.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

#include "engine/ui/UILabel.h"
#include "text/Localizer.h"

namespace game {

RECORD(UIInfoLabelFormatter, fmt, label, key)

void UIInfoLabelFormatter::Format(std::span<const FormatValue> args) {
    if (!label) return;
    // A key wins over the template's own text and is looked up each time, so a changed language
    // shows at the next Format.
    if (!key.empty()) fmt = Localizer::LT(key.View());
    std::string text;
    const bool fine = FormatTo(text, Localizer::ResolveColors(fmt.View()).View(), args);
    if (fine) label->SetText(text);
    else label->SetText(Empty);
}

EnumeratorNames::EnumeratorNames(const char* typeName, std::string_view enumerators) {
    const auto isLetter = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
    std::vector<int32_t> values;
    for (size_t at = 0; at < enumerators.size();) {
        if (!isLetter(enumerators[at])) {
            ++at;
            continue;
        }
        const size_t begin = at;
        while (at < enumerators.size() && isLetter(enumerators[at])) ++at;
        texts.emplace_back(enumerators.substr(begin, at - begin));
        const std::string_view rest = enumerators.substr(at, std::min(enumerators.find(',', at), enumerators.size()) - at);
        const size_t equals = rest.find('=');
        // Without a number it is one more than the last: "(None, Date = 100, DayOfWeek)" gives 0,
        // 100, 101.
        values.push_back(equals != rest.npos ? std::atoi(std::string(rest.substr(equals + 1)).c_str())
                         : values.empty()    ? 0
                                             : values.back() + 1);
        at += rest.size();
    }
    // Only now, as names points into the strings of texts, which may move while that list still
    // grows.
    for (size_t i = 0; i < texts.size(); ++i) names.push_back({texts[i].c_str(), values[i]});
    type = {typeName, names};
}

}  // namespace game
