/*
 * Ties each kind of company money to the TeamSchema field that holds its amount, so that code can
 * treat them alike through one table and one lookup by type.
 */
#pragma once

#include "data/TeamRecords.h"

namespace game {

/// Each money of a company, and where it lies.
struct Purse {
    GameResourceType type;
    // A pointer to a member, not to a value: it needs a team to give an amount, as in
    // team.*purse.amount, and it fits int32_t fields only.
    int32_t TeamSchema::* amount;
};
/// In the order in which players hear what is lacking.
constexpr Purse Purses[] = {
    {GameResourceType::Energy, &TeamSchema::energy},
    {GameResourceType::Gold, &TeamSchema::gold},
    {GameResourceType::Crystal, &TeamSchema::crystal},
    {GameResourceType::Mileage, &TeamSchema::mileage},
    {GameResourceType::Honor, &TeamSchema::honor},
    {GameResourceType::GuildCoin, &TeamSchema::guildCoin},
    {GameResourceType::BossCoin, &TeamSchema::bossCoin},
    {GameResourceType::RaidCoin, &TeamSchema::raidCoin},
    {GameResourceType::CostumeCoin, &TeamSchema::costumeCoin},
    {GameResourceType::GloryCoin, &TeamSchema::gloryCoin},
    {GameResourceType::GotchaCoin, &TeamSchema::gotchaCoin},
    {GameResourceType::PetCoin, &TeamSchema::petCoin},
    {GameResourceType::ChessFreeCoin, &TeamSchema::chessFreeCoin},
    {GameResourceType::ChessPaidCoin, &TeamSchema::chessPaidCoin},
    {GameResourceType::ChessToken, &TeamSchema::chessToken},
};
// Null for a resource type that has no row in Purses, so callers check before use. A new money is
// found only once it has its row there.
constexpr const Purse* FindPurse(GameResourceType type) {
    for (const Purse& purse : Purses)
        if (purse.type == type) return &purse;
    return nullptr;
}

}  // namespace game
