/*
 * Reads a theme from JSON into tables and answers lookups from them. Read first flattens colours
 * and numbers into dotted paths, builds the ground colours from these, then fills rarities,
 * shadows, easings and motions from their own sections. A lookup of an unknown name gives a
 * fallback and warns once through ReportOnce.
 */
#include "engine/ui/Theme.h"

#include "engine/base/Log.h"
#include "engine/json/Json.h"

namespace engine {

// Takes "#" with six or eight hex digits, in either case: "#C2C5D8" becomes 0xC2C5D8. On false
// `out` is untouched, so callers that ignore the result keep the default colour.
static bool ParseColor(std::string_view text, Color& out) {
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return false;
    uint32_t value = 0;
    for (const char c : text.substr(1)) {
        const int digit = c >= '0' && c <= '9' ? c - '0' : c >= 'a' && c <= 'f' ? c - 'a' + 10 : c >= 'A' && c <= 'F' ? c - 'A' + 10 : -1;
        if (digit < 0) return false;
        // Each digit takes four bits, so eight of them just fill the 32.
        value = value << 4 | uint32_t(digit);
    }
    out = text.size() == 7 ? Color::Rgb(value) : Color::Rgba(value);
    return true;
}

/// Every colour and number below `node`, under its way through the file.
static void Collect(const Json& node, const std::string& path, Dict<String, Color>& colors, Dict<String, float>& numbers) {
    Color color;
    if (node.IsNumber()) numbers.Add(path, node.Float());
    else if (node.IsText() && ParseColor(node.Text(), color)) colors.Add(path, color);
    // Only objects are descended into, so the members of a list get no path.
    if (!node.IsObject()) return;
    // The top level adds no dot: "paper" and below it "accent" give "paper.accent".
    for (const Json& child : node)
        Collect(child, path.empty() ? std::string(child.Name()) : path + "." + std::string(child.Name()), colors, numbers);
}

/// The first of several names that stands there, from milliseconds.
static float Seconds(const Json& motion, std::initializer_list<const char*> names) {
    for (const char* name : names)
        if (motion.Has(name)) return motion[name].Float() / 1000;
    return 0;
}

Ptr<Theme> Theme::Load(const String& path) {
    String error;
    const Ptr<const Json> json = Json::Load(path, &error);
    if (!json) LogError(error);
    else if (json->Has("colours")) return Read(*json);
    else LogError(path + ": expected a theme with \"colours\"");
    return nullptr;
}

Ptr<Theme> Theme::Read(const Json& json) {
    auto theme = std::make_shared<Theme>();
    const Json& colours = json["colours"];
    // The colours go in twice: from here as "paper.accent", and with the whole file as
    // "colours.paper.accent". The other sections, such as "type.sizes", are reached only by the
    // second pass.
    Collect(colours, "", theme->colors, theme->numbers);
    Collect(json, "", theme->colors, theme->numbers);

    // In the order of Ground, whose value is the index in On.
    const char* const names[] = {"night", "paper"};
    for (int g = 0; g < 2; ++g) {
        const auto color = [&](const char* part) { return theme->GetColor(std::string(names[g]) + "." + part); };
        // GetColor reads what Collect has stored, so this must come after it. The parts stand in
        // the order of the fields of GroundColors.
        theme->grounds[g] = {color("surface"), color("raised"), color("hollow"), color("line"),   color("text"),
                             color("muted"),   color("accent"), color("good"),   color("danger"), color("info")};
    }
    for (const Json& entry : colours["rarity"]) {
        // The position in the file is the rarity's number, starting at 1. "marks" fills `mark`,
        // the sign, and "count" fills `marks`, how often it stands.
        RarityLook look{entry["name"].Text(), {}, {}, {}, entry["marks"].Text(), entry["count"].Int()};
        ParseColor(entry["light"].Text(), look.light);
        ParseColor(entry["deep"].Text(), look.deep);
        ParseColor(entry["text"].Text(), look.text);
        theme->rarities.push_back(std::move(look));
    }
    for (const Json& entry : json["shadow"])
        theme->shadows.Add(entry.Name(), {entry["y"].Float(), entry["blur"].Float(), entry["alpha"].Float()});
    for (const Json& curve : json["motion"]["easings"])
        theme->easings.Add(curve.Name(), {curve[0].Float(), curve[1].Float(), curve[2].Float(), curve[3].Float()});
    for (const Json& entry : json["motion"]) {
        // The curves sit in the same section but are no movement.
        if (!entry.IsObject() || entry.Name() == "easings") continue;
        // {"in": 200, "out": 150} gives a time of 0.2 and a way back of 0.15 seconds. Without
        // "out" or "up" the way back is 0.
        theme->motions.Add(entry.Name(), {Seconds(entry, {"time", "in", "down", "period"}), Seconds(entry, {"out", "up"}),
                                          Seconds(entry, {"each"}), entry["most"].Int(), entry["ease"].Text("inOut")});
    }
    return theme;
}

const RarityLook& Theme::Rarity(int no) const {
    // Static, because a reference to it is returned.
    static const RarityLook none;
    if (rarities.empty()) return none;
    const int last = int(rarities.size());
    // With eight rarities, 0 reads as 1 and 12 as 8, at index 7.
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
    // The fraction is dropped: 14.6 becomes 14.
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
        // An unknown curve moves evenly.
        return Clamp01(t);
    }
    // The ends are answered exactly, as the halving below only comes near them.
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    // x(s) rises steadily: halve until it meets t, then read y(s).
    const auto bezier = [](float a, float b, float s) { return 3 * (1 - s) * (1 - s) * s * a + 3 * (1 - s) * s * s * b + s * s * s; };
    // The wanted s stays between `low` and `high`: if x at the middle is below t the lower half is
    // dropped, else the upper. Sixteen halvings leave a gap of 1/65536.
    float low = 0, high = 1;
    for (int i = 0; i < 16; ++i) {
        const float middle = (low + high) / 2;
        (bezier(curve->x, curve->z, middle) < t ? low : high) = middle;
    }
    // Not clamped, so a curve may pass 1 on its way.
    return bezier(curve->y, curve->w, (low + high) / 2);
}

void Theme::ReportOnce(std::string_view what, std::string_view name) const {
    // The kind is part of the key, so a missing colour and a missing number of one name are both
    // reported.
    if (reported.Add(std::string(what) + " " + std::string(name), true))
        LogWarning("the theme has no " + std::string(what) + " \"" + std::string(name) + "\"");
}

}  // namespace engine
