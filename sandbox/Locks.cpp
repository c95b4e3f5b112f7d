/*
 * Stops requests for content that a team hasn't unlocked. Locks::Demand looks the path up in
 * Doors, settles which content it belongs to and asks UnlockManager; if that is still shut, it
 * throws a Refusal, otherwise it just returns. A path without a row always passes, so a new
 * request that is to be guarded needs one here.
 */
#include "sandbox/Locks.h"

#include <algorithm>
#include <iterator>

#include "account/progress/UnlockManager.h"
#include "data/AchievementRecords.h"
#include "data/PvpRecords.h"
#include "sandbox/Sandbox.h"
#include "server/requests/AdventureRequests.h"
#include "server/requests/ChessRequests.h"
#include "server/requests/DuelRequests.h"
#include "server/requests/FlagPvpRequests.h"
#include "server/requests/ManorRequests.h"
#include "server/requests/RaidRequests.h"
#include "server/requests/SurvivalPvpRequests.h"

namespace game {
namespace {

using namespace GameRequest;

/// Whatever brings a company in, or costs and pays it something. Who only looks harms nobody.
const struct {
    const char* path;
    // Not final for FlagPvpNormal: Demand may ask for FlagPvpGrand instead.
    UnlockId content;
} Doors[] = {
    {AssignFlagPvpTier::Path, UnlockId::FlagPvpNormal},
    {FindFlagPvpOpponents::Path, UnlockId::FlagPvpNormal},
    {StartFlagPvpBattle::Path, UnlockId::FlagPvpNormal},
    {EnterFlagPvp::Path, UnlockId::FlagPvpNormal},
    {AssignSurvivalPvpTier::Path, UnlockId::SurvivalPvp},
    {StartSurvivalPvpBattle::Path, UnlockId::SurvivalPvp},
    {SaveManorLayout::Path, UnlockId::ManorDefense},
    {BuyMercenary::Path, UnlockId::ManorDefense},
    {StartManorDefenseBattle::Path, UnlockId::ManorDefense},
    {StartExpedition::Path, UnlockId::Expedition},
    {PrepareChessBattle::Path, UnlockId::Chess},
    {RegisterDominionLeague::Path, UnlockId::Dominion},
    {SearchRaidCard::Path, UnlockId::Raid},
    {SweepRaid::Path, UnlockId::Raid},
};

}  // namespace

void Locks::Demand(const TeamSchema& team, std::string_view path, const engine::Json& sent) {
    const auto door = std::ranges::find(Doors, path, [](const auto& one) { return std::string_view(one.path); });
    if (door == std::end(Doors)) return;
    // Both kinds of flag PvP use the same paths, so only the request's `type` tells them apart. It
    // is read for those rows alone.
    const bool isGrand = door->content == UnlockId::FlagPvpNormal && sent["type"].Int() == int32_t(FlagPvpType::Grand);
    if (!UnlockManager::IsUnlock(team, isGrand ? UnlockId::FlagPvpGrand : door->content)) throw Refusal("ContentsLocked");
}

}  // namespace game
