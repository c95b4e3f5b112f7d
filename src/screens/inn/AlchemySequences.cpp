/*
 * Turns what the player does at the inn's kettles into checked server requests. Each Run at the
 * end starts one flow: PreCheck looks at the local team and refuses or goes on, Ask may put a
 * question to the player, and Execute sends the request and brings the team in line through
 * AlchemyDeals once the answer is there. A step hands on its outcome through report, so a path
 * that neither calls it nor passes it on would leave the flow hanging. Nothing on the team changes
 * before the server has answered.
 */
#include "screens/inn/AlchemySequences.h"

#include <algorithm>

#include "account/inn/AlchemyDeals.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "text/GameResourceDescTool.h"

namespace game {
namespace {

using Report = RequestSequence::ResultCallback;
using Deals = AlchemyDeals;
using Overflow = GameResourceNotAppliablePopupUtil;

class KettleSequence : public RequestSequence {
protected:
    /// Goes on unless something stands in the way, which the player is told.
    static void Check(const Report& report, Deals::Obstacle obstacle) {
        // Refuse takes report along with the reason, so report must not be called here as well.
        if (obstacle) Refuse(report, obstacle);
        else report(true);
    }
};

// ---- recipe ----

class ChangeRecipe final : public KettleSequence {
public:
    ChangeRecipe(int32_t s, int32_t type, int32_t item) : slotIdx(s), gameResourceType(type), itemType(item) {}

protected:
    void PreCheck(Report report) override { Check(report, Deals::ToChangeRecipe(Team(), slotIdx, gameResourceType, itemType, Now())); }
    void Execute(Report report) override {
        // Nothing in the answer is read: the recipe that was asked for goes onto the local kettle.
        // The lambda reads the fields through this, so the sequence has to live until the answer
        // comes.
        Send<GameRequest::ChangeAlchemyRecipe>(report, {slotIdx, gameResourceType, itemType}, [this](const auto&, int64_t) {
            Deals::ChangeRecipe(Team(), slotIdx, gameResourceType, itemType);
            return Deal{};
        });
    }

private:
    const int32_t slotIdx, gameResourceType, itemType;
};

class RemoveRecipe final : public KettleSequence {
public:
    explicit RemoveRecipe(int32_t s) : slotIdx(s) {}

protected:
    void PreCheck(Report report) override { Check(report, Deals::ToRemoveRecipe(Team(), slotIdx, Now())); }
    void Execute(Report report) override {
        Send<GameRequest::RemoveAlchemyRecipe>(report, {slotIdx}, [this](const auto&, int64_t) {
            Deals::RemoveRecipe(Team(), slotIdx);
            return Deal{};
        });
    }

private:
    const int32_t slotIdx;
};

// ---- who stirs ----

class ChangeActorSlot final : public KettleSequence {
public:
    ChangeActorSlot(int32_t s, int32_t place, const String& hero, bool warn)
        : slotIdx(s), actorSlotIdx(place), actorId(hero), warnsOfTooMuch(warn) {}

protected:
    void PreCheck(Report report) override {
        const Ptr<ActorSchema> hero = Team().FindActor(actorId);
        const Ptr<AlchemySchema> kettle = Team().FindAlchemySchema(slotIdx);
        // With no hero found, as when a place is being freed, this matches nobody and the request
        // goes on to the usual check.
        const auto standsHere = [&](const auto& place) { return hero && place->race == hero->race && place->idx == actorSlotIdx; };
        // He already stands at this very place, so the flow ends with false, without a message and
        // without a request.
        if (kettle && std::ranges::any_of(kettle->slots, standsHere)) return report(false);
        Check(report, Deals::ToChangeActor(Team(), slotIdx, actorSlotIdx, actorId, Now()));
    }
    void Ask(Report report) override {
        const Ptr<ActorSchema> hero = Team().FindActor(actorId);
        // Freeing a place takes nobody away from another kettle and adds no bonus, so there is
        // nothing to ask.
        if (!hero) return report(true);
        // Gives -1 for a hero who stirs nowhere.
        const int32_t worksAt = Team().GetAssignedAlchemySlotIdx(hero->race);
        // Taking him from another kettle changes what that one yields, so the player is asked
        // first, with other words if something is ready there.
        if (worksAt != -1 && worksAt != slotIdx) {
            const bool isReady = Team().GetAlchemyRewardCount(worksAt, Now()) > 0;  // how much comes out counts who stands there then
            return Question(report, isReady ? "ui.kettle.leavesready" : "code.changecraftinnitemslotsequence.1", NameOf(worksAt));
        }
        // Moving him within the same kettle is not asked about, as his bonus is already part of
        // its total.
        if (worksAt == -1 && warnsOfTooMuch && IsTooMuch(*hero)) return Question(report, "code.changealchemyactorslotsequence.2");
        report(true);
    }
    void Execute(Report report) override {
        Send<GameRequest::ChangeAlchemyActorSlot>(report, {slotIdx, actorSlotIdx, actorId}, [this](const auto&, int64_t) {
            Deals::ChangeActor(Team(), slotIdx, actorSlotIdx, actorId);
            return Deal{};
        });
    }

private:
    static String NameOf(int32_t slot) {
        const AlchemyData& recipe = *Deals::RecipeOf(Team().FindAlchemySchema(slot).get());
        return GameResourceDataUtil::IsPointType(recipe.gameResourceType)
                   ? GameResourceDescTool::BuildName(GameResourceType(recipe.gameResourceType))
                   : ItemDescTool::GetItemName(recipe.itemType);
    }
    bool IsTooMuch(const ActorSchema& hero) const {
        const Ptr<AlchemySchema> kettle = Team().FindAlchemySchema(slotIdx);
        // Reckons the bonus as it would be after the change: all who stand there, plus the
        // newcomer, less whoever he replaces. With a total of 30, a newcomer worth 10, a leaver
        // worth 5 and a limit of 30, that is 35, and the player is asked. Exactly 30 would pass
        // without a question.
        int32_t bonus = ItemRows().GetAlchemyTotalAmountBonus(*kettle) + ItemRows().FindAlchemyAmountBonus(hero.grade, hero.awkLevel);
        if (const Ptr<ActorSchema> leaves = Team().FindActor(Team().GetAlchemySlotActorId(slotIdx, actorSlotIdx)))
            bonus -= ItemRows().FindAlchemyAmountBonus(leaves->grade, leaves->awkLevel);
        return bonus > Deals::RecipeOf(kettle.get())->maxAmountBonusRate;
    }

    const int32_t slotIdx, actorSlotIdx;
    const String actorId;
    const bool warnsOfTooMuch;
};

// ---- brewing ----

class StartBrewing final : public KettleSequence {
public:
    using Units = StartAlchemySequence::Units;
    StartBrewing(const Units& u, bool asks, Func<void()> move) : units(u), asksForMore(asks), moveView(std::move(move)) {}

protected:
    void PreCheck(Report report) override {
        GameResourceDataSet costs;
        for (const auto& unit : units) {
            // The first kettle that cannot be lit ends the flow for all of them.
            if (const Deals::Obstacle why = Deals::ToStart(Team(), unit->slotIdx, unit->tryCnt, Now())) return Refuse(report, why);
            // Costs are summed over all kettles before they are compared with the bag. Two kettles
            // that take 60 each would pass one by one with 100 in the bag, but not together.
            costs.Add(Deals::GetCosts(*RecipeOf(*unit), unit->tryCnt));
        }
        const GameResources missing = GameResourceDataUtil::GetNotAppliableGameResources(costs.ToList(), Team(), Now());
        if (missing.empty()) return report(true);
        // The popup does the telling, so report gets a plain false. It waits until the popup is
        // answered, and the flow ends even if the player goes off to get what is missing, so he
        // has to start anew afterwards.
        Overflow::Show(missing, Overflow::RewardOption::Ok, [moved = moveView, report](Overflow::Result result) {
            if (result == Overflow::Result::OverCostAndMoveView && moved) moved();
            report(false);
        });
    }
    void Ask(Report report) override {
        // One kettle is enough to ask: it must have a free place and a bonus still below the limit
        // of its recipe. A full kettle, or one at its limit, would gain nothing from another hero.
        const bool isMoreUseful = std::ranges::any_of(units, [](const auto& unit) {
            const AlchemySchema& kettle = *Team().FindAlchemySchema(unit->slotIdx);
            const AlchemyData& recipe = *RecipeOf(*unit);
            return kettle.slots.size() < recipe.slots.size() &&
                   ItemRows().GetAlchemyTotalAmountBonus(kettle, Team()) < recipe.maxAmountBonusRate;
        });
        if (asksForMore && isMoreUseful) Question(report, "code.startcraftinnitemsequence.4");
        else report(true);
    }
    void Execute(Report report) override {
        Send<GameRequest::StartAlchemy>(report, {units}, [](const auto& answer, int64_t) {
            // Each unit is booked by itself with the start time from the server, so that local
            // countdowns agree with it. As the gains and costs are applied here unit by unit, the
            // Deal returned for the whole is empty.
            for (const auto& unit : answer.units)
                ApplyAnswer(*unit, Deals::Start(Team(), unit->reqUnit->slotIdx, unit->reqUnit->tryCnt, unit->lastCraftStartTime));
            return Deal{};
        });
    }

private:
    static const AlchemyData* RecipeOf(const GameRequest::StartAlchemy::RequestUnit& unit) {
        return Deals::RecipeOf(Team().FindAlchemySchema(unit.slotIdx).get());
    }

    const Units units;
    const bool asksForMore;
    const Func<void()> moveView;
};

class FinishNow final : public KettleSequence {
public:
    FinishNow(int32_t s, int32_t told) : slotIdx(s), costPoint(told) {}

protected:
    void PreCheck(Report report) override {
        // Without a recipe there is nothing to finish, and the flow ends without a message.
        if (!Deals::RecipeOf(Team().FindAlchemySchema(slotIdx).get())) return report(false);
        costs = Deals::GetImmediateCosts(Team(), slotIdx, Now());
        const int32_t price = GameResourceDataUtil::GetTotalPointCost(costs, GameResourceType::Crystal);
        // The price hangs on the time that is left, so it may have changed since the popup showed
        // it. Told 50 and now 49, the player is refused rather than charged a sum he has not seen.
        // Empty costs mean that there is nothing left to pay for.
        if (costs.empty() || price != costPoint) return Refuse(report, "code.immediatecraftinnitemsequence.1");
        CheckResources(report, costs);
    }
    void Execute(Report report) override {
        // The costs are reckoned again with the moment of the answer, not taken from PreCheck,
        // which ran earlier.
        Send<GameRequest::ImmediateAlchemy>(report, {slotIdx}, [this](const auto& answer, int64_t now) {
            // The server has reckoned by its own moment.
            return Deals::Finish(Team(), slotIdx, answer.tryCnt, answer.immediateCnt, Deals::GetImmediateCosts(Team(), slotIdx, now));
        });
    }

private:
    const int32_t slotIdx, costPoint;
    GameResources costs;
};

class Collect final : public KettleSequence {
public:
    using Units = GetAlchemyRewardSequence::Units;
    Collect(const Units& u, Func<void(const GameResources&)> s) : units(u), show(std::move(s)) {}

protected:
    void PreCheck(Report report) override {
        // These rolls only serve to estimate whether the rewards would fit. What really comes is
        // in the answer, and may differ from them.
        MersenneTwister random;
        GameResourceDataSet expected;
        for (const auto& unit : units) {
            // One kettle with nothing ready refuses the whole collection.
            if (Team().GetAlchemyRewardCount(unit->slotIdx, Now()) < 1) return Refuse(report, "code.getcraftinnitemrewardsequence.1");
            expected.Add(Deals::GetRewards(Team(), unit->slotIdx, Now(), random));
        }
        const GameResources overflow = GameResourceDataUtil::GetNotAppliableGameResources(expected.ToList(), Team(), Now());
        if (overflow.empty()) return report(true);
        // Unlike the popup for missing costs, this one is not waited for: its callback does
        // nothing, and the flow ends at once.
        Overflow::Show(overflow, Overflow::RewardOption::OnlyMoveView, [](Overflow::Result) {});
        report(false);
    }
    void Execute(Report report) override {
        // Filled while the answer is booked and read when the rewards are shown. Both lambdas
        // share it, so it outlives this method.
        const auto came = std::make_shared<GameResources>(Empty);
        Send<GameRequest::GetAlchemyReward>(report, {units}, [came](const auto& answer, int64_t) {
            for (const auto& unit : answer.units) {
                ApplyAnswer(*unit, Deals::Collect(Team(), unit->reqUnit->slotIdx, unit->tryCnt, unit->lastCraftStartTime));
                // Kettle experience is left out of what is shown, though ApplyAnswer still gets
                // the whole unit. Drawn rewards come as one list for each draw and are joined to
                // the others.
                for (const auto& reward : unit->rewards)
                    if (reward->type != int32_t(GameResourceType::AlcExp)) came->push_back(reward);
                for (const GameResources& draw : unit->gotchaRewardsList) came->insert(came->end(), draw.begin(), draw.end());
            }
            return Deal{};
        }, [came, shown = show, report](const auto&, const auto&) {
            // The rewards are shown before the caller hears of success. This callback calls report
            // itself, so dropping that line would leave the caller waiting.
            if (shown) shown(*came);
            report(true);
        });
    }

private:
    const Units units;
    const Func<void(const GameResources&)> show;
};

}  // namespace

// In each Run the arguments after the callback go to the constructor of the flow, so their order
// has to match it.
void ChangeAlchemyRecipeSequence::Run(int32_t slotIdx, int32_t gameResourceType, int32_t itemType, Report callback) {
    StartFlow<ChangeRecipe>(std::move(callback), slotIdx, gameResourceType, itemType);
}
void RemoveAlchemyRecipeSequence::Run(int32_t slotIdx, Report callback) { StartFlow<RemoveRecipe>(std::move(callback), slotIdx); }
void ChangeAlchemyActorSlotSequence::Run(int32_t slotIdx, int32_t actorSlotIdx, const String& actorId, bool checkMaxTimeBonus,
                                         Report callback) {
    StartFlow<ChangeActorSlot>(std::move(callback), slotIdx, actorSlotIdx, actorId, checkMaxTimeBonus);
}
void StartAlchemySequence::Run(const Units& units, bool checkEmptyActorSlot, Func<void()> moveView, Report callback) {
    StartFlow<StartBrewing>(std::move(callback), units, checkEmptyActorSlot, std::move(moveView));
}
void ImmediateAlchemySequence::Run(int32_t slotIdx, int32_t costPoint, Report callback) {
    StartFlow<FinishNow>(std::move(callback), slotIdx, costPoint);
}
void GetAlchemyRewardSequence::Run(const Units& units, Func<void(const GameResources&)> show, Report callback) {
    StartFlow<Collect>(std::move(callback), units, std::move(show));
}

}  // namespace game
