#include "sandbox/Rivals.h"

#include "account/economy/RewardSources.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/TeamGenerator.h"
#include "core/Global.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/PvpRecords.h"
#include "engine/text/Format.h"

namespace game {
namespace {

String Id(int32_t kind, int32_t number) {
    char id[25];
    std::snprintf(id, sizeof id, "%08x00000000%08x", uint32_t(kind), uint32_t(number));
    return id;
}

List<Ptr<TeamSchema>> Make() {
    constexpr const char* first[] = {"Paper", "Copper", "Crooked", "Winter", "Humming", "Borrowed"};
    constexpr const char* second[] = {"Lanterns", "Fiddles", "Wagons", "Kites", "Kettles"};
    constexpr int32_t Count = int32_t(std::size(first) * std::size(second));
    const int32_t degrees = int32_t(BalanceManager::Get<TeamGeneratorBalanceData>()->degreeDatas.size());
    List<Ptr<TeamSchema>> teams = Empty;
    for (int32_t i = 0; i < Count; ++i) {
        MersenneTwister random(i + 1);
        const TeamGenerator::GenerateParam all{i * degrees / Count, 0, 100, int32_t(RaceContentsFilter::FlagPvp)};
        const Ptr<TeamSchema> team = TeamGenerator::Generate(all, random);
        team->_id = Id(1, i);
        team->name = Format("{0} {1}", first[size_t(i) % std::size(first)], second[size_t(i) / std::size(first)]);
        team->nameNo = Format("{0}", i + 1);
        team->isAI = true;
        for (const Ptr<ActorSchema>& hero : team->actors) {
            hero->_id = Id(i + 2, hero->race);
            hero->teamId = team->_id;
        }
        team->repActorId = team->actors[0]->_id;
        teams.push_back(team);
    }
    return teams;
}

/// The simplest thing that suits the hero for each place.
void Dress(ActorSchema& hero, MersenneTwister& random) {
    for (const auto& [type, data] : BalanceManager::GetItemBalanceData()->itemDataMap) {
        const auto kind = data ? ItemKindType(data->kindType) : ItemKindType();
        if (!ItemTypeUtil::IsEquipment(type) || Global::GetEquipSlotTypes(kind).empty()) continue;
        const int32_t slot = int32_t(Global::GetFirstEquipSlotType(kind));
        ItemSchema wanted;
        wanted.type = type;
        if (hero.GetEquipItemSchemaAtSlot(slot, 0) || !ItemSchemaUtil::CanEquip(wanted, hero)) continue;
        const Ptr<ItemSchema> item = ItemSchemaUtil::CreateDefaultEquipment({.itemType = type, .rarity = hero.grade, .level = 1}, random);
        if (!item || !ItemSchemaUtil::CanEquip(*item, hero)) continue;
        item->_id = Id(type, hero.race);
        item->teamId = hero.teamId;
        ActorSchemaUtil::SetEquipItemToActor(hero, slot, item, nullptr, 0);
    }
}

}  // namespace

const List<Ptr<TeamSchema>>& Rivals::All() {
    static const List<Ptr<TeamSchema>> teams = Make();
    return teams;
}
const List<Ptr<TeamSchema>>& Rivals::With(int32_t race) {
    static List<int32_t> dressed = Empty;
    if (dressed.Contains(race)) return All();
    dressed.push_back(race);
    MersenneTwister random(race);
    for (const Ptr<TeamSchema>& team : All())
        if (const Ptr<ActorSchema> hero = team->FindActorByRaceType(race)) Dress(*hero, random);
    return All();
}

Ptr<TeamSchema> FindTeamOrRival(const Caller& caller, const String& id) {
    if (id == caller.Team()._id) return std::make_shared<TeamSchema>(caller.Team());
    for (const Ptr<TeamSchema>& rival : Rivals::All())
        if (rival->_id == id) return rival;
    const Ptr<TeamState> state = caller.GetAccounts().Load(id);
    if (!state) return nullptr;
    state->team->SetupServerBulkDatas(TeamSchema::ServerBulkDatas::Of(*state));
    return state->team;
}
Ptr<TeamSchema> CardOf(const TeamSchema& team) {
    const auto card = std::make_shared<TeamSchema>();
    card->_id = team._id;
    card->name = team.name;
    card->nameNo = team.nameNo;
    card->desc = team.desc;
    card->country = team.country;
    card->level = team.level;
    card->repActorId = team.repActorId;
    card->isAI = team.isAI;
    card->hideActorRankDetail = team.hideActorRankDetail;
    return card;
}

}  // namespace game
