/*
 * Gives the record system the names that belong to the enumerators of the shared game enums. A
 * table of this kind works from number to name: in EventRules.cpp, AddJumpingEventData asks one
 * for the name of an event type and has to cope with a number that has none. The entries run in
 * one list per enum and hold no logic, so nothing here depends on the order in which the enums
 * come. Names such as None, All and PureSuport occur in more than one enum, and each enum keeps
 * its own entry for them.
 */
#include "data/Enums.h"

#include "engine/record/Record.h"

namespace game {

// A bare entry serves as both the enumerator and its name. A pair splits the two: (Reserved1,
// "__Reserved1") has the enumerator Reserved1 and the name __Reserved1, because C++ reserves
// identifiers with two underscores in a row. RECORD_ENUM_NAMED does the same for the enum itself,
// since the dot in "Arena.ActorBuffTargetType" can't be part of an identifier. Respelling a bare
// entry therefore changes its name too; to keep the old name, turn the entry into a pair. Markers
// such as Category1Begin and Weapon_End are entries like the rest, so a name found here need not
// stand for a real condition or item.
RECORD_ENUM(AIAggressionTacticsType, VeryLow, Low, Normal, High, VeryHigh, Auto)
RECORD_ENUM(AITargetTacticsType, Protection, FreeRoll, Destruction, Assassination, Interception, Auto, EscortTarget, DefenseTarget,
            FragPointBegin, FragPoint1, FragPoint2, FragPoint3, FragPoint4, FragPoint5, FragPoint6, FragPoint7, FragPoint8, FragPoint9,
            FragPoint10, FragPoint11, FragPoint12, FragPoint13, FragPoint14, FragPoint15, FragPoint16, FragPoint17, FragPoint18,
            FragPoint19, FragPoint20, FragPointEnd, FlagPvpFreeRole, FlagPvpInterception, FlagPvpMeleeDealerAssasination,
            FlagPvpSupportAssasination, FlagPvpRangeDealerAssasination)
RECORD_ENUM(ActorAbilityType, Stm, Str, Int, Res, MagAtk, PhyAtk, AllAtk, MagAtkRate, PhyAtkRate, AllAtkRate, MagDef, PhyDef, AllDef,
            MagDefRate, PhyDefRate, AllDefRate, Hp, HpRate, MoveSpdRate, AtkSpdRate, Critical, CriticalDmgRate, CriticalDef,
            AllCCSuccessChance, AllCCDefenseChance, (Reserved1, "__Reserved1"), (Reserved2, "__Reserved2"), (Reserved3, "__Reserved3"),
            (Reserved4, "__Reserved4"), (Reserved5, "__Reserved5"), (Reserved6, "__Reserved6"), (Reserved7, "__Reserved7"),
            AllAbnormalSuccessChance, AllAbnormalDefenseChance, (Reserved8, "__Reserved8"), (Reserved9, "__Reserved9"),
            (Reserved10, "__Reserved10"), (Reserved11, "__Reserved11"), Accuracy, Evade, NormalEnemyAtkRate, WorldBossAtkRate, PvPAtkRate,
            RaidAtkRate, NormalEnemyDefRate, WorldBossDefRate, PvPDefRate, RaidDefRate, HpRecoverPerSec, HpRecoverPerKill,
            (Reserved12, "__Reserved12"), MpRecoverPerSec, MpRecoverPerKill, (Reserved13, "__Reserved13"), ReflectAllDmgRate,
            ReflectPhyDmgRate, ReflectMagDmgRate, CooltimeReductionRate, UsableShield, SkillAtkRate, SkillDefRate, Shield, GiveHeal,
            DefPiercing, EliteEnemyAtkRate, EliteEnemyDefRate, RecvHeal, HpDrain, UltimateSkillAtkRate, CCFrozenIgnChance, CCDownIgnChance,
            CCCharmIgnChance, CCFearIgnChance, (Reserved14, "__Reserved14"), (Reserved15, "__Reserved15"), Tough, DefaultAttackAtkRate,
            (Reserved16, "__Reserved16"), (Reserved17, "__Reserved17"), (Reserved18, "__Reserved18"), (Reserved19, "__Reserved19"),
            CriticalDmgDefRate, UltimateSkillDefRate, DefaultAttackDefRate, (Reserved20, "__Reserved20"), (Reserved21, "__Reserved21"),
            (Reserved22, "__Reserved22"), (Reserved23, "__Reserved23"), InvMaxHpAtkRate, DamageAmp, ReflectNormalHitByDefToAtk,
            FocusedNormalHitAtkRate, FocusedNormalHitHpToAtkRate, LowHpMeAtkRate, LowHpEnemyAtkRate, DefToAtk, DefToAtkStatic, AtkToDef,
            AtkToDefStatic, DefToMeleeAtk, DefToMeleeAtkStatic, MeleeAtkRate, RangeAtkRate, LimitDamageByMaxHp, CriticalDmgRateToAtkRate,
            SkillAtkRateToAtkRate, LimitDamageByMaxHp2, ExEnd, None, CategoryBornStart, CategoryBornEnd, CategoryExStart, CategoryExEnd,
            MaxCount)
RECORD_ENUM(ActorConditionType, None, Category1Begin, Limiting, Frozen, Down, Hold, Category1End, Category2Begin, Charm, Fear, Silence,
            Blind, Taunt, Category2End, Category3Begin, Bleeding, Poisoning, Burning, Category3End, Category4Begin, Sacrifice, Stealth,
            DeathMark, Invulnerable, CCImmune, AbnormalImmune, BlockProjectile, Airborne, Hide, MovingCCImmune, AbsorbImmune, PhyDmgImmune,
            MagDmgImmune, AquaBuff, Exploit, Category4End, AllCC, AllAbnormal)
RECORD_ENUM(ActorPositionType, None, PureTanker, OffensiveTanker, MeleeAttacker, RangedAttacker, PureSuport, AttackSupport, HybridAttacker,
            All)
RECORD_ENUM(ActorRoleType, None, Warrior, Supporter, Specialist, Assassin, ProtectProp, All)
RECORD_ENUM_NAMED(Arena_ActorBuffTargetType, "Arena.ActorBuffTargetType", Actor, Team)
RECORD_ENUM_NAMED(BalanceDataSerializer_Lib, "BalanceDataSerializer.Lib", Binary, Compiled)
RECORD_ENUM(DamageType, None, Physical, Magic, HpIsUnder, HpIsOver, Stack, Distance, All)
RECORD_ENUM(GameResourceType, None, Energy, Gold, Crystal, Mileage, Honor, BossCoin, RaidCoin, CostumeCoin, (ExplorerAp, "__ExplorerAp"),
            (ActorSp, "__ActorSp"), (TeamSp, "__TeamSp"), GuildCoin, GCoin, GuildScore, HuntScore, (DungeonRaidPoint, "__DungeonRaidPoint"),
            GloryCoin, GotchaCoin, PetCoin, ChessFreeCoin, ChessPaidCoin, ChessToken, ChessActorCard, TeamExp, HeroExp, ItemExp,
            ActorEnchantExp, HunterExp, CookExp, AlcExp, GuildExp, Actor, Item, (Box, "__Box"), Gotcha, ChessActorGotcha, GuildSquare,
            GuildMark, GuildOrnament, (RaidTicket, "__RaidTicket"), (TeamActionPoints, "__TeamActionPoints"), Costume, UI_GuildScore,
            UI_GainableGuildScore, (UI_GainableDungeonRaidPoint, "__UI_GainableDungeonRaidPoint"), FreeCrystal, PaidCrystal)
RECORD_ENUM(GotchaID, InvalidSet, Equip_GotchaShopSet, Etc_GotchaShopSet, EquipGotchaSet, EquipGotchaSet_End, PointGotchaSet,
            RozoSupportBonus_Start, RozoSupportBonus_MegapHone, RozoSupportBonus_Castanets, RozoSupportBonus_Pompom, RozoSupportBonus_End,
            ShopGotchaSet, ShopGotchaSet_End, SelectGotchaSet, SelectGotchaSet_End, EventGotchaSet, EventGotchaSet_End,
            SpecialGotchaEquipSet_Start, SpecialGotchaEquipSet_End, DestinyGotchaSet_Start, DestinyGotcha_Renewal_1,
            DestinyGotcha_Renewal_10, DestinyGotchaSet_End, GloryShopGotcha_1)
RECORD_ENUM(GotchaShowType, Custom, Straight, Interactive, Select, StraightCard)
RECORD_ENUM(ItemMatchingTag, PhysicalAtk, MagicAtk, Defense, PureTanker, OffensiveTanker, MeleeAttacker, RangedAttacker, PureSuport,
            AttackSupport, All)
RECORD_ENUM(ItemPotentialTableType, Base, Poten_001, Poten_002, Poten_003, Poten_004, Poten_005, Poten_006, Poten_007, Poten_008, Poten_009,
            Poten_010, ShopGotchaCrystal, ShopGotchaGold, ShopGotchaMileage, ShopGotchaWanderer_C, ShopGotchaWanderer_B,
            ShopGotchaWanderer_A, Craft, ChangeOp, CraftHigh)
RECORD_ENUM(ItemType, None, Equipment_Start, Weapon_Start, Weapon_End, Armor_Start, Armor_End, Rune_Start, MagicRune_End, DevilRune_Start,
            Rune_End, ElStone_Start, ElStone_End, Accessory_Start, Accessory_End, ExcWeapon_Start, ExcWeapon_6_Start, ExcWeapon_8_Start,
            ExcWeapon_End, Treasure_Start, Treasure_End, Talisman_Start, Talisman_End, Pet_Start, Pet_End, Equipment_End, Material_Start,
            Mat_Evolution_Start, Mat_Evolution_End, Mat_Attr_Start, Mat_Attr_End, Mat_Awaken_Start, Mat_Awaken_End, Mat_Mob_Start,
            Mat_Mob_End, Mat_Essence_Start, Mat_Essence_End, Mat_Cook_Start, Mat_Cook_End, Mat_Alchemy_Start, Mat_Alchemy_End,
            Mat_Event_Start, Mat_Event_End, Mat_JumpingEvent_Start, Mat_JumpingEvent_End, Mat_Smith_Start, Mat_Smith_End, Mat_Upgrade_Start,
            Mat_Upgrade_End, Mat_EventShopCost_Start, Mat_EventShopCost_End, Material_End, Meal_Start, Meal_End, ExpPotion_Start,
            ExpPotion_End, EnchantStone_Start, EnchantStone_End, ActorCard_Start, ActorCard_Wildcard, ActorCard_End, ActorGrowTicket_Start,
            ActorGrowTicket_End, ChessActorRewardTicket_Start, ChessActorRewardTicket_End, GotchaTicket_Start, GotchaTicket_End,
            Emblem_Start, Emblem_End, Emoticon_Start, Emoticon_End)
RECORD_ENUM(RaceTag, None, Melee, Range, Male, Female, Water, Fire, Earth, Wind, Dark, Light, AttrTagMask, Pet, Supply, Switch, Trap,
            RozoPet, TreasureBox, Dummy, BT, All)
RECORD_ENUM(SeasonPassType, None, SeasonPass_001, SeasonPass_002, SeasonPass_003, SeasonPass_004)

}  // namespace game
