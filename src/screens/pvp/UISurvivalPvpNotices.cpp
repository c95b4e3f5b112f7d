/*
 * Tells the player what happens in a survival pvp battle: who fell to whom, what is about to
 * appear and which buffs were found. ShowKill settles who the killer is, lets TellVictory or
 * TellFall choose the words by his flag, and touches the labels only if there are any. ShowAlarm
 * stores when the world boss ends the game, and Count turns that into seconds until it has passed.
 * AmountOf serves both the kill notice and the buff list, so a buff's amount reads alike in both.
 */
#include "screens/pvp/UISurvivalPvpNotices.h"

#include "account/hero/AbilityUtility.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/survival/SurvivalPvpGimmick.h"
#include "data/Enums.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/HeroRecords.h"
#include "data/PvpRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UISurvivalPvpNotification, labelKillerName, labelTargetName, labelKillDescMain, labelKillDescSub, texKillerPort, texTargetPort)
MEMBERS(UISurvivalPvpSpawnAlarm, labelSpawnDesc, labelWorldBossCntdown, switcherIsEnemyAlarm, worldbossCntdownObj)
MEMBERS(UISurvivalPvpBuffListElem, sprIcon, labelAmt)
MEMBERS(UISurvivalPvpBuffList)

namespace {

using Consts = SurvivalPvpConsts;

// ---- who has brought down whom ----

struct Told {
    String main, sub;
};

String Words(const std::string& key) { return Localizer::LT(String(key)); }
/// As the banners speak of him: ours, a rival, or one of those who live there.
String KindOf(const IActor& actor, const std::string& keys) {
    // The flag is asked before the type, so anyone on Red gets "1", even if he is no hero. A hero
    // of another flag makes "code.uisurvivalpvpkill." into "code.uisurvivalpvpkill.2".
    return Words(keys + (actor.TeamFlag == TeamFlagType::Red ? "1" : actor.ActorType == ActorType::Hero ? "2" : "3"));
}
String AmountOf(int32_t buff) {
    // An amount of 15 reads "15" for an ability that is no percentage, and "15%" for the others.
    return Format(AbilityUtility::IsNonPercentAbility(ExtraBuffOpUtil::GetAbilityType(buff)) ? "{0}" : "{0}%",
                  ExtraBuffOpUtil::GetAbilityAmount(buff));
}

/// By somebody of ours.
Told TellVictory(const IActor& target, const IActor& killer, int32_t buff) {
    const std::string wall = "code.uisurvivalpvpkillgimmick.", kill = "code.uisurvivalpvpkill.";
    const int32_t race = target.Parameter().RaceType(), points = SurvivalPvpContext::PointsFor(target);
    // Walls and mimics have sentences of their own, so they are sorted out before the general
    // case, which would name them only by KindOf.
    if (race == Consts::RaceTypeForGoldWall) return {Words(wall + "1"), Words(wall + "3")};
    if (race == Consts::RaceTypeForMimic) return {Words(wall + "2"), Words(wall + "4")};
    if (target.IsTreasureBox()) {
        // A chest without a buff, for which ShowKill is given -1, yields an empty sentence, and so
        // no banner.
        if (buff < 1) return {};
        const String strength =
            SkillDescTool::BuildAbilityName(ActorAbilityType(ExtraBuffOpUtil::GetAbilityType(buff))) + " " + AmountOf(buff);
        return {Localizer::LTFormat("code.uisurvivalpvpkillbuffchest.1", strength, Words(wall + "6")), Empty};
    }
    // The second line stays empty when the target brings no points, rather than promising 0.
    return {Localizer::LTFormat("code.uisurvivalpvpkill.4", KindOf(killer, kill), KindOf(target, kill)),
            points > 0 ? Localizer::LTFormat("code.uisurvivalpvpkill.5", points) : String(Empty)};
}
/// By whoever is against us, or by what comes out of the floor.
Told TellFall(const IActor& target, const IActor& killer) {
    const std::string fixture = "code.uisurvivalpvpdiedbyfixture.", died = "code.uisurvivalpvpdied.";
    const int32_t race = killer.Parameter().RaceType();
    // The killers known by race come before IsTrap, so each keeps its own sentence even if IsTrap
    // should hold for it as well.
    if (race == Consts::RaceTypeForDamageAreaActor)
        return {Localizer::LTFormat("code.uisurvivalpvpdiedbyfixture.4", KindOf(target, fixture)), Empty};
    // A cannon's kill is told only when it hits Red. For other targets the main text is empty and
    // ShowKill returns false.
    if (race == Consts::RaceTypeForCannon) return {target.TeamFlag == TeamFlagType::Red ? Words(fixture + "6") : String(Empty), Empty};
    if (killer.IsTrap()) return {Words(fixture + "5"), Empty};
    return {Localizer::LTFormat("code.uisurvivalpvpdied.4", KindOf(target, died), KindOf(killer, died)), Empty};
}

/// Our heroes by their own names, rivals by their company's. What is no hero is told by the sentence.
String NameOf(const IActor& actor) {
    if (actor.ActorType != ActorType::Hero) return Empty;
    // A rival whose ActorName is empty falls back to the name of his hero, so the label isn't left
    // blank.
    const bool hasCompany = actor.TeamFlag != TeamFlagType::Red && !actor.ActorName.empty();
    return hasCompany ? actor.ActorName : ActorDescTool::GetActorName(actor.Parameter().RaceType());
}
void ShowWho(const Ref<UILabel>& name, const Ref<UITexture>& face, const IActor& actor) {
    const ActorSchema& who = *actor.Parameter().Schema();
    if (name) name->SetPlainText(NameOf(actor));
    if (face) face->SetPicture(PortraitTable::Instance().GetTexture(who.race, who.costume));
}

}  // namespace

bool UISurvivalPvpNotification::ShowKill(const IActor& target, const IActor* killer, int32_t extraBuff) {
    // A summoned killer is replaced by its master before the tests below. They then also catch a
    // missing master, and a master felled by his own summon.
    if (killer && killer->FindSystem<SummonSlave>()) killer = SummonSlave::MasterOf(*killer);
    if (!killer || killer == &target) return false;  // he fell by what his own blow brought back
    const Told told = killer->TeamFlag == TeamFlagType::Red ? TellVictory(target, *killer, extraBuff) : TellFall(target, *killer);
    // Asked before anything is written, so a refused notice leaves the labels of the last one as
    // they were.
    if (told.main.empty()) return false;
    Write(labelKillDescMain, told.main);
    Write(labelKillDescSub, told.sub);
    ShowWho(labelKillerName, texKillerPort, *killer);
    ShowWho(labelTargetName, texTargetPort, target);
    PlayAnim();
    return true;
}

// ---- who is about to come ----

void UISurvivalPvpSpawnAlarm::ShowAlarm(const SurvivalPvpContext::SpawnCtx& alarm) {
    const String name = ActorDescTool::GetActorName(alarm.race);
    const bool ends = alarm.race == Consts::RaceTypeForWorldboss && alarm.type == SurvivalPvpWorldBossType::GameOver;
    // Set only by the alarm that ends the game. Any other alarm leaves a running countdown alone.
    if (ends) _falls = alarm.spawnTime;
    Write(labelSpawnDesc, ends ? Localizer::LTFormat("code.uisurvivalpvpspawnalarm.4", int32_t(alarm.AlarmTimeBeforeSpawn()), name)
                          : alarm.race == Consts::RaceTypeForWorldboss ? Localizer::LTFormat("code.uisurvivalpvpspawnalarm.3", name)
                          : alarm.race == Consts::RaceTypeForGoldWall  ? Localizer::LTFormat("code.uisurvivalpvpspawnalarm.6", name)
                          : alarm.race == Consts::RaceTypeForMimic     ? Localizer::LT("code.uisurvivalpvpspawnalarm.5")
                                                                       : Localizer::LT("code.uisurvivalpvpspawnalarm.9"));
    // Everything but the gold wall and the mimic counts as an enemy here, also a race that got
    // only the general sentence above.
    Switch(switcherIsEnemyAlarm, alarm.race != Consts::RaceTypeForGoldWall && alarm.race != Consts::RaceTypeForMimic);
    PlayAnim();
}
void UISurvivalPvpSpawnAlarm::HideWorldBossCountdown() {
    // A negative time means that nothing is counted; Count returns at once until ShowAlarm sets a
    // new one.
    _falls = -1;
    Show(worldbossCntdownObj, false);
}
void UISurvivalPvpSpawnAlarm::Count(const SurvivalPvpContext& run) {
    // The countdown waits until the alarm's own animation is over.
    if (_falls < 0 || IsPlayingAnim()) return;
    // Cut down to whole seconds: with _falls at 90 and the battle at 84.4, 5.6 are left and 5 is
    // shown. During the last second it shows 0.
    const int second = int(_falls - run.BattleTime());
    // Compares the times themselves, because the cast also turns -0.4 into 0 and the countdown
    // would stay up to a second too long.
    if (_falls < run.BattleTime()) return HideWorldBossCountdown();
    Show(worldbossCntdownObj, true);
    // Count runs every frame, but the text is built and written only when the second changes.
    if (std::exchange(_second, second) != second)
        Write(labelWorldBossCntdown, Localizer::LTFormat("code.uisurvivalpvpspawnalarm.10", second));
}

// ---- what makes the company stronger ----

void UISurvivalPvpBuffListElem::OnRefresh() {
    using enum ActorAbilityType;
    // The second part is the end of a sprite's name, not always the enumerator's: MoveSpdRate uses
    // "MoveSpeed", and both shields share "Shield". A type that isn't listed here shows
    // "Battle_Item_Buff_Blank".
    constexpr std::pair<ActorAbilityType, const char*> Signs[] = {
        {MagAtkRate, "MagAtkRate"}, {PhyAtkRate, "PhyAtkRate"},           {AllAtkRate, "AllAtkRate"}, {MagDefRate, "MagDefRate"},
        {PhyDefRate, "PhyDefRate"}, {AllDefRate, "AllDefRate"},           {HpRate, "HpRate"},         {MoveSpdRate, "MoveSpeed"},
        {AtkSpdRate, "AtkSpdRate"}, {CriticalDmgRate, "CriticalDmgRate"}, {UsableShield, "Shield"},   {Shield, "Shield"}};
    const auto* sign =
        std::ranges::find(Signs, ActorAbilityType(ExtraBuffOpUtil::GetAbilityType(Source())), [](const auto& each) { return each.first; });
    if (sprIcon) sprIcon->SetSprite(String("Battle_Item_Buff_") + (sign == std::end(Signs) ? "Blank" : sign->second));
    Write(labelAmt, AmountOf(Source()));
}

}  // namespace game
