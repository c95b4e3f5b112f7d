#pragma once

#include "core/GameOption.h"
#include "core/LocalSaveData.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace game {

struct ChatBlacklistData;
struct TeamSchema;

/// The quest that the player has the game lead him to.
struct QuestChaseSource {
    enum class Type : int32_t { None = -1, MainQuest, SubQuest, ArealQuest, SpecialQuest, Raid };
    Type type = Type::None;
    int32_t id = 0;  // of the quest; of its group for a special quest
};

/// What this device remembers about one account: what its player has seen, chosen and put off until tomorrow.
///
/// Accounts on one device share nothing. Entries stay when the account signs out. Days are the server's.
class TeamSaveData : public LocalSaveData {
public:
    TeamSaveData(Ptr<TeamSchema> team, KeyValueStore& store, std::string_view secret)
        : LocalSaveData(store, secret), _team(std::move(team)) {}

    /// Shops that the account no longer has are new when they come again. Once for each sign-in, before the game opens.
    void Repair();

    // A setting, and a setting for each of something.
#define SETTING(Type, Name, key, defaultValue)                  \
    Type Name() const { return Read(key, Type(defaultValue)); } \
    void Set##Name(Type value) { Write(key, value); }
#define SETTING_OF(Type, Getter, Setter, Of, key, defaultValue)                   \
    Type Getter(Of of) const { return Read(KeyOf(key, of), Type(defaultValue)); } \
    void Setter(Of of, Type value) { Write(KeyOf(key, of), value); }
    // Put off until tomorrow.
#define TODAY(DisableToday, ShouldShow, key)     \
    void DisableToday() { Write(key, Today()); } \
    bool ShouldShow() const { return IsNotToday(key); }

    /// Of a purchase that was paid for and not yet handed in, as JSON; empty: none.
    String StoreReceipt() const { return GetString("StoreReceipt"); }
    void SetStoreReceipt(const String& paid) { Write("StoreReceipt", paid); }

    /// Drawn and not turned yet, as JSON; empty: none.
    SETTING(String, CardsLeft, "CardsLeft", Empty)
    /// What the company had when an answer got lost, as JSON; empty: it has come.
    SETTING(String, HadBeforeLoss, "HadBeforeLoss", Empty)

    // ---- seen: for red dots and "new" marks ----
    SETTING_OF(int64_t, GetLatestShopTimestamp, SetLatestShopTimestamp, int32_t, "LatestShopTimestamp_", 0)
    bool GetShopEntried(int32_t shopType, int64_t openTime) const { return Read(KeyOf("ShopEntried_", shopType), int64_t(0)) >= openTime; }
    void SetShopEntried(int32_t shopType, int64_t openTime) { Write(KeyOf("ShopEntried_", shopType), openTime); }
    SETTING_OF(int32_t, SeenWaiting, SetSeenWaiting, const String&, "SeenWaiting_", 0)  // behind a button, when it was last pressed
    void SetSeenToday(const String& name) { Write("SeenToday_" + name, Today()); }      // by the same names
    bool WasSeenToday(const String& name) const { return !IsNotToday("SeenToday_" + std::string(name.View())); }
    SETTING(int32_t, CheckedCostumeCount, "CheckedCostumeCount", 0)
    SETTING_OF(int64_t, GetLatestCashShopProductTimestamp, SetLatestCashShopProductTimestamp, const String&,
               "LatestCashShopProductTimestamp_", 0)
    SETTING(int64_t, LatestRozoSupportEventTimestamp, "LatestRozoSupportEventTimestamp", 0)
    // Of the newest item that was seen.
    SETTING(int64_t, LatestEquipmentTimestamp, "LatestEquipmentTimestamp", 0)
    SETTING(int64_t, LatestRuneTimestamp, "LatestRuneTimestamp", 0)
    SETTING(int64_t, LatestElStoneTimestamp, "LatestElStoneTimestamp", 0)
    SETTING(int64_t, LatestPetTimestamp, "LatestPetTimestamp", 0)
    SETTING_OF(bool, LoadLatestStackableItemChecked, SaveLatestStackableItemChecked, int32_t, "LatestStackableItemChecked_", false)
    void SaveMailKey(const String& key) { Write("LocalOpenedMailId" + key, String("opened")); }
    bool FindMailKey(const String& key) const { return !GetString("LocalOpenedMailId" + key).empty(); }
    void RemoveMailKey(const String& key) { RemoveKey("LocalOpenedMailId" + key); }
    SETTING_OF(int64_t, GetLastNotifyTimeOfGameNotice, SaveLastNotifyTimeOfGameNotice, const String&, "LastOpenedGameNoticeTime_", 0)
    void RemoveLastNotifyTimeOfGameNotice(const String& id) { RemoveKey("LastOpenedGameNoticeTime_" + id); }
    SETTING_OF(bool, LoadInnRelationActorChecked, SaveInnRelationActorChecked, int32_t, "InnRelationActorChecked_", false)
    SETTING_OF(bool, LoadSpecialQuestChecked, SaveSpecialQuestChecked, int32_t, "SpecialQuestChecked_", false)
    int64_t GetUnifiedEventCheckTime(int32_t eventType, int32_t subType) const;
    void SetUnifiedEventCheckTime(int32_t eventType, int32_t subType, int64_t curServerTick);

    SETTING(bool, HasHeardTale, "HasHeardTale", false)
    SETTING(int32_t, UntoldLevelsAfter, "UntoldLevelsAfter", 0)  // the company's, when its player was last told; 0: he knows
    SETTING(String, LastTalk, "LastTalk", Empty)                 // at whose end the player was asked something
    // What has cost a try, and hasn't ended; 0: nothing.
    SETTING(int32_t, MissionGoingOn, "MissionGoingOn", 0)
    SETTING(int32_t, ManorGoingOn, "ManorGoingOn", 0)
    SETTING(int32_t, StallsGameGoingOn, "StallsGameGoingOn", 0)
    SETTING(int64_t, LastArrival, "LastArrival", 0)  // in the camp, with which an evening begins

    // ---- battles: last choices and results ----
    SETTING_OF(int32_t, LoadLastFlagPvpRank, SaveLastFlagPvpRank, int32_t, "LastFlagPvpRank_", 0)
    SETTING_OF(int32_t, LoadTodayFlagPvpWinCount, SaveTodayFlagPvpWinCount, int32_t, "TodayFlagPvpWinCount_", 0)
    SETTING_OF(int32_t, LoadTodayFlagPvpDefeatCount, SaveTodayFlagPvpDefeatCount, int32_t, "TodayFlagPvpDefeatCount_", 0)
    SETTING(bool, ShowFlagPvpDamage, "FlagPvp.ShowFlagPvpDamage", false)
    SETTING(int32_t, FlagPvpBattleSpeed, "FlagPvp.FlagPvpBattleSpeed", 0)
    SETTING(int32_t, FlagPvpShowFirstTargetInfoMode, "FlagPvp.FlagPvpShowFirstTargetInfoMode", 2)
    SETTING_OF(int32_t, LoadInnInteractionProgressRate, SaveInnInteractionProgressRate, int32_t, "InnInteractionProgressRate_", 0)
    SETTING_OF(int32_t, GetCurrentlySelectedFriendSkillByRaceType, SetCurrentlySelectedFriendSkillByRaceType, int32_t,
               "CurrentlySelectedFriendSkillByRaceType_", 0)
    SETTING(CameraDistanceModeType, CameraDistanceMode, "CameraDistanceType", CameraDistanceModeType::Close)
    struct MissionDegrees {
        int32_t higherDegree, lowerDegree;
    };
    MissionDegrees LoadLastBattleNormalMission(int32_t missionType) const;
    void SaveLastBattleNormalMission(int32_t missionType, int32_t higherDegree, int32_t lowerDegree);
    SETTING_OF(int32_t, LoadLastBattleAdventMission, SaveLastBattleAdventMission, int32_t, "LastBattleAdventMission_", 0)
    SETTING_OF(int32_t, LoadLastBattleManorDefense, SaveLastBattleManorDefense, int32_t, "LastBattleManorDefense_", 0)
    SETTING_OF(int32_t, GetLastWorldBossDegree, SetLastWorldBossDegree, int32_t, "WorldBoss.LastDegree.", 1)
    /// What a company had that was beaten there, alone; 0 after a victory.
    SETTING_OF(int32_t, GetPowerBeatenByWorldBoss, SetPowerBeatenByWorldBoss, int32_t, "WorldBoss.BeatenWith.", 0)  // by game type
    // Whether there is such a last time.
    bool HasFoughtNormalMission(int32_t type) const { return Has(KeyOf("LastBattleNormalMission_", type) + "_HigherDegree"); }
    bool HasHeldManor(int32_t type) const { return Has(KeyOf("LastBattleManorDefense_", type)); }
    bool HasMetWorldBoss(int32_t season) const { return Has(KeyOf("WorldBoss.LastDegree.", season)); }
    SETTING(bool, GuildWarOffenseAutoChange, "GuildWarOffenseAutoChange", true)
    SETTING(bool, ChessUseAI, "ChessUseAI", false)
    SETTING_OF(int64_t, GetArenaUserBotUsedTime, SetLastArenaUserBotUsedTime, const String&, "Raid.LastUserBotUsedTime.", 0)

    // ---- the account's options; ask GameOptionManager, which also tells of changes ----
    SETTING(AutoBattleModeType, AutoBattleMode, "AutoBattleMode", AutoBattleModeType::Manual)
    SETTING(bool, UseTargetSnap, "UseTargetSnap", false)
    SETTING(bool, UseSkillDirecting, "UseSkillDirecting", true)
    SETTING(game::PlayerControllerType, PlayerControllerType, "PlayerControllerType", game::PlayerControllerType::Drag)
    SETTING(SkillControlModeType, SkillControlMode, "SkillControlMode", SkillControlModeType::OneTouch)
    SETTING(AIFocusTimeModeType, AiFocusTimeMode, "AiFocusTimeMode", AIFocusTimeModeType::Simple)
    SETTING(AISkillUseModeType, AiSkillUseMode, "AiSkillUseMode", AISkillUseModeType::Full)
    SETTING(bool, AiAutoAttack, "AiAutoAttack", true)
    SETTING(bool, AiConcentrate, "AiConcentrate", false)
    SETTING(bool, ShowBattleText, "ShowBattleText", true)
    SETTING(ShowDamageInfoActorModeType, ShowDamageInfoActorMode, "ShowDamageInfoActorMode", ShowDamageInfoActorModeType::All)
    SETTING(RealtimeBattleStatModeType, RealtimeBattleStatMode, "RealtimeBattleStatMode", RealtimeBattleStatModeType::None)
    SETTING(bool, AutoBreakInto, "AutoBreakInto", true)

    // ---- arena, chat, guild ----
    SETTING(String, LastLobbyServerName, "LastLobbyServerName", Empty)
    SETTING(int32_t, LastPlazaId, "LastPlazaId", 0)
    SETTING(String, ChatRecentRoomType, "ChatRecentRoomType", Empty)
    SETTING_OF(int64_t, GetLastGuildChatMessageTick, SetLastGuildChatMessageTick, const String&, "LastGuildChatMessageTick_", 0)
    SETTING_OF(int32_t, GetNewGuildChatMessage, SetNewGuildChatMessage, const String&, "NewGuildChatMessageCnt_", 0)
    SETTING_OF(int64_t, GetLastPrivateChatMessageTick, SetLastPrivateChatMessageTick, const String&, "LastPrivateChatMessageTick_", 0)
    SETTING_OF(int32_t, GetNewChatMessage, SetNewChatMessage, const String&, "NewChatMessageCnt_", 0)
    /// Change the record in place, then have it written.
    ChatBlacklistData& GetChatBlacklistData();
    void SetChatBlacklistData();
    void SetQuickChatMsg(int32_t idx, const String& msg) { Write(KeyOf("QuickChat_", idx), msg); }
    String GetQuickChatMsg(int32_t idx, bool useDefaultIfNoMsg) const;
    static String GetDefaultQuickChatMsg(int32_t idx);
    SETTING(String, LastEmoticonSelectionPopupCategoryName, "LastEmoticonSelectionPopupCategoryName", Empty)
    SETTING(String, EmoticonAndEmblemBookmark, "EmoticonAndEmblemBookmark", Empty)
    SETTING(bool, IgnoreEmoticon, "IgnoreEmoticon", false)
    SETTING(int64_t, GuildSquareChangeRecvTime, "Guild.GuildSquareChangeRecvTime", 0)
    SETTING(int64_t, GuildOrnamentChangeRecvTime, "Guild.GuildOrnamentChangeRecvTime", 0)
    SETTING(int64_t, GuildNoticeChangeRecvTime, "Guild.GuildNoticeChangeRecvTime", 0)

    QuestChaseSource GetQuestChaseSource() const;
    /// A raid is led to but not remembered: the quest before it stays.
    void SetQuestChaseSource(const QuestChaseSource& source);

    // ---- not again today ----
    void DisablePromoPopupToday(const String& imageUrl) { Write("PromoPopup_" + imageUrl, Today()); }
    bool ShouldShowPromoPopup(const String& imageUrl) const { return IsNotToday("PromoPopup_" + imageUrl); }
    void DisableEventCallToday(int64_t event) { Write(KeyOf("EventCallToday_", event), Today()); }
    bool MayEventCall(int64_t event) const { return IsNotToday(KeyOf("EventCallToday_", event)); }
    TODAY(DisableGreetingToday, ShouldGreetToday, "GreetingToday")
    /// Lessons that lead the player's hand: two a day.
    bool HasLessonLeftToday() const { return IsNotToday("FirstLessonToday") || IsNotToday("SecondLessonToday"); }
    void TakeLessonOfToday() { Write(IsNotToday("FirstLessonToday") ? "FirstLessonToday" : "SecondLessonToday", Today()); }
    TODAY(DisableLeaseNoticeToday, ShouldTellOfLeases, "LeaseNoticeToday")
    TODAY(DisableCheerQuestionToday, ShouldAskAboutCheers, "CheerQuestionToday")
    TODAY(DisableCashShopAccumEventPopupToday, ShouldShowCashShopAccumEventPopup, "CashShopAccumEventPopupToday")
    TODAY(DisableSpecialGrowRewardPopupToday, ShouldShowSpecialGrowRewardPopup, "SpecialGrowRewardPopupToday")
    TODAY(DisableSpecialAchievementRewardPopupToday, ShouldShowSpecialAchievementRewardPopup, "SpecialAchievementRewardPopupToday")
    TODAY(DisableGuildWarOffenseNotifierToday, ShouldShowGuildWarOffenseNotifier, "GuildWarOffenseNotifierToday")
    void EnableGuildWarOffenseNotifier() { Write("GuildWarOffenseNotifierToday", String(Empty)); }
    TODAY(DisableGuildWarFortressNotifierToday, ShouldShowGuildWarFortressNotifier, "GuildWarFortressNotifierToday")
    void DisableContentsNoticePopupToday(int32_t type) { Write(KeyOf("ContentsNoticePopup_Active_", type), Today()); }
    bool ShouldShowContentsNoticePopup(int32_t type) const { return IsNotToday(KeyOf("ContentsNoticePopup_Active_", type)); }
    SETTING_OF(int64_t, GetContentsNoticeTime, SetContentsNoticeTime, int32_t, "ContentsNoticePopup_LastTime_", 0)

    // ---- chess; seasons go by the time at which they began ----
    void SetChessBestScore(int32_t lp, int64_t seasonStartTime) { Write(KeyOf("ChessBestScore_", seasonStartTime), lp); }
    int32_t GetChessBestScore(int64_t seasonStartTime) const { return Read(KeyOf("ChessBestScore_", seasonStartTime), 0); }
    SETTING(int64_t, LastChessGameSeason, "LastChessGameSeason", 0)
    SETTING(int64_t, UnseenChessGame, "UnseenChessGame", 0)     // when he last saw one go on whose end he hasn't seen; 0: there is none
    SETTING(bool, IsChoosingPieces, "IsChoosingPieces", false)  // whoever is torn out of that has lost
    /// Counts in the season of the last game.
    void SetChessWinningStreak(bool isWin);
    int32_t GetChessWinningStreak(int64_t seasonStartTime) const { return Read(KeyOf("ChessWinningStreak_", seasonStartTime), 0); }
    /// As the league counts them: whoever got up from a table or never came back to it has lost there, too, and his streak is over.
    void SetChessLosses(int32_t losses, int64_t seasonStartTime);
    SETTING(int32_t, LastChessLeagueTier, "LastChessLeagueTier", -1)
    /// Those that the account has now, when none were saved.
    List<int32_t> LoadPrevPossessedChessRaces(const TeamSchema& team) const;
    void SavePrevPossessedChessRaces(const List<int32_t>& races);

#undef SETTING
#undef SETTING_OF
#undef TODAY

protected:
    String Prefix() const override;
    void OnChanged() override;

private:
    static std::string KeyOf(const char* name, int64_t of) { return name + std::to_string(of); }
    static std::string KeyOf(const char* name, const String& of) { return name + of; }
    static String Today();
    bool IsNotToday(std::string_view key) const { return GetString(key) != Today(); }

    Ptr<TeamSchema> _team;
    Ptr<ChatBlacklistData> _chatBlackListData;
};

}  // namespace game
