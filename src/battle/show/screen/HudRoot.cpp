/*
 * Puts gauges and passing texts over the fighters of a battle. A FighterPart hook hands an actor
 * to HudRoot::Attach, which gives it a gauge if its kind has one and listens to its damage, heals
 * and evasions. Those events end in ShowText, which asks FreePlace for a spot and lets Put make an
 * object that is destroyed after a set time. Gauges and texts alike are carried by UIFollowWorld,
 * which turns a place in the world into one on the screen at each late update.
 */
#include "battle/show/screen/HudRoot.h"

#include <algorithm>

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/GameCharacterMaker.h"
#include "battle/rules/actor/GameOptionExtension.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/ActorIndicator.h"
#include "core/MersenneTwister.h"
#include "data/tables/BattleTables.h"
#include "data/tables/ColorTable.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/text/Format.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "ui/UILoader.h"
#include "ui/UIPopupBase.h"

namespace game {

MEMBERS(UIFollowWorld, roomAbove)
MEMBERS(ActorHud, barHp, barLate)
MEMBERS(HudRoot)

void UIFollowWorld::OnLateUpdate() {
    const SceneCamera* eye = GetWorld().Service<SceneSystem>().CameraFor("Battle");
    UICamera* screen = GetWorld().Service<UISystem>().CameraOf(Object().Layer());
    if (!eye || !screen) return;
    // With a target, place is an offset from it, as for gauges; without one it is a fixed point in
    // the world, as for texts.
    Vec2 share = eye->FromWorld(target ? target->Position() + place : place);
    // The position is a share of the screen, so the room is divided by the screen's height: 90 of
    // 900 keeps y at 0.1 or more.
    share.y = std::max(share.y, roomAbove / screen->Size().y);
    Object().SetPosition(screen->ToWorld(share));
}

/// By side, so that players see at a glance whom to strike and whom to guard.
static ColorType HealthColor(const IActor& actor) {
    using enum ColorType;
    // The red team is the player's. The tags decide only for whoever isn't one of its heroes.
    if (actor.TeamFlag == TeamFlagType::Red && actor.ActorType == ActorType::Hero) return CombatGauge_PlayerHp;
    return actor.HasTag(EscortTargetActor | DefenseTargetActor) ? CombatGauge_EscortTargetHp : CombatGauge_EnemyHp;
}

void ActorHud::Set(IActor& value) {
    actor = &value;
    if (barHp && barHp->Front()) barHp->Front()->SetColor(ColorTable::GetColor(HealthColor(value)));
    auto& follows = Object().GetOrAdd<UIFollowWorld>();
    follows.target = &value.Object();
    follows.place = {0, -0.1f, 0.35f};  // under its feet: nothing hides a face
}
void ActorHud::OnLateUpdate() {
    constexpr float Waits = 0.35f, Speed = 0.8f;
    if (!actor || actor->IsDead()) return Object().Destroy();
    const bool arrives = actor->AnimationSystem().CurState() == AnimationStateType::Spawn1;  // nobody is there yet to be seen
    const bool isDark =
        ActorManager::Instance().FocusTimeStateCount() > 0 && GameOptionExtension::ShouldHideHpBar(Stage::CurrentMode().AiFocusTimeMode());
    // Hidden by scale, so the rest of this method goes on and both bars are right when the gauge
    // comes back.
    Object().SetLocalScale(arrives || isDark ? 0.0f : 1.0f);
    const float share = actor->CurHpRatio(), seconds = GetWorld().Clock().delta;
    if (barHp) barHp->Set(share);
    // The late bar trails the real one. After a blow from 1 to 0.6 it waits 0.35 seconds, then
    // falls by 0.8 a second and arrives half a second later. A further blow meanwhile doesn't
    // start the wait anew.
    unseen = share < late ? unseen + seconds : 0;
    if (unseen > Waits) late = std::max(share, late - Speed * seconds);
    // A heal lifts the trail at once, so it doesn't end up below the health itself.
    if (share > late) late = share;
    if (barLate) barLate->Set(late);
}

static const FighterPart hud([](IActor& actor) {
    // Without a HudRoot the actor goes without gauge and numbers.
    if (HudRoot* root = HudRoot::Instance()) root->Attach(actor);
});

void HudRoot::OnCreate() { instance = this; }
HudRoot* HudRoot::Instance() { return instance.Get(); }
void HudRoot::SetShown(bool on) {
    // Only the alpha changes: gauges and texts are still made and moved, and are in their places
    // when it is shown again.
    if (UIPanel* panel = Object().Get<UIPanel>()) panel->SetAlpha(on ? 1.0f : 0.0f);
}

/// The player chooses whose blows have numbers.
static bool HasNumber(const IActor& who, const IActor* attacker) {
    const auto mode = GameOptionManager::Instance().ShowDamageInfoActorMode();
    // The led hero's blows count in both directions, dealt and taken; a blow may have no attacker.
    // Modes other than Control and All give no numbers.
    if (mode == ShowDamageInfoActorModeType::Control) return who.IsControlled() || (attacker && attacker->IsControlled());
    return mode == ShowDamageInfoActorModeType::All;
}

void HudRoot::Attach(IActor& actor) {
    const bool isOurs = actor.TeamFlag == TeamFlagType::Red;
    const bool hasFace = isOurs && actor.ActorType == ActorType::Hero;  // with his health beside it
    const bool hasGauge = !hasFace && actor.HpBar != HpBarType::None && actor.HpBar != HpBarType::BigBoss;
    if (GameObject* object = !hasGauge ? nullptr : UILoader::Instantiate("ui/prefab/ActorHud")) {
        object->SetParent(&Object(), true);
        if (auto* hud = object->Get<ActorHud>()) hud->Set(actor);
    }
    if (actor.IsControllable) ActorIndicatorManager::Instance().Register(actor);
    actor.Events().Damaged.Add(this, [this](IActor& who, const DamageInfo& info) {
        if (info.amount < 1 || !HasNumber(who, info.attacker)) return;
        const bool isOwn = who.TeamFlag == TeamFlagType::Red;
        ShowText(who, Format("{0:N0}", info.amount),
                 info.isCritical ? isOwn ? "player_criticaldmg" : "enemy_criticaldmg"
                 : isOwn         ? "player_normaldmg"
                                 : "enemy_normaldmg");
    });
    // Heals and misses don't ask HasNumber: the player's choice concerns damage alone.
    actor.Events().Healed.Add(this, [this, isOurs](IActor& who, const HealInfo& info) {
        if (info.amount >= 1) ShowText(who, "+" + Format("{0:N0}", int64_t(info.amount)), isOurs ? "heal_friend" : "heal_enemy");
    });
    actor.Events().Evaded.Add(this, [this](IActor& who, IActor*, int32_t) { ShowText(who, "–", "miss"); });
}

/// Beside or above those that are still to be read there: two numbers in one place are none.
Vec3 HudRoot::FreePlace(Vec3 place) {
    // A place counts as taken for 0.75 seconds, a little less than the 0.9 that ShowText gives a
    // text to live.
    constexpr float Seen = 0.75f, Width = 1.1f, Height = 0.45f;
    // In order of preference, the wanted place first. A step is just larger than the room of one
    // text, 1.2 against a width of 1.1 and 0.5 against a height of 0.45, so it clears a text that
    // sits exactly there.
    static constexpr Vec3 Around[] = {{0, 0, 0},       {1.2f, 0.1f, 0},  {-1.2f, 0.1f, 0}, {0, 0.5f, 0},
                                      {1.2f, 0.6f, 0}, {-1.2f, 0.6f, 0}, {0, 1, 0}};
    const double now = GetWorld().Clock().time;
    std::erase_if(recent, [now](const Recent& text) { return now - text.time > Seen; });
    const auto isFree = [&](Vec3 wanted) {
        return std::ranges::none_of(recent, [wanted](const Recent& text) {
            const Vec3 away = wanted - text.place;
            // Height and depth are weighed together as y minus z: two places that differ by 0.5 in
            // both count as equally high.
            return std::abs(away.x) < Width && std::abs(away.y - away.z) < Height;
        });
    };
    const auto* free = std::ranges::find_if(Around, [&](Vec3 aside) { return isFree(place + aside); });
    // When all seven places are taken it falls back to the first, and the texts overlap.
    place = place + (free == std::end(Around) ? Around[0] : *free);
    recent.push_back({place, now});
    return place;
}

void HudRoot::ShowText(const IActor& actor, const String& text, std::string_view kind) {
    // A kind that isn't to be shown, or has no skin, ends here before it takes up a place.
    const DamageTextSkin* skin = DamageTextSkinTable::ShouldShowSkin(kind) ? DamageTextSkinTable::GetSkin(kind) : nullptr;
    if (!skin) return;
    const float aside = MersenneTwister::Instance().NextFloat() - 0.5f;
    const Vec3 place = FreePlace(actor.Position() + Vec3{aside, actor.Height() * 0.9f, 0});
    GameObject* object = Put("ui/prefab/DamageText", place, 0.9f);
    if (!object) return;
    if (UILabel* label = object->GetInChildren<UILabel>()) {
        label->SetFontSize(float(skin->fontSize));
        label->SetColor(skin->textColorConfig.monoColor);
        label->SetText(text);
    }
}

GameObject* HudRoot::Put(const char* prefab, Vec3 place, float seconds) {
    GameObject* object = UILoader::Instantiate(prefab);
    if (!object) return nullptr;
    object->SetParent(&Object(), true);
    object->GetOrAdd<UIFollowWorld>().place = place;
    // The object may be gone before its time is up, so the reference is asked first.
    GetWorld().GetTweens().After(object, seconds, [gone = Ref<GameObject>(object)] {
        if (gone) gone->Destroy();
    });
    return object;
}

}  // namespace game
