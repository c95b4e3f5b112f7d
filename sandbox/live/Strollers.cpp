#include "sandbox/live/Strollers.h"

#include <algorithm>
#include <cmath>

#include "arena/net/Messages.h"
#include "arena/server/Actor.h"
#include "arena/server/World.h"
#include "data/AchievementRecords.h"
#include "data/HeroRecords.h"
#include "data/MedalUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"

namespace game {
namespace {

using namespace Arena;
using Virtual::Actor;
using Virtual::World;

using Place = Strollers::Place;
/// At the fires, the table, the boards. Nobody waits at the gate: he would stand between the picture and whoever has just come in.
constexpr Place CommonYard[] = {{-6, -3.2f, 2.6f, true}, {6.4f, 4.6f, 2.8f, true}, {5.6f, -4.6f, 2.2f},
                                {-2, -8.8f, 1},          {2.4f, -9.4f, 1},         {0, 0, 3.4f},
                                {-9.2f, 0.5f, 1.2f},     {9.2f, -0.5f, 1.2f}};
/// A house's yard has its ornaments around, and the board behind: what is free in all of them is the middle.
constexpr Place House[] = {{0, 0, 2}, {-3.4f, 1.2f, 1}, {3.4f, 1.2f, 1}, {0, -2.8f, 1.2f}};
/// But in the largest yard of the desert, where there is water.
constexpr int32_t Oasis = 103;
constexpr Place AroundWater[] = {{-4.2f, -2, 1.2f}, {4.2f, -2, 1.2f}, {-3.4f, 1.2f, 1}, {3.4f, 1.2f, 1}, {0, -6.6f, 1}};

constexpr int32_t Sides = 6;  // of a place, on which people stop
Vec2 SpotAt(const Place& place, int32_t side) {
    const float angle = float(side) * 6.2831853f / Sides;
    return {place.x + std::cos(angle) * place.around, place.z + std::sin(angle) * place.around};
}

}  // namespace

const std::span<const Place> Strollers::InCommonYard = CommonYard, Strollers::InHouse = House;

void Strollers::ComeTo(int32_t square) { places = square == Oasis ? std::span<const Place>(AroundWater) : InHouse; }

void Strollers::Step(int64_t now) {
    const int64_t present = now / PlanSchemaUtil::OneHour;
    if (std::exchange(hour, present) != present) Change(now);
    for (Stroller& stroller : all)
        if (now >= stroller.next) GoOn(stroller, now);
}

void Strollers::Change(int64_t now) {
    const List<String> next = expected(now);
    std::erase_if(all, [&](const Stroller& stroller) {
        if (next.Contains(stroller.teamId)) return false;
        if (Actor* actor = world.FindActor(stroller.actor)) world.RemoveActor(*actor, true);
        return true;
    });
    for (const String& teamId : next)
        if (std::ranges::find(all, teamId, &Stroller::teamId) == all.end()) Add(teamId);
}

void Strollers::Add(const String& teamId) {
    const Ptr<TeamSchema> company = Neighbours::Find(teamId);
    const Ptr<ActorSchema> hero = company ? Neighbours::Representative(*company) : nullptr;
    if (!hero) return;
    Stroller stroller{teamId};
    Virtual::ActorTraits traits;
    traits.teamFlag = int32_t(TeamFlagType::Red);
    traits.name = company->name;
    traits.guildName = houseName;
    traits.enableAI = false;
    FindRoom(stroller, lastNumber++ % int32_t(places.size()));
    const Place& place = places[size_t(stroller.place)];
    traits.startPos = stroller.spot;
    traits.angle = std::atan2(place.x - traits.startPos.x, place.z - traits.startPos.y) * 57.29578f;
    const Ptr<ActorSchema> schema = Neighbours::Card(*hero);
    schema->teamId = teamId;
    stroller.actor = world.AddActor(std::make_shared<Actor>(world, std::move(traits), schema), true).Id();
    stroller.next = world.Now() + world.Luck().Next(2000, 30000);
    all.push_back(std::move(stroller));
}

float Strollers::RoomAt(const Arena::Virtual::World& world, Vec2 spot, int32_t but) {
    constexpr float Depth = 0.6f;  // who stands right behind somebody is hidden by him
    float room = 1e9f;
    for (const auto& actor : world.Actors())
        if (actor->Id() != but) room = std::min(room, std::hypot(actor->Pos().x - spot.x, (actor->Pos().y - spot.y) * Depth));
    return room;
}

/// Whoever stands between the picture and a guest is cut by its lower edge, and hides what the guest has come to see.
static bool IsBeforeGuest(const World& world, Vec2 spot) {
    constexpr float Aside = 4.5f, Behind = 0.8f;
    return std::ranges::any_of(world.Actors(), [&](const auto& actor) {
        const Vec2 way = {spot.x - actor->Pos().x, spot.y - actor->Pos().y};
        return way.y > Behind && std::abs(way.x) < Aside &&
               std::ranges::any_of(world.Networks(), [&](const auto* guest) { return guest->teamId == actor->TeamId(); });
    });
}

void Strollers::FindRoom(Stroller& stroller, int32_t from) const {
    const int32_t count = int32_t(places.size()), first = world.Luck().Next(0, Sides - 1);
    float most = -1;
    for (int32_t i = 0; i < count * Sides && most < Room; ++i) {
        const int32_t place = (from + i / Sides) % count;
        const Vec2 spot = SpotAt(places[size_t(place)], first + i);
        const float room = IsBeforeGuest(world, spot) ? 0 : RoomAt(world, spot, stroller.actor);
        if (room <= most) continue;
        most = room;
        stroller.place = place;
        stroller.spot = spot;
    }
}

/// To another place. At a fire some show what they have won.
void Strollers::GoOn(Stroller& stroller, int64_t now) {
    constexpr float Pace = 1.6f;  // units a second
    Actor* actor = world.FindActor(stroller.actor);
    if (!actor) return;
    MersenneTwister& luck = world.Luck();
    const int32_t to = luck.Next(0, int32_t(places.size()) - 2);
    FindRoom(stroller, to + (to >= stroller.place));
    const Place& place = places[size_t(stroller.place)];
    const Vec2 from = actor->Pos(), there = stroller.spot;
    const int32_t walk = int32_t(std::hypot(there.x - from.x, there.y - from.y) / Pace * 1000);

    Protocol::MoveNotifyMsg move;
    move.set_id(actor->Id());
    move.set_timestamp(now + walk / 2);  // whoever has time to spare walks slowly
    move.set_cx(from.x);
    move.set_cz(from.y);
    move.set_x(there.x);
    move.set_z(there.y);
    move.set_overridemovespeed(-1);
    world.Broadcast(ArenaPacketId::NET_ACTOR_MOVE_NOTIFY, move);
    actor->SetPos(there);
    stroller.next = now + walk + luck.Next(8000, 40000);

    if (!place.isFire || luck.Next(0, 2) != 0) return;
    world.After(float(walk) / 1000 + 1, [&world = world, id = actor->Id(), grade = luck.Next(1, 4)] {
        const Actor* shown = world.FindActor(id);
        if (!shown) return;
        Protocol::ShowMedalNotifyMsg medal;
        medal.set_id(id);
        medal.set_type(MedalUtil::Make(int32_t(MedalCategoryType::ActorRank), shown->RaceType(), grade));
        world.Broadcast(ArenaPacketId::NET_ACTOR_SHOW_MEDAL_NOTIFY, medal);
    });
}

}  // namespace game
