#pragma once

#include "data/ArenaGameRecords.h"

// Protobuf's classes stay out of headers: they cost more than all of ours.
namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Arena::Protocol {
class ActorInfo;
class ActorSchema;
class EventInfo;
class EventInfoList;
class GameEntryInfo;
class GameInfo;
class GameToken;
class GlobalBuffInfo;
class ItemSchema;
class KillRewardData;
class MatchingInfo;
}  // namespace Arena::Protocol

namespace game {

struct ActorSchema;
struct EventInfoSchema;
struct ItemSchema;
struct KillRewardData;
struct PlanSchema;
struct SpawnPointData;
struct SpawnUnitData;

struct Arena_MatchingInfo {
    String id;
    int32_t type = 0;
    int64_t expireTime = 0;
    List<Ptr<Arena_GameEntryInfo>> entries = Empty;
};

/// Between the messages of live servers and the game's own records. Nothing of the one is part of the other afterwards.
///
/// Records know null from empty text, messages don't. What a message has and the record lacks is dropped, and the other way round.
namespace ArenaProtocolConverter {

namespace Pb = ::Arena::Protocol;

// ---- what has arrived ----

/// Wears the items that find their place free, in preset 0.
Ptr<ActorSchema> ConvertTo(const Pb::ActorSchema& message);
Ptr<ItemSchema> ConvertTo(const Pb::ItemSchema& message);
Ptr<Arena_GameToken> ConvertTo(const Pb::GameToken& message);
Ptr<Arena_GameInfo> ConvertTo(const Pb::GameInfo& message);
Ptr<Arena_GameEntryInfo> ConvertTo(const Pb::GameEntryInfo& message);
Arena_MatchingInfo ConvertTo(const Pb::MatchingInfo& message);
List<Ptr<EventInfoSchema>> ConvertTo(const Pb::EventInfoList& message);
Ptr<EventInfoSchema> ConvertTo(const Pb::EventInfo& message);
Ptr<KillRewardData> ConvertTo(const Pb::KillRewardData& message);
template <class Message>
auto ConvertTo(const google::protobuf::RepeatedPtrField<Message>& messages) {
    List<decltype(ConvertTo(*messages.begin()))> records = Empty;
    for (const Message& message : messages) records.push_back(ConvertTo(message));
    return records;
}

// ---- what goes out ----

/// With the equipment of preset 0.
void ConvertToPb(const ActorSchema& actor, Pb::ActorSchema& message);
void ConvertToPb(const ItemSchema& item, Pb::ItemSchema& message);
void ConvertToPb(const Arena_GameInfo& gameInfo, Pb::GameInfo& message);
void ConvertToPb(const Arena_GameEntryInfo& entry, Pb::GameEntryInfo& message);
void ConvertToPb(const Arena_GameToken& token, Pb::GameToken& message);
void ConvertToPb(const KillRewardData& reward, Pb::KillRewardData& message);

/// Somebody who comes at a spawn point, before a server has given him health and an id.
void ConvertToActorInfo(const SpawnPointData& point, const SpawnUnitData& unit, Pb::ActorInfo& message);

// ---- events ----

/// The plan shares the event's times.
PlanSchema ConvertToPlan(const EventInfoSchema& event);
/// The same into a plan that is kept and used again and again.
void ConvertToPlanNonAlloc(const EventInfoSchema& event, PlanSchema& plan);

}  // namespace ArenaProtocolConverter
}  // namespace game
