#pragma once

#include "data/LiveEventRecords.h"
#include "data/RankRecords.h"
#include "data/TeamRecords.h"

namespace game {

struct FlagPvpOpponentSchema;

/// What servers have told that is no part of the account: other teams, ranks, running events, and when it was fetched.
/// Lives from one sign-in to the next. All times are server ticks.
class TeamCache {
public:
    /// Records that are fetched again when they are old, or when the server has another number of them.
    template <class T>
    class SyncBasedDataCache {
    public:
        explicit SyncBasedDataCache(int64_t syncInterval) : _syncInterval(syncInterval) {}

        const List<Ptr<T>>& Datas() const { return _datas; }
        int64_t LastDataSyncTime() const { return _lastDataSyncTime; }  // 0: never
        bool ShouldSync(int64_t now) const {
            return _lastDataSyncTime == 0 || now - _lastDataSyncTime >= _syncInterval || _lastDataNumInServer != int32_t(_datas.size());
        }
        void SetDatas(const List<Ptr<T>>& datas, int64_t now) {
            _datas = List<Ptr<T>>(datas.begin(), datas.end());
            _lastDataNumInServer = int32_t(_datas.size());
            _lastDataSyncTime = now;
        }
        void SetDataNumInServer(int32_t count) { _lastDataNumInServer = count; }
        int32_t GetDataNumInServer() const { return _lastDataNumInServer; }

        Ptr<T> FindData(std::string_view id) const {
            for (const Ptr<T>& data : _datas)
                if (data && data->_id == id) return data;
            return nullptr;
        }
        // What the player himself changes doesn't make the list old.
        void AddData(const Ptr<T>& data) {
            _datas.push_back(data);
            ++_lastDataNumInServer;
        }
        void RemoveData(std::string_view id) {
            for (auto at = _datas.begin(); at != _datas.end(); ++at) {
                if (!*at || (*at)->_id != id) continue;
                _datas.erase(at);
                --_lastDataNumInServer;
                return;
            }
        }
        template <class Goes>
        void RemoveAllDatas(Goes goes) {
            _lastDataNumInServer -= int32_t(std::erase_if(_datas, [&](const Ptr<T>& data) { return data && goes(*data); }));
        }
        void Clear() {
            _datas.clear();
            _lastDataNumInServer = 0;
            _lastDataSyncTime = 0;
        }

    private:
        int32_t _lastDataNumInServer = 0;
        List<Ptr<T>> _datas = Empty;
        int64_t _lastDataSyncTime = 0;
        int64_t _syncInterval;
    };

    struct TeamSchemaCache : SyncBasedDataCache<TeamSchema> {
        using SyncBasedDataCache::SyncBasedDataCache;
        List<Ptr<RankData>> RankDatas;
    };
    struct ArenaTeamSchemaCache : TeamSchemaCache {
        using TeamSchemaCache::TeamSchemaCache;
        int32_t GameType = 0;  // for which the list was fetched
    };
    struct FlagPvpOpponentsCacheCtx {
        int32_t type = 0;  // of the league; another's are none of these
        List<Ptr<FlagPvpEntrySchema>> entries;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<FlagPvpOpponentSchema>> opponents;
        List<String> opponentsWin, opponentsLose, opponentsBreakInto;
    };
    struct FlagPvpTopRankingCacheCtx {
        int32_t type = 0;
        List<Ptr<FlagPvpEntrySchema>> entries;
        List<Ptr<TeamSchema>> teams;
    };
    struct CachedMiniGameRank {
        int32_t totalRank, myRank, myScore;
        int64_t cachedTime;
    };

    explicit TeamCache(Ptr<TeamSchema> team);

    // ---- friends ----
    TeamSchemaCache FriendTeamsCache{300000}, InviterTeamsCache{300000}, RecommendedFriendTeamsCache;
    void RemoveAllInvalidCachedInviterTeamSchemas();  // those who are friends by now
    void RemoveAllInvalidCachedRecommendedFriendTeamSchemas();
    int64_t LastCheckFriendCommonReward = 0, LastGetFriendCommonRewardsTime = 0;
    bool CanGetFriendCommonReward = false;
    int32_t FriendCommonRewardCount = 0;

    // ---- mail and notices ----
    int64_t LastGetMailsTime = 0, LastGetGameNoticesTime = 0, LastShownGameNoticesPopupTime = 0, LastShownPromoPopupTime = 0;
    static constexpr int64_t GUILDMAIL_CLONE_INTERVAL_MS = 600000;  // then the whole box is fetched again
    int64_t LastGetGuildMailsTime = 0, LastCloneGuildMailsTime = 0;
    bool UpdatedPushRegistrationId = false;

    // ---- guild and raid ----
    int32_t GuildRank = 0, GuildScore = 0, GuildMemberWeeklyAchievementScore = 0;
    int64_t LastCheckGuildWarOccupyReward = 0;
    int32_t RaidHelpCnt = 0;

    // ---- arena and flag battles ----
    ArenaTeamSchemaCache ArenaFriendTeamsCache{60000}, ArenaRecentMetTeamsCache{60000}, ArenaUserBotTeamsCache{60000};
    int64_t LastFlagPvpOpponentRefreshTime = 0, LastFlagPvpTopRankingRefreshTime = 0;
    Ptr<FlagPvpOpponentsCacheCtx> FlagPvpOpponentsCache;
    Ptr<FlagPvpTopRankingCacheCtx> FlagPvpTopRankingCache;
    void ClearFlagPvpOpponentsCache();
    void ClearFlagPvpTopRankingCache();

    // ---- shops ----
    const List<Ptr<ShopEventSchema>>& ShopEvents() const { return _shopEvents; }  // at most one a shop
    void SetShopEvents(const List<Ptr<ShopEventSchema>>& shopEvents);
    /// Of what event shops take as price: the team's first stack.
    int32_t GetCachedEventShopCostCount(int32_t itemType);
    void UpdateCachedEventShopCostCount(int32_t itemType);
    void SetCachedEventShopCostCount(int32_t itemType, int32_t count) { _cachedEventShopCostCountMap[itemType] = count; }
    void ClearAllCachedEventShopCostCount() { _cachedEventShopCostCountMap.clear(); }

    // ---- the equipment collection: item types, ascending; null until it is loaded ----
    const List<int32_t>& EquipCollection() const { return _equipCollection; }
    bool IsEquipCollectionValid() const { return !_equipCollection.IsNull(); }
    void InitEquipCollection(const List<int32_t>& itemTypes);
    void AddEquipCollection(int32_t itemType);

    // ---- chat ----
    int64_t ChatBlockCheckTime = 0;
    bool ChatBlockState = false;
    String ChatBlockName, ChatBlockReason;
    int64_t ChatBlockStartTime = 0, ChatBlockEndTime = 0;

    // ---- minigames ----
    void SetCachedMiniGameRank(int32_t type, int32_t totalRank, int32_t myRank, int32_t myScore, int64_t now);
    /// Null when it is older than ten minutes, or from another period of the game.
    const CachedMiniGameRank* FindCachedMiniGameRank(int32_t type, int64_t now) const;
    void ClearCachedMiniGameRank(int32_t type) { _cachedMiniGameRankMap.Remove(type); }

    // ---- chess ----
    int64_t LastRequestEnterChessMainViewTick = -1;
    int64_t Chess_CachedCurSeasonStartTime = 0, Chess_CachedNextSeasonStartTime = 0;
    Ptr<ChessRankEntrySchema> Chess_MyRankEntry;

private:
    Ptr<TeamSchema> _teamSchema;
    List<Ptr<ShopEventSchema>> _shopEvents = Empty;
    List<int32_t> _equipCollection;
    Dict<int32_t, int32_t> _cachedEventShopCostCountMap;
    Dict<int32_t, CachedMiniGameRank> _cachedMiniGameRankMap;
};

}  // namespace game
