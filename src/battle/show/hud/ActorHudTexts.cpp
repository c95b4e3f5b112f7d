// What happens to a fighter, in numbers and words over him.

#include <algorithm>

#include "account/hero/SkillDescTool.h"
#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/hud/ActorHud.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/screen/ModeLook.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/tables/BattleTables.h"
#include "data/tables/ColorTable.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "text/Localizer.h"

namespace game {

namespace {

/// Notices with this id are renewed or taken away while it lasts.
constexpr int32_t InvulnerableNotice = int32_t(ActorConditionType::Invulnerable);

bool IsOurs(const IActor& actor) { return actor.TeamFlag == HudRoot::OwnSide(); }

/// The player chooses whose blows have numbers.
bool HasNumber(const IActor& who, const IActor* attacker) {
    // The attacker may be null, as for reflected damage; under Control then only the fighter
    // himself counts.
    const auto mode = GameOptionManager::Instance().ShowDamageInfoActorMode();
    if (mode == ShowDamageInfoActorModeType::Control) return who.IsControlled() || (attacker && attacker->IsControlled());
    return mode == ShowDamageInfoActorModeType::All;
}

/// Who only watches sees figures, and numbers when he asks for them.
bool IsQuiet() {
    // Settings are looked up only in modes where everybody is watched, so in other modes nothing
    // is held back.
    const TeamSaveData* settings = ModeLook::Current().watchesEverybody ? Session::Instance().TeamSaveData() : nullptr;
    return settings && !settings->ShowFlagPvpDamage();
}

/// Over his head; of somebody large, on the side from which he is struck.
Vec3 NumberPlace(const IActor& who, const IActor* attacker) {
    constexpr float Large = 1, High = 0.9f;
    // For a height of 2 the place is 1.8 above his feet. With a radius of 1.5 it also moves 1.5
    // towards the attacker, level with the ground, since the height difference is left out.
    Vec3 place = who.Position() + Vec3{0, who.Height() * High, 0};
    if (attacker && who.Radius() >= Large) {
        const Vec3 way = attacker->Position() - who.Position();
        place += Normalized(Vec3{way.x, 0, way.z}) * who.Radius();
    }
    return place;
}

// The cast cuts the fraction off: 12.9 becomes 12. Callers therefore leave out amounts below 1,
// which would read as 0.
String Amount(float amount) { return Format("{0:N0}", int64_t(amount)); }

}  // namespace

// Called once from Init. Some events give a text at once; others only fill sums, places or buffs,
// which Advance looks at each frame and shows when they are due.
void ActorHud::Listen() {
    ActorEvents& events = body->Events();
    events.Damaged.Add(this, [this](IActor&, const DamageInfo& info) { OnDamaged(info); });
    events.Healed.Add(this, [this](IActor& who, const HealInfo& info) {
        ShowBar();
        // A smaller heal still shows the bar, but has no number.
        if (info.amount >= 1)
            AddDamageText(IsOurs(who) ? "heal_friend" : "heal_enemy", "+" + Amount(info.amount), NumberPlace(who, nullptr));
        if (info.isPotion) AddHudText("potion", Localizer::LT("code.actorhud.9"));
    });
    events.Evaded.Add(this, [this](IActor& who, IActor* attacker, int32_t) {
        AddDamageText("miss", Localizer::LT("ui.battle.dodged"), NumberPlace(who, attacker));
    });

    // Drained and exploited health go into one sum, which AddAccumInfo tells.
    events.HpDrained.Add(this, [this](IActor&, float amount) { accumDrain += amount; });
    events.HpExploited.Add(this, [this](IActor&, float amount) { accumDrain += amount; });
    events.HpLosed.Add(this, [this](IActor&, float amount) {
        ShowBar();
        AddHudText("drain_target", Format(Localizer::LT("code.actorhud.3").View(), amount));
    });
    events.ConditionIgnored.Add(this, [this](IActor&, IActor*, ActorConditionType type) {
        AddHudText("condition_ignore", Format(Localizer::LT("code.actorhud.14").View(), SkillDescTool::BuildConditionName(type)));
    });
    events.NoDamagedByCondition.Add(this, [this](IActor&, const DamageInfo&, ActorConditionType type) {
        if (type == ActorConditionType::PhyDmgImmune) AddHudText("phy_dmg_immune", Localizer::LT("ActorAbility_PhyDmgImmune"));
        if (type == ActorConditionType::MagDmgImmune) AddHudText("phy_dmg_immune", Localizer::LT("ActorAbility_MagDmgImmune"));
        // A blow that does nothing renews the notice that is there instead of adding another. It
        // is found by the id under which it was added.
        if (type == ActorConditionType::Invulnerable && root) root->RestartText(*body, InvulnerableNotice);
    });
    events.ConditionAdded.Add(this, [this](IActor&, IActor*, ActorConditionType type) {
        if (type == ActorConditionType::Invulnerable) AddHudText("invulnerable", Localizer::LT("code.actorhud.12"), InvulnerableNotice);
    });
    events.ConditionRemoved.Add(this, [this](IActor&, ActorConditionType type) {
        if (type == ActorConditionType::Invulnerable && root) root->RemoveText(*body, InvulnerableNotice);
    });

    events.BattlePointBoosted.Add(this, [this](IActor&, int32_t amount) { AddHudText("inc_bp", Format("BP +{0}", amount)); });
    events.Kill.Add(this, [this](IActor& who, IActor& fallen) {
        // Counted only in modes of the flag kind, and neither for his own death nor for somebody
        // who can't be a target.
        if (!GameModeUtility::IsFlagPvp(Stage::CurrentMode().Type) || fallen.CantBeTarget || &who == &fallen) return;
        ++kills;
        AddDamageText("kill", kills == 1 ? Localizer::LT("ui.battle.felledfirst") : Localizer::LTFormat("ui.battle.felled", kills),
                      NumberPlace(who, nullptr));
    });

    events.SkillUse.Add(this, [this](IActor& who, Skill&) {
        // Each skill starts the count anew, and only a hero who is led at that moment has one.
        showsChain = who.IsControlled();
        chainPlaces.clear();
    });
    events.Attack.Add(this, [this](IActor& who, IActor& target, const DamageInfo& info) {
        // Only blows that carry stack damage and really hurt count. The place is kept, not the
        // target, so the count can still be shown if he is gone by then.
        if (showsChain && who.IsControlled() && info.amount > 0 && info.damageType & int32_t(DamageType::Stack))
            chainPlaces.push_back(target.CenterPos());
    });
    events.BuffAddedToTarget.Add(this, [this](IActor& who, IActor& target, const BuffInfo& info) {
        // Buffs on somebody whom the caster can't recognize as a target are passed over, so
        // neither text nor effect comes of them.
        if (!ActorExtensions::CanBeRecognizedForTargetBy(target, who, false)) return;
        const SkillData* skill = RowOf::Skill(info.skillType);
        if (info.amount == 0 || (skill && skill->HasTag(int32_t(SkillTagType::Equip) | int32_t(SkillTagType::Awaken)))) return;
        // For a single target his own hud tells it. Find gives one that does nothing if he has
        // none, so no check is needed.
        if (info.isForOne) return IActorHud::Find(target).AddActorBaseBuffDebuffText(info.ability, info.amount);
        // For a group the caster's hud gathers the targets, so that one notice can stand for all
        // of them.
        AddBuff(info.ability, info.amount, target);
        target.EffectSystem().PlayBuffDebuffMarkEffect(info.amount > 0);
    });
}

// The order of the tests matters. Sacrifice and reflection are only summed, slow harm becomes
// words, and only what is left over can become a number. The hit type is a set of bits, so the
// first test that matches decides.
void ActorHud::OnDamaged(const DamageInfo& info) {
    if (info.hitType & HitTypeDefine::Sacrifice) {
        accumSacrifice += info.amount;
        return;
    }
    if (info.hitType & HitTypeDefine::Reflect) {
        accumReflect += info.amount;
        return;
    }
    if (info.amount < 1) return;
    ShowBar();
    static constexpr struct {
        int32_t hitType;
        const char *kind, *words;
    } Slow[] = {{HitTypeDefine::Bleeding, "bleeding", "code.actorhud.1"},
                {HitTypeDefine::Poisoning, "poisoning", "code.actorhud.2"},
                {HitTypeDefine::Burning, "burning", "code.actorhud.15"}};
    // This comes before HasNumber, so the player's choice of whose blows have numbers doesn't hold
    // these words back.
    for (const auto& harm : Slow)
        if (info.hitType & harm.hitType) return AddHudText(harm.kind, Format(Localizer::LT(harm.words).View(), info.amount));
    if (!HasNumber(*body, info.attacker)) return;
    // The pieces make the name of a skin: a critical blow with stack damage on an enemy gives
    // "enemy_criticaldmg_s".
    std::string kind = IsOurs(*body) ? "player_" : "enemy_";
    kind += info.isCritical ? "criticaldmg" : "normaldmg";
    if (info.damageType & int32_t(DamageType::Stack)) kind += "_s";
    // AddDamageText has no parameter for the attacker and reads him from here, so he must be set
    // just before the call.
    lastAttacker = info.attacker;
    AddDamageText(kind, Amount(float(info.amount)), NumberPlace(*body, info.attacker));
}

void ActorHud::AddDamageText(std::string_view kind, const String& text, Vec3 place) {
    // The count of the fallen is shown even to those who have turned the other numbers off.
    if (IsQuiet() && kind != "kill") return;
    const DamageTextSkin* skin = DamageTextSkinTable::ShouldShowSkin(kind) ? DamageTextSkinTable::GetSkin(kind) : nullptr;
    const IActor* attacker = lastAttacker.Get();
    // Cleared before the test below, so that even a text that isn't shown uses him up. Otherwise a
    // later heal would drift away from an old attacker.
    lastAttacker = nullptr;
    if (!skin || !root || !IsSeen()) return;
    const bool concernsPlayer = body->IsControlled() || (attacker && attacker->IsControlled());
    FloatingText::Look look;
    look.size = float(skin->fontSize);
    // Who struck matters as well: a number over an enemy has the controller's scale if the
    // player's hero dealt the blow.
    look.scale = concernsPlayer ? skin->scaleForController : skin->scaleForNonController;
    look.color = skin->textColorConfig.isMono ? skin->textColorConfig.monoColor : skin->textColorConfig.startColor;
    look.letterSpacing = skin->spacingX;
    look.rises = &skin->offsetCurve;
    look.grows = &skin->scaleCurve;
    look.fades = &skin->alphaCurve;
    look.drifts = &skin->horzWeightCurve;
    if (attacker && attacker != body.Get()) {  // away from the blow
        const Vec2 way = root->Sight().Share(body->Position()) - root->Sight().Share(attacker->Position());
        // The sideways part of the direction on the screen, from -1 to 1: a way of (3, 4) gives 3
        // / 5 = 0.6. If both stand at the same point there, it is 0, which also avoids a division
        // by zero.
        look.driftWeight = Length(way) > 0 ? way.x / Length(way) : 0;
    }
    root->AddText(look, text, nullptr, place, {&body->Object(), skin->stack ? -1 : -2, skin->stack ? skin->spacingY : 0}, skin->uniqueId);
}

/// Words are for those who want them.
void ActorHud::AddHudText(std::string_view kind, const String& text, int32_t userId) {
    if (IsQuiet()) return;
    if (IsSeen() && root) root->AddNotice(kind, text, &body->Object(), body->Position(), body->Height(), userId);
}

void ActorHud::ShowLevelUp() { AddHudText("level_up", "Level Up"); }
void ActorHud::ShowGainExp(int exp) { AddHudText("gain_exp", Format("Exp +{0}", exp)); }

/// What comes many times a second is told once a second.
void ActorHud::AddAccumInfo() {
    // Advance calls this after he has been seen for over a second without a break. While he is
    // unseen the time stays at 0 but the sums go on growing, so they are told together once he has
    // been in sight again that long.
    accumTime = 0;
    // The exchange reads the sum and empties it in one step, so nothing is told twice.
    if (const float drained = std::exchange(accumDrain, 0.0f); drained > 0) {
        ShowBar();
        AddHudText("drain_invoker", Format(Localizer::LT("code.actorhud.6").View(), drained));
    }
    if (const int32_t amount = std::exchange(accumSacrifice, 0); amount > 0) {
        ShowBar();
        AddHudText("sacrifice", Format(Localizer::LT("code.actorhud.7").View(), amount));
    }
    if (const int32_t amount = std::exchange(accumReflect, 0); amount > 0) {
        ShowBar();
        // The bar appears in any case; only the words depend on the player's choice of numbers.
        if (HasNumber(*body, nullptr)) AddHudText("reflect", Format(Localizer::LT("code.actorhud.8").View(), amount));
    }
}

/// The skill of the hero who is led has struck several whom it had marked. One alone needs no count.
void ActorHud::ShowChain() {
    // Advance calls this in the first frame that finds a place noted. Later blows of the same
    // skill are not counted, since only the next SkillUse can turn it on again.
    showsChain = false;
    if (chainPlaces.size() == 1) return chainPlaces.clear();
    Vec3 middle;
    // The mean of all places: two at x = 2 and x = 6 add 1 and 3, so the text stands at 4.
    for (const Vec3 place : chainPlaces) middle += place * (1 / float(chainPlaces.size()));
    AddDamageText("chain", Format("×{0}", chainPlaces.size()), middle);
    chainPlaces.clear();
}

// ---- abilities that rise and fall ----

void ActorHud::AddActorBaseBuffDebuffText(ActorAbilityType ability, float amount) {
    // Others can call this through IActorHud, perhaps when the fighter is already gone.
    if (body) AddBuff(ability, amount, *body);
}
void ActorHud::AddBuff(ActorAbilityType ability, float amount, IActor& target) {
    const bool rises = amount > 0;
    // Rise and fall of one ability are kept apart, so they don't cancel out but give two notices.
    auto same = std::ranges::find_if(buffs, [&](const Buff& buff) { return buff.ability == ability && buff.rises == rises; });
    // The time is that of the first one. Later ones join without making the wait longer, so a
    // steady stream can't hold the notice back.
    if (same == buffs.end()) same = buffs.insert(same, {GetWorld().Clock().time, ability, rises, {}});
    // Somebody who gets the same buff twice counts once, or he would pull the middle towards
    // himself and a lone target would look like two.
    if (std::ranges::find(same->targets, &target) == same->targets.end()) same->targets.push_back(&target);
}

/// One notice for all of a kind: over the one whom it concerns, or amid them.
void ActorHud::ShowBuffs() {
    constexpr double Patience = 0.25;
    const double now = GetWorld().Clock().time;
    for (size_t i = 0; i < buffs.size();) {
        // An entry begun at 10.0 is still held at 10.25 and goes in the first frame after that.
        if (now - buffs[i].time <= Patience) {
            ++i;
            continue;
        }
        // Moved out before the erase, which would destroy it. The index stays, for the next entry
        // now lies in this slot.
        const Buff buff = std::move(buffs[i]);
        buffs.erase(buffs.begin() + ptrdiff_t(i));
        Vec3 middle;
        float height = 0, count = 0;
        IActor* one = nullptr;
        for (const auto& target : buff.targets) {
            // Who is gone or hidden from the player is left out, so the place of the notice
            // doesn't give him away.
            if (!target || !FogOfWar::VisibleManager::ShowsToPlayer(*target)) continue;
            one = target.Get();
            middle += target->Position();
            height = std::max(height, target->Height());
            ++count;
        }
        // With nobody left the notice is dropped, and the division by the count below can't meet a
        // zero.
        if (count == 0 || !root) continue;
        const bool isShield = buff.ability == ActorAbilityType::Shield || buff.ability == ActorAbilityType::UsableShield;
        const auto [kind, words] = !buff.rises ? std::pair{"debuff", "code.actorhud.11"}
                                   : isShield  ? std::pair{"shield", "code.actorhud.13"}
                                               : std::pair{"buff", "code.actorhud.10"};
        // For one target his object goes along; for several there is none, only the mean of their
        // places and the height of the tallest.
        root->AddNotice(kind, Format(Localizer::LT(words).View(), SkillDescTool::BuildAbilityName(buff.ability)),
                        count == 1 ? &one->Object() : nullptr, middle * (1 / count), height, 0);
    }
}

}  // namespace game
