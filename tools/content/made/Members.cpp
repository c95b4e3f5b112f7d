/*
 * Turns the declared members of a screen, panel or record into groups of things to show, by their
 * names, kinds and values. Read makes an Item of each member, keeps those of the open page, joins
 * captions, pairs and gauge numbers, and sorts what is left into Groups. Then states switch
 * buttons off, fields take their buttons, the buttons are ranked and prices move onto them. Each
 * step works on what the one before left, so the order matters. The lists only point at Items in
 * the reader's deque, and each Item points back at its member.
 */
#include "tools/content/made/Members.h"

#include <algorithm>
#include <charconv>

#include "engine/base/Sort.h"

namespace content {

const WordSet LongWords("desc text message msg notice guide hint detail content contents reason about");
const WordSet CostWords("cost price fee");
const WordSet TileWords(
    "reward rewards item items material materials mat drop prize gear equip equipment goods product products cost costs "
    "resource food skill skills");
const WordSet CardWords("hero heroes actor actors char unit units party deck character");
const WordSet SkillWords("skill skills");
const WordSet PeopleWords(
    "friend friends member members team teams user users applicant applicants opponent ranker rankers hero heroes actor "
    "actors guild guilds");
const WordSet BeforeWords("prev previous before old");
const WordSet AfterWords("cur current after new next");

static const WordSet GainWords("inc add added gain");
static const WordSet BackWords("back close exit x");
static const WordSet QuietWords("cancel later skip no deny refuse not");
// A word of ModeWords beside one of these takes the danger away: "leave" alone is danger, "leave
// mode" is not.
static const WordSet BadWords("delete remove dismiss leave withdraw kick reject disband");
static const WordSet ModeWords("change state mode show open move go");
// The sets are tried in order over all buttons, so "start" wins over "buy" even if "buy" is
// declared first.
static const WordSet PrimaryWords[] = {
    WordSet("start confirm ok yes accept enter play battle launch"),
    WordSet("buy claim receive get upgrade levelup enchant craft cook summon send save apply join create use pick hire"),
};

struct Money {
    const char *word, *said;
};
static const Money Moneys[] = {{"gold", "buttons"},  {"crystal", "amber"},     {"energy", "lamp oil"}, {"honor", "applause"},
                               {"glory", "encores"}, {"mileage", "waystamps"}, {"token", "pegs"},      {"card", "hero card"}};
static const char* MoneyOf(std::string_view word) {
    for (const Money& money : Moneys)
        if (word == money.word) return money.said;
    return nullptr;
}

static bool Has(const Words& words, std::string_view word) { return std::find(words.begin(), words.end(), word) != words.end(); }
static bool HasAll(const Words& words, const Words& these) {
    return std::all_of(these.begin(), these.end(), [&](const std::string& word) { return Has(words, word); });
}
template <class Test>
static Item* First(const Items& items, Test test) {
    const auto found = std::find_if(items.begin(), items.end(), test);
    return found == items.end() ? nullptr : *found;
}
static void Drop(Items& items, const Item* item) { std::erase(items, item); }

// Numbers come out in the shortest form that reads back the same: 3.0 gives "3" and 0.25 gives
// "0.25". 32 signs are enough for any double. Kind::None falls through to `text`, which is empty
// unless someone set it.
std::string MemberValue::Shown() const {
    if (kind == Kind::Number) {
        char buffer[32];
        return {buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr};
    }
    return kind == Kind::Yes ? "true" : kind == Kind::No ? "false" : text;
}

Item* MemberReader::Understood(const DeclaredMember& member) {
    NameMeaning meaning = Understand(member.name, member.is ? &*member.is : nullptr);
    Item item;
    item.member = &member;
    item.name = member.name;
    item.kind = meaning.kind;
    item.isCaption = meaning.isCaption;
    item.sign = SignOf(meaning.words);
    item.label = Translated(member.name);
    if (item.label.empty()) item.label = Say(meaning.words);
    // Moved only now, since SignOf and Say above still read the words.
    item.words = std::move(meaning.words);
    item.look = member.look;
    return Copy(item);
}

// The Items keep pointers into the caller's vector, so it must neither die nor grow while they are
// used.
Groups MemberReader::Read(const std::vector<DeclaredMember>& members) {
    std::vector<const DeclaredMember*> pointers;
    for (const DeclaredMember& member : members) pointers.push_back(&member);
    return Read(pointers);
}

/// The caption of a button gives it its text; without a button it is one.
void MemberReader::JoinCaptions(Items& all) {
    // A copy, because the loop appends to `all`, which could invalidate the iterators. The search
    // below still goes over `all`, so a second caption with the same words finds the button that
    // the first one made.
    const Items before = all;
    for (Item* caption : before) {
        if (!caption->isCaption) continue;
        // An empty, No or zero caption still belongs to its button but leaves the label made from
        // the name as it is.
        const bool speaks = caption->Value().IsTrue();
        if (Item* button = First(all, [&](Item* i) { return i->kind == MemberKind::Button && i->words == caption->words; })) {
            if (speaks) button->label = caption->Value().Shown();
            button->captionMember = caption->member;
        } else {
            Item* made = Copy(*caption);
            made->kind = MemberKind::Button;
            made->isCaption = false;
            made->captionMember = caption->member;
            if (speaks) made->label = caption->Value().Shown();
            all.push_back(made);
        }
    }
    std::erase_if(all, [](const Item* i) { return i->isCaption; });
}

/// Before and after make one fact; what was gained stands behind its fact, and a number on its gauge.
void MemberReader::JoinPairs(const Items& all) {
    Items values;
    for (Item* item : all)
        if (item->kind == MemberKind::Label && !item->Value().IsEmpty()) values.push_back(item);

    // "cur level" 5 and "prev level" 4 both leave "level": the first gets from = "4" and the words
    // "level", the second is gone.
    for (Item* after : values) {
        if (!AfterWords.HasAny(after->words)) continue;
        Words rest = Without(after->words, AfterWords);
        Item* before =
            First(values, [&](Item* i) { return i != after && BeforeWords.HasAny(i->words) && Without(i->words, BeforeWords) == rest; });
        if (!before) continue;
        after->from = before->Value().Shown();
        after->fromMember = before->member;
        // The old label was made of all the words, so it is made again without "cur" or "new"; a
        // translated one stays.
        if (Translated(after->name).empty()) after->label = Say(rest);
        after->words = std::move(rest);
        before->isGone = true;
    }
    // Runs after the pairs, so it sees facts already stripped of their after words and passes over
    // the befores that are gone. "gain exp" 20 puts plus = "20" on "exp" or on "cur exp".
    for (Item* gain : values) {
        if (gain->isGone || !GainWords.HasAny(gain->words)) continue;
        const Words rest = Without(gain->words, GainWords);
        Item* fact = First(values, [&](Item* i) { return i != gain && !i->isGone && Without(i->words, AfterWords) == rest; });
        if (!fact) continue;
        fact->plus = gain->Value().Shown();
        fact->plusMember = gain->member;
        gain->isGone = true;
    }
    static const WordSet measures("rate value");
    // A gauge "hp rate" takes the label "hp" or "hp value" as its text. The label is then gone, so
    // the same number is not shown twice and no second gauge can take it.
    for (Item* gauge : all) {
        if (gauge->kind != MemberKind::Gauge && gauge->kind != MemberKind::Slider) continue;
        const Words words = Without(gauge->words, measures);
        Item* number = First(values, [&](Item* i) { return !i->isGone && Without(i->words, measures) == words; });
        if (!number) continue;
        gauge->text = number->Value().Shown();
        gauge->textMember = number->member;
        number->isGone = true;
    }
}

Groups MemberReader::Read(const std::vector<const DeclaredMember*>& members) {
    Groups groups;
    Items all;
    for (const DeclaredMember* member : members) {
        Item* item = Understood(*member);
        if (item->kind != MemberKind::None) all.push_back(item);
    }

    // Tabs with pages: only the open page counts.
    const auto opensPages = [&](const Item* tabs) {
        if (tabs->kind != MemberKind::Tabs || !tabs->member->keys) return false;
        return std::any_of(all.begin(), all.end(),
                           [&](const Item* i) { return !i->member->page.empty() && Has(*tabs->member->keys, i->member->page); });
    };
    groups.pages = First(all, opensPages);
    // With no value given, the first key is the open page; at(0) holds because opensPages found a
    // key that matches. Members that name no page stay whichever page is open.
    if (groups.pages) {
        const MemberValue& value = groups.pages->Value();
        const std::string open = value.kind != MemberValue::Kind::None ? value.Shown() : groups.pages->member->keys->at(0);
        std::erase_if(all, [&](const Item* i) { return !i->member->page.empty() && i->member->page != open; });
    }

    JoinCaptions(all);

    // A page number and its two buttons belong to the list.
    Item* page = First(all, [](Item* i) { return i->kind == MemberKind::Label && i->words == Words{"page"}; });
    // Needs a list among the members, even an empty one. Buttons such as "next page" go with the
    // number; captions have already become buttons, so they are caught as well.
    if (page && First(all, [](Item* i) { return i->kind == MemberKind::List; })) {
        groups.hasPager = true;
        if (page->Value().IsTrue()) groups.pager = page->Value().Shown();
        std::erase_if(all, [&](const Item* i) { return i == page || (i->kind == MemberKind::Button && Has(i->words, "page")); });
    }

    JoinPairs(all);

    // What has no data yet stays hidden.
    Item* emptyList = nullptr;
    for (Item* item : all) {
        if (item->isGone) continue;
        const bool hasValue = !item->Value().IsEmpty();
        switch (item->kind) {
            case MemberKind::Label: {
                if (!hasValue) break;
                const std::string value = item->Value().Shown();
                // Over 40 signs or a word such as "desc" makes a paragraph, but a number never
                // does: "desc" with "120" stays a label.
                const bool isLong = (LongWords.HasAny(item->words) || CountSigns(value) > 40) && !IsNumber(value);
                (isLong ? groups.paragraphs : groups.labels).push_back(item);
                break;
            }
            case MemberKind::List:
                // The first list without records is kept aside and shown only if no list has any,
                // so that a screen made of lists keeps one.
                if (item->Count() > 0) groups.lists.push_back(item);
                else if (!emptyList) emptyList = item;
                break;
            case MemberKind::Gauge:
                if (hasValue) groups.gauges.push_back(item);
                break;
            case MemberKind::Panel:
                if (!item->member->members.empty()) groups.panels.push_back(item);
                break;
            case MemberKind::Picture:
                groups.pictures.push_back(item);
                break;
            case MemberKind::Icon:
                groups.icons.push_back(item);
                break;
            case MemberKind::Toggle:
                groups.toggles.push_back(item);
                break;
            case MemberKind::Input:
                groups.inputs.push_back(item);
                break;
            case MemberKind::Button:
                groups.buttons.push_back(item);
                break;
            case MemberKind::Slider:
                groups.sliders.push_back(item);
                break;
            case MemberKind::Tabs:
                groups.tabs.push_back(item);
                break;
            case MemberKind::State:
            case MemberKind::None:
                break;
        }
    }
    if (emptyList && groups.lists.empty()) groups.lists.push_back(emptyList);

    // Comes before the fields take their buttons, as it finds the buttons to switch off in
    // groups.buttons.
    ApplyStates(all, groups);
    for (Item* field : groups.inputs) {  // a field takes the button that begins with its word
        Item* button = First(groups.buttons, [&](Item* i) { return i->words[0] == field->words[0]; });
        // The last button is never given away: with two fields and two matching buttons, the first
        // field takes its own and the second gets none.
        if (!button || groups.buttons.size() < 2) continue;
        field->go = button;
        Drop(groups.buttons, button);
    }
    RankButtons(groups);
    return groups;
}

/// Can... lights its button, Is... is a mark, By... with keys is a choice; the rest only shows or hides others.
void MemberReader::ApplyStates(const Items& all, Groups& groups) {
    static const WordSet notMarks("empty selected list tab button has");
    for (Item* state : all) {
        if (state->kind != MemberKind::State) continue;
        const Words& words = state->words;
        if (state->member->keys) {
            Item* choice = Copy(*state);
            choice->isChoice = true;
            groups.tabs.push_back(choice);
        } else if (words[0] == "can" || (words[0] == "by" && words.size() > 1 && words[1] == "can")) {
            // Only a plain No switches off; a state without a value leaves the button on.
            if (state->Value().kind != MemberValue::Kind::No) continue;
            const Words rest(std::find(words.begin(), words.end(), "can") + 1, words.end());
            // Either may be the longer one: "can upgrade" reaches the button "upgrade hero", and
            // "can upgrade hero" the button "upgrade".
            for (Item* button : groups.buttons)
                if (HasAll(button->words, rest) || HasAll(rest, button->words)) button->isOff = true;
        } else if (words[0] == "is" && state->Value().kind == MemberValue::Kind::Yes && !notMarks.HasAny(words)) {
            Item* mark = Copy(*state);
            mark->label = Translated(state->name);
            if (mark->label.empty()) mark->label = Say(Words(words.begin() + 1, words.end()));
            groups.marks.push_back(mark);
        }
    }
}

void MemberReader::RankButtons(Groups& groups) {
    Items buttons;
    for (Item* button : groups.buttons) {
        // The first of them becomes `back`; a further one is in no list any more.
        if (button->words.size() == 1 && BackWords.Has(button->words[0])) groups.back = groups.back ? groups.back : button;
        else buttons.push_back(button);
    }
    const auto isBad = [](const Item* i) { return BadWords.HasAny(i->words) && !ModeWords.HasAny(i->words); };
    const auto isQuiet = [](const Item* i) { return QuietWords.HasAny(i->words); };
    Item* primary = nullptr;
    for (const WordSet& words : PrimaryWords)
        if (!primary) primary = First(buttons, [&](Item* i) { return words.HasAny(i->words) && !isBad(i) && !isQuiet(i); });
    // Set before the fallback below, because PlacePrices gives a price that names no button only
    // to a primary one found by its words, or to a single button.
    groups.hasPlainPrimary = primary != nullptr;
    if (!primary) primary = First(buttons, [&](Item* i) { return !isQuiet(i) && !isBad(i); });

    static const char* const looks[] = {"danger", "quiet", "secondary", "primary"};
    for (Item* button : buttons) {
        button->rank = button == primary ? 3 : isBad(button) ? 0 : isQuiet(button) ? 1 : 2;
        button->look = looks[button->rank];
    }
    groups.buttons = buttons;
    // Rising rank puts the primary button last. `buttons` keeps the declared order, which
    // PlacePrices searches.
    engine::Sort(groups.buttons, [](const Item* a, const Item* b) { return a->rank < b->rank; });
    PlacePrices(groups, buttons, primary);
}

/// A price stands on the button that asks for it.
void MemberReader::PlacePrices(Groups& groups, const Items& buttons, Item* primary) {
    const Items labels = groups.labels;
    for (Item* price : labels) {
        if (!CostWords.HasAny(price->words)) continue;
        Words rest;
        const char* money = nullptr;
        // "upgrade cost gold" gives the money "buttons" and leaves "upgrade" in `rest`, to be
        // looked for among the buttons. The first money word counts, and "actor" is left out of
        // the search.
        for (const std::string& word : price->words) {
            const char* found = MoneyOf(word);
            if (!money) money = found;
            if (!CostWords.Has(word) && !found && word != "actor") rest.push_back(word);
        }
        // With words left, the button must have them all. With none, as in "price", it is the
        // primary one, if that is clear; otherwise the price stays a label.
        Item* button = !rest.empty()                                   ? First(buttons, [&](Item* i) { return HasAll(i->words, rest); })
                       : groups.hasPlainPrimary || buttons.size() == 1 ? primary
                                                                       : nullptr;
        // The first price keeps the button; a second one remains among the labels.
        if (!button || button->cost) continue;
        button->cost = Cost{price->Value().Shown(), money ? money : "buttons"};
        button->costMember = price->member;
        Drop(groups.labels, price);
    }
}

}  // namespace content
