/*
 * Carries out what a player does with heroes as requests to the server, from enchanting, feeding
 * and skills to awakening, equipment and costumes, and the support of pets besides. The Run
 * functions at the end each start one flow: PreCheck tests on this side, Ask wants a yes where it
 * is overridden, and Execute sends. Send is given a function that applies the answer to the local
 * hero and returns the Deal, and often a second one that shows the outcome and then has to call
 * `report` itself. Every step goes on or stops through `report`, so each path has to reach it
 * once. Several prices are found by running the real step on a copy of the hero.
 */
#include "screens/hero/HeroSequences.h"

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/hero/CostumeManager.h"
#include "account/hero/FoodDataUtil.h"
#include "account/hero/SkillDescTool.h"
#include "account/hero/SkillSchemaUtil.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RaceUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/text/TextLayout.h"
#include "screens/hero/AwakeningPopups.h"
#include "screens/hero/GourmetPopups.h"
#include "screens/hero/HeroGrowthPopups.h"
#include "server/requests/AdventureRequests.h"
#include "server/requests/HeroRequests.h"
#include "server/requests/InnRequests.h"
#include "server/requests/ItemRequests.h"
#include "server/requests/ShopRequests.h"
#include "server/requests/SkillRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {
namespace {

/// A flow for one hero.
class HeroSequence : public RequestSequence {
public:
    explicit HeroSequence(Ptr<ActorSchema> actor) : hero(std::move(actor)) {}

protected:
    /// Goes on unless something stands in the way, which the player is told.
    static void Check(const ResultCallback& report, ActorGrowth::Obstacle obstacle) {
        // There are three cases: no obstacle goes on, one with words is shown and stops, and one
        // without words stops silently.
        if (obstacle && *obstacle) Refuse(report, obstacle);
        else report(!obstacle);
    }
    /// Then also asks for the price: what the step would cost, taken with a copy of the hero.
    template <class Step>
    void Check(const ResultCallback& report, ActorGrowth::Obstacle obstacle, Step step) {
        // The step below works on the hero himself, so it is reached only when no obstacle was
        // found.
        if (obstacle) return Check(report, obstacle);
        // The step really runs, but on a clone that is thrown away, and only its costs are kept.
        // Price and later effect thus come from the same function.
        CheckResources(report, step(*hero->Clone()).costs);
    }

    // Flows that look their hero up by race or id have to test this first in PreCheck. Those that
    // are handed an actor use it without asking.
    const Ptr<ActorSchema> hero;  // null: the team has none such
};

/// Tells how much stronger a hero has become since this was made.
class PowerChange {
public:
    // Holds the hero himself and not a copy. `before` is fixed now, while each later question
    // measures him as he is then, so this must be made before anything changes him.
    explicit PowerChange(const Ptr<ActorSchema>& actor, int32_t preset = 0, int32_t flag = 15)
        : hero(actor), presetIdx(preset), applyFlag(flag), before(Power()) {}
    // `alsoWithoutChange` is for steps that should be confirmed even when the number stays the
    // same, or that have something to say in `about`.
    void Tell(bool alsoWithoutChange, const String& about = Empty) const {
        const int32_t after = Power();
        if (after != before || alsoWithoutChange) UIBattlePowerChangeNotice::Show(before, after, about);
    }
    // Measured anew at each call: from 1200 down to 1150 this is true and Gain is -50.
    bool IsLoss() const { return Power() < before; }
    int32_t Gain() const { return Power() - before; }

private:
    int32_t Power() const { return ActorSchemaUtil::CalcBattlePower(*hero, presetIdx, applyFlag); }
    Ptr<ActorSchema> hero;
    // `before` has to stay last. Its initial value comes from Power, which reads the members above
    // it, and members are set in the order in which they are declared.
    int32_t presetIdx, applyFlag, before;
};

// ---- cards, stars, meals, tickets ----

class EnchantActor final : public HeroSequence {
public:
    EnchantActor(const Ptr<ActorSchema>& actor, bool all) : HeroSequence(actor), asMuchAsCanPay(all) {}

protected:
    void PreCheck(ResultCallback report) override {
        if (const auto obstacle = ActorGrowth::ToEnchant(*hero)) return Check(report, obstacle);
        // Kept for Execute, which sends this number and reckons with it again, so the price
        // checked here is for just as many enchantments.
        maxTimes = ActorGrowth::CountEnchantments(*hero, Team(), Now(), asMuchAsCanPay);
        CheckResources(report, ActorGrowth::GetEnchantCosts(*hero, maxTimes));
    }
    void Execute(ResultCallback report) override {
        // Shared, because the function that applies the answer fills it and the one that shows the
        // result reads it.
        const auto cards = std::make_shared<List<int32_t>>();
        // Enchant changes the hero in place, and the popup needs him as he was, too.
        const Ptr<ActorSchema> before = hero->Clone();
        // Never more places than enchantments: 3 of them with room for 5 give 3 cards, while 20
        // give 5 cards, on which the results are laid together.
        const int32_t places = std::min(maxTimes, ActorRows().GetEnchantData(hero->grade)->enchantTimes);
        Send<GameRequest::EnchantActor>(report, {hero->_id, maxTimes}, [this, cards](const auto& answer, int64_t) {
            // The answer brings a seed and not the results. They are worked out here from it, with
            // the same `maxTimes` that was sent.
            ActorGrowth::Enchantment done = ActorGrowth::Enchant(*hero, maxTimes, answer.seed);
            *cards = std::move(done.results);
            return done.deal;
        }, [hero = hero, report, cards, before, places](const auto&, const auto&) {
            // The flow ends only when the popup closes. However it is closed, the answer is true,
            // since the enchantments are already done.
            UIActorEnchantResultPopup::Show(before, hero, places, *cards, [report](UIPopupResult) { report(true); });
        });
    }

private:
    bool asMuchAsCanPay;
    int32_t maxTimes = 0;
};

class EvolveActor final : public HeroSequence {
    using HeroSequence::HeroSequence;
    // Evolve is passed as it is, because it needs nothing but the hero. Steps with more arguments
    // are wrapped in a lambda.
    void PreCheck(ResultCallback report) override { Check(report, ActorGrowth::ToEvolve(*hero), ActorGrowth::Evolve); }
    void Execute(ResultCallback report) override {
        // With nothing to show there is no second function, and `report` is left to Send.
        Send<GameRequest::EvolveActor>(report, {hero->_id}, [this](const auto&, int64_t) { return ActorGrowth::Evolve(*hero); });
    }
};

class EatFood final : public HeroSequence {
public:
    EatFood(int32_t race, int32_t type) : HeroSequence(Team().FindActorByRaceType(race)), foodType(type) {}

protected:
    void PreCheck(ResultCallback report) override {
        // The order matters: everything below reads the hero, and the general reasons come before
        // those that concern this one dish.
        if (!hero) return report(false);
        if (hero->awkLevel < 1) return Refuse(report, "code.eatfoodsequence.3");
        if (FoodDataUtil::IsMaxAllAmounts(*hero)) return Refuse(report, "code.eatfoodsequence.2");
        switch (FoodDataUtil::CanEat(*hero, foodType)) {
            case CanEatResultType::OK: {
                // Both amounts are 0 because the real ones come only with the server's answer. For
                // the price they aren't needed.
                const GameResources costs = FoodDataUtil::Eat(*hero->Clone(), foodType, 0, 0).costs;
                if (GameResourceDataUtil::CanPayCosts(costs, Team(), Now())) return report(true);
                return Refuse(report, "code.eatfoodsequence.5");
            }
            case CanEatResultType::MaxSatiety:
                return Refuse(report, "code.eatfoodsequence.1", DishThatMakesRoom());
            case CanEatResultType::SyncPointLimit:
                // The index counts from 0. With 5 sync points, index 4 is the last and only words
                // are left to say, while index 2 still has a next one, and the popup shows what it
                // takes.
                if (FoodDataUtil::CalcMinSyncPointIdx(*hero) + 1 >= int32_t(FoodRows().abilitySyncPoints.size()))
                    return Refuse(report, "code.innrestaurantview.2");  // other dishes open nothing more here
                UIGourmetLevelUpConditionPopup::Show(*hero);
                // The popup has told the reason already, so this ends without a message of its
                // own.
                return report(false);
            case CanEatResultType::NotMaxSatiety:
                return Refuse(report, "code.eatfoodsequence.4");
            case CanEatResultType::Err:
                return report(false);
        }
    }
    void Execute(ResultCallback report) override {
        // Read before the request, because Eat changes the hero and the comparison afterwards
        // needs the old value.
        const int32_t before = FoodDataUtil::CalcMinSyncPointIdx(*hero);
        Send<GameRequest::EatFood>(report, {hero->race, foodType}, [this](const auto& answer, int64_t) {
            return FoodDataUtil::Eat(*hero, foodType, answer.incAmount, answer.incSatiety);
        }, [hero = hero, report, before, type = foodType](const auto& answer, const auto&) {
            const ActorFoodData* meals = FoodRows().FindActorFoodData(hero->race);
            UIFoodEatAlert::Show(meals->FindConsumableFoodData(type)->abilityType, answer.incAmount, answer.incSatiety);
            const int32_t after = FoodDataUtil::CalcMinSyncPointIdx(*hero);
            // The popup counts levels from 1 and the index from 0: going from index 1 to 2 is
            // shown as level 2 to 3. When the index stays, only the alert appears.
            if (after > before) UIGourmetLevelUpPopup::Show(hero->race, before + 1, after + 1);
            report(true);
        });
    }

private:
    String DishThatMakesRoom() const {
        // A dish makes room if its range of satiety starts below 0, say from -20 to -10. The item
        // in its first cost gives the name, and the first such dish is taken. Without one the
        // message gets no name.
        for (const auto& food : FoodRows().FindActorFoodData(hero->race)->consumableFoodDatas)
            if (food->incSatietyRange && food->incSatietyRange->x < 0 && !food->costs.empty() && food->costs[0]->item)
                return ItemDescTool::GetItemName(food->costs[0]->item->type);
        return Empty;
    }

    int32_t foodType;
};

class UseActorGrowTicket final : public HeroSequence {
public:
    UseActorGrowTicket(const Ptr<ActorSchema>& actor, int32_t type) : HeroSequence(actor), itemType(type) {}

protected:
    void PreCheck(ResultCallback report) override {
        if (const auto obstacle = ActorGrowth::ToUseGrowTicket(*hero, itemType)) return Check(report, obstacle);
        const Ptr<GameResourceData> ticket = GameResourceDataUtil::MakeMaterialCost(itemType, 1);
        // A missing ticket ends the flow without a message, unlike the obstacles above.
        report(GameResourceDataUtil::CanPayCost(ticket, Team(), Now()));
    }
    void Ask(ResultCallback report) override {
        UIActorGrowConfirmPopup::Show(Localizer::LTFormat("code.useactorgrowticketsequence.2", ActorDescTool::GetActorName(hero->race)),
                                      itemType, hero->race, [report](UIPopupResult result) { report(result == UIPopupResult::Yes); });
    }
    void Execute(ResultCallback report) override {
        Send<GameRequest::UseActorGrowTicket>(report, {hero->_id, itemType},
                                              [this](const auto&, int64_t) { return ActorGrowth::UseGrowTicket(*hero, itemType); });
    }

private:
    int32_t itemType;
};

// ---- skills and runes ----

class LevelUpActorSkill final : public HeroSequence {
public:
    LevelUpActorSkill(const Ptr<ActorSchema>& actor, int32_t sid, int32_t levels) : HeroSequence(actor), skillId(sid), count(levels) {}

protected:
    void PreCheck(ResultCallback report) override {
        // The price is that of all `count` levels together, because the step raises the copy by as
        // many.
        Check(report, ActorGrowth::ToLevelUpSkill(*hero, skillId, count),
              [this](ActorSchema& copy) { return ActorGrowth::LevelUpSkill(copy, skillId, count); });
    }
    /// Several levels at one touch may take all that a company has.
    void Ask(ResultCallback report) override {
        // A single level is raised without a question.
        if (count <= 1) return report(true);
        const Ptr<ActorSchema> raised = hero->Clone();
        // Made after the copy and before the copy is raised, so Gain below is a forecast: if the
        // copy goes from 2000 to 2150, the question names 150. The real hero hasn't changed yet.
        const PowerChange power(raised);
        const GameResources costs = ActorGrowth::LevelUpSkill(*raised, skillId, count).costs;
        const int32_t buttons = GameResourceDataUtil::GetTotalPointCost(costs, GameResourceType::Gold);
        // Gold and cards are named apart in the question, so the counts of all item costs are
        // added up here. The sum also decides which of the two texts is used.
        int32_t cards = 0;
        for (const auto& cost : costs)
            if (cost->item) cards += cost->item->count;
        Question(report, cards > 0 ? "ui.skill.severalwithcards" : "ui.skill.several", count, buttons, power.Gain(), cards);
    }
    void Execute(ResultCallback report) override {
        const PowerChange power(hero);
        const SkillOwner owner(*hero);
        const Ptr<SkillSchema> skill = hero->FindSkillById(skillId);
        // A skill that isn't found, or stands at 0, counts as level 1, so the text of the gains
        // has a level to start from.
        const int32_t level = skill ? std::max(skill->level, 1) : 1, type = SkillSchemaUtil::GetActorSkillTypeById(hero->race, skillId);
        // Composed before sending, while the hero still has the old level: at level 3 with a count
        // of 5 it describes the way from 3 to 8. The notice gets it as plain text.
        const String gains = StripMarkup(SkillDescTool::BuildSkillGains(&owner, type, level, level + count).View());
        Send<GameRequest::LevelUpActorSkill>(report, {hero->_id, skillId, count}, [this](const auto&, int64_t) {
            return ActorGrowth::LevelUpSkill(*hero, skillId, count);
        }, [count = count, report, power, gains](const auto&, const auto&) {
            UISoundTable::PlaySound(count > 1 ? UISoundType::SkillMultiLevelUp : UISoundType::SkillLevelUp);
            // Told even when the power is the same, because the gains are worth reading anyway.
            power.Tell(true, gains);
            report(true);
        });
    }

private:
    int32_t skillId, count;
};

class LevelUpActorRuneCostLevel final : public HeroSequence {
    using HeroSequence::HeroSequence;
    void PreCheck(ResultCallback report) override {
        if (!hero) return report(false);
        // LevelUpRuneCost serves here for the price and in Execute for the change itself, so the
        // two can't differ in what they charge.
        Check(report, ActorGrowth::ToLevelUpRuneCost(*hero), ActorGrowth::LevelUpRuneCost);
    }
    void Ask(ResultCallback report) override { Question(report, "code.levelupactorrunecostlevelsequence.2"); }
    void Execute(ResultCallback report) override {
        Send<GameRequest::LevelUpActorRuneCostLevel>(report, {hero->_id}, [this](const auto&, int64_t) {
            return ActorGrowth::LevelUpRuneCost(*hero);
        }, [hero = hero, report](const auto&, const auto&) {
            // Read after the hero has been changed, so this is the new level.
            UIActorRuneCostLevelUpResultPopup::Show(hero->race, hero->runeCostLv);
            report(true);
        });
    }
};

// ---- awakening ----

class OpenAwakeningTemple final : public HeroSequence {
    using HeroSequence::HeroSequence;
    void PreCheck(ResultCallback report) override {
        if (!hero) return report(false);
        // Whether the temple may open depends on the team too, but opening it changes and charges
        // by the hero alone.
        Check(report, ActorGrowth::ToOpenTemple(*hero, Team()), ActorGrowth::OpenTemple);
    }
    void Execute(ResultCallback report) override {
        Send<GameRequest::OpenAwakeningTemple>(report, {hero->_id},
                                               [this](const auto&, int64_t) { return ActorGrowth::OpenTemple(*hero); });
    }
};

class LevelUpActorAwakeningLevel final : public HeroSequence {
    using HeroSequence::HeroSequence;
    void PreCheck(ResultCallback report) override {
        if (!hero) return report(false);
        Check(report, ActorGrowth::ToLevelUpAwakening(*hero, Team()), ActorGrowth::LevelUpAwakening);
    }
    void Execute(ResultCallback report) override {
        // Nothing in the answer is needed. Once the server has agreed, the same step that gave the
        // price on a copy is done to the hero himself.
        Send<GameRequest::LevelUpActorAwakeningLevel>(report, {hero->_id},
                                                      [this](const auto&, int64_t) { return ActorGrowth::LevelUpAwakening(*hero); });
    }
};

class SelectActorAwkSkill final : public HeroSequence {
public:
    SelectActorAwkSkill(const Ptr<ActorSchema>& actor, int32_t place, int32_t skill) : HeroSequence(actor), sid(place), type(skill) {}

protected:
    void PreCheck(ResultCallback report) override {
        if (!hero) return report(false);
        // No step is given, as choosing a skill costs nothing, so an obstacle is all that can stop
        // it.
        Check(report, ActorGrowth::ToSelectAwkSkill(*hero, sid, type));
    }
    void Ask(ResultCallback report) override {
        // The question comes up only when another choice is in the way. Otherwise the flow goes
        // straight on to sending.
        if (ActorGrowth::FindAwkSkillInTheWay(*hero, sid, type)) Question(report, "code.selectactorawkskillsequence.3");
        else report(true);
    }
    void Execute(ResultCallback report) override {
        Send<GameRequest::SelectActorAwkSkill>(report, {hero->_id, sid, type}, [this](const auto&, int64_t) {
            ActorGrowth::SelectAwkSkill(*hero, sid, type);
            // An empty Deal: only the hero's choice changes, and nothing is paid or received.
            return Deal{};
        }, [report](const auto&, const auto&) {
            UIAlert::Tell("code.selectactorawkskillsequence.4");
            report(true);
        });
    }

private:
    int32_t sid, type;
};

class UnselectActorAwkSkill final : public HeroSequence {
public:
    UnselectActorAwkSkill(const Ptr<ActorSchema>& actor, int32_t place) : HeroSequence(actor), sid(place) {}

protected:
    void PreCheck(ResultCallback report) override {
        if (!hero) return report(false);
        // Giving up a choice is free as well, and unlike making one it is neither asked about nor
        // announced.
        Check(report, ActorGrowth::ToUnselectAwkSkill(*hero, sid));
    }
    void Execute(ResultCallback report) override {
        Send<GameRequest::UnselectActorAwkSkill>(report, {hero->_id, sid}, [this](const auto&, int64_t) {
            ActorGrowth::UnselectAwkSkill(*hero, sid);
            return Deal{};
        });
    }

private:
    int32_t sid;
};

// ---- what heroes wear ----

/// An item goes on or comes off. The answer names what was done: nothing, maybe, and that is no failure.
template <class R, bool on>
class WearSequence final : public HeroSequence {
public:
    WearSequence(const Ptr<ActorSchema>& actor, const Ptr<ItemSchema>& i, int32_t slotType, int32_t preset, int32_t flag)
        : HeroSequence(actor), item(i), slot(slotType), presetIdx(preset), applyFlag(flag) {}

protected:
    // Taking off is always allowed here. Only putting on asks whether the item suits this hero.
    void PreCheck(ResultCallback report) override { report(!on || ItemSchemaUtil::CanEquip(*item, *hero)); }
    void Execute(ResultCallback report) override {
        const auto unit = std::make_shared<typename R::RequestUnit>(typename R::RequestUnit{item->_id, slot});
        // Made before sending and copied into the function that shows the result, so it keeps the
        // old power until the answer is there.
        const PowerChange power(hero, presetIdx, applyFlag);
        Send<R>(report, {hero->_id, presetIdx, {unit}}, [this](const auto& answer, int64_t) {
            // An answer without units means that the server did nothing, so the hero here must
            // stay as he is, too.
            if (answer.units.empty()) return Deal{};
            if (on) ActorSchemaUtil::ReplaceEquipItemOfActor(*hero, slot, item, Team(), presetIdx);
            else ActorSchemaUtil::RemoveEquipItemFromActor(*hero, *item, &Team(), presetIdx);
            return Deal{};
        }, [type = item->type, report, power](const auto& answer, const auto&) {
            // No notice and no sound when nothing was done, yet the flow still reports success.
            if (!answer.units.empty()) {
                power.Tell(true);
                (on ? ItemSoundTable::PlayEquipSound : ItemSoundTable::PlayUnequipSound)(type);
            }
            report(true);
        });
    }

private:
    Ptr<ItemSchema> item;
    int32_t slot, presetIdx, applyFlag;
};

class ChangeOutfit final : public HeroSequence {
public:
    using Pieces = List<ChangeOutfitSequence::Piece>;
    // The power and the merit are both taken while the old things are still on. Later there would
    // be nothing left to compare with. Merit reads `on` and `presetIdx`, which therefore have to
    // be declared before it.
    ChangeOutfit(const Ptr<ActorSchema>& actor, const Pieces& comesOff, const Pieces& goesOn, int32_t preset, int32_t flag)
        : HeroSequence(actor), off(comesOff), on(goesOn), presetIdx(preset), power(actor, preset, flag), merit(Merit()) {}

protected:
    // With no pieces in either list there is nothing to send, and the flow ends without a message.
    void PreCheck(ResultCallback report) override { report(!off.empty() || !on.empty()); }
    void Execute(ResultCallback report) override {
        if (off.empty()) return PutOn(report);
        // Called whether or not taking off succeeded. If two things should come off and the answer
        // names only one, the slot of the other is still full, so its new piece is dropped and the
        // rest goes on.
        const auto goOn = [this, report](bool cameOff) {
            // What is refused stays on. The others go where there is room.
            std::erase_if(on, [this](const auto& piece) { return hero->GetEquipItemSchemaAtSlot(piece.slot, presetIdx) != nullptr; });
            if (!on.empty()) return PutOn(report);
            // Nothing is left to put on: the change is finished if the things came off, and
            // otherwise it has failed.
            cameOff ? End(report) : report(false);
        };
        // `goOn` stands in the place of `report`, so a request that fails arrives there with false
        // and doesn't end the flow. Success comes through the last function with true.
        Wear<GameRequest::UnequipItem>(goOn, off, [this](const auto& piece) {
            ActorSchemaUtil::RemoveEquipItemFromActor(*hero, *piece.item, &Team(), presetIdx);
        }, [goOn] { goOn(true); });
    }

private:
    void PutOn(const ResultCallback& report) {
        Wear<GameRequest::EquipItem>(report, on, [this](const auto& piece) {
            ActorSchemaUtil::ReplaceEquipItemOfActor(*hero, piece.slot, piece.item, Team(), presetIdx);
        }, [this, report] { End(report); });
    }
    /// Only what the answer names has been done.
    template <class R, class Do, class Next>
    void Wear(const ResultCallback& report, const Pieces& pieces, Do change, Next next) {
        typename R::RequestData data{hero->_id, presetIdx, Empty};
        for (const auto& piece : pieces)
            data.units.push_back(std::make_shared<typename R::RequestUnit>(typename R::RequestUnit{piece.item->_id, piece.slot}));
        // The answer is matched with the pieces by item id, and the slot is taken from the piece.
        // A piece that the answer doesn't name is left as it was. The list is copied, since this
        // runs only when the answer comes.
        Send<R>(report, data, [pieces, change](const auto& answer, int64_t) {
            for (const auto& done : answer.units)
                for (const auto& piece : pieces)
                    if (done->reqUnit && piece.item->_id == done->reqUnit->itemId) change(piece);
            return Deal{};
        }, [next](const auto&, const auto&) { next(); });
    }
    void End(const ResultCallback& report) {
        // The notice is always shown, but the merit is added only to a loss: from 1500 to 1420 the
        // player reads why the new things may still be worth it.
        power.Tell(true, power.IsLoss() ? merit : String(Empty));
        report(true);
    }
    /// What speaks for the new things, should they be weaker for now.
    String Merit() const {
        // The strongest reason wins. Being made for this hero is returned at once, another set
        // bonus replaces greater rarity, and rarity counts only while no other words have been
        // found. If the first piece is rarer and the second has another set bonus, the set is
        // named.
        const char* words = "";
        for (const auto& piece : on) {
            const Ptr<ItemSchema> old = hero->GetEquipItemSchemaAtSlot(piece.slot, presetIdx);
            // A slot that was empty offers no comparison, so it can't give a reason.
            if (!old) continue;
            if (piece.item->heroes.Contains(hero->race) && !old->heroes.Contains(hero->race))
                return Localizer::LTFormat("ui.outfit.madefor", ActorDescTool::GetActorName(hero->race));
            if (piece.item->setBonus != old->setBonus) words = "ui.outfit.set";
            else if (!*words && piece.item->rarity > old->rarity) words = "ui.outfit.rarer";
        }
        return *words ? Localizer::LT(words) : String(Empty);
    }

    Pieces off, on;
    int32_t presetIdx;
    PowerChange power;
    String merit;
};

class LevelUpActorAttr final : public HeroSequence {
public:
    LevelUpActorAttr(const Ptr<ActorSchema>& actor, int32_t type) : HeroSequence(actor), attrType(type) {}

protected:
    void PreCheck(ResultCallback report) override {
        // The team is needed for the obstacle only. The price comes from raising the attribute on
        // a copy.
        Check(report, ActorGrowth::ToLevelUpAttr(*hero, attrType, Team()),
              [this](ActorSchema& tried) { return ActorGrowth::LevelUpAttr(tried, attrType); });
    }
    void Execute(ResultCallback report) override {
        const PowerChange power(hero);
        Send<GameRequest::LevelUpActorAttr>(report, {hero->_id, attrType}, [this](const auto&, int64_t) {
            return ActorGrowth::LevelUpAttr(*hero, attrType);
        }, [report, power](const auto&, const auto&) {
            UISoundTable::PlaySound(UISoundType::SkillLevelUp);
            // There is nothing further to say, so the notice appears only if the power has really
            // changed.
            power.Tell(false);
            report(true);
        });
    }

private:
    int32_t attrType;
};

class ChangeCostume final : public HeroSequence {
public:
    ChangeCostume(const Ptr<ActorSchema>& actor, int32_t type) : HeroSequence(actor), costume(type) {}

protected:
    void PreCheck(ResultCallback report) override {
        // Putting on what he wears already is refused with words of its own, before the question
        // whether the team may use the costume.
        if (hero->costume == costume) return Refuse(report, "code.heroviewcontextcostume.1");
        if (!CostumeManager::IsWearable(Team(), RaceTypeUtil::BuildRaceAndCostumeType(hero->race, costume), true))
            return Refuse(report, "code.heroviewcontextcostume.2");
        report(true);
    }
    void Execute(ResultCallback report) override {
        Send<GameRequest::ChangeCostume>(report, {hero->_id, costume}, [this](const auto&, int64_t) {
            // Only the field changes, and the empty Deal says that no price is paid. It is set
            // after the server has agreed, so a refusal leaves the old look.
            hero->costume = costume;
            return Deal{};
        });
    }

private:
    int32_t costume;
};

// ---- pets ----

class UseRozoSupport final : public RequestSequence {
public:
    // Found once and kept for the whole flow. An unknown type gives null, which PreCheck refuses,
    // so Execute can use it without asking.
    explicit UseRozoSupport(int32_t type) : data(RozoSupportRows().FindRozoSupportData(type)) {}

protected:
    void PreCheck(ResultCallback report) override {
        if (!data) return Refuse(report, "code.userozosupportsequence.1");
        using enum RozoSupportBuffUtil::CanUseSupportResult;
        const auto result = RozoSupportBuffUtil::CanUseSupport(*Team().support, data->supportType, Now());
        // The daily limit and a support that is still running are explained to the player. Any
        // other result except Ok ends the flow silently.
        if (result == MaxDailyUseCnt) Refuse(report, "code.userozosupportsequence.2");
        else if (result == AlreadyInProgress) Refuse(report, "code.userozosupportsequence.3");
        else report(result == Ok);
    }
    void Execute(ResultCallback report) override {
        Send<GameRequest::UseRozoSupport>(report, {data->supportType}, [this](const auto&, int64_t now) {
            // Uses the time that is handed over with the answer and not Now(), which PreCheck
            // asked earlier.
            RozoSupportBuffUtil::Use(*Team().support, *data, now);
            return Deal{};
        });
    }

private:
    const RozoSupportData* data;
};

}  // namespace

void EnchantActorSequence::Run(const Ptr<ActorSchema>& actor, bool asMuchAsCanPay, SequenceCallback callback) {
    StartFlow<EnchantActor>(std::move(callback), actor, asMuchAsCanPay);
}
void EvolveActorSequence::Run(const Ptr<ActorSchema>& actor, SequenceCallback callback) {
    StartFlow<EvolveActor>(std::move(callback), actor);
}
void EatFoodSequence::Run(int32_t race, int32_t foodType, SequenceCallback callback) {
    StartFlow<EatFood>(std::move(callback), race, foodType);
}
void UseActorGrowTicketSequence::Run(const Ptr<ActorSchema>& actor, int32_t itemType, SequenceCallback callback) {
    StartFlow<UseActorGrowTicket>(std::move(callback), actor, itemType);
}
void LevelUpActorSkillSequence::Run(const Ptr<ActorSchema>& actor, const Ptr<SkillSchema>& skill, int32_t count,
                                    SequenceCallback callback) {
    // Only the id goes on, and the flow finds the skill on the hero again when it needs it.
    // `skill` itself must not be null.
    StartFlow<LevelUpActorSkill>(std::move(callback), actor, skill->sid, count);
}
void LevelUpActorAttrSequence::Run(const Ptr<ActorSchema>& actor, int32_t attrType, SequenceCallback callback) {
    StartFlow<LevelUpActorAttr>(std::move(callback), actor, attrType);
}
void ChangeCostumeSequence::Run(const Ptr<ActorSchema>& actor, int32_t costumeType, SequenceCallback callback) {
    StartFlow<ChangeCostume>(std::move(callback), actor, costumeType);
}
void LevelUpActorRuneCostLevelSequence::Run(int32_t raceType, SequenceCallback callback) {
    // A race that the team lacks gives null. It isn't caught here but in PreCheck, so the caller
    // is still answered through the flow.
    StartFlow<LevelUpActorRuneCostLevel>(std::move(callback), Team().FindActorByRaceType(raceType));
}
void OpenAwakeningTempleSequence::Run(const String& actorId, SequenceCallback callback) {
    // The same holds for the awakening flows, which search by the hero's id: one that isn't found
    // ends in their PreCheck.
    StartFlow<OpenAwakeningTemple>(std::move(callback), Team().FindActor(actorId));
}
void LevelUpActorAwakeningLevelSequence::Run(const String& actorId, SequenceCallback callback) {
    StartFlow<LevelUpActorAwakeningLevel>(std::move(callback), Team().FindActor(actorId));
}
void SelectActorAwkSkillSequence::Run(const String& actorId, int32_t sid, int32_t type, SequenceCallback callback) {
    StartFlow<SelectActorAwkSkill>(std::move(callback), Team().FindActor(actorId), sid, type);
}
void UnselectActorAwkSkillSequence::Run(const String& actorId, int32_t sid, SequenceCallback callback) {
    StartFlow<UnselectActorAwkSkill>(std::move(callback), Team().FindActor(actorId), sid);
}
void EquipItemSequence::Run(const Ptr<ActorSchema>& actor, const Ptr<ItemSchema>& item, int32_t slot, int32_t presetIdx, int32_t applyFlag,
                            SequenceCallback callback) {
    // The request type and the flag have to agree, as the flag alone decides whether the item is
    // put on or removed locally.
    StartFlow<WearSequence<GameRequest::EquipItem, true>>(std::move(callback), actor, item, slot, presetIdx, applyFlag);
}
void UnequipItemSequence::Run(const Ptr<ActorSchema>& actor, const Ptr<ItemSchema>& item, int32_t presetIdx, int32_t applyFlag,
                              SequenceCallback callback) {
    // The caller doesn't name a slot, so it is asked of the item for this preset. That has to
    // happen now, while the item is still worn.
    const int32_t slot = ItemSchemaUtil::GetEquippedSlotType(*item, presetIdx, true);
    StartFlow<WearSequence<GameRequest::UnequipItem, false>>(std::move(callback), actor, item, slot, presetIdx, applyFlag);
}
void ChangeOutfitSequence::Run(const Ptr<ActorSchema>& actor, const List<Piece>& off, const List<Piece>& on, int32_t presetIdx,
                               int32_t applyFlag, SequenceCallback callback) {
    StartFlow<ChangeOutfit>(std::move(callback), actor, off, on, presetIdx, applyFlag);
}
void UseRozoSupportSequence::Run(int32_t supportType, SequenceCallback callback) {
    StartFlow<UseRozoSupport>(std::move(callback), supportType);
}

}  // namespace game
