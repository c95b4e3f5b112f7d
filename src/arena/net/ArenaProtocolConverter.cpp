/*
 * Copies what live servers send into fresh records, and records into messages that the caller
 * provides. Lists of records go through the ConvertTo template of the header on the way in and
 * through AddAll on the way out, so converting a room converts its entries, their heroes and the
 * heroes' items. The functions keep no state between calls. Reading and writing are separate lists
 * of fields: one added on one side alone is lost on the other without an error. Event plans are
 * the exception to the copying, since they hold the same time range objects as the event.
 */
#include "arena/net/ArenaProtocolConverter.h"

#include "account/item/ItemSchemaUtil.h"
#include "arena.pb.h"
#include "arena/net/ArenaExtensions.h"
#include "data/LayoutRecords.h"
#include "data/LiveEventRecords.h"
#include "data/PlanRecords.h"
#include "data/StageRecords.h"

namespace game::ArenaProtocolConverter {
namespace {

template <class To, class From>
List<To> Copied(const From& repeated) {
    return List<To>(repeated.begin(), repeated.end());
}

/// Each element by `convert(record, new message)`; null ones are left out.
template <class Record, class Repeated, class Convert>
void AddAll(const List<Ptr<Record>>& records, Repeated& to, Convert convert) {
    // The check comes before Add, because Add alone already appends a blank message. Positions
    // move up past a gap: from {a, null, b} the message gets two elements, with b at index 1.
    for (const Ptr<Record>& record : records)
        if (record) convert(*record, *to.Add());
}

}  // namespace

// ---- heroes and items ----

Ptr<ActorSchema> ConvertTo(const Pb::ActorSchema& message) {
    const auto actor = std::make_shared<ActorSchema>();
    actor->_id = message._id();
    actor->teamId = message.teamid();
    actor->race = message.race();
    actor->costume = message.costume();
    actor->grade = message.grade();
    actor->level = message.level();
    actor->exp = message.exp();
    actor->encLevel = message.enclevel();
    actor->awkLevel = message.awklevel();
    // The values go in by position, level before sid here but sid before type in the next list, so
    // a change in a struct's field order has to be followed here.
    for (const auto& skill : message.skills())
        actor->skills.push_back(std::make_shared<SkillSchema>(SkillSchema{skill.level(), skill.sid()}));
    for (const auto& skill : message.awkskills())
        actor->awkSkills.push_back(std::make_shared<AwkSkillSchema>(AwkSkillSchema{skill.sid(), skill.type()}));
    for (const auto& attr : message.attrs())
        actor->attrs.push_back(std::make_shared<ActorAttrSchema>(ActorAttrSchema{attr.type(), attr.level()}));
    for (const auto& food : message.foodabils())
        actor->foodAbils.push_back(std::make_shared<FoodAbilitySchema>(FoodAbilitySchema{food.abiltype(), food.amount()}));
    for (const auto& item : ConvertTo(message.items())) {  // all that is sent with him he wears, even if nobody says where
        // Items that went in during earlier rounds count as well, so of two for the same slot the
        // first in the message is worn and the second is left out of the record. The order of the
        // message's items therefore matters.
        if (actor->GetEquipItemSchemaAtSlot(ItemSchemaUtil::GetEquippedSlotType(*item, 0, false), 0)) continue;
        // ConvertTo for items leaves actorId alone, so it is filled from the hero here, which
        // works because his _id was read first.
        item->actorId = actor->_id;
        actor->GetPresetEquips(0)->push_back(item);
    }
    return actor;
}

// Plain fields are overwritten but lists are appended to, here and in the other writers that have
// lists. Hand over a fresh message: one that already holds three skills would have six after a
// hero with three more.
void ConvertToPb(const ActorSchema& actor, Pb::ActorSchema& message) {
    message.set__id(actor._id);
    message.set_teamid(actor.teamId);
    message.set_race(actor.race);
    message.set_costume(actor.costume);
    message.set_grade(actor.grade);
    message.set_level(actor.level);
    message.set_exp(actor.exp);
    message.set_enclevel(actor.encLevel);
    message.set_awklevel(actor.awkLevel);
    AddAll(actor.skills, *message.mutable_skills(), [](const SkillSchema& skill, Pb::SkillSchema& to) {
        to.set_sid(skill.sid);
        to.set_level(skill.level);
    });
    AddAll(actor.awkSkills, *message.mutable_awkskills(), [](const AwkSkillSchema& skill, Pb::AwkSkillSchema& to) {
        to.set_sid(skill.sid);
        to.set_type(skill.type);
    });
    AddAll(actor.attrs, *message.mutable_attrs(), [](const ActorAttrSchema& attr, Pb::ActorAttrSchema& to) {
        to.set_type(attr.type);
        to.set_level(attr.level);
    });
    AddAll(actor.foodAbils, *message.mutable_foodabils(), [](const FoodAbilitySchema& food, Pb::FoodAbilitySchema& to) {
        to.set_abiltype(food.abilType);
        to.set_amount(food.amount);
    });
    // ConvertToPb is overloaded, so its bare name can't be passed to a template; the lambda picks
    // the version for items. actorId isn't written, and the reader restores it from the hero
    // around the items.
    AddAll(actor.GetPresetEquips(0), *message.mutable_items(), [](const ItemSchema& item, Pb::ItemSchema& to) { ConvertToPb(item, to); });
}

Ptr<ItemSchema> ConvertTo(const Pb::ItemSchema& message) {
    const auto item = std::make_shared<ItemSchema>();
    item->_id = message._id();
    item->type = message.type();
    item->heroes = Copied<int32_t>(message.heroes());
    item->heroBonus = message.herobonus();
    item->setBonus = message.setbonus();
    item->grade = message.grade();
    item->rarity = message.rarity();
    item->level = message.level();
    item->awkLevel = message.awklevel();
    item->count = message.count();
    for (const auto& slot : message.slots())
        item->slots.push_back(std::make_shared<ItemSlotSchema>(ItemSlotSchema{slot.preset(), slot.slot()}));
    item->ops = Copied<int32_t>(message.ops());
    item->sks = Copied<int32_t>(message.sks());
    return item;
}

void ConvertToPb(const ItemSchema& item, Pb::ItemSchema& message) {
    message.set__id(item._id);
    message.set_type(item.type);
    message.mutable_heroes()->Add(item.heroes.begin(), item.heroes.end());
    message.set_herobonus(item.heroBonus);
    message.set_setbonus(item.setBonus);
    message.set_grade(item.grade);
    message.set_rarity(item.rarity);
    message.set_level(item.level);
    message.set_awklevel(item.awkLevel);
    message.set_count(item.count);
    AddAll(item.slots, *message.mutable_slots(), [](const ItemSlotSchema& slot, Pb::ItemSchema::ItemSlotSchema& to) {
        to.set_preset(slot.preset);
        to.set_slot(slot.slot);
    });
    message.mutable_ops()->Add(item.ops.begin(), item.ops.end());
    message.mutable_sks()->Add(item.sks.begin(), item.sks.end());
}

// ---- rooms ----

Ptr<Arena_GameToken> ConvertTo(const Pb::GameToken& message) {
    const auto token = std::make_shared<Arena_GameToken>();
    token->type = message.type();
    token->teamFlag = message.teamflag();
    token->gameId = message.gameid();
    token->teamId = message.teamid();
    token->ip = message.ip();
    token->port = message.port();
    token->randBoss = message.randboss();
    return token;
}
void ConvertToPb(const Arena_GameToken& token, Pb::GameToken& message) {
    message.set_type(token.type);
    message.set_teamflag(token.teamFlag);
    message.set_gameid(token.gameId);
    message.set_teamid(token.teamId);
    message.set_ip(token.ip);
    message.set_port(token.port);
    message.set_randboss(token.randBoss);
}

// Clients learn less of a room than its message says: not its creator's level and house, nor the server's own id.
Ptr<Arena_GameInfo> ConvertTo(const Pb::GameInfo& message) {
    const auto game = std::make_shared<Arena_GameInfo>();
    game->id = message.id();
    game->creatorId = message.creatorid();
    game->creatorName = message.creatorname();
    game->creatorRaceType = message.creatorracetype();
    game->type = message.type();
    game->state = message.state();
    game->entries = ConvertTo(message.entries());
    game->lobbyServerName = message.lobbyservername();
    game->plazaId = message.plazaid();
    game->arenaServerIp = message.arenaserverip();
    game->arenaServerPort = message.arenaserverport();
    game->createdTime = message.createdtime();
    game->startTime = message.starttime();
    game->endTime = message.endtime();
    game->master = message.master();
    game->isCustom = message.iscustom();
    game->isPrivate = message.isprivate();
    game->reqBattlePower = message.reqbattlepower();
    game->bossKillTime = message.bosskilltime();
    game->randSeed = message.randseed();
    game->randBoss = message.randboss();
    game->sourceId = message.sourceid();
    return game;
}
// Writes five fields that ConvertTo for rooms doesn't read: creatorLevel, creatorGuildId,
// creatorGuildName, creatorGuildMark and arenaServerGuid. A room that was read from a message and
// is written again therefore goes out with those at the record's defaults, unless somebody has
// filled them in between.
void ConvertToPb(const Arena_GameInfo& game, Pb::GameInfo& message) {
    message.set_id(game.id);
    message.set_creatorid(game.creatorId);
    message.set_creatorname(game.creatorName);
    message.set_creatorlevel(game.creatorLevel);
    message.set_creatorracetype(game.creatorRaceType);
    message.set_creatorguildid(game.creatorGuildId);
    message.set_creatorguildname(game.creatorGuildName);
    message.set_creatorguildmark(game.creatorGuildMark);
    message.set_type(game.type);
    message.set_state(game.state);
    AddAll(game.entries, *message.mutable_entries(),
           [](const Arena_GameEntryInfo& entry, Pb::GameEntryInfo& to) { ConvertToPb(entry, to); });
    message.set_lobbyservername(game.lobbyServerName);
    message.set_plazaid(game.plazaId);
    message.set_arenaserverguid(game.arenaServerGuid);
    message.set_arenaserverip(game.arenaServerIp);
    message.set_arenaserverport(game.arenaServerPort);
    message.set_createdtime(game.createdTime);
    message.set_starttime(game.startTime);
    message.set_endtime(game.endTime);
    message.set_master(game.master);
    message.set_iscustom(game.isCustom);
    message.set_isprivate(game.isPrivate);
    message.set_reqbattlepower(game.reqBattlePower);
    message.set_bosskilltime(game.bossKillTime);
    message.set_randseed(game.randSeed);
    message.set_randboss(game.randBoss);
    message.set_sourceid(game.sourceId);
}

Ptr<Arena_GameEntryInfo> ConvertTo(const Pb::GameEntryInfo& message) {
    const auto entry = std::make_shared<Arena_GameEntryInfo>();
    entry->id = message.id();
    entry->isBot = message.isbot();
    entry->teamName = message.teamname();
    entry->teamFlag = message.teamflag();
    entry->isReady = message.isready();
    entry->isConnecting = message.isconnecting();
    entry->isEntered = message.isentered();
    entry->isRetired = message.isretired();
    entry->tier = message.tier();
    entry->loadingProgress = message.loadingprogress();
    entry->mmr = message.mmr();
    entry->guildId = message.guildid();
    entry->guildName = message.guildname();
    entry->guildMark = message.guildmark();
    entry->isHelper = message.ishelper();
    // Protobuf hands out a default message for a field that wasn't sent. Without the check an
    // entry with no hero would get a blank one; with it actorInfo stays null and can be tested.
    if (message.has_actorinfo()) entry->actorInfo = ConvertTo(message.actorinfo());
    entry->subActorInfos = ConvertTo(message.subactorinfos());
    return entry;
}
void ConvertToPb(const Arena_GameEntryInfo& entry, Pb::GameEntryInfo& message) {
    message.set_id(entry.id);
    message.set_isbot(entry.isBot);
    message.set_teamname(entry.teamName);
    message.set_teamflag(entry.teamFlag);
    message.set_isready(entry.isReady);
    message.set_isconnecting(entry.isConnecting);
    message.set_isentered(entry.isEntered);
    message.set_isretired(entry.isRetired);
    message.set_tier(entry.tier);
    message.set_loadingprogress(entry.loadingProgress);
    message.set_mmr(entry.mmr);
    message.set_guildid(entry.guildId);
    message.set_guildname(entry.guildName);
    message.set_guildmark(entry.guildMark);
    message.set_ishelper(entry.isHelper);
    // mutable_actorinfo marks the field as sent as soon as it is called, even if nothing is
    // written. Calling it for null would make the reader build a hero out of defaults.
    if (entry.actorInfo) ConvertToPb(*entry.actorInfo, *message.mutable_actorinfo());
    AddAll(entry.subActorInfos, *message.mutable_subactorinfos(),
           [](const ActorSchema& actor, Pb::ActorSchema& to) { ConvertToPb(actor, to); });
}

// The braces follow the order in which Arena_MatchingInfo declares its fields: id, type,
// expireTime, entries. The result is a value, not a Ptr, so there is no null to stand for a
// missing match.
Arena_MatchingInfo ConvertTo(const Pb::MatchingInfo& message) {
    return {message.id(), message.type(), message.expiretime(), ConvertTo(message.entries())};
}

// ---- events ----

List<Ptr<EventInfoSchema>> ConvertTo(const Pb::EventInfoList& message) { return ConvertTo(message.ctx()); }
Ptr<EventInfoSchema> ConvertTo(const Pb::EventInfo& message) {
    const auto event = std::make_shared<EventInfoSchema>();
    event->type = message.type();
    event->subType = message.subtype();
    event->startDate = message.startdate();
    event->endDate = message.enddate();
    event->repeatType = message.repeattype();
    for (const auto& range : message.timeranges())
        event->timeRanges.push_back(std::make_shared<PlanTimeRangeSchema>(PlanTimeRangeSchema{range.start(), range.end()}));
    return event;
}
PlanSchema ConvertToPlan(const EventInfoSchema& event) {
    PlanSchema plan;
    ConvertToPlanNonAlloc(event, plan);
    return plan;
}
// Overwrites four fields and leaves the rest of the plan as it was. A plan used for several events
// therefore mustn't hold anything else that belongs to one of them. The event's type and subType
// aren't carried over.
void ConvertToPlanNonAlloc(const EventInfoSchema& event, PlanSchema& plan) {
    plan.startDate = event.startDate;
    plan.endDate = event.endDate;
    plan.repeatType = event.repeatType;
    // assign replaces what was there: a plan with three ranges that now takes an event with one
    // ends up with one. Just the pointers are copied, so a range changed through the plan changes
    // in the event too.
    plan.timeRanges.assign(event.timeRanges.begin(), event.timeRanges.end());  // into the room that it has
}

// ---- what a kill brings, and who comes where ----

Ptr<KillRewardData> ConvertTo(const Pb::KillRewardData& message) {
    const auto reward = std::make_shared<KillRewardData>();
    // The last value isn't taken from the message; it starts at 0 for each buff received. The four
    // before it are the ones that ConvertToPb sends, so a fifth value set on the sending side
    // doesn't arrive.
    for (const auto& buff : message.buffs())
        reward->buffs.push_back(
            std::make_shared<KillBuffData>(KillBuffData{buff.applytarget(), buff.type(), buff.val(), buff.keeptime(), 0}));
    for (const auto& potion : message.potions())
        reward->potions.push_back(std::make_shared<PotionRewardData>(PotionRewardData{potion.type(), potion.val()}));
    for (const auto& score : message.scores())
        reward->scores.push_back(std::make_shared<ScoreRewardData>(ScoreRewardData{score.type(), score.val()}));
    return reward;
}
void ConvertToPb(const KillRewardData& reward, Pb::KillRewardData& message) {
    AddAll(reward.buffs, *message.mutable_buffs(), [](const KillBuffData& buff, Pb::KillBuffData& to) {
        to.set_applytarget(buff.applyTarget);
        to.set_type(buff.type);
        to.set_val(buff.val);
        to.set_keeptime(buff.keepTime);
    });
    AddAll(reward.potions, *message.mutable_potions(), [](const PotionRewardData& potion, Pb::PotionRewardData& to) {
        to.set_type(potion.type);
        to.set_val(potion.val);
    });
    AddAll(reward.scores, *message.mutable_scores(), [](const ScoreRewardData& score, Pb::ScoreRewardData& to) {
        to.set_type(score.type);
        to.set_val(score.val);
    });
}

// Joins two records into one message: the point gives place, team, tactics and rewards, the unit
// gives race, costume, level and buffOps. Fields not set here, such as the schema's _id, keep what
// the message held, so begin with a fresh one.
void ConvertToActorInfo(const SpawnPointData& point, const SpawnUnitData& unit, Pb::ActorInfo& message) {
    // The record holds the spawn type as a plain number, so it is cast to the enum for the lookup,
    // and the net type back to a number for the message.
    message.set_type(int32_t(ArenaExtensions::ToNetActorType(SpawnType(point.spawnType))));
    message.set_teamflag(point.teamFlag);
    Pb::ActorSchema& schema = *message.mutable_schema();
    schema.set_race(unit.raceType);
    // The grade comes from neither record: whoever is built here has 1.
    schema.set_grade(1);
    // level is a pointer that may be null, and a unit without one goes out at level 0.
    schema.set_level(unit.level ? unit.level->x : 0);
    schema.set_costume(unit.costumeType);
    message.set_aitargettactics(point.aiTargetTactics);
    message.set_aiaggressiontactics(point.aiAggressionTactics);
    message.set_keeprange(point.keepRange);
    message.set_x(point.x);
    message.set_z(point.z);
    message.set_spawnpointid(point.guid);
    message.set_angle(point.startAngle);
    // The sense turns round: the point says what is switched off, the message what is switched on,
    // so disableAI false becomes enableai true.
    message.set_enableai(!point.disableAI);
    AddAll(point.rewards, *message.mutable_rewards(),
           [](const KillRewardData& reward, Pb::KillRewardData& to) { ConvertToPb(reward, to); });
    // Skills come from the point but buff ops from the unit: two points with the same unit can
    // differ in these skills, not in these ops.
    message.mutable_extraskills()->Add(point.extraSkillList.begin(), point.extraSkillList.end());
    message.mutable_extrabuffops()->Add(unit.buffOps.begin(), unit.buffOps.end());
    AddAll(point.buffs, *message.mutable_buffs(), [](const SpawnBuffData& buff, Pb::ActorBuffInfo& to) {
        to.set_type(buff.type);
        to.set_val(buff.val);
    });
}

}  // namespace game::ArenaProtocolConverter
