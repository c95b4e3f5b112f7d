/*
 * Answers what a measured battle needs: the advised power of a stage, the ground to fight on and
 * the company that goes. Power and ground come from the stage tables first, with a calculation or
 * the battle's mode as the fallback. A stored company is read from JSON over the initial team, and
 * Dress then links its items back to their wearers.
 */
#include "tests/battle/FairFight.h"

#include <cstdlib>
#include <filesystem>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "battle/rules/stage/GameMode.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/json/Json.h"
#include "engine/record/RecordJson.h"

namespace game {
namespace {

/// Each festival has a place of the road to itself; null: it is none.
const char* FestivalsGround(int32_t stageId) {
    constexpr std::string_view Before = "Battle_";
    for (const auto& set : StageRows().missionSetDatas)
        if (MissionSetType(set->setType) == MissionSetType::Event)
            for (const auto& mission : set->missionDatas)
                if (const int32_t degree = mission->GetDegreeByStageId(stageId); degree >= 0)
                    return mission->levelNamesByDegree[degree].c_str() + Before.size();
    return nullptr;
}

}  // namespace

// The first mission that holds the stage and names a power above zero decides; one with zero is
// passed over, and without any the power is calculated.
int32_t FairFight::AdvisedPower(const StageData& stage) {
    for (const auto& set : StageRows().missionSetDatas)
        for (const auto& mission : set->missionDatas)
            if (const int32_t degree = mission->GetDegreeByStageId(stage.stageId); degree >= 0)
                if (const int32_t power = mission->GetBattlePower(degree); power > 0) return power;
    const bool isAwakening = AdventureCoreUtil::IsWakenStage(stage.stageId);
    return isAwakening ? SuggestedTeamBattlePowerCalculator::Calc(stage) : SuggestedTeamBattlePowerCalculator::Calc(0, stage);
}

const char* FairFight::GroundFor(const StageData& stage) {
    constexpr const char* Fields[] = {"Yard", "Wood", "Mill", "Fields", "Harbour", "Gate"};  // of the road
    constexpr int32_t First = 101;
    // Stage 103500 gives 103 - 101 = 2, the Mill. A number below 101 turns into a huge unsigned
    // one, so this one comparison guards both ends.
    if (const size_t field = size_t(stage.stageId / 1000 - First); field < std::size(Fields)) return Fields[field];
    if (const char* own = FestivalsGround(stage.stageId)) return own;
    switch (GameModeType(stage.stageType)) {
        case GameModeType::Escort:
            return "Fields";
        case GameModeType::Defense:
            return "Gate";
        case GameModeType::Survival:
            return "Stage";
        default:
            return "Yard";
    }
}

bool FairFight::BringCompany(int32_t power) {
    const char* folder = std::getenv("COMPANIES");
    if (!folder) return false;
    std::filesystem::path nearest;
    // A file is named after its company's power: 1200 is 200 away from 1000. Of two equally near,
    // the one found first stays.
    const auto distance = [power](const std::filesystem::path& file) { return std::abs(std::atoi(file.stem().c_str()) - power); };
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (nearest.empty() || distance(file.path()) < distance(nearest)) nearest = file.path();
    return BringCompany(nearest.string());
}
bool FairFight::BringCompany(const std::string& file) {
    const Ptr<const Json> kept = Json::Load(file.c_str());
    if (!kept) return false;
    TeamSchema& company = *TeamRows().initialTeamData;
    // Emptied first, so that what the file leaves out doesn't keep the new player's values. This
    // comes after the check, so a failed load changes nothing.
    company = {};
    ReadJson(*kept, TeamSchema::Type, &company);
    return true;
}

void FairFight::Dress(const TeamSchema& company) {
    // An item is added to each preset it has a slot in, and skipped if its wearer isn't in the
    // company. Adding doesn't look for what is there already, so a second call would double
    // everything.
    for (const Ptr<ItemSchema>& item : company.items)
        if (const Ptr<ActorSchema> wearer = item->IsEquipped() ? company.FindActor(item->actorId) : nullptr)
            for (const Ptr<ItemSlotSchema>& slot : item->slots)
                if (auto* worn = wearer->GetPresetEquips(slot->preset)) worn->push_back(item);
}

}  // namespace game
