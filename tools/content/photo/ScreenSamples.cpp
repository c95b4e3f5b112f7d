/*
 * Fills a copy of a screen with plausible texts, numbers, pictures and list entries, chosen by the
 * names of its members, and leaves just the drawn components on it. Fill is the way in: it sets
 * the fixed captions, has FillMembers and FillRecords write through the references that components
 * hold, and then destroys what isn't drawn. AddEntries makes copies for lists and calls Fill on
 * each of them, so the work is recursive. The picture number and the nesting depth live in the
 * object and run on through all levels. The sample amount decides throughout between nothing, an
 * ordinary day and too much.
 */
#include "tools/content/photo/ScreenSamples.h"

#include <algorithm>
#include <filesystem>

#include "engine/base/LetterCase.h"
#include "engine/object/Asset.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISprite.h"
#include "text/UILabelLocalString.h"
#include "tools/content/LoadJson.h"
#include "ui/UILabelFormatter.h"
#include "ui/UIListEngine.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

using namespace engine;

namespace content {
namespace {

namespace fs = std::filesystem;

/// What is only drawn or laid out. All other components of a screen want the game behind them.
bool IsDrawn(const ComponentType& type) {
    // Looked up once, at the first call, so component types have to be registered by then. A name
    // that isn't found is left out without an error.
    static const std::vector<const ComponentType*> kept = [] {
        std::vector<const ComponentType*> found;
        for (const char* name : {"UIWidget", "UIPanel", "UILayout", "UIScrollView", "UIScrollBar", "UIProgressBar", "UICollider",
                                 "UISignedCaption", "WideScreenAlignedObject"})
            if (const ComponentType* type = ComponentType::Find(name)) found.push_back(type);
        return found;
    }();
    return std::any_of(kept.begin(), kept.end(), [&](const ComponentType* base) { return type.DerivesFrom(*base); });
}

/// Words as a language makes them that glues its nouns together: 40 % longer. What stands in brackets is no word.
std::string Lengthen(std::string_view text) {
    constexpr std::string_view Tail = "ungenheitsverordnungen";
    std::string out;
    size_t letters = 0;
    int brackets = 0;
    // Runs one step past the end with a space in place of a character, so that a word at the very
    // end is lengthened too. That space isn't copied.
    for (size_t i = 0; i <= text.size(); ++i) {
        const char c = i < text.size() ? text[i] : ' ';
        // Tested byte by byte: in the C locale no byte of a Korean character is a letter, so such
        // text comes through unchanged.
        const bool isLetter = !brackets && std::isalpha(static_cast<unsigned char>(c));
        if (isLetter) ++letters;
        else {
            // Two fifths of the length, rounded up: "Start" has 5 letters, (10 + 4) / 5 = 2, and
            // becomes "Startun". Words of one or two letters stay as they are.
            if (letters > 2) out += Tail.substr(0, std::min((letters * 2 + 4) / 5, Tail.size()));
            letters = 0;
        }
        // Counted after the letter test, so an opening bracket still ends the word before it.
        // Placeholders such as "{0}" must keep their text, or nothing could be put in their place.
        if (c == '{' || c == '[' || c == '<') ++brackets;
        if (c == '}' || c == ']' || c == '>') --brackets;
        if (i < text.size()) out += c;
    }
    return out;
}

/// What the game would say, by words in the names of labels and values. The first that fits counts.
struct Saying {
    // Searched at any position in the lower-case name, row by row, so the order matters:
    // "timeText" fits both the first row and the fourth, and gets the clock.
    std::initializer_list<const char*> words;
    const char *some, *tooMuch, *korean;
};
const Saying sayings[] = {
    {{"time", "remain", "clock", "cool"}, "02:14:36", "99d 23:59:59", "02:14:36"},
    {{"date", "day"}, "Dec 24, 2026", "September 30, 2026", "2026년 12월 24일"},
    {{"percent", "rate", "ratio"}, "62%", "1,250%", "62%"},
    {{"desc", "message", "msg", "info", "content", "comment", "notice", "story", "tip", "text", "speech", "dialog"},
     "The lamp went out at the mill, and nobody knows who has the matches.",
     "The lamp went out at the mill, and nobody knows who has the matches. The fox was seen with a full bag, the miller with an empty one, "
     "and the whole lower town has been asking itself since noon which of the two will be the first to say a word about it.",
     "방앗간의 등불이 꺼졌는데 성냥을 누가 가졌는지 아무도 모릅니다."},
    {{"name", "title", "team", "guild", "nick", "speaker", "player"}, "Fletta", "Wolfhilde Ambrosia of the Lower Mill", "방앗간의 플레타"},
};
/// Other values are numbers.
const struct {
    // The empty word is found in every name, which makes the last row the answer for the rest; it
    // has to stay last. "heroLevel" gives 42, "goldCount" 1284.
    const char* word;
    int64_t some, tooMuch;
} numbers[] = {{"level", 42, 100}, {"grade", 3, 8}, {"rank", 7, 1284500}, {"", 1284, 1284500000}};

std::vector<std::string> PicturesIn(const std::string& content, const std::string& folder, const char* without) {
    std::vector<std::string> pictures;
    for (const auto& entry : fs::directory_iterator(content + "/" + folder)) {
        const std::string name = entry.path().filename().string();
        if (name.find(without) == std::string::npos) pictures.push_back(folder + "/" + name);
    }
    std::sort(pictures.begin(), pictures.end());
    std::vector<std::string> mixed;  // neighbours by name look alike
    // Steps of 37 around the sorted list: of 100 pictures it takes 0, 37, 74, 11 and so on. As 37
    // is prime, each comes exactly once unless the count is a multiple of it.
    for (size_t i = 0; i < pictures.size(); ++i) mixed.push_back(pictures[i * 37 % pictures.size()]);
    return mixed;
}

/// Words of a name as its capitals part them.
std::vector<std::string> WordsIn(std::string_view name) {
    // "hasNoItem" gives "has", "no" and "item". Each capital starts a word, so "HP" falls into "h"
    // and "p". An empty name gives no words.
    std::vector<std::string> words;
    for (const char c : name) {
        if (words.empty() || std::isupper(static_cast<unsigned char>(c))) words.emplace_back();
        words.back() += char(std::tolower(static_cast<unsigned char>(c)));
    }
    return words;
}

bool IsOneOf(const std::string& word, std::initializer_list<const char*> words) {
    return std::any_of(words.begin(), words.end(), [&](const char* one) { return word == one; });
}

/// Whether something holds on an ordinary day, by its name: what a player has, he has; what is rare isn't so. Of two opposites one holds.
bool Holds(std::string_view name, SampleAmount amount) {
    bool isNegated = false, isRare = false, isFull = false, isEmpty = false, isOwned = false;
    for (const std::string& word : WordsIn(name)) {
        isNegated ^= IsOneOf(word, {"not", "no", "cannot", "inv", "off", "without", "invalid"});
        isOwned |= IsOneOf(word, {"has", "have", "exist", "exists"});
        isFull |= IsOneOf(word, {"max", "full", "fully", "new", "selected", "chosen"});
        isEmpty |= IsOneOf(word, {"empty", "zero", "null", "none"});
        isRare |= IsOneOf(word, {"lock",   "locked",  "sold",  "expired",  "ended", "end",      "finished",  "blocked", "block",
                                 "wait",   "waiting", "delay", "cooldown", "cool",  "complete", "completed", "gained",  "got",
                                 "cancel", "over",    "fail",  "failed",   "lack",  "infinity", "infinite",  "disabled"});
    }
    // The first mark that fits decides, in this order, and a negation then turns the result round.
    // "isNotLocked" holds for each amount, "hasNoItem" just for None, and "isNotEmpty" for all but
    // None. A name without marks holds.
    const bool holds = isEmpty   ? amount == SampleAmount::None
                       : isFull  ? amount == SampleAmount::TooMuch
                       : isRare  ? false
                       : isOwned ? amount != SampleAmount::None
                                 : true;
    return holds != isNegated;
}

/// The same for one of a panel's conditions. Of those that name kinds or states, "TypeLamp", "TypePortal", only one holds.
bool Holds(const EnumType& conditions, int32_t condition, SampleAmount amount) {
    const char* name = conditions.NameOf(condition);
    if (!name) return true;
    const std::string first = WordsIn(name).front();
    if (!IsOneOf(first, {"type", "state", "status", "context", "kind", "mode", "flag"})) return Holds(name, amount);
    // With "TypeLamp", "TypePortal" and "StateOpen", the first two are one family: "TypePortal"
    // holds for TooMuch, "TypeLamp" otherwise. "StateOpen" is judged apart from them.
    std::vector<int32_t> family;
    for (const EnumType::Name& other : conditions.names)
        if (WordsIn(other.name).front() == first) family.push_back(other.value);
    return condition == (amount == SampleAmount::TooMuch ? family.back() : family.front());
}

/// The value by which a switcher shows one of its objects.
template <class Switcher>
void SwitchToOne(const Switcher& switcher, SampleAmount amount) {
    // The value is taken from the switcher's own configurations, so it is one that the switcher
    // has. Without any, or when the chosen one is unset, the switcher stays as it is.
    if (switcher.configs.empty()) return;
    const auto& config = amount == SampleAmount::TooMuch ? switcher.configs.back() : switcher.configs.front();
    if (config) switcher.Switch(config->value);
}

/// The records of a list member whose elements are held by value or by pointer.
template <class Visit>
void ForEachRecord(const Member& member, engine::Component& component, const Visit& visit) {
    const Type& element = *member.type->element;
    void* list = member.In(static_cast<void*>(&component));
    for (size_t i = 0; i < member.type->list->size(list); ++i) {
        void* item = member.type->list->at(list, i);
        // A list of pointers yields the address of a pointer, which has to be followed to the
        // record. Unset ones are passed over but still count, so `i` is the place in the list.
        if (element.kind == Kind::RecordPtr) item = element.ptr->get(item);
        if (item) visit(i, item);
    }
}

// Null when the type has no such member. Nothing checks that T is the member's real type; the
// caller has to know it.
template <class T>
T* ValueIn(void* record, const RecordType& type, const char* name) {
    const Member* member = type.FindMember(name);
    return member ? static_cast<T*>(member->In(record)) : nullptr;
}

void Show(const Ref<GameObject>* object, bool shown) {
    if (object && *object) (*object)->SetActive(shown);
}

}  // namespace

// Keys are stored in lower case, because WordsOf looks them up that way. Of a key given twice the
// later words stay. Lengthening happens here, so it reaches captions and formats alike.
ScreenSamples::ScreenSamples(const std::string& content, const std::string& language, bool hasLongWords, SampleAmount amount)
    : things(PicturesIn(content, "picture/item", "#")),
      faces(PicturesIn(content, "picture/portrait", "_")),
      isKorean(language == "kr"),
      amount(amount) {
    const Ptr<const Json> table = LoadJson(content + "/text/localization_" + language + ".json");
    for (const Json& entry : *table)
        words[Lower(entry["key"].Text())] = hasLongWords ? Lengthen(entry["value"].Text()) : std::string(entry["value"].Text());
}

// A key without words comes back as itself, which makes the gap visible in the picture.
std::string ScreenSamples::WordsOf(std::string_view key) const {
    const auto found = words.find(Lower(key));
    return found == words.end() ? std::string(key) : found->second;
}

// Texts are tried before numbers, so "levelName" becomes a name and not 42. TooMuch goes before
// the language: its long texts are the same in Korean.
FormatValue ScreenSamples::ValueOf(std::string_view name) const {
    const std::string lower = Lower(name);
    const auto has = [&](const char* word) { return lower.find(word) != lower.npos; };
    for (const Saying& saying : sayings)
        if (std::any_of(saying.words.begin(), saying.words.end(), has))
            return amount == SampleAmount::None      ? ""
                   : amount == SampleAmount::TooMuch ? saying.tooMuch
                   : isKorean                        ? saying.korean
                                                     : saying.some;
    for (const auto& number : numbers)
        if (has(number.word)) return amount == SampleAmount::None ? 0 : amount == SampleAmount::TooMuch ? number.tooMuch : number.some;
    return {};
}

void ScreenSamples::Write(UILabel& label, std::string_view name) {
    if (label.Text().empty()) label.SetText(ValueOf(name).Text("N0"));
}

// Captions come first, since Write leaves a label alone that has text. Destruction comes last,
// because members refer to components elsewhere on the screen, which must still exist. `all` is
// gathered before entries are added; those get a Fill of their own.
void ScreenSamples::Fill(GameObject& root) {
    std::vector<engine::Component*> all;
    root.GetAllInChildren(all, true);
    for (engine::Component* component : all)
        if (auto* caption = dynamic_cast<game::UILabelLocalString*>(component))
            if (UILabel* label = caption->Object().Get<UILabel>(); label && !caption->key.empty())
                label->SetText(WordsOf(caption->key.View()));
    for (engine::Component* component : all) FillMembers(*component);
    for (engine::Component* component : all)
        if (!IsDrawn(component->GetType())) component->GetWorld().Destroy(*component);
}

void ScreenSamples::FillMembers(engine::Component& component) {
    const ComponentType& own = component.GetType();
    for (const ComponentType* type = &own; type; type = type->base)
        for (const Member& member : type->members) {
            void* value = member.In(static_cast<void*>(&component));
            if (member.type->kind == Kind::Object) {  // what stands there when there is nothing else
                // Compared by whole words: "emptyNotice" is shown for None and hidden otherwise.
                // An object without such a word in its name isn't touched.
                for (const std::string& word : WordsIn(member.name))
                    if (IsOneOf(word, {"nothing", "empty", "none"}))
                        Show(static_cast<const Ref<GameObject>*>(value), amount == SampleAmount::None);
            } else if (member.type->kind == Kind::Component) {
                // For an unset reference each dynamic_cast below gives null too, and the member is
                // passed over.
                Living* target = static_cast<const ReferenceOps*>(member.type->reference)->get(value);
                const std::string name = Lower(member.name);
                const bool isFace = name.find("actor") != name.npos || name.find("hero") != name.npos ||
                                    name.find("portrait") != name.npos || name.find("face") != name.npos;
                const auto& pictures = isFace ? faces : things;
                const auto* writer = dynamic_cast<engine::Component*>(target);
                auto* label = dynamic_cast<UILabel*>(target);
                // The member may refer to a component that will be destroyed but has a label
                // beside it. That label then gets the value in its place.
                if (writer && !label && !IsDrawn(writer->GetType())) label = writer->Object().Get<UILabel>();
                if (label && !IsDrawn(own)) Write(*label, member.name);
                else if (auto* gauge = dynamic_cast<UIProgressBar*>(target))
                    gauge->Set(amount == SampleAmount::None ? 0 : amount == SampleAmount::TooMuch ? 1 : 0.62f);
                else if (auto* picture = dynamic_cast<UITexture*>(target); picture && !picture->GetPicture() && !pictures.empty())
                    picture->SetPicture(String(pictures[next++ % pictures.size()]));
            } else if (member.type->kind == Kind::Record || member.type->kind == Kind::RecordPtr) {
                const void* record = member.type->kind == Kind::Record ? value : member.type->ptr->get(value);
                const RecordType* kind = record ? member.type->record : nullptr;
                if (kind == &game::UISwitcherByBool::Type)
                    static_cast<const game::UISwitcherByBool*>(record)->Switch(Holds(member.name, amount));
                else if (kind == &game::UISwitcherByInt::Type) SwitchToOne(*static_cast<const game::UISwitcherByInt*>(record), amount);
                else if (kind == &game::UISwitcherByString::Type)
                    SwitchToOne(*static_cast<const game::UISwitcherByString*>(record), amount);
            } else if (member.type->kind == Kind::List && member.type->element->record) {
                FillRecords(member, component);
            }
        }
    // A component with both members has a list to fill: 0, 6 or 60 copies of the prefab go into
    // the container.
    const Member *container = own.FindMember("cont"), *entry = own.FindMember("contElemPrefab");
    if (!container || !entry) return;
    if (const Ref<GameObject>& parent = *static_cast<const Ref<GameObject>*>(container->In(static_cast<void*>(&component))))
        AddEntries(*parent, static_cast<const AssetPath*>(entry->In(static_cast<void*>(&component)))->Path(),
                   amount == SampleAmount::None      ? 0
                   : amount == SampleAmount::TooMuch ? 60
                                                     : 6);
}

/// The lists of records through which panels, tabs and views name their parts.
void ScreenSamples::FillRecords(const Member& member, engine::Component& component) {
    const RecordType& type = *member.type->element->record;
    // A component of type "LampView" and the name "Info" give "ui/prefab/LampViewContextInfo".
    const auto contextPath = [&](const String& name) {
        return String("ui/prefab/") + component.GetType().name + "Context" + std::string(name.View());
    };
    const Member* condition = type.FindMember("condition");
    const EnumType* conditions = condition && condition->type->enumeration ? condition->type->enumeration() : nullptr;
    const auto holds = [&](void* record) {
        return !conditions || Holds(*conditions, *static_cast<const int32_t*>(condition->In(record)), amount);
    };
    if (type.FindMember("targets") && type.FindMember("actives")) {  // what several name is shown when one asks for it
        // Hides in the first round and shows in the second. When one record wants a target hidden
        // and another wants it shown, it ends up shown, whichever stands first in the list.
        for (const bool show : {false, true})
            ForEachRecord(member, component, [&](size_t, void* record) {
                const auto& targets = *ValueIn<List<Ref<GameObject>>>(record, type, "targets");
                const auto& actives = *ValueIn<List<bool>>(record, type, "actives");
                // A target is wanted when its flag equals the outcome: true with a condition that
                // holds, or false with one that doesn't.
                for (size_t t = 0; t < targets.size(); ++t)
                    if (((actives.ValueAt(int64_t(t), true) != 0) == holds(record)) == show) Show(&targets[t], show);
            });
        return;
    }
    ForEachRecord(member, component, [&](size_t i, void* record) {
        if (type.DerivesFrom(game::UIInfoLabelFormatter::Type)) {
            auto& formatter = *static_cast<game::UIInfoLabelFormatter*>(record);
            if (!formatter.label || !holds(record)) return;
            std::vector<FormatValue> values;
            const Member& args = *type.FindMember("args");
            void* list = args.In(record);
            for (size_t a = 0; a < args.type->list->size(list); ++a) {
                const EnumType* names = args.type->element->enumeration ? args.type->element->enumeration() : nullptr;
                const char* name = names ? names->NameOf(*static_cast<const int32_t*>(args.type->list->at(list, a))) : nullptr;
                // Each argument gives a value, even one without a name, or the placeholders after
                // it would get the wrong ones. An empty name ends at the plain number, 1284 for
                // Some.
                values.push_back(ValueOf(name ? name : ""));
            }
            std::string text;
            FormatTo(text, formatter.key.empty() ? std::string(formatter.fmt.View()) : WordsOf(formatter.key.View()), values);
            formatter.label->SetText(text);
        } else if (type.FindMember("stateOn")) {
            Show(ValueIn<Ref<GameObject>>(record, type, "stateOn"), i == 0);
            Show(ValueIn<Ref<GameObject>>(record, type, "stateOff"), i != 0);
            Show(ValueIn<Ref<GameObject>>(record, type, "stateLocked"), false);
            Show(ValueIn<Ref<GameObject>>(record, type, "context"), i == 0);
        } else if (type.FindMember("tagObject")) {
            Show(ValueIn<Ref<GameObject>>(record, type, "tagObject"), amount == SampleAmount::TooMuch);
        } else if (&type == &game::UIListPredefinedElemConfig::Type) {
            const auto& config = *static_cast<const game::UIListPredefinedElemConfig*>(record);
            for (const Ref<GameObject>& target : config.targets)
                if (target) AddEntries(*target, config.prefab.Path(), 1);
        } else if (&type == &game::ViewContextConfig::Type) {  // sub-screens of a view: the first
            const auto& config = *static_cast<const game::ViewContextConfig*>(record);
            // A sub-screen that is in place is switched on or off. One that isn't has to be loaded
            // from its prefab, which is done just for the first.
            if (config.context) config.context->Object().SetActive(i == 0);
            else if (i == 0) AddEntries(component.Object(), contextPath(config.name), 1);
        }
    });
}

void ScreenSamples::AddEntries(GameObject& parent, const String& path, int count) {
    constexpr int Deepest = 4;
    // An entry may hold a list whose prefab leads back to itself. Each nesting comes through Fill
    // to this place again, so four levels are loaded and the fifth stays empty, which ends the
    // recursion.
    const Ptr<const Template> entry = depth < Deepest ? LoadAsset<const Template>(path) : nullptr;
    if (const UIGrid* grid = parent.Get<UIGrid>(); grid && grid->perLine > 0 && !parent.GetInParent<UIScrollView>())
        count = std::min(count, grid->perLine);  // a row that can't be scrolled has no more
    ++depth;
    for (int i = 0; entry && i < count; ++i) {
        GameObject& shelf = parent.GetWorld().Create("Shelf", &parent);  // keeps it asleep until it is filled
        shelf.SetActive(false);
        GameObject& object = entry->Instantiate(parent.GetWorld(), &shelf);
        Fill(object);
        // Moved once Fill has dealt with the undrawn components, and before the shelf is
        // destroyed, which would take its children along.
        object.SetParent(&parent, true);
        shelf.Destroy();
    }
    --depth;
}

}  // namespace content
