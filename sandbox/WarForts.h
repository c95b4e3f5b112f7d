#pragma once

#include "data/GuildWarRecords.h"

namespace game {

class Caller;
struct ItemSchema;

/// What a company does in the war of the houses, as the servers keep it wherever it lives.
struct WarCompany {
    Ptr<GuildWarFortressSchema> today, tomorrow;  // what attackers meet, and what its player works on
    Ptr<GuildWarEntryStateSchema> entry;          // what it has attacked since `entry->resetTime`
    Ptr<GuildWarEntryStateSchema> yesterday;      // an attack may end after midnight
    static const RecordType Type;
};

/// Their forts. Whoever has no player holds one all the same, with three heroes a room.
class WarForts {
public:
    explicit WarForts(const Caller& caller) : caller(caller) {}

    /// As of today: tomorrow's fort begins as today's.
    WarCompany Of(const String& teamId) const;
    void Save(const WarCompany& company) const;
    /// Its attacks, with none on any house when it has just begun today.
    static GuildWarEntryStateGuildSchema& Against(GuildWarEntryStateSchema& entry, const String& guildId);

    /// What a client needs of whoever holds a fort: his card, the heroes who stand there, and what they wear.
    template <class Answer>
    void Tell(const GuildWarFortressSchema& fortress, Answer& answer) const {
        Tell(fortress, answer.team, answer.actors, answer.items);
    }

private:
    /// How strong those are who stand there, as they are now: by it houses choose who defends them.
    void Reckon(GuildWarFortressSchema& fortress) const;
    void Tell(const GuildWarFortressSchema& fortress, Ptr<TeamSchema>& team, List<Ptr<ActorSchema>>& actors,
              List<Ptr<ItemSchema>>& items) const;
    const Caller& caller;
};

}  // namespace game
