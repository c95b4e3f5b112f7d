#pragma once

#include "screens/parts/flow/RequestSequence.h"

namespace game {

struct ActorSchema;

// What a player decides about his company. The callback hears whether it was done; what stays as it is sends nothing and isn't.

using TeamCallback = RequestSequence::ResultCallback;

/// Free the first time. The server gives a number that tells equal names apart.
class ChangeTeamNameSequence : public RequestSequence {
public:
    enum class InvalidReasonType : int32_t { Ok, Empty, Length, InvalidChar, AlreadyUsed, ServerError };

    static void Run(const String& name, TeamCallback callback);
    explicit ChangeTeamNameSequence(const String& text) : name(text) {}

    static InvalidReasonType InvalidNameReason(const String& name);
    static String Words(InvalidReasonType reason);
    /// Where the player's region lies, names are shorter or longer.
    static Tuple2 LengthRange();

protected:
    void PreCheck(ResultCallback report) override;
    void PostCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    String name;
};

struct ChangeTeamCountrySequence {
    static void Run(const String& country, TeamCallback callback);
};
struct ChangeTeamRepActorSequence {
    static void Run(const String& actorId, TeamCallback callback);
};
/// The null id: no pet.
struct ChangeTeamRepPetSequence {
    static void Run(const String& itemId, TeamCallback callback);
};
struct ChangeTeamHideActorRankDetailSequence {
    static void Run(bool hide, TeamCallback callback);
};

// ---- the companion's ----

struct ChangeRozoCostumeSequence {
    static void Run(int32_t costumeType, TeamCallback callback);
};
struct ChangeRozoPetSequence {
    static void Run(int32_t raceType, int32_t costumeType, TeamCallback callback);
};

}  // namespace game
