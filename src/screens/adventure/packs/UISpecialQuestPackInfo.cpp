/*
 * Works out what a quest pack's panel displays, from three sources: the pack's table row, the
 * team's own record of it, which may be null, and the status kept by SpecialQuestManager.
 * OnRefresh pushes pictures, lists and stars into whichever widgets are present, then hands the
 * layout two callbacks, one answering yes-or-no conditions and one supplying values for texts.
 * Both callbacks read the same source object, so they need one to be set. GetSingleStatus boils
 * the manager's many flags down to one state for the conditions to compare. The countdown bar and
 * time labels are not touched by OnRefresh but only by the two setters at the end.
 */
#include "screens/adventure/packs/UISpecialQuestPackInfo.h"

#include <algorithm>
#include <limits>

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/SpecialQuestSchemaUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/AchievementDescTool.h"
#include "account/progress/QuestWords.h"
#include "account/progress/SpecialQuestDescTool.h"
#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/map/AdventureMapUtil.h"
#include "screens/team/SquadUtil.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"

namespace game {

using Panel = UISpecialQuestPackInfo;

MEMBERS(UISpecialQuestPackConditionListElem, labelDesc, cleared, notCleared)
MEMBERS(UISpecialQuestPackConditionList)
MEMBERS(UISpecialQuestPackInfo, paper, bannerTexture, remainedTimeBar, questProgressBar, remainedTimeLabel, waitTimeLabel, clientActorInfo,
        rewardHeading, rewardListExtendSize, rewardList, eachQuestRewardList, listSpecialQuestPackCondition, stars, notifier,
        labelFormatters, switchers)
MAY_LACK(UISpecialQuestPackInfo)
MEMBERS(UISpecialQuestPackListElem)
MEMBERS(UISpecialQuestPackList)

namespace {

// Marks a plan or a span without end. It is compared for equality, so it must stay the very value
// the data uses, and arithmetic on it has to be avoided.
constexpr int64_t Forever = std::numeric_limits<int64_t>::max();

// Dereferences without a check, so the manager must exist before anything here calls it. OnRefresh
// tests Instance() first for this reason; other entry points rely on their callers.
const SpecialQuestManager& Inn() { return *SpecialQuestManager::Instance(); }

// Uses the server's clock, so the day does not depend on the device. Month and day alone go into
// the text; two dates a year apart read the same.
String DateOf(int64_t tick) {
    const DateTime::Day day = TimeUtil::GetServerDateTime(tick).GetDay();
    return Format(Localizer::LT("code.uispecialquestpackinfo.1"), day.month, day.day);
}

/// Which of today's packs it was: one that was given up can't be found among those that were handed in.
bool IsFinishedToday(const SpecialQuestPackSchema* own, bool byComplete) {
    // A pack never held, never finished or running again gives false whichever way byComplete is
    // set, so neither the "given up" nor the "handed in" label shows for it.
    if (!own || own->lastFinishTime == 0 || own->IsAccepted()) return false;
    const Ptr<SpecialQuestMatrixSchema> matrix = Inn().GetBelongingQuestMatrixSchema(own->type);
    // Being listed in dailyCompletes means handed in. Listed with byComplete true holds, and so
    // does not listed with byComplete false; a pack without a matrix gives false for both.
    return matrix && matrix->dailyCompletes.Contains(own->type) == byComplete;
}

// Goes from pack to battle point to stage, and gives null as soon as a step fails: no battle point
// (0), no adventure system, or no data for the point. Callers turn null into 0 or an empty text.
const StageData* FirstStage(int32_t packType) {
    const int32_t point = Inn().GetFirstBattlePointUid(packType);
    const WorldPointData* data =
        point != 0 && AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().GetWorldPointData(point) : nullptr;
    return data ? RowOf::Stage(data->stageId) : nullptr;
}

}  // namespace

// ---- the pack ----

const SpecialQuestPackData& UISpecialQuestPackInfoSource::CachedQuestPackData() const {
    // The row is looked up on each call and dereferenced at once, so questPackType must be one
    // that the tables contain.
    return *SpecialQuestRows().FindSpecialQuestPackData(questPackType);
}
Ptr<SpecialQuestPackSchema> UISpecialQuestPackInfoSource::CachedQuestPackSchema() const {
    return Team().FindSpecialQuestPackSchema(questPackType);
}
int32_t UISpecialQuestPackInfoSource::GetRequiredQuestCount() const { return Inn().GetRequiredQuestCount(questPackType); }
int32_t UISpecialQuestPackInfoSource::GetAchievedQuestCount() const { return Inn().GetAchievedQuestCount(questPackType); }
float UISpecialQuestPackInfoSource::GetQuestProgressRate() const {
    const int32_t required = GetRequiredQuestCount();
    // A pack that requires nothing counts as 0 instead of dividing by zero. Three of four quests
    // give 0.75, which CurQuestProgress shows as 75.
    return required == 0 ? 0 : float(GetAchievedQuestCount()) / float(required);
}
// Gathers the groups of the team's own record, so a pack without a record gives an empty list. Ids
// for which no group is found are left out, so the result can be shorter than gids and positions
// in the two need not match. The pointers are not owned by the list.
std::vector<QuestGroup*> UISpecialQuestPackInfoSource::GetQuestGroups() const {
    std::vector<QuestGroup*> groups;
    const Ptr<SpecialQuestPackSchema> own = CachedQuestPackSchema();
    if (!own || !AdventureMainSystem::HasInstance()) return groups;
    for (const int32_t gid : own->gids)
        if (QuestGroup* group = AdventureMainSystem::Instance().QuestManager().GetQuestGroupByGid(gid)) groups.push_back(group);
    return groups;
}
// The first battle's place decides the area if there is one; otherwise the first quest group does.
int32_t UISpecialQuestPackInfoSource::GetFirstAreaId() const {
    const int32_t point = Inn().GetFirstBattlePointUid(questPackType);
    const WorldPointData* data =
        point != 0 && AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().GetWorldPointData(point) : nullptr;
    if (data) return data->areaId;
    const std::vector<QuestGroup*> groups = GetQuestGroups();  // errands have no battle
    // Negative answers are raised to 0, so callers need to test a single value for "no area".
    // FirstQuestAreaName does so and then shows nothing.
    return groups.empty() ? 0 : std::max(0, AdventureMapUtil::GetSpecialQuestAreaId(*groups.front()));
}

// ---- what it asks for ----

String UISpecialQuestPackConditionListElem::Words(const SpecialQuestPackCondData& condition) {
    // The condition type decides which field is read: level, questName or achievementId.
    // TeamActionPoint has no wording and ends in the empty text, as does a type not listed here.
    switch (SpecialQuestPackCondType(condition.condType)) {
        case SpecialQuestPackCondType::TeamLevel:
            return Format(Localizer::LT("code.uispecialquestpackconditioninfo.1"), condition.level);
        case SpecialQuestPackCondType::CompleteQuest:
            return Format(Localizer::LT("code.uispecialquestpackconditioninfo.2"), QuestWords::Head(condition.questName));
        case SpecialQuestPackCondType::CompleteAchievement:
            return AchievementDescTool::BuildDesc(condition.achievementId);
        case SpecialQuestPackCondType::TeamActionPoint:
            break;
    }
    return Empty;
}
void UISpecialQuestPackConditionListElem::OnRefresh() {
    if (!Source()) return;
    // Tested once and used for both marks, so that the two can't contradict each other.
    const bool holds = Source()->IsSatisfied(Team());
    if (labelDesc) labelDesc->SetText(Words(*Source()));
    Show(cleared, holds);
    Show(notCleared, !holds);
}

// ---- its panel ----

Panel::SingleStatus Panel::GetSingleStatus(int32_t questPackType, int64_t now) {
    // The order of the tests matters. An accepted pack is settled first, by its expiry alone, so
    // cooldowns and limits can't hide a pack that is being played.
    const SpecialQuestManager::SpecialQuestPackStatusInfo status = Inn().GetQuestPackStatusInfo(questPackType, now);
    if (status.isAccepted) return status.isExpired ? SingleStatus::IsAcceptedAndExpired : SingleStatus::IsAcceptedAndInTime;
    // The false leaves the pack's conditions out of the question;
    // StatusIsAcceptableAndConditionPass passes true to include them. A pack whose conditions are
    // unmet can therefore still come out as IsAcceptable.
    if (status.isAcceptable(false)) return SingleStatus::IsAcceptable;
    // 0 stands for a pack that belongs to no matrix, which then doesn't count as taking turns.
    const int32_t matrix = status.matrixData ? status.matrixData->matrixId : 0;
    const bool takesTurns =
        matrix == int32_t(SpecialQuestMatrixId::CategoryLife) || matrix == int32_t(SpecialQuestMatrixId::CategoryBattle);
    // Hidden packs, and those outside the two categories, end here: waiting if on cooldown,
    // otherwise unavailable. Only visible packs of the life and battle matrices go on.
    if (!status.isVisible || !takesTurns) return status.isCooldown ? SingleStatus::IsInCooldown : SingleStatus::IsUnavailable;
    // These tell of their own time only, also when the day's last has been done.
    if (!status.questPackData || status.questPackData->IsExpired(now)) return SingleStatus::IsUnavailable;
    // Reached although isAcceptable(false) said no. With the day's limit used up and a
    // cooldownTime of 0 the answer is still IsAcceptable; with 500 left it is IsInCooldown.
    return status.cooldownTime > 0 ? SingleStatus::IsInCooldown : SingleStatus::IsAcceptable;
}

// Answers one condition of the layout. The status helpers are lambdas so that the manager is asked
// only by the cases that need it, and each time with the current moment. The team's record may be
// null, so every case that uses it has to test it first.
bool Panel::LabelFormatterConditionChecker(LabelFormatterConditionType condition) const {
    using enum LabelFormatterConditionType;
    using Story = SpecialQuestStoryQuestState;
    using Told = SpecialQuestStoryQuestStateHelper;
    const int32_t type = Source()->questPackType;
    const SpecialQuestPackData& data = Source()->CachedQuestPackData();
    const SpecialQuestPackCategory category = Source()->Category();
    const Ptr<SpecialQuestPackSchema> own = Source()->CachedQuestPackSchema();
    const auto single = [type] { return GetSingleStatus(type, Now()); };
    const auto status = [type] { return Inn().GetQuestPackStatusInfo(type, Now()); };
    // Guards all story conditions by category. For a pack of another category even opposites such
    // as IsStoryCompletedOnceOrMore and IsStoryNotCompletedOnceOrMore are both false, so one can't
    // be taken as the negation of the other.
    const auto story = [&](auto holds) { return category == SpecialQuestPackCategory::Story && holds(Inn().GetStoryQuestPackState(type)); };
    const auto isStory = [&](Story state) { return story([state](Story now) { return now == state; }); };
    // A weekly matrix makes a pack count as ending even if its plan runs forever. A pack without a
    // plan isn't endless either, so IsPlanDateInfiniteInv holds for it.
    const auto isEndless = [&] {
        const SpecialQuestMatrixData* matrix = Inn().GetBelongingQuestMatrixData(type);
        return data.plan && data.plan->endDate == Forever && (!matrix || matrix->matrixType != int32_t(SpecialQuestMatrixType::Weekly));
    };
    switch (condition) {
        case Always:
            return true;
        // This and the next four cases each compare with a different SingleStatus, so at a given
        // moment just one of the five holds.
        case IsAccepted:
            return single() == SingleStatus::IsAcceptedAndInTime;
        case IsInWaitTime:
            return single() == SingleStatus::IsInCooldown;
        case IsEnded:
            return single() == SingleStatus::IsUnavailable;
        case IsTimeOverButAlreadyAccepted:
            return single() == SingleStatus::IsAcceptedAndExpired;
        case IsOpened:
            return single() == SingleStatus::IsAcceptable;
        case IsMaxCountInfinity:
            // -1 means no limit. RemainedAcceptCount doesn't treat it apart: with 2 completed it
            // would give -3, so a text with that value belongs under IsMaxCountNotInifinity.
            return data.maxCompleteCount == -1;
        case IsMaxCountNotInifinity:
            return data.maxCompleteCount != -1;
        case IsProgressZero:
            return !own || Source()->GetAchievedQuestCount() == 0;
        case IsCoolTimeGreaterThanMatrixResetTime:  // a new day brings it sooner
            // Compares the wait by the pack's own delay with the wait that really applies.
            // Finished at 100 with a delay of 50, at 120 there are 30 left; if the record says 10,
            // the condition holds.
            return own && own->lastFinishTime + data.acceptDelay - Now() > own->GetCooldownTimeToBeAbleToAccept(Now(), &data);
        case IsFinishedByCancel:
            return IsFinishedToday(own.get(), false);
        case IsFinishedByComplete:
            return IsFinishedToday(own.get(), true);
        case IsCancelable:
            return !(data.questPackTrait & int32_t(SpecialQuestPackTrait::Uncancellable));
        case IsCancelableInv:
            return data.questPackTrait & int32_t(SpecialQuestPackTrait::Uncancellable);
        case IsPlanDateInfinite:
            return isEndless();
        case IsPlanDateInfiniteInv:
            return !isEndless();
        case StatusIsConditionPass:
            return status().isConditionPass;
        case StatusIsAccepted:
            return status().isAccepted;
        case StatusIsCooldown:
            return status().isCooldown;
        case StatusIsExpired:
            return status().isExpired;
        case StatusIsVisible:
            return status().isVisible;
        case StatusIsMaxCompleteCount:
            return status().isReachedMaxCompleteCount;
        case StatusIsMaxLiveAccepts:
            return status().isMaxLiveAccepts;
        case StatusIsMaxDailyCompletes:
            return status().isMaxDailyCompletes;
        case StatusIsAcceptable:
            return status().isAcceptable(false);
        case StatusIsAcceptableAndConditionPass:
            return status().isAcceptable(true);
        case IsBattleCategory:
            return category == SpecialQuestPackCategory::Battle;
        case IsStoryCategory:
            return category == SpecialQuestPackCategory::Story;
        case IsDailyCategory:
            return category == SpecialQuestPackCategory::Daily;
        case IsAbleToAutoRun:
            return category == SpecialQuestPackCategory::Daily || category == SpecialQuestPackCategory::Battle;
        case IsCancelMakePause:
            // Holds until the story has been completed once, and also when the team has no record
            // of it.
            return category == SpecialQuestPackCategory::Story && (!own || own->completedCnt == 0);
        case IsStoryBeforeAccept:
            return isStory(Story::BeforeAccept);
        case IsStorySuspended:
            return isStory(Story::Suspended);
        case IsStoryPlaying:
            return isStory(Story::Playing);
        case IsStoryPlayingWaitReward:
            return isStory(Story::PlayingWaitReward);
        case IsStoryCompleted:
            return isStory(Story::Completed);
        case IsStoryReplaying:
            return isStory(Story::Replaying);
        case IsStoryReplayingWaitReward:
            return isStory(Story::ReplayingWaitReward);
        case IsStoryCompletedOnceOrMore:
            return story(Told::IsCompletedOnceOrMore);
        case IsStoryNotCompletedOnceOrMore:
            return story(Told::IsNotCompletedOnceOrMore);
        case IsStoryWaitReward:
            return story(Told::IsWaitReward);
        case IsStoryAcceptedFirstPlay:
            // This case and the next split accepted stories by whether they were completed before:
            // the first telling here, a repeated one there.
            return story([](Story state) { return Told::IsAccepted(state) && Told::IsNotCompletedOnceOrMore(state); });
        case IsStoryAcceptedReplay:
            return story([](Story state) { return Told::IsAccepted(state) && Told::IsCompletedOnceOrMore(state); });
        case IsWaitReward:
            // The order of the tests keeps a missing record from being dereferenced and asks about
            // the quests only while the pack is accepted.
            return own && own->IsAccepted() && own->IsAllQuestsCompleted(Team());
        case ComesAgain: {
            // Taken once, so that all four flags belong to the same moment.
            const auto now = status();
            return now.isConditionPass && !now.isAccepted && (now.isCooldown || now.isMaxDailyCompletes);
        }
        case HasRoadRewards:
            // Reads the list that OnRefresh fills, not the data. It is right only after that list
            // has been set for the current pack.
            return eachQuestRewardList && !eachQuestRewardList->Sources().empty();
    }
    // A condition without a case counts as not holding.
    return false;
}

// Supplies one value for the layout's texts, as a number or a string. What can't be told becomes 0
// or an empty string, never an error, so the layout needs conditions to hide such a text.
FormatValue Panel::LabelFormatterValueProvider(LabelFormatterValueType value) const {
    using enum LabelFormatterValueType;
    const int32_t type = Source()->questPackType;
    const SpecialQuestPackData& data = Source()->CachedQuestPackData();
    const Ptr<SpecialQuestPackSchema> own = Source()->CachedQuestPackSchema();
    // Without a record nothing has been completed, so the count is 0 and RemainedAcceptCount
    // equals the maximum.
    const int32_t completed = own ? data.CalcCompletedCount(*own) : 0;
    switch (value) {
        case None:
            break;
        case Name:
            return SpecialQuestDescTool::BuildName(type);
        case Desc:
            return SpecialQuestDescTool::BuildDesc(type);
        case StartDate:
            return data.plan ? DateOf(data.plan->startDate) : String(Empty);
        case EndDate:
            return data.plan ? DateOf(data.plan->endDate) : String(Empty);
        case MaxAcceptCount:
            return data.maxCompleteCount;
        case CurAcceptCount:
            return completed;
        case RemainedTime:
            return data.plan ? TimeFormatter::GetRemainTimeString(data.plan->endDate - Now()) : String(Empty);
        case RemainedAcceptCount:
            return data.maxCompleteCount - completed;
        case CurQuestProgress:
            return Source()->GetQuestProgressRate() * 100;
        case AchievedQuestCount:
            return Source()->GetAchievedQuestCount();
        case RequiredQuestCount:
            return Source()->GetRequiredQuestCount();
        case FirstQuestAreaName:
            return Source()->GetFirstAreaId() == 0 ? String(Empty) : StageDescTool::BuildWorldAreaName(Source()->GetFirstAreaId());
        case FirstQuestRecommendBattlePower: {
            // The squad is derived from the stage, so the suggested power is for the kind of squad
            // that battle takes. Packs without a battle show 0.
            const StageData* stage = FirstStage(type);
            return stage ? SuggestedTeamBattlePowerCalculator::Calc(SquadUtil::GetSquadIdxByStageData(*stage), *stage) : 0;
        }
        case FirstQuestSquadSimpleConstraint: {
            const StageData* stage = FirstStage(type);
            return stage ? SquadDescTool::BuildSquadConstraintSimpleDesc(SquadUtil::GetSquadIdxByStageData(*stage)) : String(Empty);
        }
        case SubTitle:
            return Source()->Category() == SpecialQuestPackCategory::Story ? SpecialQuestDescTool::BuildSubTitle(type) : String(Empty);
        case StoryChapter: {
            const SpecialQuestStoryData* story = SpecialQuestRows().GetStoryDataByPackType(type);
            if (!story) return 0;
            // Chapters count from 1 in the order of the story's packs. With packs 11, 12 and 13,
            // type 12 is at index 1 and gives 2; 0 means that the pack is in no story.
            const auto place = std::ranges::find(story->packs, type, [](const auto& pack) { return pack->packType; });
            return place == story->packs.end() ? 0 : int32_t(place - story->packs.begin()) + 1;
        }
        case ClientName:
            return ActorDescTool::GetActorName(data.clientRaceType);
        case FirstCondition:
            // Only the first unmet condition is worded, in the order of the data. If all are met
            // the loop runs out and the text is empty.
            for (const auto& condition : data.conds)
                if (!condition->IsSatisfied(Team())) return UISpecialQuestPackConditionListElem::Words(*condition);
            break;
    }
    return String(Empty);
}

// The category picks the source: a story has a picture file named by its type (type 12 loads
// poster/story-12.jpg), a battle pack shows its first area, and the others have a table entry by
// pack type.
Ptr<TextureAsset> Panel::Banner() const {
    const int32_t type = Source()->questPackType;
    if (Source()->Category() == SpecialQuestPackCategory::Story) return LoadAsset<TextureAsset>(Format("poster/story-{0}.jpg", type));
    if (Source()->Category() == SpecialQuestPackCategory::Battle)
        return SpecialQuestPackElemAreaTextureTable::Instance().GetTexture(Source()->GetFirstAreaId());
    return SpecialQuestPackElemTextureTable::Instance().GetTexture(type);
}

void Panel::OnRefresh() {
    // Everything below reaches the manager through Inn(), which doesn't check for null, so this
    // test has to stay ahead of it.
    if (!Source() || !SpecialQuestManager::Instance()) return;
    const SpecialQuestPackData& data = Source()->CachedQuestPackData();
    const Ptr<SpecialQuestPackSchema> own = Source()->CachedQuestPackSchema();
    if (bannerTexture) bannerTexture->SetPicture(Banner());
    // Tilts the paper by an amount fixed by the type, so a pack looks the same on every refresh.
    // The remainder runs from 0 to 4, giving -1.2 to 1.2 in steps of 0.6: type 3 gives 21 % 5 = 1
    // and so -0.6. Neighbouring types differ.
    if (paper) paper->SetLocalRotation(AxisAngle({0, 0, 1}, float(data.questPackType * 7 % 5) * 0.6f - 1.2f));
    if (clientActorInfo) {
        // A bare actor with nothing but the race set is enough to show who asks; it isn't one of
        // the team's heroes.
        const auto client = std::make_shared<ActorSchema>();
        client->race = data.clientRaceType;
        clientActorInfo->SetSource(client);
    }
    // False only for a pack that is being played again. It hides the heading and empties both
    // reward lists below, so they must all go by this one value.
    const bool isPaid = !own || !SpecialQuestSchemaUtil::IsPlayedAgain(data, *own);
    if (rewardHeading) rewardHeading->SetActive(isPaid);
    if (rewardList) {
        // The team's record, if there is one, decides the rewards; the plain data serves packs not
        // taken on yet.
        const List<Ptr<RewardGenData>> rewards = own ? own->GetCompleteRewards(&data) : data.completeRewards;
        // An unpaid pack gets an empty list instead of no call, so rewards set by an earlier
        // refresh don't stay on show.
        rewardList->SetSourceList(isPaid ? rewards : List<Ptr<RewardGenData>>(Empty)).Renew();
    }
    if (questProgressBar) questProgressBar->Set(Source()->GetQuestProgressRate());
    if (listSpecialQuestPackCondition) {
        // The list holds plain pointers into the pack's data, which keeps owning the conditions.
        List<const SpecialQuestPackCondData*> conditions = Empty;
        for (const auto& condition : data.conds) conditions.push_back(condition.get());
        listSpecialQuestPackCondition->SetSourceList(conditions).Renew();
    }
    // With difficulty 3 the stars at 0, 1 and 2 light up. A difficulty above the number of stars
    // lights them all, and missing stars are skipped.
    for (size_t i = 0; i < stars.size(); ++i)
        if (stars[i]) stars[i]->SetActive(int32_t(i) < data.difficulty);
    if (eachQuestRewardList) {
        List<Ptr<RewardGenData>> rewards = Empty;
        const auto add = [&rewards](const SpecialQuestRewardData& reward) {
            rewards.insert(rewards.end(), reward.rewardGens.begin(), reward.rewardGens.end());
        };
        if (!isPaid) {
            // a story that is told again is its own reward
        } else if (data.questPackTrait == int32_t(SpecialQuestPackTrait::OneWayFlow)) {
            // Here the rewards of all steps are fixed by the data, so they can be shown without a
            // record.
            for (const auto& reward : data.questStepRewards) add(*reward);
        } else if (own) {
            // The record holds indexes into the candidates, so these rewards are known only once
            // the team has one. An index without a candidate is passed over.
            for (const int32_t index : own->rewardIdxs)
                if (const auto* reward = data.questRewardCandidates.At(index)) add(**reward);
        }
        eachQuestRewardList->SetSourceList(rewards).Renew();
        const Vec4& room = rewardListExtendSize;
        // With no rewards along the way, the reward list may take up their room. It needs a width
        // above 0 in rewardListExtendSize, so a layout that leaves it at 0 keeps its clip; x and y
        // go in as the first pair, z and w as the second.
        UIPanel* panel = rewards.empty() && room.z > 0 && rewardList ? rewardList->Object().GetInChildren<UIPanel>() : nullptr;
        if (panel) panel->SetClip({room.x, room.y}, {room.z, room.w});
    }
    if (notifier) {
        const auto context = std::make_shared<SpecialQuestPackContext>();
        context->questPackTypes = {data.questPackType};
        notifier->SetContext(context);
    }
    const auto holds = [this](LabelFormatterConditionType condition) { return LabelFormatterConditionChecker(condition); };
    // Has to come after the lists are filled, because HasRoadRewards looks at what
    // eachQuestRewardList holds. Moved further up, it would answer for the previous content.
    AnswerLayout([this](LabelFormatterValueType value) { return LabelFormatterValueProvider(value); }, holds);
}

void Panel::SetRemainedEndTime(int64_t total, int64_t remaining) {
    // An endless span shows a full bar. Otherwise the share is what is left, so the bar shrinks:
    // 50 of 200 gives 0.25. The division is done in double because tick counts are too large for a
    // float to hold exactly.
    if (remainedTimeBar) remainedTimeBar->Set(total == Forever ? 1 : float(double(remaining) / double(total)));
    // Tested only after the bar is set, so that a layout with a bar but no label still works.
    if (!remainedTimeLabel) return;
    remainedTimeLabel->SetText(total == Forever
                                   ? Localizer::LT("code.uispecialquestpackinfo.4")
                                   : Format(Localizer::LT("code.uispecialquestpackinfo.2"), TimeFormatter::GetRemainTimeString(remaining)));
}
// Touches the label alone; a wait has no bar and, unlike the time to the end, no endless case.
void Panel::SetRemainedWaitTime(int64_t remaining) {
    if (waitTimeLabel)
        waitTimeLabel->SetText(Format(Localizer::LT("code.uispecialquestpackinfo.3"), TimeFormatter::GetRemainTimeString(remaining)));
}

}  // namespace game
