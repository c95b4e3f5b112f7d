#include "battle/show/hud/ActorHud.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/hud/UIHpBar.h"
#include "data/TeamRecords.h"
#include "data/tables/ColorTable.h"
#include "engine/object/Members.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "ui/UIFollowTarget.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(ActorHud, bar, labelName, all, role, sprRole)

IActorHud& IActorHud::Find(const IActor& actor) {
    struct NullActorHud : IActorHud {};
    static NullActorHud none;
    ActorHud* hud = HudRoot::Instance() ? HudRoot::Instance()->FindHud(actor) : nullptr;
    if (hud) return *hud;
    return none;
}

void ActorHud::Init(HudRoot& hudRoot, IActor& actor) {
    root = &hudRoot;
    body = &actor;
    barType = actor.HpBar;
    master = SummonSlave::MasterOf(actor);
    trail.Begin(actor.CurHpRatio());
    const auto takeMark = [this] {
        if (protectMark) protectMark->Destroy();
    };
    actor.Events().Destroyed.Add(this, [this, takeMark](IActor&) {
        takeMark();
        Object().Destroy();
    });
    actor.Events().Died.Add(this, [this, takeMark](IActor&, IActor*) {
        takeMark();
        HideHpBar(false);
    });
    actor.Events().Revived.Add(this, [this](IActor&) { ShowBar(); });
    Listen();
    Fit(false);
    RefreshName();
    if (all) all->SetAlpha(0);
    if (actor.HasTag(DefenseTargetActor) && !actor.HasTag(EscortTargetActor)) ShowProtectMark();
}

/// Over what others want to see fall.
void ActorHud::ShowProtectMark() {
    constexpr float AboveHead = 1.7f;  // posts are taller than the bodies that are struck
    protectMark = UILoader::Instantiate("ui/prefab/ProtectMark");
    if (protectMark) UIFollowTarget::Attach(*protectMark, root->Object(), 0, body->Height() + AboveHead).target = &body->Object();
}

// ---- the bar ----

void ActorHud::SetHpBarType(HpBarType type) {
    barType = type;
    Fit(isLarge);
}
HpBarType ActorHud::GetHpBarType() const {
    if (barType != HpBarType::Auto || !body) return barType;
    return body->ActorType == ActorType::Hero || body->HasTag(EliteActor) ? HpBarType::Large : HpBarType::Small;
}
void ActorHud::Activate(bool on) { isActive = on; }
void ActorHud::HideHpBar(bool force) {
    barTime = 0;
    if (force) alpha = 0;
}

/// By side, so that players see at a glance whom to strike and whom to guard.
static ColorType HealthColor(const IActor& actor, bool serves) {
    using enum ColorType;
    const bool isOurs = actor.TeamFlag == HudRoot::OwnSide();
    if (isOurs && serves) return CombatGauge_SlaveHp;
    if (actor.HasTag(EscortTargetActor | DefenseTargetActor)) return CombatGauge_EscortTargetHp;
    return isOurs ? CombatGauge_PlayerHp : CombatGauge_EnemyHp;
}

/// In live battles: whoever plays along is known by his name.
static bool IsSomebodyElses(const IActor& actor) { return actor.ActorType == ActorType::Hero && actor.NetId != 0 && !actor.IsControllable; }
/// Alone before a great boss, the player's other heroes stand there as companies of his name: over each of them it would tell nothing.
static bool HasCompanysName(const IActor& actor) {
    return IsSomebodyElses(actor) && (actor.TeamFlag != HudRoot::OwnSide() || actor.ActorName != Team().name);
}

/// Whom the player's hero means, or strikes in his great moment, is shown larger and with his name.
void ActorHud::Fit(bool meant) {
    isLarge = meant;
    isLed = body && body->IsControlled();
    ownSide = HudRoot::OwnSide();
    if (!bar || !body) return;
    const HpBarType type = GetHpBarType();
    if (meant || type == HpBarType::Boss) bar->SetSize(176, 18);
    else if (type == HpBarType::Large) bar->SetSize(112, 16);
    else bar->SetSize(96, 14);
    bar->SetColor(ColorTable::GetColor(HealthColor(*body, master.Get() != nullptr)));
    if (labelName) labelName->Object().SetActive(meant || type == HpBarType::Boss || body->IsSupply() || HasCompanysName(*body));
    PlaceRole();
}

/// Whoever plans a fight needs it of friends; of enemies only where they are heroes of other players.
bool ActorHud::ShowsRole() const {
    const bool isHero = body->ActorType == ActorType::Hero;
    const GameModeType mode = Stage::CurrentMode().Type;
    if (body->TeamFlag == HudRoot::OwnSide()) return isLed || !isHero || !GameModeUtility::IsFlagPvp(mode);
    return isHero && GameModeUtility::IsArenaMode(mode);
}
/// Beside the left end of him whom the player leads, beside the right end of others; and below all bars, for many stand close together.
void ActorHud::PlaceRole() {
    if (!role || !sprRole) return;
    const RaceData* race = body->Parameter().CachedRaceData();
    const auto type = ActorRoleType(race ? race->roleType : 0);
    const bool fights = type != ActorRoleType::None && type != ActorRoleType::ProtectProp;
    role->SetActive(fights && ShowsRole());
    if (!fights) return;
    sprRole->SetSprite(ActorDescTool::GetRoleTypeSpriteName(int32_t(type)));
    const Vec3 place = role->LocalPosition();
    constexpr float Beside = 7;
    const float end = float(bar->Width()) / 2 + Beside;
    role->SetLocalPosition({isLed ? -end : end, place.y, place.z});
}

void ActorHud::RefreshName() {
    if (!labelName || !body) return;
    const String& own = body->ActorName;
    const bool hasOwn = !own.empty() && own.View().front() != '$' && !body->HasTag(MinionActor);  // theirs say where they came from
    const NS_Arena* game = IsSomebodyElses(*body) ? NetworkServiceManager::Find<NS_Arena>() : nullptr;
    const bool winsLevels = game && game->Rule() && !game->Rule()->levelUpExpTable.empty();
    if (winsLevels) labelName->SetPlainText(Format("Lv.{0} {1}", body->Parameter().Level(), own));
    else labelName->SetPlainText(hasOwn ? own : ActorDescTool::GetActorName(body->Parameter().RaceType()));
}

Rect ActorHud::NamePlace() const {
    if (!labelName || !labelName->IsActive() || !all || all->Alpha() <= 0) return {};
    const Vec3 middle = labelName->Object().Position();
    const Vec2 size = labelName->PrintedSize() * (1 / UnitsPerWorld);
    return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
}
void ActorHud::YieldName(bool yields, float seconds) {
    constexpr float Fades = 0.2f;
    const float wanted = yields ? 0.0f : 1.0f, step = seconds / Fades;
    labelName->SetAlpha(std::clamp(wanted, labelName->Alpha() - step, labelName->Alpha() + step));
}

bool ActorHud::IsSeen() const {
    const AnimationStateType state = body->AnimationSystem().CurState();
    const bool arrives = state == AnimationStateType::Spawn1 || state == AnimationStateType::Appear1;  // nobody is there yet to be seen
    return isActive && body->Enabled() && !arrives && FogOfWar::VisibleManager::ShowsToPlayer(*body);
}
bool ActorHud::IsMeant() const {
    const ActorManager& actors = ActorManager::Instance();
    if (actors.FocusTimeStateCount() > 0) return actors.IsInFocusTimeAsTarget(*body);
    const IActor* leader = Stage::PlayerActor();
    return leader && leader != body.Get() && leader->AISystem().GetLockOnTarget() == body.Get();
}
/// Of other companies' heroes, too: one wants to see how a match stands.
bool ActorHud::KeepsBar() const {
    const GameModeType mode = Stage::CurrentMode().Type;
    const bool isMatch = GameModeUtility::IsFlagPvp(mode) || mode == GameModeType::SurvivalPvp;
    return (body->ActorType == ActorType::Hero && (body->TeamFlag == HudRoot::OwnSide() || isMatch)) || IsSomebodyElses(*body) ||
           GetHpBarType() == HpBarType::Boss || (master && master->ActorType == ActorType::Hero);
}

void ActorHud::Advance(float seconds) {
    if (!body) return;
    const bool seen = IsSeen(), meant = seen && IsMeant();
    // After a broken line everybody is made anew, and friends may be there before the player's own hero.
    if (meant != isLarge || body->IsControlled() != isLed || HudRoot::OwnSide() != ownSide) Fit(meant);
    UpdateBar(seconds, seen, meant);
    if (alpha > 0) {
        // Under his feet: nothing hides a face.
        const HudSight& sight = root->Sight();
        float distance = 0;
        const Vec3 place = sight.Place(body->Position() + sight.TowardsEye() * (0.15f + 0.55f * body->Radius()), &distance);
        Object().SetPosition(place);
        if (all) all->SetAlpha(distance > 0 ? alpha * root->Clear(place) : 0);
    } else if (all) {
        all->SetAlpha(0);
    }
    accumTime = seen ? accumTime + seconds : 0;
    if (accumTime > 1) AddAccumInfo();
    if (showsChain && !chainPlaces.empty()) ShowChain();
    if (!buffs.empty()) ShowBuffs();
}

void ActorHud::UpdateBar(float seconds, bool seen, bool meant) {
    constexpr float Fades = 0.5f;
    const HpBarType type = GetHpBarType();
    // In the dark around a great moment only those who are struck in it have one.
    const bool mayHave = type != HpBarType::None && type != HpBarType::BigBoss && seen && !body->CantBeTarget && (!root->IsDark() || meant);
    if (!mayHave) {
        alpha = 0;
    } else if (!body->IsDead() && (meant || KeepsBar() || barTime > 0)) {
        alpha = 1;
    } else {
        alpha = std::max(0.0f, alpha - seconds / Fades);
    }
    barTime = std::max(0.0f, barTime - seconds);

    constexpr float Sliver = 0.04f;  // whoever still stands has some left, and one sees it
    const float full = std::max(body->MaxHp(), 1.0f), hp = body->IsDead() ? 0 : std::max(body->CurHpRatio(), Sliver);
    const float shield = hp > 0 ? body->CurAllShield() / full : 0;
    const float usable = hp > 0 ? body->Parameter().GetDynamicAbility(ActorAbilityType::UsableShield) / full : 0;
    const float taken = trail.Follow(hp + shield, seconds);
    if (bar && alpha > 0) bar->Show(UIHpBar::Fit(hp, shield, usable, taken));
}

}  // namespace game
