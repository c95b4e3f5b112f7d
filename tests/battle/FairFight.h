#pragma once

#include <cstdint>
#include <string>

namespace game {

struct StageData;
struct TeamSchema;

/// What a measurement of battles needs to be like a player's: who goes, how strong they should be, and where.
struct FairFight {
    /// As strong as players are told to be.
    static int32_t AdvisedPower(const StageData& stage);
    /// Of the places for battles. They differ little; what matters is that one has a layout for the mode.
    static const char* GroundFor(const StageData& stage);
    /// Whoever has walked the road for some evenings comes instead of a new player's heroes: of those whom COMPANIES=FOLDER keeps
    /// (LiveFirstDays) the one whose power is nearest. False: nobody is kept.
    static bool BringCompany(int32_t power);
    static bool BringCompany(const std::string& file);
    /// A stored thing tells only whose it is: everybody puts on what he wears.
    static void Dress(const TeamSchema& company);
};

}  // namespace game
