/*
 * Draws the actual rewards from generators. MakeGameResource turns one generator into one reward
 * without regard to its chance; the lottery at the end decides which generators get that far, and
 * GroupSelector then cuts each group down to its count. The draws share the MersenneTwister that
 * is handed down, except for items with a seed of their own, so changing the order of draws
 * changes what a given seed yields.
 */
#include "account/economy/RewardMaker.h"

#include <algorithm>

#include "account/economy/RewardSources.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "engine/base/Math.h"
#include "engine/base/Sort.h"
#include "engine/record/Copy.h"

namespace game {

namespace {

Ptr<ItemSchema> MakeEquipment(const ItemRewardGenData& gen, const RewardMaker::Param& param, MersenneTwister& random) {
    EquipmentParam item;
    item.itemType = gen.itemType;
    // These four selections share one sequence of random numbers, so swapping them gives other
    // equipment for the same seed.
    item.grade = gen.SelectGrade(random);
    item.rarity = gen.SelectRarity(random);
    item.level = gen.SelectLevel(random);
    item.awkLevel = gen.SelectAwkLevel(random);
    item.heroNums = gen.heroNums.get();
    item.fixedHeroBonusType = param.fixedHeroBonusType != 0 ? param.fixedHeroBonusType : gen.fixedHeroBonusType;
    // The caller's heroes go before the generator's own. A list that is empty but not null is
    // still handed on as a list.
    item.fixedHeroes = param.fixedHeroes ? param.fixedHeroes : gen.fixedHeroes.IsNull() ? nullptr : &gen.fixedHeroes;
    item.potentialTableType = gen.potentialTableType;
    item.distribute = param.distribute;
    item.processId = param.processId;
    const Ptr<ItemSchema> made = RewardSources::current->CreateDefaultEquipment(item, random);
    if (made && gen.fixedOpVal > 0) {
        // Scales thousandths to 16 bits: 200 gives 13107, which is 0x3333. Only the low half of
        // each option is replaced, so 0x00120ABC becomes 0x00123333.
        const int32_t roll = exact::ToInt(float(gen.fixedOpVal) / 1000.0f * 65535.0f) & 0xFFFF;
        for (int32_t& op : made->ops) op = int32_t((uint32_t(op) & 0xFFFF0000u) | uint32_t(roll));
    }
    return made;
}

Ptr<ItemSchema> MakeItem(const ItemRewardGenData& gen, const RewardMaker::Param& param, MersenneTwister& callers) {
    MersenneTwister fixed(gen.randSeed);
    // A seeded item draws from its own sequence and leaves the caller's where it was, so it
    // doesn't shift the rewards made after it.
    MersenneTwister& random = gen.randSeed != -1 ? fixed : callers;
    if (ItemTypeUtil::IsEquipment(gen.itemType)) return MakeEquipment(gen, param, random);
    int32_t type = gen.itemType;
    if (type == ItemTypeUtil::ActorCard_Wildcard) {  // the card of one of the heroes; a number is taken in any case
        const int32_t drawn = random.Next();
        // With heroes {4, 7, 9} a draw of 11 picks index 2, hero 9. Without heroes the wildcard
        // type stays, and the count below still comes from the same place in the sequence.
        if (param.raceTypes && !param.raceTypes->empty())
            type = ItemTypeUtil::ToActorCardType((*param.raceTypes)[size_t(drawn) % param.raceTypes->size()]);
    }
    return ItemSchemaUtil::CreateMaterial(type, random.Next(gen.numMin, gen.numMax));
}

Ptr<ActorSchema> MakeActor(const ActorRewardGenData& gen) {
    if (!gen.actor) return nullptr;
    // A clone, since the generator's schema serves later draws too and is changed below.
    const Ptr<ActorSchema> actor = gen.actor->Clone();
    if (const ActorBalanceData* data = BalanceManager::GetActorBalanceData(); data && actor->awkLevel > 0) {
        // The grade has to be set first, because the highest enchant level is looked up by it.
        actor->grade = ActorBalanceData::GetActorMaxGrade();
        actor->encLevel = data->GetActorMaxEnchantLevel(actor->grade);
    }
    return actor;
}

}  // namespace

// The payload that is present decides what is made, not gen.type, which is just copied. If several
// are set, the first in this order wins. With none the answer is null, which the callers here
// skip.
Ptr<GameResourceData> RewardMaker::MakeGameResource(const RewardGenData& gen, const Param& param, MersenneTwister& random) {
    const auto made = std::make_shared<GameResourceData>();
    made->type = gen.type;
    made->tag = gen.tag;
    if (gen.point) {
        // Equal ends take no random number, so a fixed amount doesn't shift later draws.
        made->point = gen.point->min == gen.point->max ? gen.point->max : random.Next(gen.point->min, gen.point->max);
        made->chessActorCardRace = gen.point->raceType;
    } else if (gen.item) {
        made->item = MakeItem(*gen.item, param, random);
    } else if (gen.actor) {
        made->actor = MakeActor(*gen.actor);
    } else if (gen.gotcha) {
        made->gotchaId = gen.gotcha->gotchaId;
    } else if (gen.chessActorGotcha) {
        made->chessActorGotchaItemType = gen.chessActorGotcha->gotchaItemType;
        made->chessActorGotchaItemCount = gen.chessActorGotcha->gotchaItemCount;
    } else if (gen.raceAndCostume != 0) {
        made->raceAndCostume = gen.raceAndCostume;
    } else if (gen.guildSquare != 0) {
        made->guildSquare = gen.guildSquare;
    } else if (gen.guildMark != 0) {
        made->guildMark = gen.guildMark;
    } else if (gen.guildOrnament != 0) {
        made->guildOrnament = gen.guildOrnament;
    } else {
        return nullptr;
    }
    return made;
}

// Makes one reward for each generator, whatever its chance, group or constraint says.
GameResources RewardMaker::MakeGameResourcesFromAllRewardGenDatas(const List<Ptr<RewardGenData>>& gens, const Param& param,
                                                                  MersenneTwister& random) {
    GameResources made = Empty;
    for (const auto& gen : gens)
        if (auto one = gen ? MakeGameResource(*gen, param, random) : nullptr) made.push_back(std::move(one));
    return made;
}

GameResources RewardMaker::MakeMaxGameResourcesFromRewardGenDatas(const List<Ptr<RewardGenData>>& gens) {
    MersenneTwister random;
    GameResources made = Empty;
    for (const auto& gen : gens) {
        if (!gen) continue;
        // Raising the minimum on the record itself would change static data and with it later
        // draws.
        const Ptr<RewardGenData> most = Clone(gen);
        if (most->point) most->point->min = most->point->max;
        else if (most->item) most->item->numMin = most->item->numMax;
        if (auto one = MakeGameResource(*most, {}, random)) made.push_back(std::move(one));
    }
    return made;
}

// ---- the lottery ----

namespace {

struct Candidate {
    int32_t chance;
    Ptr<GameResourceData> data;
};
struct Group {
    int32_t maxCount;
    List<Candidate> candidates;
};

/// Collects winners, and lets no more of a group through than it may give.
class GroupSelector {
public:
    explicit GroupSelector(GameResources& result) : result(result) {}

    // A wildcard card without raceTypes adds nothing. With them each hero's card is made
    // separately, and in a group each is a candidate of its own: three heroes compete for places
    // as three entries.
    void Add(const RewardGenData& gen, const List<int32_t>* raceTypes, MersenneTwister& random) {
        if (!gen.item || gen.item->itemType != ItemTypeUtil::ActorCard_Wildcard) {
            AddMade(gen, raceTypes, random);
        } else if (raceTypes) {  // a card for each hero
            for (const int32_t race : *raceTypes) {
                // A list of one makes the wildcard land on this hero, as any number modulo 1 is 0.
                const List<int32_t> one = {race};
                AddMade(gen, &one, random);
            }
        }
    }

    // Meant to run once, after the last Add, since it moves the rewards out of the groups. A group
    // within its count goes through whole, in the order it was added; a count of 0 or less lets
    // nothing through.
    void MakeResults(MersenneTwister& random) {
        for (auto& [id, group] : groups) {
            auto& candidates = group.candidates;
            if (group.maxCount < int32_t(candidates.size())) {
                // Equal chances keep their order: servers and clients must agree.
                Sort(candidates, [](const Candidate& a, const Candidate& b) { return a.chance < b.chance; });
                Limit(candidates, size_t(std::max(0, group.maxCount)), random);
            }
            for (Candidate& winner : candidates) result.push_back(std::move(winner.data));
        }
    }

private:
    void AddMade(const RewardGenData& gen, const List<int32_t>* raceTypes, MersenneTwister& random) {
        RewardMaker::Param param;
        param.raceTypes = raceTypes;
        auto made = RewardMaker::MakeGameResource(gen, param, random);
        if (!made) return;
        // Rewards outside groups go straight to the result and so come ahead of the grouped ones.
        if (gen.getGroupId() < 1) {
            result.push_back(std::move(made));
            return;
        }
        groups.Add(gen.getGroupId(), {gen.getGroupCount(), Empty});  // the first to come says how many
        groups.Find(gen.getGroupId())->candidates.push_back({gen.chance, std::move(made)});
    }

    /// The rarest first; among equally rare ones luck decides who is the last to get in.
    static void Limit(List<Candidate>& sorted, size_t maxCount, MersenneTwister& random) {
        List<Candidate> winners = Empty;
        for (size_t begin = 0; begin < sorted.size() && winners.size() < maxCount;) {
            size_t end = begin;
            while (end < sorted.size() && sorted[end].chance == sorted[begin].chance) ++end;
            List<Candidate> tier(sorted.begin() + ptrdiff_t(begin), sorted.begin() + ptrdiff_t(end));
            begin = end;
            // With chances 10, 50, 50, 50 and two places, the 10 gets in without a draw, then one
            // of the three 50s is drawn for the place left.
            if (tier.size() <= maxCount - winners.size()) {
                winners.insert(winners.end(), tier.begin(), tier.end());
                continue;
            }
            while (winners.size() < maxCount) {
                const auto drawn = tier.begin() + random.Next() % ptrdiff_t(tier.size());
                winners.push_back(*drawn);
                // Taken out of the tier so that it can't win twice.
                tier.erase(drawn);
            }
        }
        sorted = std::move(winners);
    }

    GameResources& result;
    Dict<int32_t, Group> groups;
};

// A chance of 250 lets the remainders 0 to 249 through. A number is taken even when the chance is
// 1000, so certain rewards move the sequence on as well.
bool Passes(int32_t chance, MersenneTwister& random) { return random.Next() % 1000 < chance; }

}  // namespace

void RewardMaker::MakeGameResourcesFromRewardGenDatas(const List<Ptr<RewardGenData>>& gens, const List<int32_t>* raceTypes,
                                                      MersenneTwister& random, GameResources& output) {
    GroupSelector selector(output);
    // Holds plain pointers into gens, which is enough because the groups don't outlive this call.
    Dict<int32_t, Dict<int32_t, List<const RewardGenData*>>> groups;  // by group, then by chance
    for (const auto& gen : gens) {
        if (!gen) continue;
        const int32_t race = gen->constraint ? gen->constraint->reqRaceType : 0;
        // A generator that needs a hero who isn't in raceTypes, or gets no raceTypes at all, is
        // dropped before its roll and takes no random number.
        if (race >= 1 && !(raceTypes && raceTypes->Contains(race))) continue;
        if (gen->getGroupId() >= 1) groups[gen->getGroupId()][gen->chance].push_back(gen.get());
        else if (Passes(gen->chance, random)) selector.Add(*gen, raceTypes, random);
    }
    for (const auto& [id, byChance] : groups) {
        for (const auto& [chance, equals] : byChance) {
            // One roll for all entries of the group with this chance: they pass or fail together.
            if (!Passes(chance, random)) continue;
            if (byChance.size() == 1) {
                // With a single chance in the group, all its entries go in and the group's count
                // does the choosing.
                for (const RewardGenData* gen : equals) selector.Add(*gen, raceTypes, random);
            } else {
                // With several chances, each that passes sends in one entry. Say A and B have 100,
                // C has 1000 and the count is 1: C is always a candidate, but if the 100 passes, A
                // or B is drawn and beats C as the rarer one.
                selector.Add(*equals[size_t(random.Next()) % equals.size()], raceTypes, random);
            }
        }
    }
    selector.MakeResults(random);
}

}  // namespace game
