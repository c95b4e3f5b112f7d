#include "account/team/RozoAndPetUtil.h"
#include "screens/team/TeamSequences.h"

#include "account/adventure/AdventureCoreData.h"
#include "account/hero/CostumeManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/RaceUtil.h"
#include "data/RowOf.h"
#include "tests/sandbox/FlowFixture.h"

namespace game {
namespace {

constexpr int32_t FirstPet = 22001;

TeamSchema& Team() { return Session::Instance().Team(); }
void Nothing(TeamState&) {}
/// What the companion can only wear when it owns it.
int32_t RozosDress() {
    for (const auto& costume : RowOf::Race(RozoAndPetUtil::RozoRaceType)->costumeDatas)
        if (costume->costumeType != int32_t(CostumeType::Default)) return costume->costumeType;
    throw std::runtime_error("no costume for the companion");
}

/// The story gives the cat its snow coat.
constexpr int32_t Cat = 25036, SnowCoat = 1;
constexpr std::string_view GivesTheCoat = "MainQuest_3_15";
void PlayToTheSnow(TeamState& state) {
    for (const QuestGroupData& group : FlowFixture::story->questGroupDatas)
        for (const QuestData& quest : group.quests)
            if (quest.name == GivesTheCoat) {
                const auto played = std::make_shared<QuestGroupSchema>();
                played->gid = group.groupId;
                played->curQid = played->propagatedQid = quest.questId;
                played->curStepId = QuestGroupSchema::StepIdAsCompleted;
                state.adventure = std::make_shared<AdventureSchema>();
                state.adventure->teamId = state.team->_id;
                state.adventure->questGroups = {played};
            }
}

// Whoever decides the same once more is refused here.
const FlowCase teamFlows[] = {
    {"ChangeTeamName", Nothing, [](auto report) { ChangeTeamNameSequence::Run("Nightowls", report); }, false, Nothing},
    {"ChangeTeamCountry", Nothing, [](auto report) { ChangeTeamCountrySequence::Run("KOR", report); }, false, Nothing},
    {"ChangeTeamRepPet",
     [](TeamState& state) {
    const auto pet = std::make_shared<ItemSchema>();
    pet->_id = Global::CreateObjectId();
    pet->teamId = state.team->_id;
    pet->type = FirstPet;
    state.items.push_back(pet);
}, [](auto report) { ChangeTeamRepPetSequence::Run(FindRecord(Team().items, &ItemSchema::type, FirstPet)->_id, report); }, false, Nothing},
    {"ChangeTeamHideActorRankDetail", Nothing, [](auto report) { ChangeTeamHideActorRankDetailSequence::Run(true, report); }, false,
     Nothing},
    {"ChangeRozoCostume",
     [](TeamState& state) { state.team->costumes = {RaceTypeUtil::BuildRaceAndCostumeType(RozoAndPetUtil::RozoRaceType, RozosDress())}; },
     [](auto report) { ChangeRozoCostumeSequence::Run(RozosDress(), report); }, false, Nothing},
    {"ChangeRozoPet", PlayToTheSnow,
     [](auto report) {
    FlowFixture::BeginStory();
    ChangeRozoPetSequence::Run(Cat, SnowCoat, report);
}, false, Nothing},
};
INSTANTIATE_TEST_SUITE_P(Teams, FlowsTest, testing::ValuesIn(teamFlows), FlowsTest::Name);

}  // namespace
}  // namespace game
