#pragma once

#include "data/BackgroundSoundTable.h"
#include "data/Cached.h"
#include "data/tables/AssetTable.h"
#include "engine/base/Dict.h"

namespace engine {
class World;
}

namespace game {

/// Who plays what the tables name. Without it the game is silent.
struct SoundOutput {
    /// `force`: also when the clip plays too often already.
    static inline Func<void(const Ptr<AudioClip>& clip, bool loop, bool force)> play;
    static inline Func<void(const Ptr<AudioClip>& clip)> stop, stopLoop;
    /// A spoken line in the voice language.
    static inline Func<Ptr<AudioClip>(const String& key)> loadVoice;
    static inline Func<uint64_t()> frame;
};

/// Clips by path, kept until they are let go. What can't be loaded is not asked for again until then.
class ClipCache {
public:
    Ptr<AudioClip> Get(const String& path);
    /// What is still playing stays: whoever stops a sound finds it by its clip.
    void LetGo();

private:
    Dict<String, Ptr<AudioClip>> clips;
};

/// Sounds of the interface.
enum class UISoundType : int32_t {
    // clang-format off
    NoSound = 0, ClickMain = 100, ClickBack, ClickSwitch, ClickDetail, ClickListItem, ClickClose, ClickCancel, ClickSub_1, ClickSub_2, ClickSub_3, ClickSub_4, ClickOpenTab, ClickCloseTab, ClickSettingMenu = 200, ClickStage, ClickLeader, ClickUnit, ClickBag, ClickMail, ClickMarket, ClickBattlestage, ClickAdvanture, ClickOpenworld, ClickAchievement, ClickCollection, ClickHero, ClickAutoSquad, ClickIntroTutorial, ClickChallenge, ClickDailyReward, ClickPvp, ClickGuild, ClickRaid, ClickSpecialShop, ClickGotcha, ClickForge, ClickInn, ClickChess, ClickSkill1 = 250, ClickSkill2, ClickSkill3, Gold = 300, Crystal, GoldInc = 400, PointInc, Error = 500, Put, Reward, WidgetSwish, Whoosy, Congrats, Unable, Line, Drag, GotchaReward, OpenActorRewardPopup, Typing, OpenRecipePopup, OpenHunterLevelupPopup, Slide, OpenFlagPvpAssignTierPopup, Lastline, Upgrade = 600, UpgradeSkill, ItemUpgrade, ItemEnchant, ItemCraft, ItemDisassemble, ItemPotenEnchantSuccess, ItemPotenEnchantFail, ItemBuffOpRefine, RuneEnchant, RuneUpgrade, PetEnchant, ItemAwakeningAnim = 620, ItemAwakeningSuccess, ItemAwakeningFail, ActorEnchantMove = 630, ActorEnchantNormal, ActorEnchantSpecial, ActorEnchantGauge, ActorEnchantLight, ActorEnchantPoint, ActorEvolution, ActorEvolutionStar, OpenEnchantPopup, ActorExpPotion, UnlockCostumeGrade5, UnlockCostumeAwakening, ActorAwkLevel2, ActorAwkLevel3, SquadAssign = 650, SquadDismiss, ItemAutoEquip = 700, ItemSell, ItemSpawn, ItemBuy, MarketSub_1 = 750, MarketSub_2, WandererShopOpen, TeamLevelUp = 800, HeroLevelUp, SkillLevelUp, ReportViewHeroLevelUp, SkillMultiLevelUp, GotchaPickAnim = 850, GotchaPickAnimSkip, GotchaNormalCardOpen, GotchaSpecialCardOpen, GotchaCradAllOpen, GotchaCradMetal, GotchaMileageAnim, GotchaAppearNormalCard, GotchaAppearBonusAnimCard, GotchaAppearBonusCard, GotchaVeryHighCardOpenAnim, GotchaAppearVeryHighCard, EnterStage = 900, Encounter, TurnOver, ActorMove, PointClear_1, PointClear_2, ClickStop = 1000, ClickSkill, ClickBattleHero, Result_1, Result_2, BattleStart, Star, EnemyLockOn, Potion, PotionDrop, PotionAbsorb, ReadyState, Victory, Clear, AdventMissionStart, ReportReward, AwakeningOpen, RoundWin, RoundLose, Defeat, Impact_1 = 1100, Impact_2, Impact_3, Charging_1 = 1120, EnergyCharge = 1130, BoxOpen = 1140, AdventMissionListElem = 1150, Stamp = 1160, ClearOrder, OpenOrder, OpenMoveTutorialPopup = 1200, InnRelationAlert = 1210, InnCookStart = 1220, InnCookComplete, InnAlchemyStart = 1230, InnMealFood = 1240, InnMealDigestant, CollectingGauge = 1300, CollectingSuccess, NpcSpawn, NpcDespawn, AcceptSubQuest, OpenAdventureEntryPopup, Narration, MoveMap, TeleportInSameArea, CancelCaptureTeamFlag = 1350, ChangeCaptureTeamFlag, CaptureGaugeInc, OpenGate, MiniGame_MobDivision_Success = 1500, MiniGame_MobDivision_Fail, MiniGame_MobDivision_Combo_1, MiniGame_MobDivision_Combo_2, MiniGame_MobDivision_Combo_3, MiniGame_MobDivision_Slide_1, MiniGame_MobDivision_Slide_2, MiniGame_EllaDefense_EllaAttack1 = 1520, MiniGame_EllaDefense_EllaAttack2, MiniGame_EllaDefense_MobAttack1, MiniGame_EllaDefense_MobAttack2, MiniGame_EllaDefense_Miss, MiniGame_EllaDefense_EllaSlow, MiniGame_EllaDefense_MobSlow, MiniGame_CookingRecipe_Positive = 1540, MiniGame_CookingRecipe_Negative, MiniGame_CookingRecipe_Complete, MiniGame_CookingRecipe_TimeBonus, MiniGame_CookingRecipe_TimeOver, MiniGame_KnifeHit_Bonus = 1570, MiniGame_KnifeHit_Clear, MiniGame_KnifeHit_Fail, MiniGame_KnifeHit_Pull, MiniGame_KnifeHit_Roll, MiniGame_KnifeHit_Round, MiniGame_KnifeHit_Stuck, MiniGame_KnifeHit_Throw, ManorDefense_PlaceTowerSuccess = 1550, ManorDefense_Buy, ManorDefense_Upgrade, ManorDefense_PlaceTowerFail, SurvivalPvp_ScorePointInc = 1600, RozoSupportStart = 1620, ExpeditionStart = 1630
    // clang-format on
};
const EnumType* EnumNames(const UISoundType*);

enum class UISoundCategoryType : int32_t { MoveArea = 1, FlagPvpEntryVoice = 10, FlagPvpVictoryVoice, FlagPvpDefeatVoice };
const EnumType* EnumNames(const UISoundCategoryType*);

struct UISoundConfig {
    UISoundType type = UISoundType::NoSound;
    String audioClipPath;
    static const RecordType Type;
};
struct UISoundCategoryConfig {
    UISoundCategoryType category = UISoundCategoryType();
    List<int32_t> ids;
    List<String> audioClipPaths;  // one for each id
    static const RecordType Type;
};

struct UISoundTable : AssetTable<UISoundTable> {
    static constexpr const char* AssetName = "UISoundTable";
    List<UISoundConfig> datas;
    List<UISoundCategoryConfig> categoryDatas;

    /// A clip begins once a frame at most, however many ask for it.
    static void PlaySound(UISoundType type, bool loop = false);
    static void StopLoop(UISoundType type);
    static void StopSound(UISoundType type);
    Ptr<AudioClip> GetAudioClip(UISoundType type);
    void PlaySoundByCategory(UISoundCategoryType type, int32_t id);
    void PlaySoundByCategory(UISoundCategoryType type);  // any of its sounds
    void UnloadUnusedSounds() { clips.LetGo(); }
    static const RecordType Type;

private:
    bool IsFirstInFrame(const String& clipName);
    ClipCache clips;
    Cached<Dict<int32_t, int32_t>> rows;
    List<String> startedInFrame;
    uint64_t lastFrame = 0;
};

enum class ActorVoiceType : int32_t { SelectActorDefault = 1, SelectActorOfBattle, ActorLevelUp = 10 };
const EnumType* EnumNames(const ActorVoiceType*);

struct ActorVoiceConfig {
    int32_t race = 0;
    ActorVoiceType type = ActorVoiceType();
    List<String> audioClipPaths;
    static const RecordType Type;
};
struct ActorVoiceTable : AssetTable<ActorVoiceTable> {
    static constexpr const char* AssetName = "ActorVoiceTable";
    List<ActorVoiceConfig> configs;

    /// One line of every row that fits.
    void PlayActorVoice(int32_t race, ActorVoiceType type);
    void UnloadUnusedSounds() { clips.LetGo(); }
    static const RecordType Type;

private:
    ClipCache clips;
};

struct BattleSoundConfig {
    List<String> clipsPath;
    /// Any of them; empty when there is none.
    String GetRandom() const;
    static const RecordType Type;
};
/// Names of clips, for whoever plays them at the actor that was hit.
struct BattleSoundTable : AssetTable<BattleSoundTable> {
    static constexpr const char* AssetName = "BattleSoundTable";
    List<BattleSoundConfig> impactSounds;  // by the attacker's impact-sound number
    BattleSoundConfig playerDamageSound, missSound, enemyCriticalDamageSound, playerCriticalDamageSound, playerBossDamageSound;
    BattleSoundConfig chessResurrectionSound;
    List<BattleSoundConfig> takes;  // of clips that actions name by their first take

    String GetImpactSound(int32_t type) const;
    /// All takes of a clip that an action names; the clip alone where there is only one.
    List<String> TakesOf(const String& clip) const;
    /// All clips that a battle, or a duel of chess, may ask for.
    List<String> GetClipsToPreload(bool forChess) const;
    static const RecordType Type;
};

enum class ItemSoundType : int32_t {
    NoSound,
    LongMetalWeapon,
    LongMaceWeapon,
    FabricArmor,
    LeatherArmor,
    LightMetalArmor,
    HeavyMetalArmor,
    Accessory,
    Potion,
    MetalArmor,
    Rune,
    Talisman
};
const EnumType* EnumNames(const ItemSoundType*);

struct ItemSoundTypeConfig {
    ItemSoundType itemSoundType = ItemSoundType::NoSound;
    String clickPath, equipPath, unequipPath;
    static const RecordType Type;
};
struct ItemSoundConfig {
    int32_t itemType = 0;
    ItemSoundType itemSoundType = ItemSoundType::NoSound;
    static const RecordType Type;
};
struct ItemSoundTable : AssetTable<ItemSoundTable> {
    static constexpr const char* AssetName = "ItemSoundTable";
    List<ItemSoundTypeConfig> itemSoundTypeDatas;
    List<ItemSoundConfig> itemSoundDatas;
    String defaultAudioClipPath;  // without it no item makes a sound

    static void PlayClickSound(int32_t itemType) { Instance().Play(itemType, &ItemSoundTypeConfig::clickPath); }
    static void PlayEquipSound(int32_t itemType) { Instance().Play(itemType, &ItemSoundTypeConfig::equipPath); }
    static void PlayUnequipSound(int32_t itemType) { Instance().Play(itemType, &ItemSoundTypeConfig::unequipPath); }
    void UnloadUnusedSounds() { clips.LetGo(); }
    static const RecordType Type;

private:
    void Play(int32_t itemType, String ItemSoundTypeConfig::* kind);
    ClipCache clips;
};

// ---- music and ambience ----

enum class SoundLoopType : int32_t { NoLoop, LoopCurOne, LoopSequentially, LoopRandomly };
const EnumType* EnumNames(const SoundLoopType*);

using SoundCategoryType = BackgroundSoundTableBase::CategoryType;
const EnumType* EnumNames(const SoundCategoryType*);

struct BackgroundSoundConfig {
    SoundCategoryType categoryType = SoundCategoryType::None;
    int32_t subType = 0;  // a language, a hero
    List<String> audioClipPaths;
    List<float> audioClipVolumes;  // 1 where there is none
    bool isNonSound = false;
    SoundLoopType loopType = SoundLoopType::NoLoop;
    static const RecordType Type;
};

/// Rows of one category stand together: the first one that fits answers.
struct BackgroundSoundRows {
    BackgroundSoundConfig defaultData;
    List<BackgroundSoundConfig> datas;

    using CategoryType = BackgroundSoundTableBase::CategoryType;
    Ptr<AudioClip> Choose(CategoryType type, int32_t subType, const Ptr<AudioClip>& current);
    float VolumeOf(CategoryType type, int32_t subType, const Ptr<AudioClip>& clip) const;
    const BackgroundSoundConfig* FindRow(CategoryType type, int32_t subType) const;  // Default has a row of its own
    const BackgroundSoundConfig* FindNamedRow(CategoryType type, int32_t subType) const;
    void UnloadUnusedSounds() { clips.LetGo(); }
    static const RecordType Type;
    ClipCache clips;
};

struct MusicTable : BackgroundSoundRows, AssetTable<MusicTable> {
    static constexpr const char* AssetName = "MusicTable";
};

struct Ambience3DConfig {
    SoundCategoryType categoryType = SoundCategoryType::None;
    List<String> paths;  // of templates
    static const RecordType Type;
};
struct AmbienceTable : BackgroundSoundRows, AssetTable<AmbienceTable> {
    static constexpr const char* AssetName = "AmbienceTable";
    List<Ambience3DConfig> ambienceDatas;
    static const RecordType Type;
};

/// Gives the background sound its tables; objects with sounds at places are made in `world`.
void BringInBackgroundSoundTables(World& world);

}  // namespace game
