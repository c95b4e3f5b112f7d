#include <gtest/gtest.h>
#include <simdjson.h>

#include <charconv>
#include <map>

#include "tools/content/made/Plan.h"

// Plans of ten screens were worked out once, part by part, with a measure that needs no font. They hold the layout in place.

using namespace content;
namespace dom = simdjson::dom;

namespace {

const char* const File = "tests/content_tool/made-screens.json";

/// Whole widths by classes of signs; the first class that fits counts.
double MeasureByClass(std::string_view text, int size, Face face) {
    const auto isIn = [](std::string_view set, std::string_view sign) { return set.find(sign) != set.npos; };
    int64_t units = 0;
    for (size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i]);
        const size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : first >= 0xC0 ? 2 : 1;
        const std::string_view sign = text.substr(i, length);
        i += length;
        const char c = length == 1 ? sign[0] : 0;
        if (c == ' ') units += 260;
        else if (c >= '0' && c <= '9') units += 550;
        else if (isIn("ijlItf.,:;!|()[]'’", sign)) units += 300;
        else if (isIn("mwMW%@", sign)) units += 860;
        else if (c >= 'A' && c <= 'Z') units += 650;
        else if (c >= 'a' && c <= 'z') units += 510;
        else if (length > 2 && sign >= "\u1100" && !isIn("’…→", sign)) units += 950;
        else units += 560;
    }
    const int faces[] = {1000, 1060, 1120};
    return double(units * size * faces[int(face)]) / 1000000;
}

std::string Text(dom::element from, const char* name) {
    std::string_view text;
    return from[name].get(text) ? std::string() : std::string(text);
}

std::vector<Member> ReadMembers(dom::array from) {
    std::vector<Member> members;
    for (const dom::element entry : from) {
        Member member;
        member.name = Text(entry, "name");
        if (const std::string kind = Text(entry, "is"); !kind.empty()) member.is = MemberKindOf(kind);
        if (dom::element value; !entry["value"].get(value)) {
            if (value.is_string()) member.value = std::string(std::string_view(value));
            else if (value.is_bool()) member.value = bool(value);
            else member.value = double(value);
        }
        if (int64_t count; !entry["count"].get(count)) member.count = int(count);
        if (dom::array keys; !entry["keys"].get(keys)) {
            member.keys.emplace();
            for (const dom::element key : keys) member.keys->push_back(std::string(std::string_view(key)));
        }
        if (dom::array of; !entry["of"].get(of)) member.of = ReadMembers(of);
        if (dom::array below; !entry["members"].get(below)) member.members = ReadMembers(below);
        member.page = Text(entry, "page");
        member.look = Text(entry, "look");
        member.type = Text(entry, "type");
        members.push_back(std::move(member));
    }
    return members;
}

// ---- a part as the file writes it: key by key, each value as short JSON ----

std::string Json(int value) { return std::to_string(value); }
std::string Json(bool value) { return value ? "true" : "false"; }
std::string Json(const std::string& value) { return "\"" + value + "\""; }
std::string Json(const FittedText& text);
std::string Json(const Cost& cost) { return "{\"text\":" + Json(cost.text) + ",\"of\":" + Json(cost.of) + "}"; }
std::string Json(const PlannedTab& tab) {
    return "{\"x\":" + Json(tab.x) + ",\"w\":" + Json(tab.width) + ",\"text\":" + Json(tab.text) + ",\"size\":" + Json(tab.size) +
           ",\"on\":" + Json(tab.isOn) + "}";
}
std::string Json(const MemberValue& value) {
    return value.kind == MemberValue::Kind::None ? "null" : value.kind == MemberValue::Kind::Text ? Json(value.text) : value.Shown();
}
template <class T>
std::string Json(const std::vector<T>& list) {
    std::string text = "[";
    for (const T& item : list) text += (text.size() > 1 ? "," : "") + Json(item);
    return text + "]";
}
std::string Json(const FittedText& text) {
    return text.size ? "{\"size\":" + Json(text.size) + ",\"lines\":" + Json(text.lines) + "}" : "null";
}

std::map<std::string, std::string> Fields(const Part& part) {
    const bool isFitted = part.valueText.size != 0;
    return {{"kind", Json(std::string(NameOf(part.kind)))},
            {"x", Json(part.x)},
            {"y", Json(part.y)},
            {"w", Json(part.width)},
            {"h", Json(part.height)},
            {"in", Json(part.inView)},
            {"id", Json(part.view)},
            {"member", Json(part.member)},
            {"size", Json(part.text.size)},
            {"lines", Json(part.text.lines)},
            {"label", Json(part.label)},
            {"value", isFitted ? Json(part.valueText) : Json(part.value)},
            {part.kind == PartKind::Panel ? "pager" : "text", Json(part.number)},
            {"from", Json(part.from)},
            {"plus", Json(part.plus)},
            {"sign", Json(part.sign)},
            {part.kind == PartKind::Tabs ? "form" : "look", Json(part.look)},
            {"cost", part.cost ? Json(*part.cost) : "null"},
            {"marks", Json(part.marks)},
            {"items", Json(part.tabs)},
            {"n", Json(part.count)},
            {"all", Json(part.all)},
            {"gx", Json(part.gapX)},
            {"gap", Json(part.gapY)},
            {"full", Json(part.full)},
            {"side", Json(part.side)},
            {"textW", Json(part.textWidth)},
            {"purse", Json(part.purse)},
            {"signs", Json(part.hasSigns)},
            {"two", Json(part.isTwoLines)},
            {"on", Json(part.isOn)},
            {"center", Json(part.isCentered)},
            {"quiet", Json(part.isQuiet)},
            {"night", Json(part.isNight)},
            {"face", Json(part.isFace)},
            {"glow", Json(part.hasGlow)}};
}

bool IsDefault(const std::string& json) { return json == "null" || json == "0" || json == "false" || json == "\"\"" || json == "[]"; }

void Compare(dom::array expected, const std::vector<Part>& parts, const std::string& where, bool inRow) {
    ASSERT_EQ(expected.size(), parts.size()) << where;
    for (size_t i = 0; i < parts.size(); ++i) {
        const Part& part = parts[i];
        const std::string here = where + ", part " + std::to_string(i) + " (" + NameOf(part.kind) + " " + part.member + ")";
        std::map<std::string, std::string> fields = Fields(part);
        for (const auto [name, value] : dom::object(expected.at(i))) {
            const std::string key(name);
            if (key == "cell") {
                EXPECT_EQ(int64_t(value["w"]), part.cell.width) << here;
                EXPECT_EQ(int64_t(value["h"]), part.cell.height) << here;
                EXPECT_EQ(int64_t(value["c"]), part.cell.columns) << here;
                EXPECT_EQ(std::string_view(value["form"]), part.cell.form) << here;
                if (dom::array row; !value["parts"].get(row)) Compare(row, part.cell.parts, here, true);
                continue;
            }
            EXPECT_EQ(fields[key], simdjson::to_string(value)) << here << ": " << key;
            fields.erase(key);
        }
        if (inRow) fields.erase("member");  // the file does not say whose they are
        for (const auto& [key, value] : fields) EXPECT_TRUE(IsDefault(value)) << here << ": " << key << " is " << value;
    }
}

}  // namespace

TEST(MadeScreens, PartsStandWhereTheRulePutsThem) {
    dom::parser parser;
    const dom::element root = parser.load(File);
    for (const dom::element entry : dom::array(root["cases"])) {
        const dom::element from = entry["declaration"];
        Declaration declaration;
        declaration.title = Text(from, "title");
        declaration.isPopup = from.at_key("popup").error() == simdjson::SUCCESS;
        declaration.members = ReadMembers(from["members"]);
        PlanOptions options;
        options.width = int(int64_t(entry["w"])), options.height = int(int64_t(entry["h"]));
        options.measure = MeasureByClass;
        Compare(entry["parts"], Plan(declaration, options), Text(entry, "name"), false);
    }
}

TEST(MadeScreens, NamesSayKindWordsAndSign) {
    dom::parser parser;
    const dom::element root = parser.load(File);
    for (const dom::element entry : dom::array(root["names"])) {
        const std::string name = Text(entry, "name");
        const NameMeaning meaning = Understand(name);
        Words words;
        for (const dom::element word : dom::array(entry["words"])) words.push_back(std::string(std::string_view(word)));
        EXPECT_EQ(NameOf(meaning.kind), Text(entry, "kind")) << name;
        EXPECT_EQ(meaning.words, words) << name;
        EXPECT_EQ(meaning.isCaption, entry.at_key("caption").error() == simdjson::SUCCESS) << name;
        EXPECT_EQ(Say(meaning.words), Text(entry, "label")) << name;
        EXPECT_EQ(SignOf(meaning.words), Text(entry, "sign")) << name;
    }
}

TEST(MadeScreens, TextsFitBySizeThenLinesThenCut) {
    const Measure tenASign = [](std::string_view text, int size, Face) { return double(CountSigns(text)) * size / 2; };
    struct {
        const char* text;
        double width;
        int lines;
        FittedText fitted;
    } cases[] = {
        {"Start", 50, 1, {20, {"Start"}}},
        {"Start", 46, 1, {18, {"Start"}}},
        {"Change line", 60, 2, {18, {"Change", "line"}}},
        {"Change line", 60, 1, {18, {"Chang…"}}},
        {"1,284,500", 60, 1, {18, {"1.2M"}}},
        {"Zauber\u00ADspiegel", 72, 2, {18, {"Zauber-", "spiegel"}}},
        {"路灯。亮", 20, 3, {18, {"路", "灯。", "亮"}}},  // no line begins with a closing mark
    };
    for (const auto& c : cases) {
        const FittedText fitted = Fit(c.text, c.width, {20, 18}, Face::Regular, c.lines, tenASign);
        EXPECT_EQ(fitted.size, c.fitted.size) << c.text;
        EXPECT_EQ(fitted.lines, c.fitted.lines) << c.text;
    }
}
