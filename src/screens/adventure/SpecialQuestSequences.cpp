/*
 * Runs the three request flows for a quest pack, each of which checks on the client, may ask the
 * player, sends a request and then changes the account with Util. PackSequence holds the pack's
 * type and static data, and each flow overrides the steps it needs. What PreCheck and Ask find out
 * carries over to Execute, so the steps have to come in that order. Each step passes its result on
 * through report, and false means that the flow doesn't get its way. Accept starts Cancel flows of
 * its own before it sends its request.
 */
#include "screens/adventure/SpecialQuestSequences.h"

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/SpecialQuestSchemaUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/inn/InnViewParam.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/requests/SpecialQuestRequests.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Report = RequestSequence::ResultCallback;
using Util = SpecialQuestSchemaUtil;

// What the flows share. The account's side is read through Own(), which looks the pack up anew at
// each call and may give null.
class PackSequence : public RequestSequence {
public:
    // An unknown type leaves data null, so each PreCheck tests it, directly or through IsAccepted,
    // before a later step dereferences it.
    explicit PackSequence(int32_t type) : packType(type), data(SpecialQuestRows().FindSpecialQuestPackData(type)) {}

protected:
    Ptr<SpecialQuestPackSchema> Own() const { return Team().FindSpecialQuestPackSchema(packType); }
    bool IsAccepted() const { return data && Own() && Own()->IsAccepted(); }

    /// The stops at which a hero's story is told.
    List<int32_t> StoryPoints() const {
        // A point that several quests lead to is listed once, and points that the team's adventure
        // doesn't have are left out. The list stays empty for packs without a story, or before the
        // adventure is set up.
        List<int32_t> points = Empty;
        if (!Util::IsStory(*data) || !AdventureMainSystem::HasInstance() || !Team().adventure) return points;
        const AdventureMainSystem& story = AdventureMainSystem::Instance();
        for (const auto& slot : data->questGroups)
            for (const auto& candidate : slot->candidates) {
                const QuestGroup* group = story.QuestManager().GetQuestGroupByName(candidate->questName);
                if (!group) continue;
                for (const Quest* quest : group->Quests())
                    for (const WorldPointRelation& relation : story.RelationManager().GetWorldPointRelation(*quest))
                        if (!points.Contains(relation.worldPointUid) && Team().adventure->GetWorldPoint(relation.worldPointUid))
                            points.push_back(relation.worldPointUid);
            }
        return points;
    }

    const int32_t packType;
    const SpecialQuestPackData* const data;
};

// ---- taken on ----

class Accept final : public PackSequence {
public:
    // The flag belongs to Run as well, which reads it when the flow reports.
    Accept(int32_t type, int64_t time, Ptr<bool> changed) : PackSequence(type), pickTime(time), dateChanged(std::move(changed)) {}

protected:
    void PreCheck(Report report) override {
        // GetAcceptErrorMessage dereferences the manager without a test, so its presence has to be
        // settled here first.
        if (!data || !SpecialQuestManager::Instance()) return report(false);
        const String why = AcceptSpecialQuestPackSequence::GetAcceptErrorMessage(packType);
        if (!why.empty()) UIAlert::Show(why);
        report(why.empty());
    }

    /// What was taken on in another week's turn has to go.
    void Ask(Report report) override {
        // Only packs of the same weekly matrix count. One accepted while row 0 was active has to
        // go once row 1 is active; one accepted in the present row may stay. Contains keeps a type
        // that stands in several rows from being cancelled twice.
        const SpecialQuestMatrixData* matrix = SpecialQuestRows().FindSpecialQuestMatrixDataByType(packType);
        if (matrix && matrix->matrixType == int32_t(SpecialQuestMatrixType::Weekly))
            for (const auto& row : matrix->matrixRows)
                for (const int32_t type : row->questPackTypes) {
                    const Ptr<SpecialQuestPackSchema> other = Team().FindSpecialQuestPackSchema(type);
                    if (type != packType && other && other->IsAccepted() && !abandoned.Contains(type) &&
                        matrix->GetActiveRow(other->lastAcceptTime) != matrix->GetActiveRow(Now()))
                        abandoned.push_back(type);
                }
        if (abandoned.empty()) return report(true);
        // Anything but Yes ends the flow here, before a single pack is given up.
        UIMessagePopup::Show(Empty, Localizer::LT("code.acceptspecialquestpacksequence.6"),
                             Localizer::LT("code.acceptspecialquestpacksequence.7"), Localizer::LT("code.acceptspecialquestpacksequence.8"),
                             [report](UIPopupResult result) { report(result == UIPopupResult::Yes); });
    }

    void Execute(Report report) override { Abandon(0, report); }

private:
    // Cancels one pack after another, each after the answer to the one before. With {4, 9} it
    // cancels 4, then 9, and at index 2 it sends the request. If 9 fails, 4 remains cancelled and
    // the new pack isn't asked for. The callback holds self, which keeps the flow alive until the
    // answer.
    void Abandon(size_t index, const Report& report) {
        const auto self = std::static_pointer_cast<Accept>(shared_from_this());
        if (index == abandoned.size()) return SendIt(report);
        // Without a question of its own, as the player has already said yes in Ask.
        CancelSpecialQuestPackSequence::Run(abandoned[index], true, [self, index, report](bool done) {
            if (!done) return report(false);
            // This flow started the cancelling, so it is the one to tell the manager. The manager
            // is fetched again, since it may have gone while the request was out.
            if (SpecialQuestManager* inn = SpecialQuestManager::Instance()) inn->PropagateQuestCancel(self->abandoned[index]);
            self->Abandon(index + 1, report);
        });
    }
    void SendIt(const Report& report) {
        Send<GameRequest::AcceptSpecialQuestPack>(report, {packType, pickTime}, [this](const auto& answer, int64_t now) {
            *dateChanged = answer.dateChanged;
            // On a changed date the account stays as it was, and the caller learns of it through
            // the flag.
            if (!answer.dateChanged) Util::Accept(Team(), *data, pickTime, now);
            return Deal{};
        });
    }

    const int64_t pickTime;
    const Ptr<bool> dateChanged;
    // Filled by Ask and worked off by Execute.
    List<int32_t> abandoned = Empty;
};

// ---- given up ----

class Cancel final : public PackSequence {
public:
    Cancel(int32_t type, bool silent) : PackSequence(type), dontAsk(silent) {}

protected:
    // Execute and Ask dereference data and Own() without a test and rely on this.
    void PreCheck(Report report) override { report(IsAccepted()); }
    // The third question is for a story completed at least once, the same case in which Execute
    // sends story points along.
    void Ask(Report report) override {
        if (dontAsk) report(true);
        else if (!Util::IsStory(*data)) Question(report, "code.cancelspecialquestpacksequence.1");
        else if (Own()->completedCnt == 0) Question(report, "code.cancelspecialquestpacksequence.2");
        else Question(report, "code.cancelspecialquestpacksequence.3");
    }
    void Execute(Report report) override {
        // Gathered once, so that the server and the account work on the same list.
        const List<int32_t> points = Own()->completedCnt > 0 ? StoryPoints() : List<int32_t>(Empty);
        Send<GameRequest::CancelSpecialQuestPack>(report, {packType, points}, [this, points](const auto&, int64_t now) {
            Util::Cancel(Team(), *data, points, now);
            return Deal{};
        });
    }

private:
    const bool dontAsk;
};

// ---- handed in ----

class Complete final : public PackSequence {
public:
    using PackSequence::PackSequence;

protected:
    void PreCheck(Report report) override {
        // IsAccepted comes first, as it also rules out a null pack for the calls after it.
        if (!IsAccepted() || !Own()->IsAllQuestsCompleted(Team())) return report(false);
        if (Util::IsPlayedAgain(*data, *Own())) return report(true);  // nothing comes that would need room
        GameResources overflow;
        if (ViewCommonUtil::CheckBagSpace(Own()->GetCompleteRewards(data), overflow)) return report(true);
        using Overflow = GameResourceNotAppliablePopupUtil;
        // The popup is answered after the flow has reported false, so the callback takes copies of
        // the type and the story flag instead of this.
        Overflow::Show(overflow, Overflow::RewardOption::OnlyMoveView, [type = packType, isStory = Util::IsStory(*data)](auto result) {
            if (result == Overflow::Result::OverflowInventoryAndMoveView) ComeBackTo(type, isStory);
        });
        report(false);
    }
    void Execute(Report report) override {
        const List<int32_t> points = StoryPoints();
        Send<GameRequest::CompleteSpecialQuestPack>(report, {packType, points}, [this, points](const auto&, int64_t now) {
            return Util::Complete(Team(), *data, points, now);
        }, [report](const auto& answer, const auto&) {
            // An answer without rewards opens no popup.
            if (!answer.rewards.empty())
                UIRewardPopupUtil::ShowRewardPopupsInSequence(answer.rewards, answer.gotchaRewardsList, {}, nullptr);
            report(true);
        });
    }

private:
    /// The player makes room in his bag first.
    static void ComeBackTo(int32_t type, bool isStory) {
        const auto& stack = ViewLoader::Instance().ViewStack();
        // Any other view on top, or an empty stack, gives null, and nothing opens.
        auto* inn = stack.empty() ? nullptr : dynamic_cast<InnViewParam*>(stack.back()->viewParam.get());
        if (inn) inn->OpenQuests(type, isStory);
    }
};

}  // namespace

// The first reason that applies wins: a pack that is accepted and also expired gives text 4, not
// 5. Needs a SpecialQuestManager to be there.
String AcceptSpecialQuestPackSequence::GetAcceptErrorMessage(int32_t questPackType) {
    const auto status = SpecialQuestManager::Instance()->GetQuestPackStatusInfo(questPackType, Now());
    const auto words = [](int number) { return Localizer::LT(Format("code.acceptspecialquestpacksequence.{0}", number)); };
    if (!status.questPackSchema) return words(1);
    if (!status.isConditionPass) return words(2);
    if (status.isReachedMaxCompleteCount) return words(3);
    if (status.isAccepted) return words(4);
    if (status.isExpired || !status.isVisible || status.isCooldown) return words(5);
    // Texts 9 and 10 have a gap for the limit, which the matrix supplies.
    if (status.isMaxLiveAccepts) return Format(words(9), status.matrixData->maxLiveAccepts);
    if (status.isMaxDailyCompletes) return Format(words(10), status.matrixData->maxDailyCompletes);
    return Empty;
}

void AcceptSpecialQuestPackSequence::Run(int32_t questPackType, int64_t clientPickTime, Callback callback) {
    // Shared, because flow and callback both use it after Run has returned. It starts as false, so
    // a flow that ends before the server answers reports no changed date.
    const auto dateChanged = std::make_shared<bool>(false);
    StartFlow<Accept>(Report([callback, dateChanged](bool done) { callback(done, *dateChanged); }), questPackType, clientPickTime,
                      dateChanged);
}
void CancelSpecialQuestPackSequence::Run(int32_t questPackType, bool dontAsk, Report callback) {
    StartFlow<Cancel>(std::move(callback), questPackType, dontAsk);
}
void CompleteSpecialQuestPackSequence::Run(int32_t questPackType, Report callback) {
    StartFlow<Complete>(std::move(callback), questPackType);
}

}  // namespace game
