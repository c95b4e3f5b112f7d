#include "engine/ui/Theme.h"

#include <simdjson.h>

#include "engine/base/Log.h"

namespace engine {
namespace dom = simdjson::dom;

static bool ParseColor(std::string_view text, Color& out) {
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return false;
    uint32_t value = 0;
    for (const char c : text.substr(1)) {
        const int digit = c >= '0' && c <= '9' ? c - '0' : c >= 'a' && c <= 'f' ? c - 'a' + 10 : c >= 'A' && c <= 'F' ? c - 'A' + 10 : -1;
        if (digit < 0) return false;
        value = value << 4 | uint32_t(digit);
    }
    out = text.size() == 7 ? Color::Rgb(value) : Color::Rgba(value);
    return true;
}

/// Every colour and number below `node`, under its way through the file.
static void Collect(dom::element node, const std::string& path, Dict<String, Color>& colors, Dict<String, float>& numbers) {
    Color color;
    if (node.is_number()) {
        numbers.Add(path, float(double(node)));
    } else if (node.is_string()) {
        if (ParseColor(node.get_string(), color)) colors.Add(path, color);
    } else if (node.is_object()) {
        for (const auto [key, value] : node.get_object().value())
            Collect(value, path.empty() ? std::string(key) : path + "." + std::string(key), colors, numbers);
    }
}

static float Seconds(dom::element motion, std::initializer_list<const char*> names) {
    for (const char* name : names) {
        double milliseconds;
        if (!motion[name].get(milliseconds)) return float(milliseconds / 1000);
    }
    return 0;
}

static String Text(dom::element node, const char* name, const char* otherwise = "") {
    std::string_view text;
    return node[name].get(text) ? String(otherwise) : String(text);
}

Ptr<Theme> Theme::Load(const String& path) {
    simdjson::padded_string text;
    if (simdjson::padded_string::load(path.View()).get(text)) {
        LogError(path + ": can't be read");
        return nullptr;
    }
    Ptr<Theme> theme = Read(text);
    if (!theme) LogError(path + ": not a theme");
    return theme;
}

Ptr<Theme> Theme::Read(std::string_view json) {
    dom::parser parser;
    dom::element root, colours, motion, shadow;
    if (const auto error = parser.parse(json.data(), json.size()).get(root)) {
        LogError(std::string("theme: ") + simdjson::error_message(error));
        return nullptr;
    }
    if (root["colours"].get(colours) || root["motion"].get(motion) || root["shadow"].get(shadow)) {
        LogError("theme: expected colours, motion and shadow");
        return nullptr;
    }
    auto theme = std::make_shared<Theme>();
    Collect(colours, "", theme->colors, theme->numbers);
    Collect(root, "", theme->colors, theme->numbers);

    const char* const names[] = {"night", "paper"};
    for (int g = 0; g < 2; ++g) {
        const auto color = [&](const char* part) { return theme->GetColor(std::string(names[g]) + "." + part); };
        theme->grounds[g] = {color("surface"), color("raised"), color("hollow"), color("line"),   color("text"),
                             color("muted"),   color("accent"), color("good"),   color("danger"), color("info")};
    }

    dom::array rarities;
    if (!colours["rarity"].get(rarities)) {
        for (const dom::element entry : rarities) {
            RarityLook look;
            look.name = Text(entry, "name");
            ParseColor(Text(entry, "light"), look.light);
            ParseColor(Text(entry, "deep"), look.deep);
            ParseColor(Text(entry, "text"), look.text);
            look.mark = Text(entry, "marks");
            int64_t count = 0;
            if (!entry["count"].get(count)) look.marks = int(count);
            theme->rarities.push_back(look);
        }
    }

    for (const auto [name, entry] : shadow.get_object().value()) {
        const std::string path = "shadow." + std::string(name) + ".";
        theme->shadows.Add(name, {theme->numbers.ValueOf(String(path + "y")), theme->numbers.ValueOf(String(path + "blur")),
                                  theme->numbers.ValueOf(String(path + "alpha"))});
    }
    for (const auto [name, entry] : motion.get_object().value()) {
        dom::object curves;
        if (name == "easings" && !entry.get(curves)) {
            for (const auto [curve, points] : curves) {
                double p[4] = {};
                size_t i = 0;
                if (dom::array list; !points.get(list))
                    for (const dom::element value : list)
                        if (double number; i < 4 && !value.get(number)) p[i++] = number;
                if (i == 4) theme->easings.Add(curve, {float(p[0]), float(p[1]), float(p[2]), float(p[3])});
            }
        } else if (entry.is_object()) {
            MotionLook look;
            look.time = Seconds(entry, {"time", "in", "down", "period"});
            look.back = Seconds(entry, {"out", "up"});
            look.each = Seconds(entry, {"each"});
            if (int64_t most; !entry["most"].get(most)) look.most = int(most);
            look.ease = Text(entry, "ease", "inOut");
            theme->motions.Add(name, look);
        }
    }
    return theme;
}

const RarityLook& Theme::Rarity(int no) const {
    static const RarityLook none;
    if (rarities.empty()) return none;
    const int last = int(rarities.size());
    return rarities[size_t((no < 1 ? 1 : no > last ? last : no) - 1)];
}

Color Theme::GetColor(std::string_view path) const {
    if (const Color* found = colors.Find(path)) return *found;
    ReportOnce("colour", path);
    return {};
}

float Theme::Number(std::string_view path) const {
    if (const float* found = numbers.Find(path)) return *found;
    ReportOnce("number", path);
    return 0;
}

int Theme::TextSize(std::string_view use) const {
    if (const float* found = numbers.Find(String("type.sizes." + std::string(use)))) return int(*found);
    ReportOnce("text size", use);
    return 20;
}

const ShadowLook& Theme::Shadow(std::string_view name) const {
    static const ShadowLook none;
    if (const ShadowLook* found = shadows.Find(name)) return *found;
    ReportOnce("shadow", name);
    return none;
}

const MotionLook& Theme::Motion(std::string_view name) const {
    static const MotionLook none;
    if (const MotionLook* found = motions.Find(name)) return *found;
    ReportOnce("motion", name);
    return none;
}

float Theme::Ease(std::string_view ease, float t) const {
    const Vec4* curve = easings.Find(ease);
    if (!curve) {
        ReportOnce("easing", ease);
        return Clamp01(t);
    }
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    // x(s) rises steadily: halve until it meets t, then read y(s).
    const auto bezier = [](float a, float b, float s) { return 3 * (1 - s) * (1 - s) * s * a + 3 * (1 - s) * s * s * b + s * s * s; };
    float low = 0, high = 1;
    for (int i = 0; i < 16; ++i) {
        const float middle = (low + high) / 2;
        (bezier(curve->x, curve->z, middle) < t ? low : high) = middle;
    }
    return bezier(curve->y, curve->w, (low + high) / 2);
}

void Theme::ReportOnce(std::string_view what, std::string_view name) const {
    if (reported.Add(std::string(what) + " " + std::string(name), true))
        LogWarning("the theme has no " + std::string(what) + " \"" + std::string(name) + "\"");
}

}  // namespace engine
