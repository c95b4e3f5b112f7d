// Fights beside the road, made as hard as a company is strong by then.

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <deque>
#include <map>
#include <span>
#include <stdexcept>
#include <string>
#include <utility>

#include "account/adventure/AdventureCoreUtil.h"
#include "core/FileUtil.h"
#include "data/Enums.h"
#include "data/MissionRecords.h"
#include "tools/content/Command.h"
#include "tools/content/JsonText.h"
#include "tools/content/WriteFile.h"

namespace content {
namespace {

using game::GameResourceType, game::MissionSetType, game::MissionType;

/// A step of a mission that is made from the last written one.
struct Step {
    int difficulty, advice;
    int pays = advice;          // as a lamp that asks for so much
    bool hasFoesOfOwn = false;  // who comes is written by hand in its row, for the steps after it, too
};
constexpr int FirstMade = 3;       // difficulties below it are written by hand
constexpr int GoldenFrom = 37000;  // power, with which heroes wait for their last awakening
constexpr Step Guests[] = {{3, 14000}, {3, 16500}, {4, 19000}, {4, 22000}, {5, 25000}, {5, 28500}, {5, 32500}, {5, 37000}, {5, 42000}},
               // lesser creatures fall before one's hand matters: from the third on elders come, who mark their blows
    Festivals[] = {{3, 14000}, {3, 16500}, {4, 19000, 19000, true}, {4, 22000}, {5, 25000}, {5, 28500}, {5, 32500}, {5, 37000}, {5, 42000}},
               Everyday[] = {{3, 19500}, {3, 22000}, {4, 25000}, {4, 28500}, {5, 33000}, {5, 38500}},
               Alone[] = {{3, 5400, 19500}, {3, 6000, 22000}, {4, 6600, 25000}, {4, 7400, 28500}, {5, 9000, 33000}, {5, 10500, 38500}};

/// Battles of which there are as many as before.
struct Asked {
    int stage, advice;
};
constexpr Asked Stages[] = {{400010, 12500}, {400011, 17500}, {400012, 22500}, {400020, 14000},   {400021, 19000},  {400022, 25000},
                            {400030, 15500}, {400031, 21000}, {400032, 28000}, {71002010, 15000}, {71012010, 19000}};
/// Steps written by hand that a company would pass by: too easy on one evening, too hard on the one before.
struct Moved {
    int mission, step, advice;
};
constexpr Moved MovedSteps[] = {{1, 1, 8400}, {3, 1, 10500}, {4, 0, 3200}};
constexpr int Raids[] = {9000, 10500, 13500, 16500, 19000, 21500, 23500, 25000, 26000, 27000, 28000, 29000};

/// A file of rows that are being changed.
class Rows {
public:
    explicit Rows(std::string path) : path(std::move(path)) {
        std::optional<std::string> text = game::ReadFile(this->path);
        if (!text) throw std::runtime_error(this->path + " can't be read");
        root = Value(std::move(*text));
    }
    void Save() const { WriteFile(path, FormatRows(root.Compact())); }

    JsonText Value(std::string json) { return JsonText::Read(words.emplace_back(std::move(json))); }
    JsonText Value(int number) { return Value(std::to_string(number)); }
    /// Throws without one.
    static JsonText& Part(JsonText& of, std::string_view name) {
        const JsonText& part = std::as_const(of)[name];
        if (part.name.empty()) throw std::runtime_error("there is no " + std::string(name));
        return const_cast<JsonText&>(part);
    }
    void Set(JsonText& record, std::string_view name, JsonText value) {
        value.name = words.emplace_back("\"" + std::string(name) + "\"");
        if (record[name].name.empty()) record.members.push_back(std::move(value));
        else Part(record, name) = std::move(value);
    }
    void Set(JsonText& record, std::string_view name, int number) { Set(record, name, Value(number)); }
    /// A list as long as there are written steps, then the made ones.
    void Grow(JsonText& record, std::string_view name, size_t written, std::span<const int> more) {
        std::vector<JsonText>& list = Part(record, name).members;
        list.resize(written);
        for (const int number : more) list.push_back(Value(number));
    }

    JsonText root;

private:
    const std::string path;
    std::deque<std::string> words;  // which the values point into
};

int Int(const JsonText& value) { return std::atoi(std::string(value.text).c_str()); }

/// Whoever is stronger by so much meets foes who bear and strike more by as much: their levels, and so their skills, stay.
void Strengthen(Rows& rows, JsonText& foe, double share) {
    if (foe["buffOps"].bracket != '{') rows.Set(foe, "buffOps", rows.Value("{}"));
    JsonText& rates = Rows::Part(foe, "buffOps");  // of abilities, in percent
    for (const char* ability : {"HpRate", "AllAtkRate"}) {
        const std::string_view before = rates[ability].text;
        const double rate = before.empty() ? 0 : std::atof(std::string(before).c_str());
        rows.Set(rates, ability, int(std::round((100 + rate) * share - 100)));
    }
}
void Strengthen(Rows& rows, JsonText& record, std::initializer_list<std::string_view> lists, double share) {
    if (share == 1) return;
    for (const std::string_view list : lists)
        if (!record[list].name.empty())
            for (JsonText& foe : Rows::Part(record, list).members) Strengthen(rows, foe, share);
}

/// What lamps pay, by what they ask for.
class Lamps {
public:
    explicit Lamps(const JsonText& stages) {
        for (const JsonText& stage : stages.members) {
            const int id = Int(stage["stageId"]), advice = Int(stage["suggestedBattlePower"]);
            if (!game::AdventureCoreUtil::IsMainAreaStage(id) || id % 10 != 0 || advice <= 0) continue;
            for (const JsonText& reward : stage["rewardGens"].members)
                pay[advice][Int(reward["type"])] += (Int(reward["point"]["min"]) + Int(reward["point"]["max"])) / 2.0;
        }
        if (pay.empty()) throw std::runtime_error("no lamp asks for anything");
    }
    /// Beyond the last lamp it grows with what is asked for.
    double Pay(GameResourceType type, int advice) const {
        constexpr double ButtonsOfPower = 1 / 8.0;
        if (type == GameResourceType::Gold) return advice * ButtonsOfPower;
        auto lamp = pay.upper_bound(advice);
        if (lamp != pay.begin()) --lamp;
        const auto found = lamp->second.find(int(type));
        return found == lamp->second.end() ? 0 : found->second * std::max(1.0, double(advice) / lamp->first);
    }

private:
    std::map<int, std::map<int, double>> pay;
};

constexpr int Always = 1000;  // a chance

/// As a lamp would for the same oil, never less than before; and `more` percent of what only this mode has.
void Pay(Rows& rows, JsonText& stage, const Lamps& lamps, int advice, int energy, int more = 0) {
    constexpr double LampsEnergy = 5, Spread = 0.1;
    const auto tens = [](double amount) { return int(std::round(amount / 10) * 10); };
    for (const char* list : {"rewardGens", "rewardGensForSweep"}) {
        bool hasButtons = false;
        for (JsonText& reward : Rows::Part(stage, list).members) {
            const auto type = GameResourceType(Int(reward["type"]));
            const bool isUsual = type == GameResourceType::Gold ? !std::exchange(hasButtons, true)
                                                                : type == GameResourceType::HeroExp || type == GameResourceType::TeamExp;
            const bool isItem = !reward["item"].name.empty();
            if (!isItem && reward["point"].name.empty()) continue;
            JsonText& amount = Rows::Part(reward, isItem ? "item" : "point");
            const std::string_view min = isItem ? "numMin" : "min", max = isItem ? "numMax" : "max";
            int least = Int(amount[min]), most = Int(amount[max]);
            if (isUsual) {
                const double pay = std::max(lamps.Pay(type, advice) * energy / LampsEnergy, (least + most) / 2.0);
                const double spread = least < most ? Spread : 0;
                least = tens(pay * (1 - spread)), most = tens(pay * (1 + spread));
            } else if (const int chance = Int(reward["chance"]); isItem && chance < Always) {  // comes more often, then in greater numbers
                const int wanted = chance * (100 + more) / 100;
                rows.Set(reward, "chance", std::min(Always, wanted));
                if (wanted > Always) most = (most * wanted + Always - 1) / Always;
            } else {
                const int both = ((least + most) * (100 + more) + 99) / 100, spread = most - least;
                least = std::max(least, (both - spread) / 2), most = both - least;
            }
            rows.Set(amount, min, least);
            rows.Set(amount, max, most);
        }
    }
}

/// Of its lists, `written` is how many steps and how many groups of them have no made ones behind them.
class Mission {
public:
    Mission(Rows& rows, JsonText& stages, const Lamps& lamps, JsonText& row)
        : rows(rows), stages(stages.members), lamps(lamps), row(row), steps(StepsOf(row)) {
        for (const JsonText& difficulty : row["difficultiesByDegree"].members) {
            if (Int(difficulty) >= FirstMade) break;
            written += size_t(Int(row["lowerDegreeNums"].members[groups++]));
        }
        if (written == 0) throw std::runtime_error("mission " + std::string(row["missionType"].text) + " has no written step");
    }
    void MoveSteps() {
        for (const Moved& moved : MovedSteps) {
            if (moved.mission != Int(row["missionType"])) continue;
            JsonText& advice = Rows::Part(row, "suggestedBattlePowersByDegree").members.at(size_t(moved.step));
            JsonText& stage = *Find(Int(row["stageIdsByDegree"].members.at(size_t(moved.step))));
            StrengthenFoes(stage, double(moved.advice) / Int(advice));
            advice = rows.Value(moved.advice);
        }
    }
    void MakeSteps() {
        const std::vector<JsonText>& ids = row["stageIdsByDegree"].members;
        std::map<int, JsonText> before;
        for (size_t i = written; i < ids.size(); ++i) {
            const auto stage = Find(Int(ids[i]));
            before.emplace(Int(ids[i]), *stage);
            stages.erase(stage);
        }
        const int lastId = Int(ids[written - 1]), first = Int(ids[0]) / StagesInARow * StagesInARow;
        std::vector<int> made, advice;
        auto behind = Find(lastId);
        const JsonText last = *behind;
        JsonText foes = last;
        int asked = std::max(Int(row["suggestedBattlePowersByDegree"].members[written - 1]), Int(last["suggestedBattlePower"]));
        for (const Step& step : steps) {
            const int place = int(written + made.size());
            const int id = first + place % StagesInARow + place / StagesInARow * NextRow;
            if (Find(id) != stages.end()) throw std::runtime_error("there is a stage " + std::to_string(id) + " already");
            made.push_back(id);
            if (step.hasFoesOfOwn) {
                const auto own = before.find(id);
                if (own == before.end()) throw std::runtime_error("nobody has written who comes in stage " + std::to_string(id));
                foes = own->second, asked = step.advice;
            }
            behind = stages.insert(behind + 1, Make(last, foes, id, step, double(step.advice) / asked, made.size()));
        }
        for (const Step& step : steps) advice.push_back(IsAdvisedHere() ? step.advice : -1);
        GrowLists(made, advice);
    }

private:
    static constexpr int StagesInARow = 10, NextRow = 1000;  // the numbers of one mission; what has no room goes on further up

    static std::span<const Step> StepsOf(const JsonText& row) {
        const auto set = MissionSetType(Int(row["setType"]));
        if (set != MissionSetType::Normal) return set == MissionSetType::Event ? std::span(Festivals) : std::span(Guests);
        return MissionType(Int(row["missionType"])) == MissionType::Solo ? std::span(Alone) : std::span(Everyday);
    }
    /// Else the stage says it.
    bool IsAdvisedHere() const { return Int(row["suggestedBattlePowersByDegree"].members[written - 1]) > 0; }
    std::vector<JsonText>::iterator Find(int id) {
        const std::string name = "\"" + std::to_string(id) + "\"";
        return std::ranges::find(stages, name, &JsonText::name);
    }
    /// `share`: how much stronger than those `foes` its own are.
    JsonText Make(const JsonText& last, const JsonText& foes, int id, const Step& step, double share, size_t number) {
        constexpr int MoreEachStep = 20;
        JsonText stage = rows.Value("{\"" + std::to_string(id) + "\": " + last.Compact().substr(last.name.size() + 1) + "}").members[0];
        rows.Set(stage, "stageId", id);
        if (!IsAdvisedHere()) rows.Set(stage, "suggestedBattlePower", step.advice);
        for (const char* list : {"enemies", "spawnSets"}) rows.Set(stage, list, foes[list]);
        StrengthenFoes(stage, share);
        const int energy = Int(row["energyCostsByDegree"].members[written - 1]);
        Pay(rows, stage, lamps, step.pays, energy, MoreEachStep * int(number));
        GiveStringsOfEasierSteps(stage);
        if (steps.data() == Guests && step.advice >= GoldenFrom) GiveGoldenStrings(stage);
        return stage;
    }
    void StrengthenFoes(JsonText& stage, double share) {
        Strengthen(rows, stage, {"enemies", "bosses", "escortTargets"}, share);
        if (!stage["defenseData"].name.empty()) Strengthen(rows, Rows::Part(stage, "defenseData"), {"targets"}, share);
    }
    /// Heroes wake by one kind of old strings after the other: whoever needs the first ones needn't go back to the easiest fight for them,
    /// and finds as many as there.
    void GiveStringsOfEasierSteps(JsonText& stage) {
        constexpr int First = 25201, Last = 25204;
        const auto isString = [](const JsonText& reward) {
            const int item = reward["item"].name.empty() ? 0 : Int(reward["item"]["itemType"]);
            return item >= First && item <= Last;
        };
        for (const char* list : {"rewardGens", "rewardGensForSweep"})
            for (size_t i = 0; i + 1 < written; ++i)
                for (const JsonText& reward : (*Find(Int(row["stageIdsByDegree"].members[i])))[list].members)
                    if (isString(reward)) Rows::Part(stage, list).members.push_back(reward);
    }
    /// Those of the last awakening: written steps end before anybody is that far.
    void GiveGoldenStrings(JsonText& stage) {
        const JsonText strings =
            rows.Value(R"({"type": 400, "chance": 1000, "item": {"itemType": 25204, "numMin": 1, "numMax": 2, "randSeed": -1}})");
        for (const char* list : {"rewardGens", "rewardGensForSweep"}) Rows::Part(stage, list).members.push_back(strings);
    }
    void GrowLists(const std::vector<int>& made, const std::vector<int>& advice) {
        for (const char* list : {"energyCostsByDegree", "levelNamesByDegree", "customLayoutIdsByDegree", "gotchaDatasByDegree"}) {
            std::vector<JsonText>& values = Rows::Part(row, list).members;
            if (values.empty()) continue;
            values.resize(written);
            values.resize(written + made.size(), JsonText(values.back()));
        }
        rows.Grow(row, "stageIdsByDegree", written, made);
        rows.Grow(row, "suggestedBattlePowersByDegree", written, advice);
        std::vector<int> difficulties, counts;
        for (const Step& step : steps) {
            if (difficulties.empty() || difficulties.back() != step.difficulty)
                difficulties.push_back(step.difficulty), counts.push_back(0);
            ++counts.back();
        }
        rows.Grow(row, "difficultiesByDegree", groups, difficulties);
        rows.Grow(row, "lowerDegreeNums", groups, counts);
    }

    Rows& rows;
    std::vector<JsonText>& stages;
    const Lamps& lamps;
    JsonText& row;
    const std::span<const Step> steps;
    size_t written = 0, groups = 0;
};

void MakeMissions(const std::string& source) {
    Rows rows(source + "/data/StageBalanceData.json");
    JsonText& stages = Rows::Part(rows.root, "stageDataMap");
    const Lamps lamps(stages);
    for (const Asked& asked : Stages) {
        JsonText& stage = Rows::Part(stages, std::to_string(asked.stage));
        const int old = Int(Rows::Part(stage, "suggestedBattlePower"));
        Strengthen(rows, stage, {"enemies", "bosses"}, double(asked.advice) / old);
        rows.Set(stage, "suggestedBattlePower", asked.advice);
        Pay(rows, stage, lamps, asked.advice, Int(stage["energyCost"]));
    }
    for (JsonText& set : Rows::Part(rows.root, "missionSetDatas").members)
        for (JsonText& row : Rows::Part(set, "missionDatas").members) {
            Mission mission(rows, stages, lamps, row);
            mission.MoveSteps();
            mission.MakeSteps();
        }
    rows.Save();
}

void MakeRaids(const std::string& source) {
    constexpr int Heroes = 5;  // a company has more than those four who go: each is as strong as one in five
    Rows rows(source + "/data/ArenaBalanceData.json");
    JsonText& steps = Rows::Part(Rows::Part(rows.root, "raidCards").members.at(0), "degrees");
    if (steps.members.size() != std::size(Raids))
        throw std::runtime_error("raids have other steps than " + std::to_string(std::size(Raids)));
    for (size_t i = 0; i < std::size(Raids); ++i) {
        JsonText& step = steps.members[i];
        Strengthen(rows, step, {"bossSet", "midBossSet", "slaveSet"}, double(Raids[i]) / Int(step["suggestedBattlePower"]));
        rows.Set(step, "suggestedBattlePower", Raids[i]);
        for (JsonText& need : Rows::Part(step, "requirements").members)
            if (!need["battlePower"].name.empty()) rows.Set(need, "battlePower", Raids[i] / Heroes);
    }
    rows.Save();
}

const Command makeSteps("steps", "",
                        "makes fights beside the road as hard as companies are strong: who changes how they grow runs it again",
                        [](Arguments) {
                            MakeMissions("content");
                            MakeRaids("content");
                            return 0;
                        });

}  // namespace
}  // namespace content
