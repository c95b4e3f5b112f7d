/*
 * Spends what the company owns on the heroes of its main squad, one request at a time, as a driver
 * step that is called again until nothing more can be done. Each call either waits for the open
 * request or looks through the possible deeds in a fixed order and sends the first that is open,
 * affordable and not refused before. Told marks the object busy and hands out the callback that
 * frees it again, so the next call starts from the changed state of the company. When a dear step
 * lacks nothing but gold, the lesser spending is held back. The step ends with the first call that
 * finds nothing to send.
 */
#include <algorithm>
#include <map>
#include <set>
#include <stdexcept>

#include "account/economy/GameRequestUtil.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/OutfitChoice.h"
#include "account/hero/SkillSchemaUtil.h"
#include "account/item/ItemDeals.h"
#include "account/item/ItemGrowth.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "engine/app/Driver.h"
#include "engine/base/PerWorld.h"
#include "engine/record/Copy.h"
#include "screens/economy/ShopSequences.h"
#include "screens/hero/HeroSequences.h"
#include "screens/item/ItemGrowthSequences.h"
#include "screens/item/ItemMakingSequences.h"
#include "server/AskServer.h"
#include "server/requests/HeroRequests.h"
#include "ui/UIPopupBase.h"

namespace game {
namespace {

TeamSchema& Company() { return Team(); }

// Affordable means that the list of costs which can't be met right now comes back empty.
bool CanPay(const GameResources& costs) { return GameResourceDataUtil::GetNotAppliableGameResources(costs, Company(), Now()).empty(); }

/// One deed after the other, until there is nothing left to do with what the company has.
class Growth {
public:
    // Starts at most one request per call and returns true only when nothing is under way and no
    // deed could be started.
    bool IsDone() {
        if (isBusy) {
            constexpr int Glance = 60, Patience = 9000;  // frames: what is asked or celebrated on the way
            // Told sets the count back to 0, so the limit holds for each deed by itself. After the
            // throw the deed's name stays in `refused` unless its answer still comes, so a later
            // call passes on to something else.
            if (++waited > Patience) {
                isBusy = false;
                throw std::runtime_error("nothing comes of \"" + last + "\"");
            }
            // Popups are looked at on the 60th, 120th, 180th call and so on. Whatever lies on top
            // is answered with yes, or a sequence that asks something would wait until patience
            // runs out.
            UIPopupBase* popup = waited % Glance == 0 ? UIPopupBase::GetLastPopup() : nullptr;
            if (popup) popup->Yes();
            return false;
        }
        // Tidying comes before any thought of saving, since it has to happen even while all other
        // spending is held back.
        if (Tidy()) return false;
        const Ptr<ActorSchema> next = NextToWake();
        const bool savesForLastStar = next && LacksOnlyPins(CostsOfStar(*next));
        // A hero counts here only if gold is all he lacks. If materials are missing too, saving
        // gold wouldn't bring the step nearer, so the others may go on spending.
        const bool savesToWake = SavesFor(CostsOfWaking), saves = savesToWake || SavesFor(CostsOfStar);
        if (!saves && Buy()) return false;
        // What nobody wears goes into what is worn, so everybody chooses first.
        for (const auto deed : {&Growth::Wear, &Growth::Awaken, &Growth::Evolve, &Growth::Smooth, &Growth::Make, &Growth::Learn,
                                &Growth::Train, &Growth::Carry, &Growth::Strengthen}) {
            // Both breaks leave the whole list of deeds, not just one entry, and go straight on to
            // Pour. Saving for the star of `next` leaves Wear and Awaken; saving to wake somebody
            // leaves Evolve as well; saving for anybody else's star leaves Smooth too, and stops
            // at Make.
            if (savesForLastStar && deed == &Growth::Evolve) break;
            if ((saves && deed == &Growth::Make) || (savesToWake && deed == &Growth::Smooth)) break;
            // The squad is the inner loop, so a deed is offered to every hero before the next deed
            // gets its turn. Empty slots and actors who aren't found are passed over.
            for (const Ptr<SquadSlotSchema>& slot : Company().GetSquad(SquadSchema::MainSquadIdx)->slots)
                if (const Ptr<ActorSchema> hero = slot ? Company().FindActor(slot->actorId) : nullptr; hero && (this->*deed)(hero))
                    return false;
        }
        return !Pour();
    }

private:
    /// What was refused once isn't tried again.
    bool MayTry(const std::string& deed) { return refused.insert(deed).second; }
    // Call this only while sending: it sets the busy state at once, before the sequence runs, so
    // even an immediate answer finds it set. Success takes the deed off the list, which lets the
    // same one be repeated, for instance for the next level. The callback keeps a bare `this`, so
    // the object has to live until it is called.
    RequestSequence::ResultCallback Told(const std::string& deed) {
        isBusy = true;
        waited = 0;
        last = deed;
        return [this, deed](bool isDone) {
            isBusy = false;
            if (isDone) refused.erase(deed);
            UIPopupBase::CloseAllPopup();
        };
    }

    /// Gear from Barro's cart, while it stands there.
    bool Buy() {
        const int64_t now = Now();
        const Ptr<ShopSchema> cart = Company().FindShopByShopType(int32_t(ShopType::Wanderer));
        const ShopData* rules = RowOf::Shop(int32_t(ShopType::Wanderer));
        if (!cart || !rules || !ShopSchemaUtil::IsShopOpened(cart.get(), now)) return false;
        for (const Ptr<GameResourceData>& piece : cart->products) {
            if (!piece->item || piece->stock < 1 || !ItemTypeUtil::IsEquipment(piece->item->type)) continue;
            // The opening time is part of the name, so a refusal holds only for this visit of the
            // cart; the same tag may be tried again at the next one.
            const std::string deed = "buy " + std::to_string(cart->lastOpenTime) + " " + std::to_string(piece->tag);
            if (!CanPay(ShopSchemaUtil::GetPrices(*rules, piece->tag, piece->stock, 1, now)) || !MayTry(deed)) continue;
            BuyShopProductSequence::Run(cart, piece, Told(deed));
            return true;
        }
        return false;
    }
    bool Wear(const Ptr<ActorSchema>& hero) {
        static constexpr std::pair<const char*, UnlockId> Kinds[] = {
            {"Equip", UnlockId::Equip}, {"Rune", UnlockId::Rune}, {"ElStone", UnlockId::ElStone}, {"Pet", UnlockId::Pet}};
        // Stops at the first kind for which a change was sent; the other kinds get their turn on
        // later calls.
        return std::ranges::any_of(
            Kinds, [&](const auto& kind) { return UnlockDescTool::IsUnlocked(int32_t(kind.second)) && Wear(hero, kind.first); });
    }
    bool Wear(const Ptr<ActorSchema>& hero, const char* kind) {
        const List<Ptr<ItemSchema>> spare(Company().items.begin(), Company().items.end());
        const OutfitChoice::Change change = OutfitChoice::ToBest(kind, *hero, spare, 0);
        const std::string deed = "wear " + std::string(kind) + std::string(hero->_id.View());
        constexpr int Often = 3;  // two heroes may want the same things in turn, for ever
        // `refused` can't end a quarrel over the same things, because each success clears the name
        // there. `dressed` is never lowered, so the fourth change of one kind for one hero is
        // turned down.
        if (change.on.empty() || dressed[deed] >= Often || !MayTry(deed)) return false;
        ++dressed[deed];
        ChangeOutfitSequence::Run(hero, change.off, change.on, 0, 0, Told(deed));
        return true;
    }

    /// Rivetta makes clothes and trinkets for those who lack them, and nails of what nobody wears. Weapons are a matter of taste.
    bool Make(const Ptr<ActorSchema>& hero) {
        if (!UnlockDescTool::IsUnlocked(int32_t(UnlockId::EquipCraft))) return false;
        const ItemBalanceData& rules = ItemRows();
        for (const EquipSlotType slot : OutfitChoice::Slots("Equip")) {
            const Ptr<ItemSchema> worn = hero->GetEquipItemSchemaAtSlot(int32_t(slot), 0);
            for (const auto& recipe : rules.itemCraftDatas) {
                const ItemData* made = rules.FindItemData(recipe->targetItemType);
                // A recipe whose item isn't found gets None, and the next line has to reject that,
                // because `made` is read from there on.
                const auto kind = made ? ItemKindType(made->kindType) : ItemKindType::None;
                if (!ItemKindTypeUtil::IsArmor(kind) && !ItemKindTypeUtil::IsAccessory(kind)) continue;
                // Only a better grade is worth making: with grade 2 worn, a recipe of grade 2 is
                // skipped and one of grade 3 is taken. An empty slot takes any grade.
                if (!Global::CanEquipToSlotOfKindType(kind, slot) || (worn && worn->CachedItemData()->grade >= made->grade)) continue;
                if (!recipe->customItemCostTypes.empty() || !recipe->IsAllConditionsSatisfied(Company())) continue;
                const std::string deed = "make " + std::to_string(made->itemType);
                if (!CanPay(recipe->basicCosts)) {
                    // Taking something apart counts as the deed of this call. The recipe is looked
                    // at again on a later one, when the nails have come in.
                    if (TakeApart()) return true;
                    continue;
                }
                if (!MayTry(deed)) continue;
                CraftItemSequence::Run(made->itemType, 0, 0, nullptr, 1, {}, Told(deed));
                return true;
            }
        }
        return false;
    }
    /// Before the bag is full.
    bool Tidy() {
        constexpr size_t Many = 120, Some = 60;
        List<Ptr<ItemSchema>> spare = Empty;
        for (const Ptr<ItemSchema>& item : Company().items)
            if (!item->locked && !item->IsEquipped() && ItemRows().FindItemDisassembleData(item->type)) spare.push_back(item);
        if (spare.size() < Many || !UnlockDescTool::IsUnlocked(int32_t(UnlockId::EquipCraft)) || !MayTry("tidy")) return false;
        std::ranges::sort(spare, {}, [](const auto& item) { return item->rarity; });
        // The list is sorted with the lowest rarity first, so the cut keeps the plainest things
        // for taking apart. With 130 spare things 60 go and 70 stay, and nothing happens again
        // before there are 120.
        spare.resize(Some);
        DisassembleItemsSequence::Run(spare, {}, Told("tidy"));
        return true;
    }
    // Gives up one spare thing per call, and only while there are fewer than ten nails. The name
    // holds the thing's id, so after a refusal the next thing is tried.
    bool TakeApart() {
        constexpr int32_t Nails = 27501, Enough = 10;
        if (Company().CountItemByItemType(Nails) >= Enough) return false;
        for (const Ptr<ItemSchema>& spare : Company().items) {
            if (spare->locked || spare->IsEquipped() || !ItemRows().FindItemDisassembleData(spare->type)) continue;
            const std::string deed = "take apart " + std::string(spare->_id.View());
            if (!MayTry(deed)) continue;
            DisassembleItemsSequence::Run({spare}, {}, Told(deed));
            return true;
        }
        return false;
    }

    bool Evolve(const Ptr<ActorSchema>& hero) {
        if (!UnlockDescTool::IsUnlocked(int32_t(UnlockId::ActorEvolve)) || ActorGrowth::ToEvolve(*hero)) return false;
        const std::string deed = "evolve " + std::string(hero->_id.View());
        // The price is found by carrying out the step on a copy, so asking for it leaves the hero
        // himself as he is. Awaken, Learn, Train and Carry do the same.
        const Ptr<ActorSchema> copy = hero->Clone();
        if (!CanPay(ActorGrowth::Evolve(*copy).costs) || !MayTry(deed)) return false;
        EvolveActorSequence::Run(hero, Told(deed));
        return true;
    }

    /// Up to the battle in which he wakes: that is somebody else's.
    bool Awaken(const Ptr<ActorSchema>& hero) {
        if (!UnlockDescTool::IsUnlocked(int32_t(UnlockId::ActorAwaken))) return false;
        const std::string deed = "awaken " + std::string(hero->_id.View());
        const Ptr<ActorSchema> copy = hero->Clone();
        // The stage is asked of a copy whose temple is already open, to learn where opening would
        // lead. If that is 0, the temple isn't opened here and only the level remains to be tried.
        if (!ActorGrowth::ToOpenTemple(*hero, Company()) && ActorGrowth::GetAwakeningStage(*AsOpened(hero)) != 0) {
            if (!CanPay(ActorGrowth::OpenTemple(*copy).costs) || !MayTry(deed)) return false;
            OpenAwakeningTempleSequence::Run(hero->_id, Told(deed));
            return true;
        }
        // Opening and levelling share one name, so a refusal of either bars both for this hero.
        if (ActorGrowth::ToLevelUpAwakening(*hero, Company()) || !CanPay(ActorGrowth::LevelUpAwakening(*copy).costs) || !MayTry(deed))
            return false;
        LevelUpActorAwakeningLevelSequence::Run(hero->_id, Told(deed));
        return true;
    }
    static Ptr<ActorSchema> AsOpened(const Ptr<ActorSchema>& hero) {
        const Ptr<ActorSchema> copy = hero->Clone();
        copy->isTempleOpened = true;
        return copy;
    }

    // Exactly one cost may be missing, and it must be gold. With nothing missing the answer is
    // false too: then the step can be paid for now and needs no saving.
    static bool LacksOnlyPins(const GameResources& costs) {
        const GameResources lacks = GameResourceDataUtil::GetNotAppliableGameResources(costs, Company(), Now());
        return lacks.size() == 1 && lacks[0]->type == int32_t(GameResourceType::Gold);
    }
    /// For what `costs` tells of some hero.
    static bool SavesFor(GameResources (*costs)(const ActorSchema& hero)) {
        return std::ranges::any_of(Company().GetSquad(SquadSchema::MainSquadIdx)->slots, [costs](const Ptr<SquadSlotSchema>& slot) {
            const Ptr<ActorSchema> hero = slot ? Company().FindActor(slot->actorId) : nullptr;
            return hero && LacksOnlyPins(costs(*hero));
        });
    }
    /// Whoever learns nothing more until then, and has come furthest: the others' stars can wait.
    static Ptr<ActorSchema> NextToWake() {
        // Only heroes at their level cap count. On equal grades the earlier slot wins: of grades
        // 3, 4 and 4 the second hero is chosen. Null if nobody is at the cap.
        Ptr<ActorSchema> next;
        for (const Ptr<SquadSlotSchema>& slot : Company().GetSquad(SquadSchema::MainSquadIdx)->slots)
            if (const Ptr<ActorSchema> hero = slot ? Company().FindActor(slot->actorId) : nullptr;
                hero && hero->level >= hero->MaxLevel() && (!next || hero->grade > next->grade))
                next = hero;
        return next;
    }
    // Empty costs mean that the step isn't open to him, so there is nothing to save for.
    static GameResources CostsOfStar(const ActorSchema& hero) {
        const bool isPossible = UnlockDescTool::IsUnlocked(int32_t(UnlockId::ActorEvolve)) && !ActorGrowth::ToEvolve(hero);
        return isPossible ? ActorGrowth::Evolve(*hero.Clone()).costs : GameResources(Empty);
    }
    static GameResources CostsOfWaking(const ActorSchema& hero) {
        const bool isPossible = UnlockDescTool::IsUnlocked(int32_t(UnlockId::ActorAwaken)) && !ActorGrowth::ToOpenTemple(hero, Company());
        return isPossible ? ActorGrowth::OpenTemple(*hero.Clone()).costs : GameResources(Empty);
    }

    bool Smooth(const Ptr<ActorSchema>& hero) {
        if (!UnlockDescTool::IsUnlocked(int32_t(UnlockId::ActorEnchant)) || ActorGrowth::ToEnchant(*hero)) return false;
        const std::string deed = "smooth " + std::string(hero->_id.View());
        if (!CanPay(ActorGrowth::GetEnchantCosts(*hero, 1)) || !MayTry(deed)) return false;
        EnchantActorSequence::Run(hero, true, Told(deed));
        return true;
    }

    bool Learn(const Ptr<ActorSchema>& hero) {
        if (!UnlockDescTool::IsUnlocked(int32_t(UnlockId::ActorSkill))) return false;
        // Every call begins again at the first row, so one skill is raised as far as rules and
        // means allow before the next gets anything.
        for (const Ptr<RaceData_SkillData>& row : hero->CachedRaceData()->actorSkillList) {
            const SkillData* skill = RowOf::Skill(row->skillType);
            const int32_t sid = skill ? skill->skillId : 0;
            if (ActorGrowth::ToLevelUpSkill(*hero, sid, 1)) continue;
            const std::string deed = "learn " + std::string(hero->_id.View()) + std::to_string(sid);
            if (!CanPay(ActorGrowth::LevelUpSkill(*hero->Clone(), sid, 1).costs) || !MayTry(deed)) continue;
            const Ptr<SkillSchema> known = hero->FindSkillById(sid);
            // A skill he doesn't have yet has no entry of its own, so one is made for the
            // sequence.
            LevelUpActorSkillSequence::Run(hero, known ? known : SkillSchemaUtil::CreateSkillSchema(sid, 1), 1, Told(deed));
            return true;
        }
        return false;
    }

    /// The hero's character.
    bool Train(const Ptr<ActorSchema>& hero) {
        if (!UnlockDescTool::IsUnlocked(int32_t(UnlockId::ActorAttr))) return false;
        for (const Ptr<ActorAttrData>& row : hero->CachedRaceData()->attrDatas) {
            const std::string deed = "train " + std::string(hero->_id.View()) + std::to_string(row->attrType);
            if (ActorGrowth::ToLevelUpAttr(*hero, row->attrType, Company()) ||
                !CanPay(ActorGrowth::LevelUpAttr(*hero->Clone(), row->attrType).costs) || !MayTry(deed))
                continue;
            LevelUpActorAttrSequence::Run(hero, row->attrType, Told(deed));
            return true;
        }
        return false;
    }
    /// More runes.
    bool Carry(const Ptr<ActorSchema>& hero) {
        const std::string deed = "carry " + std::string(hero->_id.View());
        if (!UnlockDescTool::IsUnlocked(int32_t(UnlockId::Rune)) || ActorGrowth::ToLevelUpRuneCost(*hero) ||
            !CanPay(ActorGrowth::LevelUpRuneCost(*hero->Clone()).costs) || !MayTry(deed))
            return false;
        LevelUpActorRuneCostLevelSequence::Run(hero->race, Told(deed));
        return true;
    }

    bool Strengthen(const Ptr<ActorSchema>& hero) {
        if (!UnlockDescTool::IsUnlocked(int32_t(UnlockId::EquipEnchant))) return false;
        for (const EquipSlotType slot : OutfitChoice::Slots("Equip")) {
            const Ptr<ItemSchema> item = hero->GetEquipItemSchemaAtSlot(int32_t(slot), 0);
            if (!item || item->CachedItemData()->IsNotEnchantable() || item->level >= ItemGrowth::GetLevelCap(*item)) continue;
            const List<int32_t>* usable = ItemRows().FindUsableMatTypes(ItemKindType(item->CachedItemData()->kindType));
            for (const auto& spare : Company().items) {
                const ItemData* kind = spare->CachedItemData();
                if (!kind || !usable || !usable->Contains(kind->kindType) || spare->locked || spare->IsEquipped()) continue;
                // A stack is used up piece by piece: the copy stands for a single one, and the
                // count in the bag isn't touched here.
                const Ptr<ItemSchema> one = Clone(spare);
                one->count = 1;
                // Named after the thing that grows, not the one used up. After a refusal all other
                // spare things are passed over for it as well.
                const std::string deed = "strengthen " + std::string(item->_id.View());
                if (!CanPay(ItemDeals::GetEnchantCosts(*item, {one})) || !MayTry(deed)) continue;
                EnchantItemSequence::Run(item, {one}, Told(deed));
                return true;
            }
        }
        return false;
    }

    /// For whoever is furthest behind.
    bool Pour() {
        constexpr int32_t FirstJar = 50000, LastJar = 50099;
        Ptr<ActorSchema> behind;
        for (const Ptr<SquadSlotSchema>& slot : Company().GetSquad(SquadSchema::MainSquadIdx)->slots) {
            const Ptr<ActorSchema> hero = slot ? Company().FindActor(slot->actorId) : nullptr;
            // Of levels 12, 9 and 20, with 20 being that hero's cap, the one at 9 gets the jar. He
            // is chosen anew for every jar, so the squad rises evenly.
            if (hero && hero->level < hero->MaxLevel() && (!behind || hero->level < behind->level)) behind = hero;
        }
        for (int32_t type = FirstJar; behind && type <= LastJar; ++type) {
            const Ptr<ItemSchema> jar = Company().FindItemByItemType(type);
            // All jars share one name, so a single refusal ends the pouring, and with it the whole
            // step.
            if (!jar || jar->count < 1 || !MayTry("pour")) continue;
            const GameResources used = {GameResourceDataUtil::MakeMaterialCost(type, 1)};
            // No sequence does the work here. The potion is used on the hero himself, not on a
            // copy, the costs are booked at once, and the server is told afterwards.
            const Deal deal = ActorGrowth::UsePotions(*behind, used);
            GameRequest::GameRequestUtil::ApplyGameResources(deal.cause, deal.costs, Company(), Now(), deal.actorIds);
            const auto told = Told("pour");
            // Achievements count only once the server has agreed. The lambda takes its own copy of
            // the counts, since `deal` is gone by then.
            AskServer<GameRequest::LevelUpActor>({behind->_id, used}, [told, counts = deal.counts] {
                const auto now = AchievementProgressUpdaterParamMaker::MakeDefaultParam(Now());
                AchievementProgressUpdater::UpdateCmds(Company(), counts, now);
                told(true);
            }, [told] { told(false); });
            return true;
        }
        return false;
    }

    // Deeds that were sent and haven't succeeded, be it that they were refused or that the answer
    // is still to come.
    std::set<std::string> refused;
    std::map<std::string, int> dressed;
    std::string last;
    bool isBusy = false;
    int waited = 0;
};

// Lives across the calls of one run, so that refusals and the open request are remembered between
// frames.
PerWorld<std::unique_ptr<Growth>> growth;

// grow: what the company has earned makes its first squad stronger, as a diligent player sees to it: the best gear, also from Barro and
// Rivetta, all other for it, cards for grain and stars, Buttons for skills, and Polish for whoever is behind.
const DriverStep grow("grow", [](const std::vector<std::string>&) {
    if (!*growth) *growth = std::make_unique<Growth>();
    if (!(*growth)->IsDone()) return false;
    // The next run starts with nothing refused and nobody dressed, so what failed this time gets
    // another chance.
    growth->reset();
    return true;
});

}  // namespace
}  // namespace game
