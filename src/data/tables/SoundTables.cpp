/*
 * Picks sounds from configured rows for the interface, heroes, battles, items, music and ambience.
 * A request to play goes from a type to a row, from the row to one path, through a ClipCache to a
 * clip and on to SoundOutput, whose functions are tested before use, so nothing sounds where they
 * are unset. Battle lookups stop at the path. Music and ambience are chosen here but asked for
 * through the adapters at the end, which exist only once BringInBackgroundSoundTables has run.
 */
#include "data/tables/SoundTables.h"

#include "core/MersenneTwister.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Asset.h"
#include "engine/object/Template.h"
#include "engine/record/Record.h"

namespace game {

// Working state such as startedInFrame and the clip caches is not listed in the records.
// AmbienceTable adds ambienceDatas to the fields of BackgroundSoundRows.
RECORD_ENUM(UISoundType, NoSound, ClickMain, ClickBack, ClickSwitch, ClickDetail, ClickListItem, ClickClose, ClickCancel, ClickSub_1,
            ClickSub_2, ClickSub_3, ClickSub_4, ClickOpenTab, ClickCloseTab, ClickSettingMenu, ClickStage, ClickLeader, ClickUnit, ClickBag,
            ClickMail, ClickMarket, ClickBattlestage, ClickAdvanture, ClickOpenworld, ClickAchievement, ClickCollection, ClickHero,
            ClickAutoSquad, ClickIntroTutorial, ClickChallenge, ClickDailyReward, ClickPvp, ClickGuild, ClickRaid, ClickSpecialShop,
            ClickGotcha, ClickForge, ClickInn, ClickChess, ClickSkill1, ClickSkill2, ClickSkill3, Gold, Crystal, GoldInc, PointInc, Error,
            Put, Reward, WidgetSwish, Whoosy, Congrats, Unable, Line, Drag, GotchaReward, OpenActorRewardPopup, Typing, OpenRecipePopup,
            OpenHunterLevelupPopup, Slide, OpenFlagPvpAssignTierPopup, Lastline, Upgrade, UpgradeSkill, ItemUpgrade, ItemEnchant, ItemCraft,
            ItemDisassemble, ItemPotenEnchantSuccess, ItemPotenEnchantFail, ItemBuffOpRefine, RuneEnchant, RuneUpgrade, PetEnchant,
            ItemAwakeningAnim, ItemAwakeningSuccess, ItemAwakeningFail, ActorEnchantMove, ActorEnchantNormal, ActorEnchantSpecial,
            ActorEnchantGauge, ActorEnchantLight, ActorEnchantPoint, ActorEvolution, ActorEvolutionStar, OpenEnchantPopup, ActorExpPotion,
            UnlockCostumeGrade5, UnlockCostumeAwakening, ActorAwkLevel2, ActorAwkLevel3, SquadAssign, SquadDismiss, ItemAutoEquip, ItemSell,
            ItemSpawn, ItemBuy, MarketSub_1, MarketSub_2, WandererShopOpen, TeamLevelUp, HeroLevelUp, SkillLevelUp, ReportViewHeroLevelUp,
            SkillMultiLevelUp, GotchaPickAnim, GotchaPickAnimSkip, GotchaNormalCardOpen, GotchaSpecialCardOpen, GotchaCradAllOpen,
            GotchaCradMetal, GotchaMileageAnim, GotchaAppearNormalCard, GotchaAppearBonusAnimCard, GotchaAppearBonusCard,
            GotchaVeryHighCardOpenAnim, GotchaAppearVeryHighCard, EnterStage, Encounter, TurnOver, ActorMove, PointClear_1, PointClear_2,
            ClickStop, ClickSkill, ClickBattleHero, Result_1, Result_2, BattleStart, Star, EnemyLockOn, Potion, PotionDrop, PotionAbsorb,
            ReadyState, Victory, Clear, AdventMissionStart, ReportReward, AwakeningOpen, RoundWin, RoundLose, Defeat, Impact_1, Impact_2,
            Impact_3, Charging_1, EnergyCharge, BoxOpen, AdventMissionListElem, Stamp, ClearOrder, OpenOrder, OpenMoveTutorialPopup,
            InnRelationAlert, InnCookStart, InnCookComplete, InnAlchemyStart, InnMealFood, InnMealDigestant, CollectingGauge,
            CollectingSuccess, NpcSpawn, NpcDespawn, AcceptSubQuest, OpenAdventureEntryPopup, Narration, MoveMap, TeleportInSameArea,
            CancelCaptureTeamFlag, ChangeCaptureTeamFlag, CaptureGaugeInc, OpenGate, MiniGame_MobDivision_Success,
            MiniGame_MobDivision_Fail, MiniGame_MobDivision_Combo_1, MiniGame_MobDivision_Combo_2, MiniGame_MobDivision_Combo_3,
            MiniGame_MobDivision_Slide_1, MiniGame_MobDivision_Slide_2, MiniGame_EllaDefense_EllaAttack1, MiniGame_EllaDefense_EllaAttack2,
            MiniGame_EllaDefense_MobAttack1, MiniGame_EllaDefense_MobAttack2, MiniGame_EllaDefense_Miss, MiniGame_EllaDefense_EllaSlow,
            MiniGame_EllaDefense_MobSlow, MiniGame_CookingRecipe_Positive, MiniGame_CookingRecipe_Negative, MiniGame_CookingRecipe_Complete,
            MiniGame_CookingRecipe_TimeBonus, MiniGame_CookingRecipe_TimeOver, MiniGame_KnifeHit_Bonus, MiniGame_KnifeHit_Clear,
            MiniGame_KnifeHit_Fail, MiniGame_KnifeHit_Pull, MiniGame_KnifeHit_Roll, MiniGame_KnifeHit_Round, MiniGame_KnifeHit_Stuck,
            MiniGame_KnifeHit_Throw, ManorDefense_PlaceTowerSuccess, ManorDefense_Buy, ManorDefense_Upgrade, ManorDefense_PlaceTowerFail,
            SurvivalPvp_ScorePointInc, RozoSupportStart, ExpeditionStart)
RECORD_ENUM(UISoundCategoryType, MoveArea, FlagPvpEntryVoice, FlagPvpVictoryVoice, FlagPvpDefeatVoice)
RECORD_ENUM(ActorVoiceType, SelectActorDefault, SelectActorOfBattle, ActorLevelUp)
RECORD_ENUM(ItemSoundType, NoSound, LongMetalWeapon, LongMaceWeapon, FabricArmor, LeatherArmor, LightMetalArmor, HeavyMetalArmor, Accessory,
            Potion, MetalArmor, Rune, Talisman)
RECORD_ENUM(SoundLoopType, NoLoop, LoopCurOne, LoopSequentially, LoopRandomly)
RECORD_ENUM(SoundCategoryType, None, AdventureBattle_1, AdventureBattle_2, AdventureBattle_3, AdventureBattle_4, AdventureBattle_5,
            AdventureBattle_6, AdventureBattle_7, AdventureBattle_8, AdventureBattle_9, AdventureBattle_10, AdventureBattle_11,
            AdventureBattle_12, AdventureBattle_13, AdventureBattle_14, AdventureBattle_15, AdventureBattle_16, AdventureBattle_17,
            AdventureBattle_18, AdventureBattle_19, AdventureBattle_20, AdventureBattle_21, AdventureSubBattle_3, AdventureSubBattle_4,
            AdventureSubBattle_7, AdventureSubBattle_8, AdventureSubBattle_6, AdventureSubBattle_2, Pvp, Arena, Raid, IntroTutorial,
            AdventMission, NormalMission, Awakening, Dominion, Raid_Dungeon, ManorDefense, WorldBoss_Phase1, WorldBoss_Phase2,
            WorldBoss_Phase3, SurvivalPvp_Phase1, SurvivalPvp_Phase2, GuildWarOffense, CampView, WorldBossView, LoginView, ShopView,
            CollectionView, AdventMissionView, DominionView, DominionRoomViewContextPrepare, DominionRoomViewContextEnter, RaidView,
            RaidRoomViewContextPrepare, RaidRoomViewContextEnter, InnView, HeroView, PlazaView, FlagPvpView, GuildSquareView, DuelRoomView,
            ManorDefenseView, LoginViewSeason2, ForgeViewSmith, ForgeViewAstrologer, SurvivalPvpView, LoginViewSeason3,
            GuildWarFortressView, GuildWarMainView, GuildWarMgrView, ForgeViewRozo, ChessMainView, ChessMatchingView, ChessBattleView,
            ChessShopView, SurviveAlone, SpawnBoss, BattleLose, BattleWinType1, BattleWinType2, BattleWinType3, BattleLoseOfFlagPvp,
            BattleWinDominion, BattleLoseDominion, ReportViewSurvivalPvp, ChessBattleWin, ChessBattleLose, Adventure_1, Adventure_2,
            Adventure_3, Adventure_4, Adventure_5, Adventure_6, Adventure_7, Adventure_8, Adventure_9, Adventure_10, Adventure_11,
            Adventure_12, Adventure_13, Adventure_14, Adventure_15, Adventure_16, Adventure_17, Adventure_18, Adventure_19, Adventure_20,
            Adventure_21, AdventureSub_3, AdventureSub_4, AdventureSub_7, AdventureSub_8, AdventureSub_6, AdventureSub_2,
            MiniGame_MobDivision, StoryStageBoss, Advent_Event008, Advent_Event009, Advent_Event010, AdventureBattle_11_111010,
            AdventureBattle_11_111020, AdventureBattle_10_Variation1, HeroTheme_Base, Default)
RECORD(UISoundConfig, type, audioClipPath)
RECORD(UISoundCategoryConfig, category, ids, audioClipPaths)
RECORD(UISoundTable, datas, categoryDatas)
RECORD(ActorVoiceConfig, race, type, audioClipPaths)
RECORD(ActorVoiceTable, configs)
RECORD(BattleSoundConfig, clipsPath)
RECORD(BattleSoundTable, impactSounds, playerDamageSound, missSound, enemyCriticalDamageSound, playerCriticalDamageSound,
       playerBossDamageSound, chessResurrectionSound, takes)
RECORD(ItemSoundTypeConfig, itemSoundType, clickPath, equipPath, unequipPath)
RECORD(ItemSoundConfig, itemType, itemSoundType)
RECORD(ItemSoundTable, itemSoundTypeDatas, itemSoundDatas, defaultAudioClipPath)
RECORD(BackgroundSoundConfig, categoryType, subType, audioClipPaths, audioClipVolumes, isNonSound, loopType)
RECORD(BackgroundSoundRows, defaultData, datas)
RECORD(Ambience3DConfig, categoryType, paths)
RECORD_OF(AmbienceTable, BackgroundSoundRows, ambienceDatas)

namespace {

/// Any element; an empty text when there is none.
String AnyOf(const List<String>& texts) {
    // Range includes both ends, so the last index is size - 1; the check for empty keeps it from
    // being asked for 0 to -1.
    return texts.empty() ? String(Empty) : texts[size_t(MersenneTwister::Range(0, int32_t(texts.size()) - 1))];
}

// Compares the start of the path with its capitals lowered, so "Sound/Voice/a.ogg" counts as a
// voice. The length check must come first, because std::equal reads as many characters as folder
// has.
bool IsVoice(const String& path) {
    constexpr std::string_view folder = "sound/voice";
    return path.size() >= folder.size() &&
           std::equal(folder.begin(), folder.end(), path.begin(), [](char a, char b) { return a == (b >= 'A' && b <= 'Z' ? b + 32 : b); });
}
// Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole text comes back.
String LastPart(const String& path) { return path.substr(path.rfind('/') + 1); }
String NameOf(const String& path) {
    const String file = LastPart(path);
    // Cuts at the last dot: "bgm/town.a.ogg" gives "town.a", and a name without a dot stays whole.
    return file.substr(0, file.rfind('.'));
}

void Play(const Ptr<AudioClip>& clip, bool loop, bool force) {
    if (clip && SoundOutput::play) SoundOutput::play(clip, loop, force);
}

}  // namespace

// Loads a path once and answers from memory afterwards. Voices go through loadVoice by file name
// alone where that is set; everything else is loaded as an asset by its full path.
Ptr<AudioClip> ClipCache::Get(const String& path) {
    if (path.empty()) return nullptr;
    if (const Ptr<AudioClip>* known = clips.Find(path)) return *known;
    Ptr<AudioClip> clip = IsVoice(path) && SoundOutput::loadVoice ? SoundOutput::loadVoice(LastPart(path)) : LoadAsset<AudioClip>(path);
    // A null result is stored too, so a path that failed is not tried again until LetGo has
    // dropped it.
    clips.Add(path, clip);
    return clip;
}

void ClipCache::LetGo() {
    Dict<String, Ptr<AudioClip>> kept;
    // The cache itself accounts for one count, so more than one means that somebody else still
    // holds the clip. A null clip has no count and is dropped, which lets its path be tried again.
    for (auto& [path, clip] : clips)
        if (clip.use_count() > 1) kept.Add(path, clip);
    clips = std::move(kept);
}

// ---- interface ----

Ptr<AudioClip> UISoundTable::GetAudioClip(UISoundType type) {
    // The index leads from a type to a position in datas, so it is only good for the order of rows
    // it was built from.
    const int32_t* row = rows.Get([this] {
        Dict<int32_t, int32_t> byType;
        for (size_t i = 0; i < datas.size(); ++i) byType.Add(int32_t(datas[i].type), int32_t(i));
        return byType;
    }).Find(int32_t(type));
    return row ? clips.Get(datas[size_t(*row)].audioClipPath) : nullptr;
}

// Tells whether a clip name is asked for the first time in this frame, and notes it. Two calls
// with "click" in frame 10 give true and then false; in frame 11 the list is cleared and the
// answer is true again.
bool UISoundTable::IsFirstInFrame(const String& clipName) {
    // Without a frame counter each call counts as a new frame, so nothing is held back.
    const uint64_t frame = SoundOutput::frame ? SoundOutput::frame() : lastFrame + 1;
    if (frame != lastFrame) startedInFrame.clear();
    lastFrame = frame;
    if (startedInFrame.Contains(clipName)) return false;
    startedInFrame.push_back(clipName);
    return true;
}

/// A type may have several rows, which take turns: one little sound again and again is a machine.
void UISoundTable::PlaySound(UISoundType type, bool loop) {
    static PerWorld<Dict<int32_t, uint32_t>> turns;
    UISoundTable& table = Instance();
    const Ptr<AudioClip> first = table.GetAudioClip(type);
    // The check goes by this one clip's name, not by that of the take chosen below, so a second
    // request for the type in the same frame stays silent even if its take would differ. It comes
    // before the count, so a silenced request uses up no turn.
    if (!first || !table.IsFirstInFrame(first->Name())) return;
    List<String> takes = Empty;
    // A clip was found above, so at least one row has this type and the modulo below is never by
    // zero.
    for (const UISoundConfig& row : table.datas)
        if (row.type == type) takes.push_back(row.audioClipPath);
    // A loop stays with the first row and leaves the count alone. Otherwise the count picks the
    // row: with three rows the takes run 0, 1, 2, 0.
    const size_t take = loop ? 0 : (*turns)[int32_t(type)]++ % takes.size();
    Play(table.clips.Get(takes[take]), loop, true);
}
void UISoundTable::StopLoop(UISoundType type) {
    if (const Ptr<AudioClip> clip = Instance().GetAudioClip(type); clip && SoundOutput::stopLoop) SoundOutput::stopLoop(clip);
}
void UISoundTable::StopSound(UISoundType type) {
    // Goes through every row of the type, as PlaySound may have started any of its takes.
    for (const UISoundConfig& row : Instance().datas) {
        const Ptr<AudioClip> clip = row.type == type ? Instance().clips.Get(row.audioClipPath) : nullptr;
        if (clip && SoundOutput::stop) SoundOutput::stop(clip);
    }
}

void UISoundTable::PlaySoundByCategory(UISoundCategoryType type, int32_t id) {
    // ids and audioClipPaths belong together by position: an id found at place 2 plays the path at
    // place 2. Rows of the category that lack the id are passed over, and the first that has it
    // ends the search.
    for (const UISoundCategoryConfig& row : categoryDatas) {
        if (row.category != type) continue;
        for (size_t i = 0; i < row.ids.size(); ++i)
            if (row.ids[i] == id) return Play(clips.Get(row.audioClipPaths.ValueAt(int64_t(i))), false, true);
    }
}
void UISoundTable::PlaySoundByCategory(UISoundCategoryType type) {
    // The position is drawn from ids but used for audioClipPaths, so both lists need the same
    // length. A row without ids is passed over, as there would be nothing to draw.
    for (const UISoundCategoryConfig& row : categoryDatas)
        if (row.category == type && !row.ids.empty())
            return Play(clips.Get(row.audioClipPaths.ValueAt(MersenneTwister::Range(0, int32_t(row.ids.size()) - 1))), false, true);
}

// ---- heroes, battles, items ----

void ActorVoiceTable::PlayActorVoice(int32_t race, ActorVoiceType type) {
    for (const ActorVoiceConfig& row : configs) {
        if (row.race != race || row.type != type) continue;
        const String path = AnyOf(row.audioClipPaths);
        if (path.empty()) return;
        // Voices pass false for force, where interface and item sounds pass true.
        Play(clips.Get(path), false, false);
    }
}

String BattleSoundConfig::GetRandom() const { return AnyOf(clipsPath); }
// The type is a position in impactSounds, not a key stored in the rows.
String BattleSoundTable::GetImpactSound(int32_t type) const {
    const BattleSoundConfig* row = impactSounds.At(type);
    return row ? row->GetRandom() : String(Empty);
}
// Finds the group whose first clip has this file name and returns all of it. The group
// "a/hit.ogg", "a/hit2.ogg" is found by "hit.ogg" but not by "hit2.ogg". An unknown clip comes
// back as its own only take, so the list is never empty.
List<String> BattleSoundTable::TakesOf(const String& clip) const {
    for (const BattleSoundConfig& row : takes)
        if (!row.clipsPath.empty() && LastPart(row.clipsPath[0]) == clip) return row.clipsPath;
    return {clip};
}
// Impact sounds are wanted in both cases; beyond them chess adds its resurrection sound, and other
// battles the damage and miss sounds. A name found twice stays in twice.
List<String> BattleSoundTable::GetClipsToPreload(bool forChess) const {
    List<String> names = Empty;
    const auto add = [&](const BattleSoundConfig& row) {
        for (const String& name : row.clipsPath)
            if (!name.empty()) names.push_back(name);
    };
    for (const BattleSoundConfig& row : impactSounds) add(row);
    if (forChess) add(chessResurrectionSound);
    else
        for (const auto* row :
             {&playerDamageSound, &missSound, &enemyCriticalDamageSound, &playerCriticalDamageSound, &playerBossDamageSound})
            add(*row);
    return names;
}

// The argument kind points at the path field to use, so one search serves every kind of sound. It
// leads from the item type to a sound type and from there to a path; an item type without a row
// stays silent.
void ItemSoundTable::Play(int32_t itemType, String ItemSoundTypeConfig::* kind) {
    // An empty default silences the whole table, even for sound types with paths of their own.
    if (defaultAudioClipPath.empty()) return;
    for (const ItemSoundConfig& row : itemSoundDatas) {
        if (row.itemType != itemType) continue;
        String path = defaultAudioClipPath;
        for (const ItemSoundTypeConfig& sounds : itemSoundTypeDatas) {
            if (sounds.itemSoundType != row.itemSoundType) continue;
            // Only the first row of the sound type counts; if its path is empty, the default
            // stays.
            if (!(sounds.*kind).empty()) path = sounds.*kind;
            break;
        }
        // The member function Play hides the free one, which therefore has to be named with its
        // namespace.
        return game::Play(clips.Get(path), false, true);
    }
}

// ---- music and ambience ----

const BackgroundSoundConfig* BackgroundSoundRows::FindNamedRow(CategoryType type, int32_t subType) const {
    // A subType of -1 fits any row of the category, so the first one is taken.
    for (const BackgroundSoundConfig& row : datas)
        if (row.categoryType == type && (subType == -1 || row.subType == subType)) return &row;
    return nullptr;
}
const BackgroundSoundConfig* BackgroundSoundRows::FindRow(CategoryType type, int32_t subType) const {
    // The default row stands apart from datas, and only Default leads to it: a category without a
    // row gives null, not defaultData.
    return type == CategoryType::Default ? &defaultData : FindNamedRow(type, subType);
}

Ptr<AudioClip> BackgroundSoundRows::Choose(CategoryType type, int32_t subType, const Ptr<AudioClip>& current) {
    const BackgroundSoundConfig* row = FindRow(type, subType);
    if (!row || row->audioClipPaths.empty()) return nullptr;
    // Without a current clip there is nothing to repeat, so one is drawn at random at the end.
    if (row->loopType == SoundLoopType::LoopCurOne && current) return current;
    const List<String>& paths = row->audioClipPaths;
    if (row->loopType == SoundLoopType::LoopSequentially) {
        size_t next = 0;
        // With paths a, b, c and c playing, i is 2 and next is (2 + 1) % 3 = 0, so a follows. When
        // current is null or not among the paths, next stays 0 and the row starts from its
        // beginning.
        for (size_t i = 0; current && i < paths.size(); ++i) {
            if (NameOf(paths[i]) != current->Name()) continue;
            next = (i + 1) % paths.size();
            break;
        }
        // If the next clip does not load, a random path of the row is tried instead.
        if (Ptr<AudioClip> clip = clips.Get(paths[next])) return clip;
    }
    return clips.Get(AnyOf(paths));
}

// Gives 0 without a clip, and 1 for a clip that has no volume listed.
float BackgroundSoundRows::VolumeOf(CategoryType type, int32_t subType, const Ptr<AudioClip>& clip) const {
    if (!clip) return 0;
    const auto in = [&](const BackgroundSoundConfig& row) -> const float* {
        // Paths and volumes go by position; a path past the end of the volumes counts as having
        // none.
        for (size_t i = 0; i < row.audioClipPaths.size() && i < row.audioClipVolumes.size(); ++i)
            if (row.audioClipPaths[i].find(clip->Name()) != std::string::npos) return &row.audioClipVolumes[i];
        return nullptr;
    };
    const float* volume = type == CategoryType::Default ? in(defaultData) : nullptr;
    // Unlike FindRow this does not stop at the first fitting row: a row that does not list the
    // clip leaves the question to the next one.
    for (size_t i = 0; type != CategoryType::Default && !volume && i < datas.size(); ++i)
        if (datas[i].categoryType == type && (subType == -1 || datas[i].subType == subType)) volume = in(datas[i]);
    return volume ? *volume : 1;
}

namespace {

/// The background sound's view of a table.
template <class Interface, class Table>
struct Adapter : Interface {
    using typename Interface::CategoryType;
    Ptr<AudioClip> GetSound(CategoryType type, int32_t subType, const Ptr<AudioClip>& current) override {
        return Table::Instance().Choose(type, subType, current);
    }
    float GetVolume(CategoryType type, int32_t subType, const Ptr<AudioClip>& clip) override {
        return Table::Instance().VolumeOf(type, subType, clip);
    }
    bool IsLoopSound(CategoryType type, int32_t subType) override {
        const BackgroundSoundConfig* row = Table::Instance().FindRow(type, subType);
        return row && row->loopType != SoundLoopType::NoLoop;
    }
};

struct Music : Adapter<IMusicTable, MusicTable> {
    bool IsNonMusic(CategoryType type, int32_t subType) override {
        // FindNamedRow looks in datas alone, so for Default the isNonSound of defaultData is not
        // read.
        const BackgroundSoundConfig* row = MusicTable::Instance().FindNamedRow(type, subType);
        return row && row->isNonSound;
    }
    bool LoopsCurOne(CategoryType type, int32_t subType) override {
        const BackgroundSoundConfig* row = MusicTable::Instance().FindRow(type, subType);
        return row && row->loopType == SoundLoopType::LoopCurOne;
    }
};

struct Ambience : Adapter<IAmbienceTable, AmbienceTable> {
    // Creates the objects anew at each call and keeps no record of them, so the caller has to hold
    // on to the returned pointers. Every row of the category adds its objects, and a path without
    // a template is passed over.
    List<GameObject*> Get3DAmbience(CategoryType type) override {
        List<GameObject*> objects = Empty;
        for (const Ambience3DConfig& row : AmbienceTable::Instance().ambienceDatas)
            if (row.categoryType == type)
                for (const String& path : row.paths)
                    if (const Ptr<const Template> found = LoadAsset<const Template>(path)) objects.push_back(&found->Instantiate(world));
        return objects;
    }
    explicit Ambience(World& world) : world(world) {}
    // Held by reference, so the world must outlive this object.
    World& world;
};

}  // namespace

// Puts new adapters in place of whatever was set before. Ambience creates its objects in the world
// given here, so another world needs another call.
void BringInBackgroundSoundTables(World& world) {
    BackgroundSoundTables::music = std::make_shared<Music>();
    BackgroundSoundTables::ambience = std::make_shared<Ambience>(world);
}

}  // namespace game
