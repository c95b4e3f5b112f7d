/*
 * Takes the names of members apart and concludes from their words what a member is, how to say it
 * in English and which sign suits it. Understand is the way in for a single name: WordsOf splits
 * it into lower-case words, the tables settle its kind, and words that only tell the kind are
 * trimmed off. What is left can go to Say for a text and to SignOf for a sign. The tables are
 * constant and written in lower case, because WordSet compares exactly.
 */
#include "tools/content/layout/Names.h"

namespace content {
namespace {

// These know ASCII alone, whatever the locale; the zero that WordsOf uses beyond either end of a
// name is neither upper nor lower.
bool IsUpper(char c) { return c >= 'A' && c <= 'Z'; }
bool IsLower(char c) { return c >= 'a' && c <= 'z'; }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }

struct KindWords {
    MemberKind kind;
    WordSet words;
};
// The first word of a name, or the last if the first says nothing.
const KindWords Kinds[] = {
    {MemberKind::Label, WordSet("label lbl txt")},
    {MemberKind::Button, WordSet("btn button")},
    {MemberKind::List, WordSet("list")},
    {MemberKind::Picture, WordSet("tex texture illust banner model portrait picture image img")},
    {MemberKind::Icon, WordSet("spr sprite icon")},
    {MemberKind::Panel, WordSet("info panel")},
    {MemberKind::Tabs, WordSet("tab tabs")},
    {MemberKind::State, WordSet("switcher")},
    {MemberKind::Toggle, WordSet("toggle")},
    {MemberKind::Input, WordSet("input")},
    {MemberKind::Gauge, WordSet("bar gauge filler progress")},
    {MemberKind::Slider, WordSet("slider")},
    {MemberKind::None, WordSet("root obj effect anim tween widget collider scroll notifier tooltip atlas curve timer bg background blocker "
                               "spawner camera")},
};
// Null means that the word tells nothing, while MemberKind::None is an answer: "effectButton" is
// settled as None by its first word, and Understand doesn't go on to "button".
const MemberKind* KindOf(std::string_view word) {
    for (const KindWords& entry : Kinds)
        if (entry.words.Has(word)) return &entry.kind;
    return nullptr;
}

/// Kinds whose words stand for one another: `labelX` as a text, `sprX` as a picture.
int Family(MemberKind kind) {
    // A member known as a Picture and called "sprHero" loses its "spr", since Icon counts as
    // Picture here. The kind itself isn't changed by this.
    switch (kind) {
        case MemberKind::Icon:
            return int(MemberKind::Picture);
        case MemberKind::State:
            return int(MemberKind::Tabs);
        case MemberKind::Slider:
            return int(MemberKind::Gauge);
        default:
            return int(kind);
    }
}

// As a first word these make a Button of a name whose kind is otherwise unknown, and they are
// dropped from its front.
const WordSet Verbs("on do click touch press event");
// Dropped from the end, one after another, as long as a word remains.
const WordSet Tails("btn button click label root obj list info tab tabs filler progress bar slider toggle input");
// A label that has only one of these left is the caption of a button.
const WordSet Answers("yes no ok cancel confirm");

struct Saying {
    WordSet words;
    const char* said;  // ">" goes to the end; "-" is not said
};
// Say goes through all rows without stopping, so for a word in two of them the lower row would
// win.
const Saying Sayings[] = {
    {WordSet("actor race"), "hero"},
    {WordSet("actors"), "heroes"},
    {WordSet("equip equipment"), "gear"},
    {WordSet("gotcha"), "draw"},
    {WordSet("guild"), "house"},
    {WordSet("team squad"), "company"},
    {WordSet("gold"), "buttons"},
    {WordSet("crystal"), "amber"},
    {WordSet("energy stamina"), "lamp oil"},
    {WordSet("honor honour"), "applause"},
    {WordSet("mileage"), "waystamps"},
    {WordSet("exp"), "experience"},
    {WordSet("awk"), "awakening"},
    {WordSet("op ops"), "traits"},
    {WordSet("msg"), "message"},
    {WordSet("req require required"), ">needed"},
    {WordSet("remain remained remaining reamined"), ">left"},
    {WordSet("lv"), "level"},
    {WordSet("inc add added"), ">gained"},
    {WordSet("prev previous"), "previous"},
    {WordSet("cur current num count by is has"), "-"},
    {WordSet("attr"), "element"},
    {WordSet("def"), "defence"},
    {WordSet("atk"), "attack"},
    {WordSet("hp"), "life"},
    {WordSet("mp"), "power"},
    {WordSet("max"), "highest"},
    {WordSet("min"), "lowest"},
    {WordSet("mgr"), "office"},
    {WordSet("cond"), "condition"},
    {WordSet("desc"), "about"},
    {WordSet("mat"), "material"},
    {WordSet("mats"), "materials"},
    {WordSet("cook"), "recipes"},
    {WordSet("ui"), "-"},
};

struct SignWords {
    const char* sign;
    WordSet words;
};
// The upper row wins for a word that stands in two, unlike in Sayings. Only the order of words in
// the name weighs more, see SignOf.
const SignWords Signs[] = {
    {"clock", WordSet("time cool cooldown date duration expire")},
    {"gift", WordSet("reward rewards gift bonus prize")},
    {"gold", WordSet("gold price cost costs fee buttons")},
    {"crystal", WordSet("crystal gem amber")},
    {"energy", WordSet("energy stamina ticket")},
    {"map", WordSet("area map stage region place location floor")},
    {"guild", WordSet("guild house clan manor")},
    {"team", WordSet("team party deck formation squad")},
    {"hero", WordSet("hero heroes actor actors char unit units leader name owner user nickname race")},
    {"sword", WordSet("power attack atk damage battle")},
    {"shield", WordSet("defence defense def armor armour guard")},
    {"heart", WordSet("hp life health")},
    {"lantern", WordSet("expedition expeditions travel journey start go enter depart")},
    {"levelup", WordSet("level grade exp rank evolution enchant upgrade awakening")},
    {"trophy", WordSet("score win wins trophy record ranking achievement achievements")},
    {"friends", WordSet("friend friends member members applicant applicants")},
    {"mail", WordSet("mail mails post")},
    {"quest", WordSet("quest quests mission missions task")},
    {"speed", WordSet("speed")},
    {"auto", WordSet("auto")},
    {"refresh", WordSet("repeat refresh reset retry")},
    {"chat", WordSet("chat message talk msg room rooms")},
    {"skill", WordSet("skill skills tactics")},
    {"lock", WordSet("lock locked")},
    {"search", WordSet("search find")},
    {"bin", WordSet("delete remove dismiss")},
    {"shop", WordSet("shop buy sell market goods product products")},
    {"forge", WordSet("forge craft material materials mat")},
    {"settings", WordSet("setting settings option config")},
    {"bag", WordSet("bag item items inventory equip gear")},
    {"inn", WordSet("inn cook recipe recipes food")},
    {"sound", WordSet("sound music volume voice effect")},
    {"info", WordSet("notice info server country")},
};

}  // namespace

// Words must be parted by single spaces; two in a row would add an empty word.
WordSet::WordSet(std::string_view words) {
    while (!words.empty()) {
        const size_t end = std::min(words.find(' '), words.size());
        items.push_back(words.substr(0, end));
        // The last word has no space behind it, so end + 1 would go past the end: of "tab tabs"
        // first 4 signs are cut, then 4 again and not 5.
        words.remove_prefix(std::min(end + 1, words.size()));
    }
}

bool WordSet::Has(std::string_view word) const {
    for (const std::string_view item : items)
        if (item == word) return true;
    return false;
}

bool WordSet::HasAny(const Words& words) const {
    for (const std::string& word : words)
        if (Has(word)) return true;
    return false;
}

Words WordsOf(std::string_view name) {
    Words words;
    std::string word;
    // A separator or capital may come when nothing is gathered, so empty words are never added;
    // Understand relies on that when it reads a word's last sign.
    const auto end = [&] {
        if (!word.empty()) words.push_back(std::move(word));
        word.clear();
    };
    for (size_t i = 0; i < name.size(); ++i) {
        const char c = name[i], previous = i ? name[i - 1] : 0, next = i + 1 < name.size() ? name[i + 1] : 0;
        if (c == '_' || c == ' ' || c == '.') {
            end();
            continue;
        }
        // A capital begins a word after anything but a capital, or when a small letter follows it:
        // "UIEnterButton" gives "ui", "enter", "button", and "HPBar" gives "hp", "bar". Digits
        // stay with the word before them.
        if (IsUpper(c) && (!IsUpper(previous) || IsLower(next))) end();
        word += IsUpper(c) ? char(c + 32) : c;
    }
    end();
    return words;
}

// Words marked ">" are gathered apart and put behind the rest: "req", "level" becomes "Level
// needed".
std::string Say(const Words& words) {
    std::string text, last;
    const auto add = [](std::string& to, std::string_view word) {
        if (!to.empty()) to += ' ';
        to += word;
    };
    for (const std::string& word : words) {
        std::string_view said = word;
        for (const Saying& saying : Sayings)
            if (saying.words.Has(word)) said = saying.said;
        if (said == "-") continue;
        if (said.starts_with('>')) add(last, said.substr(1));
        else add(text, said);
    }
    if (!last.empty()) add(text, last);
    // If no word was to be said, they are all said as they stand, so "cur", "num" gives "Cur num"
    // instead of nothing.
    if (text.empty())
        for (const std::string& word : words) add(text, word);
    if (!text.empty() && IsLower(text[0])) text[0] = char(text[0] - 32);
    return text;
}

std::string SignOf(const Words& words) {
    // Goes from the last word to the first, as the last tends to name the thing itself: "guild",
    // "shop" gets the shop's sign. Counting down inside the condition keeps the unsigned index
    // from wrapping below zero. Without a match the sign is empty.
    for (size_t i = words.size(); i-- > 0;)
        for (const SignWords& entry : Signs)
            if (entry.words.Has(words[i])) return entry.sign;
    return {};
}

Words Without(const Words& words, const WordSet& these) {
    Words rest;
    for (const std::string& word : words)
        if (!these.Has(word)) rest.push_back(word);
    return rest;
}

NameMeaning Understand(std::string_view name, const MemberKind* known) {
    NameMeaning meaning;
    // A reference into the result, so every word dropped below is dropped from what is returned.
    Words& words = meaning.words = WordsOf(name);
    // Everything below reads the first or last word, so there must be one; the loops and drops
    // keep at least one for the same reason.
    if (words.empty()) return meaning;
    const auto dropFirst = [&] { words.erase(words.begin()); };
    if (words[0] == "ui" && words.size() > 1) dropFirst();

    // A known kind outweighs the name; then the first word, a verb in front and the last word are
    // asked in turn. "onClickStart" is a Button by its "on", and "start" is left of it.
    if (known) meaning.kind = *known;
    else if (const MemberKind* first = KindOf(words[0])) meaning.kind = *first;
    else if (Verbs.Has(words[0])) meaning.kind = MemberKind::Button;
    else if (const MemberKind* last = KindOf(words.back())) meaning.kind = *last;

    // Asked again because the kind may have come from elsewhere. The first word goes only if it
    // says the same as the kind: a known Button called "iconShop" keeps "icon".
    const MemberKind* first = KindOf(words[0]);
    if (words.size() > 1 && first && Family(*first) == Family(meaning.kind)) dropFirst();
    while (words.size() > 1 && (Verbs.Has(words[0]) || words[0] == "filler")) dropFirst();
    // Must be seen before the tails are cut, which would take the "btn" away: "labelStartBtn" is a
    // caption, and "start" is left.
    if (meaning.kind == MemberKind::Label && (words.back() == "btn" || words.back() == "button")) meaning.isCaption = true;
    while (words.size() > 1 && Tails.Has(words.back())) words.pop_back();
    if (meaning.kind == MemberKind::Label && words.size() == 1) {  // labelYes2
        std::string answer = words[0];
        // One digit at most is taken off, so "yes2" counts as "yes" but "yes12" doesn't.
        if (IsDigit(answer.back())) answer.pop_back();
        if (Answers.Has(answer)) {
            meaning.isCaption = true;
            words[0] = answer;
        }
    }
    // "sprHeroPortrait" begins like an icon but is a Picture by its "portrait", a word that the
    // trimming above leaves in place.
    if (meaning.kind == MemberKind::Icon && WordSet("portrait illust banner").HasAny(words)) meaning.kind = MemberKind::Picture;
    return meaning;
}

}  // namespace content
