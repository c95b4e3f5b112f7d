/*
 * Runs a table of team settings through the shared FlowsTest: name, country, shown pet, and the
 * companion's costume and pet. A row prepares the TeamState with what its change needs and holds a
 * lambda that runs the sequence, handing it the report callback. Where a row prepares something,
 * its lambda asks for that same thing, so the two halves must be changed together.
 */
#include "account/team/RozoAndPetUtil.h"
#include "screens/team/TeamSequences.h"

#include "account/hero/CostumeManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/RaceUtil.h"
#include "data/RowOf.h"
#include "tests/sandbox/FlowFixture.h"
#include "tests/sandbox/SnowCoat.h"

namespace game {
namespace {

constexpr int32_t FirstPet = 22001;

void Nothing(TeamState&) {}
/// What the companion can only wear when it owns it.
int32_t RozosDress() {
    // Takes the first costume that isn't the default one, in the order of the rows. The callers
    // are lambdas, so the rows are read when a case runs and not while the table is being
    // initialised.
    for (const auto& costume : RowOf::Race(RozoAndPetUtil::RozoRaceType)->costumeDatas)
        if (costume->costumeType != int32_t(CostumeType::Default)) return costume->costumeType;
    throw std::runtime_error("no costume for the companion");
}

// Whoever decides the same once more is refused here.
const FlowCase teamFlows[] = {
    {"ChangeTeamName", Nothing, [](auto report) { ChangeTeamNameSequence::Run("Nightowls", report); }, false, Nothing},
    {"ChangeTeamCountry", Nothing, [](auto report) { ChangeTeamCountrySequence::Run("KOR", report); }, false, Nothing},
    {"ChangeTeamRepPet",
     [](TeamState& state) {
    const auto pet = std::make_shared<ItemSchema>();
    // The id is a new one on each run, so the action below finds the pet by its type.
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
    {"ChangeRozoPet", [](TeamState& state) { SnowCoat::PlayToIt(*FlowFixture::story, state); },
     [](auto report) {
    FlowFixture::BeginStory();
    ChangeRozoPetSequence::Run(SnowCoat::Cat, SnowCoat::Costume, report);
}, false, Nothing},
};
INSTANTIATE_TEST_SUITE_P(Teams, FlowsTest, testing::ValuesIn(teamFlows), FlowsTest::Name);

}  // namespace
}  // namespace game
