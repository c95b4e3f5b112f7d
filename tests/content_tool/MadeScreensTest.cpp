/*
 * Holds planned screens, the reading of member names and the fitting of texts to known results.
 * For the screens, a declaration from the JSON file is planned with a made-up measure, and Compare
 * sets each part against the file. Both sides are first written as the same short JSON by the
 * overloads of Json, so fields of different types compare as strings. The file may leave out
 * fields with default values, but a field left out must then really have its default.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/json/Json.h"
#include "tools/content/made/ReadDeclaration.h"

// Plans of ten screens were worked out once, part by part, with a measure that needs no font. They hold the layout in place.

using namespace content;

namespace {

const char* const File = "tests/content_tool/made-screens.json";

/// Whole widths by classes of signs; the first class that fits counts.
double MeasureByClass(std::string_view text, int size, Face face) {
    // Searches bytes, which is sound because a whole UTF-8 sign can't match in the middle of
    // another.
    const auto isIn = [](std::string_view set, std::string_view sign) { return set.find(sign) != set.npos; };
    int64_t units = 0;
    for (size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i]);
        // The first byte of a UTF-8 sign tells its length, so the text has to start on a whole
        // sign.
        const size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : first >= 0xC0 ? 2 : 1;
        const std::string_view sign = text.substr(i, length);
        i += length;
        // Longer signs leave 0 here, which keeps them out of the ASCII ranges below.
        const char c = length == 1 ? sign[0] : 0;
        // Units are thousandths of the text size. The narrow and wide sets come before the letter
        // ranges, or "i" would count 510 instead of 300. Signs from U+1100 on are wide, and
        // comparing bytes is enough, as UTF-8 sorts like the code points.
        if (c == ' ') units += 260;
        else if (c >= '0' && c <= '9') units += 550;
        else if (isIn("ijlItf.,:;!|()[]'’", sign)) units += 300;
        else if (isIn("mwMW%@", sign)) units += 860;
        else if (c >= 'A' && c <= 'Z') units += 650;
        else if (c >= 'a' && c <= 'z') units += 510;
        else if (length > 2 && sign >= "\u1100" && !isIn("’…→", sign)) units += 950;
        else units += 560;
    }
    // Factors in thousandths, indexed by the value of Face, so a further face needs an entry here.
    const int faces[] = {1000, 1060, 1120};
    // Whole numbers until this one division, so no rounding adds up. "Start" has 650 + 300 + 510 +
    // 510 + 300 = 2270 units, which at size 20 and factor 1000 makes 45.4.
    return double(units * size * faces[int(face)]) / 1000000;
}

// ---- a part as the file writes it: key by key, each value as short JSON ----

std::string Json(int value) { return std::to_string(value); }
// A plain char pointer would land here, because its conversion to bool is preferred to the one to
// std::string. Callers therefore wrap such names in std::string first.
std::string Json(bool value) { return value ? "true" : "false"; }
// Quotes within the text are not escaped; texts from the file pass through here too, so both sides
// stay alike.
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
// Size 0 means that there is no text, which counts as a default and may be missing in the file.
std::string Json(const FittedText& text) {
    return text.size ? "{\"size\":" + Json(text.size) + ",\"lines\":" + Json(text.lines) + "}" : "null";
}

// The keys are those of the file, and two depend on the kind: the number is "pager" on a panel and
// "text" elsewhere, the look is "form" on tabs. A field of Part without an entry here or a branch
// in Compare goes unchecked.
std::map<std::string, std::string> Fields(const Part& part) {
    // A fitted text takes precedence over the raw value, as both share the key "value".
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

/// The same short form of what stands in the file.
std::string Json(const engine::Json& value) {
    using Kind = engine::Json::Kind;
    switch (value.GetKind()) {
        case Kind::Null:
            return "null";
        case Kind::Bool:
            return Json(value.Bool());
        case Kind::Int:
            return Json(value.Int());
        case Kind::Double:
            // Goes through MemberValue so that a fraction is spelled as Fields spells it.
            return MemberValue(value.Double()).Shown();
        case Kind::Text:
            return Json(std::string(value.Text()));
        case Kind::List:
        case Kind::Object:
            break;
    }
    std::string text;
    for (const engine::Json& item : value)
        text += (text.empty() ? "" : ",") + (value.IsObject() ? Json(std::string(item.Name())) + ":" : "") + Json(item);
    return value.IsObject() ? "{" + text + "}" : "[" + text + "]";
}

// The assertion on the count keeps expected[i] within range. It leaves this function only, so the
// caller goes on to the next screen.
void Compare(const engine::Json& expected, const std::vector<Part>& parts, const std::string& where, bool inRow) {
    ASSERT_EQ(expected.size(), parts.size()) << where;
    for (size_t i = 0; i < parts.size(); ++i) {
        const Part& part = parts[i];
        const std::string here = where + ", part " + std::to_string(i) + " (" + NameOf(part.kind) + " " + part.member + ")";
        std::map<std::string, std::string> fields = Fields(part);
        for (const engine::Json& value : expected[i]) {
            const std::string key(value.Name());
            // A cell holds parts of its own, so it is compared here field by field and its parts
            // by recursion.
            if (key == "cell") {
                EXPECT_EQ(value["w"].Int(), part.cell.width) << here;
                EXPECT_EQ(value["h"].Int(), part.cell.height) << here;
                EXPECT_EQ(value["c"].Int(), part.cell.columns) << here;
                EXPECT_EQ(value["form"].Text(), part.cell.form) << here;
                if (value.Has("parts")) Compare(value["parts"], part.cell.parts, here, true);
                continue;
            }
            // A key that Fields doesn't know yields an empty string, which no Json overload
            // returns, so a misspelt key fails too. What was compared is erased, and the rest must
            // be defaults.
            EXPECT_EQ(fields[key], Json(value)) << here << ": " << key;
            fields.erase(key);
        }
        if (inRow) fields.erase("member");  // the file does not say whose they are
        for (const auto& [key, value] : fields) EXPECT_TRUE(IsDefault(value)) << here << ": " << key << " is " << value;
    }
}

}  // namespace

TEST(MadeScreens, PartsStandWhereTheRulePutsThem) {
    const auto file = engine::Json::Load(File);
    ASSERT_TRUE(file);
    // Without this an empty list of cases would pass with nothing compared.
    EXPECT_GT((*file)["cases"].size(), 0u);
    for (const engine::Json& entry : (*file)["cases"]) {
        const Declaration declaration = ReadDeclaration(entry["declaration"]);
        PlanOptions options;
        options.width = entry["w"].Int(), options.height = entry["h"].Int();
        options.measure = MeasureByClass;
        Compare(entry["parts"], Plan(declaration, options), std::string(entry["name"].Text()), false);
    }
}

// Counts the parts for each fact in three wide windows and an upright one: 0 means that it was
// lost beside the list, 2 that it stands there twice.
TEST(MadeScreens, FactsBesideAListNeverGetLost) {
    Declaration declaration;
    declaration.title = "Companies on the road tonight";
    declaration.members.resize(3);
    declaration.members[0].name = "listTeams", declaration.members[0].count = 12;
    declaration.members[1].name = "labelRemainTime", declaration.members[1].value = "02:14:36";
    declaration.members[2].name = "labelGuildName", declaration.members[2].value = "The Quiet Spoons of the Old Harbour";
    PlanOptions options;
    options.measure = MeasureByClass;
    for (const auto& [width, height] : {std::pair{1600, 720}, {1280, 720}, {960, 720}, {720, 1280}}) {
        options.width = width, options.height = height;
        for (const char* name : {"labelRemainTime", "labelGuildName"}) {
            int shown = 0;
            for (const Part& part : Plan(declaration, options)) shown += part.member == name;
            EXPECT_EQ(shown, 1) << name << " in a window " << width << " wide";
        }
    }
}

TEST(MadeScreens, NamesSayKindWordsAndSign) {
    const auto file = engine::Json::Load(File);
    ASSERT_TRUE(file);
    for (const engine::Json& entry : (*file)["names"]) {
        const std::string_view name = entry["name"].Text();
        // The label and the sign below are worked out from these words, so a wrong split shows up
        // in several expectations at once.
        const NameMeaning meaning = Understand(name);
        Words words;
        for (const engine::Json& word : entry["words"]) words.emplace_back(word.Text());
        EXPECT_EQ(NameOf(meaning.kind), entry["kind"].Text()) << name;
        EXPECT_EQ(meaning.words, words) << name;
        EXPECT_EQ(meaning.isCaption, entry["caption"].Bool()) << name;
        EXPECT_EQ(Say(meaning.words), entry["label"].Text()) << name;
        EXPECT_EQ(SignOf(meaning.words), entry["sign"].Text()) << name;
    }
}

// One line is tried at each size first, and only the smallest size breaks: "Change" would fit 60
// at size 20, yet the two lines come out at 18. With one line allowed, six signs of 9 fit, the
// last being the ellipsis, while a number is shortened to 1.2M instead. A soft hyphen becomes
// visible where the line breaks. In the last case two signs fit a line, but 灯 moves down to keep
// the closing mark off the start.
TEST(MadeScreens, TextsFitBySizeThenLinesThenCut) {
    // Each sign is half the size wide: 10 at size 20 and 9 at 18. "Start" thus needs exactly 50,
    // or 45 when the width is 46.
    const MeasureText tenASign = [](std::string_view text, int size, Face) { return double(CountSigns(text)) * size / 2; };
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
