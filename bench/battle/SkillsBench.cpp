/*
 * Prints what each skill says of itself beside what it does in a trial battle, so that the two can
 * be compared. Read does it for one skill: it prints the words in two languages at levels 1 and
 * 10, then tries the skill. A pressed skill is used at set distances and with set stacks, while
 * one that acts by itself is put through a table of happenings until it answers. Both ways end in
 * Print, which lists the changes a SkillTrial has recorded for each fighter. The Localizer and the
 * balance rows are shared by the whole process, so the order in which they are changed matters.
 */
#include <benchmark/benchmark.h>

#include <cmath>
#include <cstdio>
#include <set>

#include "account/hero/SkillDescTool.h"
#include "battle/rules/skill/BuffCmds.h"
#include "battle/rules/skill/Skill.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "engine/text/TextLayout.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/SkillTrial.h"
#include "tests/text/WorldTexts.h"
#include "text/Localizer.h"

using namespace game;

namespace {

// Clears before adding, so that no words of the language read before are left among the new ones.
void ReadWords(std::string_view language) {
    Localizer::Clear();
    Localizer::AddTable(WorldTexts(language));
}

/// What those wait for who act by themselves. Each is tried alone.
struct Happening {
    // Completes the printed line "acts when ...", so it has to read as a clause.
    const char* name;
    // A plain function pointer: a lambda in the table can't capture anything, and all it works on
    // comes through the trial.
    void (*happens)(SkillTrial& trial);
};
// The 2.5 s give the blow time to land and its effects time to be recorded before the next thing
// happens.
void Fight(SkillTrial& trial, Character& who, Character& whom, AnimationStateType how) {
    trial.Strike(who, whom, how);
    trial.Wait(2.5f);
}
// Who freezes and who is frozen depends on the order of arguments alone: "he is held" passes the
// foe first, "he holds a foe" passes the hero first.
void Hold(SkillTrial& trial, Character& who, Character& whom) {
    AddConditionCmd::Param param;
    param.type = ActorConditionType::Frozen;
    param.keepTime = 1;
    who.Exec(AddConditionCmd::Create(who, &who, whom, 0, param));
    trial.Wait(1);
}
/// With a chance that is certain while it happens.
template <auto Least, auto Most>
void Surely(void (*happens)(SkillTrial&), SkillTrial& trial) {
    // These rows are shared by all battles, hence the cast and the second assignment. With both
    // bounds at 100 no value between them is left but certainty. Afterwards both are 0, not what
    // they were before, so nothing of this kind is to be expected from later blows.
    auto& rules = const_cast<BattleBalanceData&>(BattleRows());
    rules.*Least = rules.*Most = 100;
    happens(trial);
    rules.*Least = rules.*Most = 0;
}
constexpr auto Critically = Surely<&BattleBalanceData::minCriRate, &BattleBalanceData::maxCriRate>;
constexpr auto Dodging = Surely<&BattleBalanceData::minEvdRate, &BattleBalanceData::maxEvdRate>;

using enum AnimationStateType;
void Strikes(SkillTrial& t) { Fight(t, *t.hero, *t.foe, Attack1); }
void IsStruck(SkillTrial& t) { Fight(t, *t.foe, *t.hero, Attack1); }
void FriendIsStruck(SkillTrial& t) {
    t.foe->SetPosition({-2.8f, 0, 0});
    Fight(t, *t.foe, *t.hurt, Attack1);
}
// The order counts: TrySelfActing prints changes in full only where they bring something new, so
// an early entry shows an effect and later ones with the same effect are merely named.
const Happening happenings[] = {
    {"the battle begins", [](SkillTrial& t) { t.Wait(1); }},
    {"nothing, for 16 s", [](SkillTrial& t) { t.Wait(16); }},
    {"he strikes", Strikes},
    {"he strikes ten times",
     [](SkillTrial& t) {
    // Each strike waits 2.5 s, so this takes 25 s of battle, and a skill that acts by the clock
    // may come here as well.
    for (int i = 0; i < 10; ++i) Strikes(t);
}},
    {"he strikes critically", [](SkillTrial& t) { Critically(Strikes, t); }},
    {"he strikes an elite creature",
     [](SkillTrial& t) {
    t.foe->SetTag(EliteActor);
    Strikes(t);
}},
    {"he fells a foe",
     [](SkillTrial& t) {
    // With a single point of life left, an ordinary blow is enough to fell it.
    t.foe->SetCurHp(1);
    Strikes(t);
}},
    {"he fells an elite creature",
     [](SkillTrial& t) {
    t.foe->SetTag(EliteActor);
    t.foe->SetCurHp(1);
    Strikes(t);
}},
    {"he uses his first skill", [](SkillTrial& t) { Fight(t, *t.hero, *t.foe, Skill1); }},
    {"he uses his second skill", [](SkillTrial& t) { Fight(t, *t.hero, *t.foe, Skill2); }},
    {"he uses his ultimate beside a hurt friend",
     [](SkillTrial& t) {
    // Hurt before the skill is used, so that healing has something to restore.
    t.hurt->SetCurHp(t.hurt->MaxHp() * 0.6f);
    Fight(t, *t.hero, *t.foe, Skill4);
}},
    {"he is struck", IsStruck},
    {"he is struck critically", [](SkillTrial& t) { Critically(IsStruck, t); }},
    {"he is struck by a skill", [](SkillTrial& t) { Fight(t, *t.foe, *t.hero, Skill1); }},
    {"he dodges", [](SkillTrial& t) { Dodging(IsStruck, t); }},
    {"he is held", [](SkillTrial& t) { Hold(t, *t.foe, *t.hero); }},
    {"he holds a foe", [](SkillTrial& t) { Hold(t, *t.hero, *t.foe); }},
    {"a friend strikes critically",
     [](SkillTrial& t) { Critically([](SkillTrial& trial) { Fight(trial, *trial.well, *trial.foe, Attack1); }, t); }},
    {"a friend uses a skill", [](SkillTrial& t) { Fight(t, *t.hurt, *t.foe, Skill1); }},
    {"a friend is struck", FriendIsStruck},
    {"a friend with 45% life is struck",
     [](SkillTrial& t) {
    t.hurt->SetCurHp(t.hurt->MaxHp() * 0.45f);
    FriendIsStruck(t);
}},
    {"a friend has 20% life",
     [](SkillTrial& t) {
    t.hurt->SetCurHp(t.hurt->MaxHp() * 0.2f);
    t.Wait(1);
}},
    {"a friend has little mana",
     [](SkillTrial& t) {
    t.hurt->SetCurMp(10);
    t.Wait(1);
}},
    {"a friend falls",
     [](SkillTrial& t) {
    t.hurt->SetCurHp(0);
    t.hurt->Dead(t.foe);
    t.Wait(1);
}},
    {"a friend is held", [](SkillTrial& t) { Hold(t, *t.foe, *t.hurt); }},
};

// Gives a line to each fighter with changes, such as "he: 1.40 s X 20.00 for 3.00 s | 2.00 s Y
// 5.00", and none to the others.
void Print(const SkillTrial& trial) {
    const std::pair<const char*, const Character*> everybody[] = {
        {"he", trial.hero}, {"foe", trial.foe}, {"other foe", trial.otherFoe}, {"hurt friend", trial.hurt}, {"friend", trial.well}};
    for (const auto& [name, who] : everybody) {
        std::string line;
        char text[100];
        for (const SkillTrial::Change& change : trial.Changes()) {
            if (change.who != who) continue;
            // Bounded by the buffer: a piece longer than 99 characters is cut, while the line
            // itself may grow freely.
            std::snprintf(text, sizeof text, "%s %.2f s %s %.2f", line.empty() ? "" : " |", change.from, change.what.c_str(),
                          change.amount);
            line += text;
            // A negative duration means that there is none to print.
            if (change.lasted < 0) continue;
            std::snprintf(text, sizeof text, " for %.2f s", change.lasted);
            line += text;
        }
        if (!line.empty()) std::printf("      %s:%s\n", name, line.c_str());
    }
}

void TryPressed(int32_t race, const SkillData& skill) {
    // At least three are gathered, even if the skill names fewer: 0 gives 3, and 5 stays 5.
    const int32_t all = std::max(3, skill.requireStackMaxCount);
    const std::pair<float, int32_t> tries[] = {{1.4f, 0}, {5.8f, 0}, {1.4f, 1}, {1.4f, all}};
    for (const auto& [distance, gathered] : tries) {
        // A skill that gathers nothing would only repeat the first try, so it gets two tries
        // instead of four.
        if (gathered > 0 && SkillTrial::GatheredFor(skill).empty()) continue;
        std::printf("    foes %.1f m away, %d gathered\n", distance, gathered);
        SkillTrial trial({race, skill.type, 1, distance, gathered});
        // Both are wounded before the skill is used, since healing wouldn't show on fighters with
        // full life.
        trial.hurt->SetCurHp(trial.hurt->MaxHp() * 0.2f);
        trial.hero->SetCurHp(trial.hero->MaxHp() * 0.5f);
        trial.Use();
        trial.Wait(16);
        Print(trial);
    }
}
// Every happening gets a fresh trial, so nothing carries over from one to the next; only the set
// of known effects does.
void TrySelfActing(int32_t race, const SkillData& skill) {
    std::set<std::string> known;
    for (const Happening& one : happenings) {
        SkillTrial trial({race, skill.type});
        float anger = 0;
        bool acts = false;
        trial.hero->Events().AutoSkillUsed.Add([&](IActor&, Skill&) { acts = true; });
        // Keeps the last value reported, neither the sum nor the highest. It is printed even if
        // the skill itself doesn't act.
        trial.hero->Events().RpChanged.Add([&](IActor& who) { anger = who.CurRp(); });
        one.happens(trial);
        if (anger > 0) std::printf("    anger %.1f when %s\n", anger, one.name);
        if (!acts) continue;
        std::printf("    acts when %s\n", one.name);
        trial.Wait(12);
        // Hits are known by their rounded amount, other changes by their name alone. Hits of 119.8
        // and 120.3 are both "120" and count as one, but a hit of 150 is new and has everything
        // printed again.
        const size_t before = known.size();
        for (const SkillTrial::Change& change : trial.Changes())
            known.insert(change.what == SkillTrial::Hit ? std::to_string(std::lround(change.amount)) : change.what);
        if (known.size() == before) continue;  // nothing else than has been printed
        Print(trial);
    }
    if (!skill.HasTag(int32_t(SkillTagType::Rage))) return;
    std::printf("    full of anger\n");
    SkillTrial trial({race, skill.type});
    trial.hurt->SetCurHp(trial.hurt->MaxHp() * 0.2f);
    // Filled at once, as the happenings above may each bring too little anger to set the skill
    // off.
    trial.hero->SetCurRp(trial.hero->MaxRp());
    trial.Wait(14);
    Print(trial);
}

/// Prints what a skill says, and what comes of it on an empty field: to be read side by side.
void Read(int32_t race, int32_t type) {
    const SkillData* skill = RowOf::Skill(type);
    // ReadSkills asks for 910000 + race without knowing whether there is such a skill, 910015 for
    // race 15; those without a row end here.
    if (!skill) return;
    for (const char* language : {"ko", "en"}) {
        ReadWords(language);
        const SkillOwner owner(race);
        for (const int32_t level : {1, 10}) {
            String words = SkillDescTool::BuildSkillAbilDesc(&owner, type, level);
            if (skill->HasTag(int32_t(SkillTagType::Auto))) words = words + "\n" + SkillDescTool::BuildSkillAutoUseCondition(type, level);
            std::printf("%d, level %d: %s\n", type, level, std::string(StripMarkup(words.View()).View()).c_str());
        }
    }
    // Without this the English words would stay loaded during the trials and for whatever runs
    // next.
    Localizer::Clear();
    if (skill->HasTag(int32_t(SkillTagType::PassiveSlot))) return;  // its words are its numbers for good
    if (skill->HasTag(int32_t(SkillTagType::Auto))) TrySelfActing(race, *skill);
    else TryPressed(race, *skill);
}

/// All of a race, and of his own weapon.
void ReadSkills(benchmark::State& state) {
    const BattleContent content;
    const auto race = int32_t(state.range(0));
    const RaceData* row = RowOf::Race(race);
    for (auto _ : state) {
        // A race without a row has an empty list here, and only the skill of its weapon is looked
        // up.
        for (const auto& known : row ? row->actorSkillList : List<Ptr<RaceData_SkillData>>()) Read(race, known->skillType);
        Read(race, 910000 + race);
    }
}
/// Of runes, charms and the awakened, by a hero who strikes and heals.
void ReadGearSkills(benchmark::State& state) {
    constexpr int32_t Delfa = 15, First = 920000, Last = 940999;
    const BattleContent content;
    for (auto _ : state)
        for (const auto& [type, skill] : SkillRows().skillDataMap)
            if (type >= First && type <= Last) Read(Delfa, type);
}
// One iteration each: the printed text is the result, and more rounds would only print it again.
BENCHMARK(ReadGearSkills)->Iterations(1);
BENCHMARK(ReadSkills)->ArgName("race")->DenseRange(1, 33)->Arg(10002)->Arg(10087)->Arg(10134)->Arg(14000)->Arg(14003)->Iterations(1);

}  // namespace
