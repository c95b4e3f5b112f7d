/*
 * Sets the costs of two text services beside plain counterparts: the Localizer's lookup against an
 * unordered_map, and a skill's description against a Format call with ten arguments. Both services
 * keep static state, so a benchmark fills it before its timed loop and empties it afterwards.
 */
#include <benchmark/benchmark.h>

#include <string>
#include <unordered_map>

#include "account/hero/SkillDescTool.h"
#include "data/BalanceManager.h"
#include "data/SkillRecords.h"
#include "engine/json/Json.h"
#include "engine/record/RecordJson.h"
#include "text/Localizer.h"

using namespace game;

namespace {

constexpr int Keys = 50000;

std::vector<std::string> MakeKeys() {
    std::vector<std::string> keys;
    // As 7919 and 50000 share no factor, the numbers are all different, yet out of order: i = 1
    // gives ItemName_7919, i = 2 gives code.SomeScreen.15838, and i = 7 wraps round to
    // ItemName_5433. The product stays below 400 million, so an int holds it.
    for (int i = 0; i < Keys; ++i) keys.push_back((i % 2 ? "ItemName_" : "code.SomeScreen.") + std::to_string(i * 7919 % Keys));
    return keys;
}

void FillTexts(const std::vector<std::string>& keys) {
    JsonWriter table;
    table.BeginObject();
    for (const std::string& key : keys) table.Name(key).Text("Some words for " + key);
    Localizer::Clear();
    Localizer::AddTable(table.EndObject().Result());
}

/// Texts by key in any case, beside a plain table that is asked for its own keys.
void LookUpTexts(benchmark::State& state) {
    const std::vector<std::string> keys = MakeKeys();
    FillTexts(keys);
    size_t i = 0;
    for (auto _ : state) benchmark::DoNotOptimize(Localizer::LT(keys[i++ % keys.size()]));
    state.SetItemsProcessed(state.iterations());
    Localizer::Clear();
}
BENCHMARK(LookUpTexts);

void LookUpTexts_PlainTable(benchmark::State& state) {
    const std::vector<std::string> keys = MakeKeys();
    std::unordered_map<std::string, std::string> table;
    for (const std::string& key : keys) table[key] = "Some words for " + key;
    size_t i = 0;
    // The found text is copied into a new string. The iterator needs no check against end(), since
    // the table was filled from the same keys.
    for (auto _ : state) benchmark::DoNotOptimize(std::string(table.find(keys[i++ % keys.size()])->second));
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(LookUpTexts_PlainTable);

/// A skill's text with ten numbers, beside a format that is given ten.
void TellSkill(benchmark::State& state) {
    Dict<String, Ptr<void>> rows;
    // Registration gets a record for each file name. They stay as created, except the skills,
    // which are read from the JSON below.
    for (const String& name : BalanceManager::GetFileNames()) rows.Add(name, RecordType::Find(name)->create());
    const Ptr<const Json> json =
        Json::Parse(R"({"skillDataMap": {"7": {"type": 7, "opGroups": [{"damageOp": [{"damageWeight": 150, "damageInc": 10}]}]}}})");
    ReadJson(*json, *RecordType::Find("SkillBalanceData"), rows.Find("SkillBalanceData")->get());
    String wrong;
    // A refused registration ends the run with its reason before the loop begins.
    if (!BalanceManager::RegisterBalanceDatas(rows, wrong)) return state.SkipWithError(wrong.c_str());
    std::string text;
    for (int i = 0; i < 10; ++i) text += "Damage <op[0].dmg[0].weight:%> and ";
    // 7 is the key of the one skill in the JSON above.
    for (auto _ : state) benchmark::DoNotOptimize(SkillDescTool::ParseSkillDesc(text, nullptr, 7, 3));
    state.SetItemsProcessed(state.iterations());
    BalanceManager::Reset();
}
BENCHMARK(TellSkill);

void TellSkill_PlainFormat(benchmark::State& state) {
    std::string text;
    // The fields run from {0:0.0#} to {9:0.0#}, one for each of the ten arguments.
    for (int i = 0; i < 10; ++i) text += "Damage {" + std::to_string(i) + ":0.0#}% and ";
    const float v = 170;
    for (auto _ : state) benchmark::DoNotOptimize(Format(text, v, v, v, v, v, v, v, v, v, v));
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(TellSkill_PlainFormat);

}  // namespace
