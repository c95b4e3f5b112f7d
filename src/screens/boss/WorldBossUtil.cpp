/*
 * Works out which degree of a great boss suits the player's heroes, and checks what must hold
 * before a battle. PowerAlone feeds both choices of degree, and DaringDegree also reads the
 * strengths that Remember has stored in TeamSaveData. RequestEnterWorldBoss updates the team's
 * entry, which PreCheckStartWorldBoss reads later. Both checks for room start from NoRoomFor: one
 * looks at purses and answers at once, the other may wait for the player.
 */
#include "screens/boss/WorldBossUtil.h"

#include <algorithm>

#include "account/modes/WorldBossRules.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/TeamRecords.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/hero/HeroPower.h"
#include "server/AskServer.h"
#include "server/requests/WorldBossRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {

int32_t WorldBossUtil::PowerAlone(const WorldBossData& season) {
    // With 4 companies and a maxSubActorNum of 1 this takes the best 4 * 2 = 8 heroes.
    return HeroPower::OfBest(size_t(season.maxEntryNum * (season.maxSubActorNum + 1)), int32_t(EquipPresetIdx::Raid));
}
static int32_t DegreeFor(const WorldBossData& season, float power) {
    // The recommendation is looked up by the power of one company: 8000 for 4 companies asks for
    // 2000. The max keeps a season with no companies from dividing by zero.
    return WorldBossRules::FindRecommendDegree(season, int32_t(power) / std::max(1, season.maxEntryNum));
}
int32_t WorldBossUtil::FittingDegree(const WorldBossData& season) { return DegreeFor(season, float(PowerAlone(season))); }
int32_t WorldBossUtil::DaringDegree(const WorldBossData& season) {
    constexpr float Dares = 0.9f, Stronger = 1.03f;
    const auto power = float(PowerAlone(season));
    const TeamSaveData& last = *Session::Instance().TeamSaveData();
    const auto isTooSoon = [&](int32_t degree) {
        const int32_t game = GameType::Make(GameCategoryType::WorldBoss, season.season, degree);
        // Having lost with 8800, he needs 1.03 * 8800 = 9064, so 9000 is too soon. A stored 0
        // holds nobody back.
        return power < Stronger * float(last.GetPowerBeatenByWorldBoss(game));
    };
    // Dividing by 0.9 looks up a power above his own, 9000 counting as about 10000. The loop then
    // steps down past each degree still too soon, and stops at 1 without testing it.
    int32_t degree = DegreeFor(season, power / Dares);
    while (degree > 1 && isTooSoon(degree)) --degree;
    return degree;
}
void WorldBossUtil::Remember(int32_t gameType, int32_t lostBy) {
    Session::Instance().TeamSaveData()->SetPowerBeatenByWorldBoss(gameType, lostBy);
}

void WorldBossUtil::RequestEnterWorldBoss(Func<void(const Ptr<WorldBossSchema>&)> success, Func<void()> fail) {
    const WorldBossData* season = ArenaRows().GetLastWorldBossData(Now());
    const auto advice = season ? WorldBossRules::Recommend(*season, Team().actors) : WorldBossRules::Recommendation();
    AskServer<GameRequest::EnterWorldBoss>({advice.actorIds, advice.degree}, [success](const auto& answer) {
        // The entry and the cache are written before success is called, because the view reads
        // both while it fills itself. The worldBoss passed on may be null, which is left to the
        // caller to test.
        if (answer.entry) WorldBossRules::TakeEntry(Team(), *answer.entry);
        TeamCache& cache = *Session::Instance().TeamCache();
        cache.FriendCommonRewardCount = answer.commonRewardCount;
        cache.CanGetFriendCommonReward = answer.commonRewardCount > 0;
        success(answer.worldBoss);
    }, [fail] {
        if (fail) fail();
    });
}

bool WorldBossUtil::PreCheckStartWorldBoss(int32_t season, bool isHelper, bool showMsg) {
    const int64_t now = Now();
    const Ptr<WorldBossEntrySchema> entry = Team().FindWorldBossEntry(season);
    // The first reason that applies wins. A team without an entry passes, having used up nothing
    // yet, and a helper passes even with no victories left.
    const char* why = !UnlockDescTool::IsUnlocked(int32_t(UnlockId::WorldBoss)) ? "code.arenautil.4"
                      : !entry                                                  ? nullptr
                      : !entry->IsOpen(now)                                     ? "code.arenautil.2"
                      : !isHelper && entry->GetRemainedSuccessCount(now) < 1    ? "code.arenautil.3"
                                                                                : nullptr;
    if (why && showMsg) UIAlert::Refuse(why, UnlockDescTool::BuildLockNotice(UnlockId::WorldBoss));
    return !why;
}

/// What doesn't fit of all that he may bring.
static GameResources NoRoomFor(int32_t season, int32_t difficulty, bool isHelper) {
    const int32_t gameType = GameType::Make(GameCategoryType::WorldBoss, season, difficulty);
    GameResources missing;
    ViewCommonUtil::CheckBagSpace(ArenaRows().GetClearRewardGens(gameType, isHelper, false, false, 0), missing);
    return missing;
}
bool WorldBossUtil::HasRoomInPurses(int32_t season, int32_t difficulty, bool isHelper) {
    return !GameResourceNotAppliablePopupUtil::IsPurseFull(NoRoomFor(season, difficulty, isHelper));
}
void WorldBossUtil::CheckBagSpaceForWorldBoss(int32_t season, int32_t difficulty, bool isHelper, Func<void(bool)> answer) {
    const WorldBossData* row = ArenaRows().FindWorldBossData(season);
    // An unknown season or difficulty is answered with false and no popup.
    if (!row || !row->GetDifficultyData(difficulty)) return answer(false);
    using Util = GameResourceNotAppliablePopupUtil;
    const GameResources missing = NoRoomFor(season, difficulty, isHelper);
    if (missing.empty()) return answer(true);
    // Here the answer comes only when the popup gives its result, so callers must expect to be
    // gone by then. Choosing OverflowInventory means going on; other results mean no.
    Util::Show(missing, Util::RewardOption::CanBattle,
               [answer](Util::Result result) { answer(result == Util::Result::OverflowInventory); });
}

}  // namespace game
