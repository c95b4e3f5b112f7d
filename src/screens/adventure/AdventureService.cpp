// Where the story joins the rest of the game: its file, the sign-in, and who asks how far the player has come.

#include <algorithm>

#include "account/adventure/AdventureConditionChecker.h"
#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/WorldMap.h"
#include "account/team/Session.h"
#include "core/MersenneTwister.h"
#include "data/BalanceDataLoader.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Hook.h"
#include "engine/base/PerWorld.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/SpecialQuestRewards.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/AdventureEntityActionHandler.h"
#include "screens/adventure/field/AdventureViewParam.h"
#include "screens/adventure/field/QuestLead.h"
#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/parts/startup/LoginSteps.h"
#include "screens/progress/DeedWays.h"
#include "screens/startup/LoginViewParam.h"
#include "screens/startup/LoginViewUtil.h"
#include "server/requests/SpecialQuestRequests.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// The cast checks nothing, so the context must really hold an AdventureCoreData. Null stays null,
// and the callers test for it.
Ptr<AdventureCoreData> StoryOf(const LoginContext& context) {
    return std::static_pointer_cast<AdventureCoreData>(context.adventureCoreData);
}

PerWorld<bool> awaitsRecovery;  // signed in, and not arrived yet

/// Until the report has been left a battle can be fought again, with those whom its stage lends.
bool IsBattle(ViewType view) { return view == ViewType::BattleView || view == ViewType::ReportView; }

using Pick = GameRequest::PickQuestsInSpecialQuestPack;
// Answers the pick request on this side, for packs of the battle category only. An unknown pack,
// another category or a missing story gives null.
Ptr<Pick::ResponseData> DrawBattlePack(const Pick::RequestData& wanted) {
    const SpecialQuestBalanceData* rows = BalanceManager::GetSpecialQuestBalanceData();
    const SpecialQuestPackData* pack = rows ? rows->FindSpecialQuestPackData(wanted.questPackType) : nullptr;
    if (!pack || pack->questPackCategory != int32_t(SpecialQuestPackCategory::Battle) || !AdventureMainSystem::HasInstance())
        return nullptr;
    // The seed comes from the team's id, the time of the pick and the pack's type. The same three
    // values give the same draw again, so none of them may be replaced by something that changes
    // between two calls.
    MersenneTwister random(SpecialQuestPackData::GetBattleCategoryRandomSeed(Global::GetObjectIdTicks(Team()._id), wanted.clientPickTime,
                                                                             wanted.questPackType));
    const SpecialQuestPackData::Picks picks = pack->PickQuestGroupNamesAndRewardIdxs(random);
    const auto drawn = std::make_shared<Pick::ResponseData>();
    drawn->gids = Empty;
    // The draw yields names, while the response carries group ids. A name for which the story has
    // no group is left out.
    for (const String& name : picks.questGroupNames)
        if (const QuestGroup* group = AdventureMainSystem::Instance().QuestManager().GetQuestGroupByName(name))
            drawn->gids.push_back(group->Data().groupId);
    drawn->rewardIdxs = picks.rewardIdxs;
    drawn->completeRewardIdx = picks.completeRewardIdx;
    return drawn;
}

/// Conditions that ask for the team.
AdventureConditionChecker::CustomEvaluatorResult EvaluateForTeam(const AdventureConditionData& data,
                                                                 const AdventureConditionChecker::Context& context) {
    using Result = AdventureConditionChecker::CustomEvaluatorResult;
    const auto result = [](bool value) { return value ? Result::True : Result::False; };
    const TeamSchema& team = Team();
    // The level limits are strict. For a team of level 10 and a condition with 10, TeamLevelIsEq
    // holds while TeamLevelIsLt and TeamLevelIsGt don't; with 11 in the condition only
    // TeamLevelIsLt holds.
    switch (data.type) {
        case AdventureConditionData_Type::TeamLevelIsEq:
            return result(team.level == data.teamLevel);
        case AdventureConditionData_Type::TeamLevelIsLt:
            return result(team.level < data.teamLevel);
        case AdventureConditionData_Type::TeamLevelIsGt:
            return result(team.level > data.teamLevel);
        case AdventureConditionData_Type::RelatedSpecialQuestOpen:
            // Holds while an accepted pack of the team lists the group of the quest that asks. A
            // condition checked without a quest of its own is false, and a pack that is there but
            // not accepted doesn't count.
            return result(context.selfQuest && std::ranges::any_of(team.specialQuestPacks, [&](const Ptr<SpecialQuestPackSchema>& pack) {
                return pack && pack->IsAccepted() && pack->gids.Contains(context.selfQuest->Group().Data().groupId);
            }));
        case AdventureConditionData_Type::RaidState:
            return Result::False;
        default:
            // This evaluator has no answer for other types and says so, which is different from
            // False: the checker still has to decide them.
            return Result::PassThrough;
    }
}

// Puts the story's functions into the hooks of the data loader, the login, the condition checker,
// the pick request and the arrival in the main views. Nothing is read or drawn here; each function
// runs when the owner of its hook calls it.
const Fills joins([] {
    BalanceDataLoader::adventureReader = [](const List<uint8_t>& bytes) {
        return std::static_pointer_cast<void>(AdventureTool::FileHandler::LoadFromServerData(bytes));
    };
    // Without a story the login gets an empty list of points and needs no case of its own.
    LoginViewUtil::worldPoints = [](const LoginContext& context) {
        const Ptr<AdventureCoreData> story = StoryOf(context);
        return story ? story->pointDatas : List<Ptr<WorldPointData>>();
    };
    AdventureConditionChecker::AddCustomEvaluator(EvaluateForTeam);
    GameRequest::PickQuestsInSpecialQuestPack::drawHere = DrawBattlePack;
    EnterMainViewsUtil::onEntered().Add([](const EnterMainViewsUtil::Arrival&) {
        // The exchange clears the mark while reading it, so recovery runs at the first arrival
        // after a sign-in and not at each later one.
        if (std::exchange(*awaitsRecovery, false)) SpecialQuestRewards::RecoverSpecialQuestCompletion();
    });
});

// Sets up the story for the team that signed in. The order matters: the main system is initialised
// first, because the action handler and the sync controller are built on it. If there is no story
// nothing is created, a case for which `beginSpecialQuests` tests.
const PlayService begin(PlayService::Adventure, [](const Ptr<TeamSchema>& team, const LoginContext& context) {
    const Ptr<AdventureCoreData> story = StoryOf(context);
    if (!story) return;
    // A team that already has an adventure keeps it. A new one gets the team's id, since it is
    // created from the story alone.
    if (!team->adventure) {  // the first step on the road
        team->adventure = WorldProcessor::CreateNewAdventure(*story);
        team->adventure->teamId = team->_id;
    }
    AdventureMainSystem& system = AdventureMainSystem::Instance();
    // The function holds its own reference to the adventure and asks for the world data at each
    // call, so it gives null as long as there is none.
    system.Init(story, team->adventure, [adventure = team->adventure](int32_t uid) -> const WorldPointData* {
        return adventure->GetWorldData() ? adventure->GetWorldData()->GetWorldPointData(uid) : nullptr;
    });
    AdventureEntityActionHandler::CreateHandler(system);
    AdventureSyncController::CreateController(system);
    ViewLoader::Instance().onBeginChangeView.Add(AdventureSyncController::Instance(), [](ViewType from, auto&, ViewType to, auto& param) {
        // Going from BattleView to ReportView keeps the lent squad, and so does going back to
        // fight again. Going from either to a view that is neither resets it.
        if (IsBattle(from) && !IsBattle(to)) Team().ResetPredefinedSquad();
        // The parameter of another kind of view gives null here, so the sound is played only when
        // a field is opened that leads elsewhere.
        const auto* field = dynamic_cast<const AdventureViewParam*>(param.get());
        if (field && field->LeadsElsewhere()) UISoundTable::Instance().PlaySoundByCategory(UISoundCategoryType::MoveArea);
    });
});

// Relies on `begin` having set up the main system. If it didn't, there is no manager and no mark
// for recovery either.
const PlayService beginSpecialQuests(PlayService::SpecialQuests, [](const Ptr<TeamSchema>& team, const LoginContext&) {
    if (!AdventureMainSystem::HasInstance()) return;
    SpecialQuestManager::CreateManager(team);
    *awaitsRecovery = true;
});

const LoginReset end(LoginReset::Adventure, [] {
    // Whoever signs in next is on his way nowhere, and has no map open.
    AdventureAutoPathFinder::EndStory();
    QuestLead::Forget();
    *DeedWays::fightsAt = 0;
    *UIAdventureMapContextSwitcher::isOpen = false;
    // Taken down against the order of creation, the main system last: the sync controller keeps a
    // plain pointer to it, which would dangle if the system went first.
    SpecialQuestManager::DestroyManager();
    AdventureSyncController::DestroyController();
    AdventureEntityActionHandler::DestroyHandler();
    AdventureMainSystem::DestroySystem();
});

}  // namespace
}  // namespace game
