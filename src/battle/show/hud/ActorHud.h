#pragma once

#include "battle/rules/actor/IActor.h"
#include "battle/show/hud/UIHpBar.h"
#include "engine/base/Math.h"

namespace engine {
class UILabel;
class UISprite;
class UIWidget;
}  // namespace engine

namespace game {

class FloatingText;
class HudRoot;

/// What the interface shows of one fighter in the world itself. Whoever has none gets one that does nothing.
class IActorHud {
public:
    /// Never fails.
    static IActorHud& Find(const IActor& actor);

    virtual ~IActorHud() = default;
    virtual void SetHpBarType(HpBarType) {}
    virtual HpBarType GetHpBarType() const { return HpBarType::None; }
    virtual void Activate(bool) {}
    virtual void HideHpBar(bool /*force*/) {}
    virtual void RefreshName() {}
    virtual void ShowLevelUp() {}
    virtual void ShowGainExp(int /*exp*/) {}
    /// An ability that has risen or fallen for a while. Several within a moment are one notice.
    virtual void AddActorBaseBuffDebuffText(ActorAbilityType, float /*amount*/) {}
};

/// A fighter's health and name under his feet, and what happens to him in numbers and words. It lives as long as he does, through death and
/// revival. The player's own heroes always have their bar, others for a while after a blow.
class ActorHud : public Component, public IActorHud {
    COMPONENT(ActorHud, Component)
public:
    void Init(HudRoot& hudRoot, IActor& actor);
    IActor* Body() const { return body.Get(); }
    /// Follows him. Asked once a frame.
    void Advance(float seconds);
    /// Whom the player's hero means.
    bool IsLarge() const { return isLarge; }
    /// Where his name is to be read, in the interface's world; without a width where it isn't.
    Rect NamePlace() const;
    /// Fades for as long as another one lies over it.
    void YieldName(bool yields, float seconds);

    void SetHpBarType(HpBarType type) override;
    HpBarType GetHpBarType() const override;
    void Activate(bool on) override;
    void HideHpBar(bool force) override;
    void RefreshName() override;
    void ShowLevelUp() override;
    void ShowGainExp(int exp) override;
    void AddActorBaseBuffDebuffText(ActorAbilityType ability, float amount) override;

private:
    // ---- the bar ----
    bool IsSeen() const;
    bool IsMeant() const;
    bool KeepsBar() const;
    void ShowBar() { barTime = BarSeconds; }
    void UpdateBar(float seconds, bool seen, bool meant);
    void Fit(bool meant);
    bool ShowsRole() const;
    void PlaceRole();
    void ShowProtectMark();

    // ---- numbers and words (ActorHudTexts.cpp) ----
    void Listen();
    void OnDamaged(const DamageInfo& info);
    void AddDamageText(std::string_view kind, const String& text, Vec3 place);
    void AddHudText(std::string_view kind, const String& text, int32_t userId = 0);
    void AddAccumInfo();
    void ShowChain();
    void AddBuff(ActorAbilityType ability, float amount, IActor& target);
    void ShowBuffs();

    static constexpr float BarSeconds = 5;

    Ref<UIHpBar> bar;
    Ref<UILabel> labelName;
    Ref<UIWidget> all;  // fades with the bar
    Ref<GameObject> role;
    Ref<UISprite> sprRole;

    Ref<HudRoot> root;
    Ref<IActor> body, master;  // whom he serves, if he was summoned
    Ref<GameObject> protectMark;
    HpBarType barType = HpBarType::Auto;
    bool isActive = true, isLarge = false, isLed = false;
    TeamFlagType ownSide{};  // the player's, by which friends were last told from foes
    float barTime = 0, alpha = 0;
    UIHpBar::Trail trail;

    float accumTime = 0, accumDrain = 0;
    int32_t accumSacrifice = 0, accumReflect = 0, kills = 0;
    Ref<IActor> lastAttacker;  // of the number that comes next
    bool showsChain = false;
    std::vector<Vec3> chainPlaces;
    struct Buff {
        double time;
        ActorAbilityType ability;
        bool rises;
        std::vector<Ref<IActor>> targets;
    };
    std::vector<Buff> buffs;  // wait a moment for others of their kind
};

}  // namespace game
