/*
 * Makes up names from pairs of words and puts the known ones into Korean, alone or within JSON and
 * binary messages. The number of a company chooses its words, and a map built on first use leads
 * from each possible English name to the Korean one. JsonInKorean and MessageInKorean cut their
 * input into texts, ask Told about each and copy everything else. Only a text that matches as a
 * whole, up to a '#', is replaced, so what isn't in the tables stays as it was written.
 */
#include "sandbox/RoadNames.h"

#include <cstdint>
#include <iterator>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

#include "engine/text/Format.h"
#include "sandbox/Likeness.h"

namespace game {
namespace {

struct Word {
    const char *english, *korean;
};
// 18 kinds and 41 things make 738 names. A change of order or number here gives rivals other
// names.
constexpr Word RivalKinds[] = {
    {"Nine", "아홉"},      {"Silver", "은빛"},      {"Second", "두 번째"}, {"Muddy", "흙투성이"}, {"Whistling", "휘파람 부는"},
    {"Patient", "느긋한"}, {"Lucky", "운 좋은"},    {"Painted", "색칠한"}, {"Northern", "북쪽"},  {"Hollow", "속 빈"},
    {"Polite", "공손한"},  {"Barefoot", "맨발"},    {"Amber", "호박빛"},   {"Restless", "들뜬"},  {"Rainy", "비 맞은"},
    {"Seven", "일곱"},     {"Stubborn", "고집 센"}, {"Harbour", "항구"}};
constexpr Word RivalThings[] = {
    {"Spoons", "숟가락"},     {"Buttons", "단추"},   {"Ladders", "사다리"},    {"Thimbles", "골무"},  {"Bellows", "풀무"},
    {"Umbrellas", "우산"},    {"Drums", "북"},       {"Needles", "바늘"},      {"Feathers", "깃털"},  {"Barrels", "나무통"},
    {"Trumpets", "나팔"},     {"Chimneys", "굴뚝"},  {"Sparrows", "참새"},     {"Anchors", "닻"},     {"Candles", "양초"},
    {"Ribbons", "리본"},      {"Pedlars", "행상"},   {"Masks", "가면"},        {"Lanterns", "등불"},  {"Kites", "연"},
    {"Wagons", "마차"},       {"Spindles", "물레"},  {"Bonnets", "모자"},      {"Pockets", "주머니"}, {"Gloves", "장갑"},
    {"Teapots", "찻주전자"},  {"Ferrets", "족제비"}, {"Pebbles", "조약돌"},    {"Marbles", "구슬"},   {"Stilts", "죽마"},
    {"Whistles", "호루라기"}, {"Puddings", "푸딩"},  {"Buckles", "버클"},      {"Sleeves", "소매"},   {"Corks", "코르크"},
    {"Tickets", "입장권"},    {"Bobbins", "실타래"}, {"Saucers", "받침 접시"}, {"Hinges", "경첩"},    {"Acorns", "도토리"},
    {"Crickets", "귀뚜라미"}};
// "Painted" is a kind of rivals, too, and some things are shared, so that "Painted Spoons" comes
// from both tables. Such words need the same Korean in both, since the map keeps only one entry.
constexpr Word NeighbourKinds[] = {{"Paper", "종이"},       {"Copper", "구리"},      {"Crooked", "삐뚜름한"}, {"Winter", "겨울"},
                                   {"Humming", "흥얼대는"}, {"Borrowed", "빌려 온"}, {"Quiet", "조용한"},     {"Painted", "색칠한"},
                                   {"Wooden", "나무"},      {"Midnight", "한밤의"}};
constexpr Word NeighbourThings[] = {{"Lanterns", "등불"}, {"Fiddles", "깽깽이"}, {"Wagons", "마차"},
                                    {"Kites", "연"},      {"Kettles", "주전자"}, {"Ladders", "사다리"},
                                    {"Buttons", "단추"},  {"Spoons", "숟가락"},  {"Gloves", "장갑"}};
static_assert(std::size(NeighbourKinds) * std::size(NeighbourThings) == RoadNames::Neighbours);

// Names of houses and their notices, letter for letter as in RoadHouses.cpp: a full stop more and
// the text is no longer found. Each needs a space and at most 60 characters, or Find turns it
// away.
constexpr Word Houses[] = {{"Third Floor", "삼층집"},
                           {"Wet Paint", "칠 주의"},
                           {"Two Kettles", "주전자 둘"},
                           {"Odd Socks", "짝짝이 양말"},
                           {"The Long Lunch", "긴 점심"},
                           {"Nine Umbrellas", "우산 아홉"},
                           {"Soft Landing", "폭신한 착지"},
                           {"Last Match", "마지막 성냥"},
                           {"The Warm Side", "따뜻한 쪽"},
                           {"Spare Chair", "남는 의자"},
                           {"Under the Eaves", "처마 밑"},
                           {"The Loose Board", "헐거운 마루"},
                           {"Mind the fourth step.", "넷째 계단을 조심하세요."},
                           {"Don't lean on anything.", "아무 데도 기대지 마세요."},
                           {"Always one too many for tea. Bring your own cup.", "차 마실 사람이 늘 한 명 많아요. 컵은 챙겨 오세요."},
                           {"Found: one left boot.", "왼쪽 장화 한 짝을 주웠어요."},
                           {"Back soon.", "곧 돌아와요."},
                           {"Knock twice.", "두 번 두드리세요."},
                           {"The roof is being mended. Look up.", "지붕을 고치는 중이에요. 위를 보세요."},
                           {"Who had the last match?", "마지막 성냥 누가 가져갔어요?"},
                           {"Soup at six. Bring spoons.", "여섯 시에 수프가 있어요. 숟가락은 챙겨 오세요."},
                           {"There is one.", "자리 하나 있어요."},
                           {"Quiet after ten.", "열 시부터는 조용히 해 주세요."},
                           {"Not that one. The other one.", "그 널 말고, 그 옆이요."}};

String Joined(const char* first, const char* second) { return Format("{0} {1}", first, second); }

/// The Korean names by the English ones.
const std::unordered_map<std::string, std::string>& All() {
    static const auto all = [] {
        std::unordered_map<std::string, std::string> known;
        const auto add = [&known](const auto& kinds, const auto& things) {
            for (const Word& kind : kinds)
                for (const Word& thing : things)
                    known[std::string(Joined(kind.english, thing.english))] = std::string(Joined(kind.korean, thing.korean));
        };
        add(RivalKinds, RivalThings);
        add(NeighbourKinds, NeighbourThings);
        for (const Word& house : Houses) known[house.english] = house.korean;
        return known;
    }();
    return all;
}
const std::string* Find(std::string_view name) {
    // Nearly every text of an answer comes through here, so what can't be a name is turned away
    // before a string is made for the search. Every key of the map has a space in it; a longer key
    // than this would never be found.
    constexpr size_t Longest = 60;
    if (name.size() > Longest || name.find(' ') == std::string_view::npos) return nullptr;
    const auto found = All().find(std::string(name));
    return found == All().end() ? nullptr : &found->second;
}

/// The number that follows a name stays.
std::string Told(std::string_view text) {
    // "Odd Socks#12" is looked up as "Odd Socks", and "#12" is put behind the Korean. An empty
    // result means that it is no known name, and callers then keep their own text.
    const std::string_view name = text.substr(0, text.find('#'));
    const std::string* korean = Find(name);
    return korean ? *korean + std::string(text.substr(name.size())) : std::string();
}

/// What a letter tells is JSON once more, within a text. What players write is none.
std::string ToldWithin(std::string_view text) {
    // In a text within a text each quotation mark has a backslash before it. Cutting there gives
    // keys, values and the signs between them alike; the signs match no name and are copied.
    constexpr std::string_view Quote = "\\\"";
    std::string out;
    while (true) {
        const size_t end = std::min(text.find(Quote), text.size());
        const std::string_view part = text.substr(0, end);
        const std::string told = Told(part);
        out += told.empty() ? part : told;
        if (end == text.size()) return out;
        out += Quote;
        text.remove_prefix(end + Quote.size());
    }
}

// Seven bits to a byte, the lowest first; a set top bit says that more follow. The bytes 0xC8 0x01
// are 72 + 128 = 200. It fails if the data ends too early or the tenth byte still isn't the last,
// and `data` has moved on by then.
bool ReadNumber(std::string_view& data, uint64_t& number) {
    number = 0;
    for (int shift = 0; shift < 64 && !data.empty(); shift += 7) {
        const auto byte = uint8_t(data.front());
        data.remove_prefix(1);
        number |= uint64_t(byte & 0x7f) << shift;
        if (byte < 0x80) return true;
    }
    return false;
}
void WriteNumber(std::string& out, uint64_t number) {
    // The cast keeps the low eight bits, of which the top one is set: 200 becomes 0xC8, then 0x01.
    // Zero still writes one byte.
    for (; number >= 0x80; number >>= 7) out += char(number | 0x80);
    out += char(number);
}

/// Fields are found without knowing which message it is: what has a length is a name, a message with names in it, or stays to the byte.
/// False: there is no name in it, or it is no message, and `out` is of no use.
bool Retell(std::string_view data, std::string& out, int depth = 0) {
    constexpr int Deepest = 12;  // somebody else may have written what is in there
    // What lies deeper is copied unread, which bounds the recursion.
    if (depth > Deepest) return false;
    enum { Number = 0, EightBytes = 1, Text = 2, FourBytes = 5 };
    bool hasNames = false;
    while (!data.empty()) {
        // Remembered from before the tag, so that a field without a length can be copied whole,
        // just as it was.
        const std::string_view field = data;
        uint64_t tag, length = 0;
        // The lower three bits are the kind, the rest is the field's number. Below 8 that number
        // would be 0, which no message has.
        if (!ReadNumber(data, tag) || tag < 8) return false;
        const int kind = int(tag & 7);
        // For a Number this reads past the value itself, for a Text it reads the length; the other
        // kinds have nothing to read here.
        if (kind == Number ? !ReadNumber(data, length) : kind == Text && !ReadNumber(data, length)) return false;
        if (kind != Text) {
            const size_t size = kind == EightBytes ? 8 : kind == FourBytes ? 4 : 0;
            // A kind that isn't in the list, or fewer bytes than it needs: this is no message.
            if ((kind != Number && size == 0) || data.size() < size) return false;
            data.remove_prefix(size);
            out += field.substr(0, field.size() - data.size());
            continue;
        }
        // The length is whatever the data claims, so it is compared with what is left before
        // anything is cut off.
        if (data.size() < length) return false;
        const std::string_view part = data.substr(0, length);
        data.remove_prefix(length);
        std::string told = Told(part);
        // Plain text may look like a message by chance. That does no harm: it is replaced only if
        // a name is found inside, and otherwise the part goes back in, over whatever the attempt
        // has left in `told`.
        if (!told.empty() || Retell(part, told, depth + 1)) hasNames = true;
        else told = part;
        WriteNumber(out, tag);
        // Korean has another length in bytes than English. The inner message is finished before
        // its length is written, so the lengths fit at every depth.
        WriteNumber(out, told.size());
        out += told;
    }
    return hasNames;
}

}  // namespace

String RoadNames::OfRival(size_t number) {
    const size_t kinds = std::size(RivalKinds);
    // Number 20 is "Second Buttons": 20 % 18 = 2 and 20 / 18 = 1. From 738 on the names repeat.
    return Joined(RivalKinds[number % kinds].english, RivalThings[number / kinds % std::size(RivalThings)].english);
}
String RoadNames::OfNeighbour(size_t number) {
    const size_t kinds = std::size(NeighbourKinds), kind = number % kinds;
    // Whoever is next in a ranking is called something else altogether.
    return Joined(NeighbourKinds[kind].english, NeighbourThings[(number / kinds + kind) % std::size(NeighbourThings)].english);
}
String RoadNames::InKorean(const String& name) {
    // Unlike Told it takes the name as a whole: with a '#' and a number behind it, it comes back
    // unchanged.
    const std::string* korean = Find(name.View());
    return korean ? String(*korean) : name;
}
std::string RoadNames::Sought(std::string_view name) {
    std::string sought = engine::Lower(name);
    std::erase(sought, ' ');
    return sought;
}
// Both sides go through LikenessOf, so that a name is recognised by its likeness and not by its
// exact letters. The Korean names and the houses' notices count as well.
bool RoadNames::AreTheirs(std::string_view name) {
    static const auto names = [] {
        std::unordered_set<std::string> all;
        for (const auto& [english, korean] : All()) all.insert({LikenessOf(english), LikenessOf(korean)});
        return all;
    }();
    return names.contains(LikenessOf(name));
}

std::string RoadNames::JsonInKorean(std::string_view json) {
    std::string out;
    out.reserve(json.size());
    while (true) {
        const size_t opens = json.find('"');
        if (opens == std::string_view::npos) return out += json;
        // A backslash takes the next character with it, so that an escaped quotation mark doesn't
        // end the text.
        size_t closes = opens + 1;
        while (closes < json.size() && json[closes] != '"') closes += json[closes] == '\\' ? 2 : 1;
        // A backslash at the very end would have led one beyond it.
        closes = std::min(closes, json.size());
        const std::string_view text = json.substr(opens + 1, closes - opens - 1);
        const std::string told = text.starts_with(R"({\")") ? ToldWithin(text) : Told(text);
        out += json.substr(0, opens + 1);
        out += told.empty() ? text : told;
        // A text that is never closed gets no closing mark either, so cut-off JSON stays cut off
        // at the same place.
        if (closes < json.size()) out += '"';
        json.remove_prefix(std::min(closes + 1, json.size()));
    }
}
std::string RoadNames::MessageInKorean(std::string_view message) {
    std::string out;
    // Without a name in it the original bytes go back, not what has been written to `out`.
    return Retell(message, out) ? out : std::string(message);
}

}  // namespace game
