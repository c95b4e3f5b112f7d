// What is seen of each event of a duel, and how events become actions.

#include <algorithm>
#include <cmath>

#include "account/modes/ChessDescTool.h"
#include "battle/show/hud/HudRoot.h"
#include "chess/show/ChessAction.h"
#include "chess/show/ChessBattleScene.h"
#include "chess/show/ChessCameraController.h"
#include "chess/show/ChessHudRoot.h"
#include "chess/show/UIChessGameCaption.h"
#include "core/TimeController.h"
#include "data/BalanceManager.h"
#include "data/ChessSkillDataExtensions.h"
#include "data/tables/BattleTables.h"
#include "data/tables/SoundTables.h"
#include "sound/SoundManager.h"
#include "text/Words.h"

namespace game {
namespace {

using Type = ChessBattleEventType;
using State = ChessAnimatorState;

/// An event with those whom it concerns. Whoever has no figure on the board is null.
struct Moment {
    ChessBattlePlayer& player;
    // Only a reference: a Moment lives no longer than the call of the Apply it is made for, and
    // ChessActionMoment keeps the event itself.
    const ChessBattleEvent& event;
    ChessActorBody *invoker, *target;
    bool isJump;

    Moment(ChessBattlePlayer& p, const ChessBattleEvent& e, bool jump)
        : player(p),
          event(e),
          invoker(p.FindBodyByBattleActorId(e.invokerId)),
          target(p.FindBodyByBattleActorId(e.targetId)),
          isJump(jump) {}
    // Looked up at each call and null if there is none, so callers check it apart from the figure.
    ChessActorStat* InvokerStat() const { return player.FindStatByBattleActorId(event.invokerId); }
    ChessActorStat* TargetStat() const { return player.FindStatByBattleActorId(event.targetId); }
    bool IsOwn(const ChessActorBody& body) const { return body.ClientId() == player.MyClientId(); }
};

void Notice(const ChessActorBody& over, const char* kind, const String& text) {
    if (HudRoot* hud = HudRoot::Instance()) hud->AddNotice(kind, text, &over.Object(), over.Object().Position(), over.Height(), 0);
}
// Does nothing in a jump, so callers needn't check for one before they call it.
void RefreshEffects(const Moment& at) {
    ChessHudRoot* hud = ChessHudRoot::Instance();
    if (hud && at.target && !at.isJump) hud->RefreshEffectList(*at.target);
}

/// Away from whoever has done it. What strikes him at once stands above each other: here one reads every blow.
void Number(const ChessActorBody& from, const ChessActorBody& over, const std::string& kind, int32_t amount) {
    HudRoot* hud = HudRoot::Instance();
    // A kind that isn't to be shown ends up as a null skin, just like an unknown one would, and no
    // number appears.
    const DamageTextSkin* skin = DamageTextSkinTable::ShouldShowSkin(kind) ? DamageTextSkinTable::GetSkin(kind) : nullptr;
    if (!hud || !skin) return;
    FloatingText::Look look;
    look.size = float(skin->fontSize);
    look.scale = skin->scaleForNonController;
    look.color = skin->textColorConfig.isMono ? skin->textColorConfig.monoColor : skin->textColorConfig.startColor;
    look.letterSpacing = skin->spacingX;
    // The look points at the skin's curves and doesn't copy them, so the skin must stay in its
    // table while the text is shown.
    look.rises = &skin->offsetCurve;
    look.grows = &skin->scaleCurve;
    look.fades = &skin->alphaCurve;
    look.drifts = &skin->horzWeightCurve;
    // Only the side counts, not the distance: from x = 2 to x = 5 gives 1, the other way round -1.
    // Where a blow has no known giver, both figures are the same one and the number doesn't drift.
    const float way = over.Object().Position().x - from.Object().Position().x;
    look.driftWeight = way == 0 ? 0.0f : way > 0 ? 1.0f : -1.0f;
    hud->AddText(look, Format("{0}", amount), nullptr, over.CenterPosition(), {&over.Object(), -1, look.size * look.scale}, 0);
}

void Sound(const String& clip, const ChessActorBody& at) {
    if (!clip.empty()) SoundManager::Instance().Play3D(clip, at.CenterPosition());
}

// ---- what events do ----

void Damaged(const Moment& at) {
    const ChessBattleEvent& event = at.event;
    if (!at.target) return;
    // The event carries what is left after the blow, not a difference to subtract, so the value is
    // right however many blows were jumped over before.
    at.target->Hp = event.hp;
    at.target->Shield = event.shield;
    const bool isCritical = event.damageType & ChessDamageType::Critical;
    if (ChessActorStat* stat = at.InvokerStat()) {
        // Damage counts for whoever dealt it even if he has no figure. The share that the shield
        // took isn't in it, though the number on the screen adds it.
        stat->atk += event.damage;
        stat->criCnt += isCritical;
    }
    if (ChessActorStat* stat = at.TargetStat()) stat->def += event.defDamage;
    // Above this line is what the board must remember, below it only what is seen and heard. A
    // jump needs the first part alone.
    if (at.isJump) return;
    // Without a figure for the striker the target stands in for it, which gives the sound a source
    // and the number no side to drift to.
    const ChessActorBody& from = at.invoker ? *at.invoker : *at.target;
    at.target->ChangeState(State::Damage1);
    Sound(BattleSoundTable::Instance().GetImpactSound(from.ImpactSound()), *at.target);
    // The kind names the skin: an own piece struck critically gives "player_criticaldmg". The
    // amount is the whole blow: 30 damage with 20 more taken by the shield is shown as 50.
    Number(from, *at.target, std::string(at.IsOwn(*at.target) ? "player_" : "enemy_") + (isCritical ? "criticaldmg" : "normaldmg"),
           event.damage + event.decShieldAmt);
    at.target->PlayDamageEffectRim();
    at.target->PlayShake();
    if (event.damageType & ChessDamageType::Bomb) at.target->AttachCommonGroundFx("Effect/Chess/Common/Effect_Chess_common_Bomb_01");
    if (event.damageType & ChessDamageType::Continuous)
        at.target->AttachCommonGroundFx("Effect/Chess/Common/Effect_Chess_common_ContinuousDamage_01");
}

void Died(const Moment& at) {
    // Told in a jump too, and even if there is no figure, because the player's record of who is
    // dead must not depend on pictures.
    at.player.NotifyDied(at.event.targetId);
    if (at.isJump || !at.target) return;
    at.target->ChangeState(State::Die1);
    // The blow that decides is seen slowly.
    const auto& bodies = at.player.Bodies();
    // The fallen piece is among these bodies itself, so its Hp must already be below 1, as Damaged
    // leaves it when it runs first. With one comrade left at 12 Hp this is false, and time keeps
    // its pace.
    const bool isLast =
        std::ranges::none_of(bodies, [&](const auto& body) { return body->ClientId() == at.target->ClientId() && body->Hp >= 1; });
    if (isLast) TimeController::Instance().SetTimeScale(TimeLayerType::Action, 0.2f, 0.05f, 0.5f, 1);
}

void EffectAdded(const Moment& at) {
    const ChessBattleEvent& event = at.event;
    if (!at.target) return;
    at.target->AddEffect(event.effectType, event.effectId, event.keepTime);
    at.target->Shield = event.shield;
    if (ChessActorStat* stat = at.TargetStat()) stat->AddEffect({event.effectType, event.effectId, event.keepTime, event.v1});
    ChessActorStat* giver = at.InvokerStat();
    // Without a giver the race stays null, and the effect is counted for nobody.
    const ChessRaceData* race = giver ? ChessRows().FindChessRaceData(giver->race) : nullptr;
    if (race && race->leaderSkill != event.skillType) ++giver->eftCnt;  // what a leader is doesn't count as done
    if (at.isJump) return;
    RefreshEffects(at);
    // The effect is kept and listed all the same, it just isn't announced.
    if (event.keepTime == 0) return;
    using namespace ChessEffectExtentions;
    const String name = ChessDescTool::GetEffectName(event.effectType);
    // These are asked before the sign of v1 matters. Only an effect that is none of them, but a
    // buff, is read as raised (v1 above 0) or lowered (0 or less); whatever remains is announced
    // as harm by its plain name.
    const bool helps = IsGoodEffect(event.effectType) || IsImmuneEffect(event.effectType) || IsSuperEffect(event.effectType);
    if (helps) Notice(*at.target, "piece_buff", name);
    else if (IsBuffEffect(event.effectType) && event.v1 > 0)
        Notice(*at.target, "piece_buff", Format(Localizer::LT("code.actorhud.10").View(), name));
    else if (IsBuffEffect(event.effectType)) Notice(*at.target, "debuff", Format(Localizer::LT("code.actorhud.11").View(), name));
    else Notice(*at.target, "debuff", name);
}
void EffectChanged(const Moment& at) {
    const ChessBattleEvent& event = at.event;
    if (!at.target) return;
    // The same values go to the figure and to the stat, here as in EffectAdded and EffectRemoved.
    // Change one without the other and the two lists drift apart.
    at.target->ChangeEffect(event.effectType, event.effectId, event.keepTime);
    at.target->Shield = event.shield;
    if (ChessActorStat* stat = at.TargetStat()) stat->ChangeEffect({event.effectType, event.effectId, event.keepTime, event.v1});
    RefreshEffects(at);
}
void EffectRemoved(const Moment& at) {
    if (!at.target) return;
    // Type and id together name the effect to be taken away, the same pair under which EffectAdded
    // stored it.
    at.target->RemoveEffect(at.event.effectType, at.event.effectId);
    at.target->Shield = at.event.shield;
    if (ChessActorStat* stat = at.TargetStat()) stat->RemoveEffect(at.event.effectType, at.event.effectId);
    RefreshEffects(at);
}

/// What a skill does to somebody besides, in words.
template <ChessSkillAction action, bool helps>
void Say(const Moment& at) {
    // Action and tone are template arguments, so each variant is a plain function without state
    // and fits into Apply.
    if (!at.target) return;
    // Resetting or maximizing a cooltime comes through here as well and must leave the gauge
    // alone, so it is taken over only from the two gauge events.
    if (at.event.type == Type::ActionGaugeIncreased || at.event.type == Type::ActionGaugeDecreased)
        at.target->ActionGauge = at.event.actionGauge;
    if (!at.isJump) Notice(*at.target, helps ? "piece_buff" : "debuff", ChessDescTool::GetSkillActionName(action));
}
void Missed(const Moment& at) {
    using Method = ChessSkillActionChanceCalcMethod;
    if (at.isJump || !at.target) return;
    // The tone is that of the target: escaping a bad effect is good news for him. A plain chance
    // that failed is told as bad news, and with other methods nothing is said.
    if (at.event.chanceCalcMethod == Method::AsBadEffect) Notice(*at.target, "piece_buff", Localizer::LT("code.chessactions.5"));
    if (at.event.chanceCalcMethod == Method::Pure) Notice(*at.target, "debuff", Localizer::LT("code.chessactions.4"));
}
void Healed(const Moment& at) {
    if (!at.target) return;
    at.target->Hp = at.event.hp;
    // Healing is booked to the one who receives it, unlike damage, which goes to the one who deals
    // it.
    if (ChessActorStat* stat = at.TargetStat()) stat->heal += int32_t(at.event.amt);
    if (at.isJump) return;
    const ChessActorBody& from = at.invoker ? *at.invoker : *at.target;
    // The colour follows the side of the healer, while that of damage follows the side of the one
    // struck. Without a healer's figure the target's own side decides.
    Number(from, *at.target, at.IsOwn(from) ? "heal_friend" : "heal_enemy", int32_t(at.event.amt));
    at.target->AttachCommonGroundFx("Effect/Skill/Common/Effect_Common_Heal_Strong");
}
void ResurrectionChanged(const Moment& at) {
    ChessHudRoot* hud = ChessHudRoot::Instance();
    // Not skipped in a jump: the mark shows a state that lasts, and would otherwise keep an old
    // count of turns.
    if (hud && at.target) hud->UpdateResurrectionMark(*at.target, at.event.keepTime);
}
void Resurrected(const Moment& at) {
    if (!at.target) return;
    // Hp and gauge are set before NotifyRevived, so that whoever hears of it finds the piece alive
    // and its gauge empty.
    at.target->Hp = at.event.hp;
    at.target->ActionGauge = 0;
    if (ChessHudRoot* hud = ChessHudRoot::Instance()) hud->RemoveResurrectionMark(*at.target);
    at.player.NotifyRevived(at.event.targetId);
    // Done in a jump too, since the piece may have fallen before the eyes of the player, before
    // the jump began.
    at.target->ChangeState(State::Stay1);
    if (at.isJump) return;
    at.target->AttachCommonGroundFx("Effect/Chess/Common/Effect_Chess_common_resurrection_01");
    Sound(BattleSoundTable::Instance().chessResurrectionSound.GetRandom(), *at.target);
    UIChessGameCaption::Show(Localizer::LT("code.chessactions.3"));
}
void MaxHpChanged(const Moment& at) {
    // This event speaks of its invoker; the target isn't looked at.
    if (!at.invoker) return;
    at.invoker->Hp = at.event.hp;
    at.invoker->MaxHp = at.event.maxHp;
    at.invoker->OrgMaxHp = at.event.orgMaxHp;
}

void ActorCreated(const Moment& at) { at.player.NotifyCreateBattleActor(at.event); }
void TurnStart(const Moment& at) {
    if (!at.invoker) return;
    // The turn uses up the gauge. ChessActionActionGaugeSetup later starts from whatever value
    // stands here.
    at.invoker->ActionGauge = 0;
    ChessCameraController* camera = ChessCameraController::Instance();
    // Comes before the check for a jump, as its counterpart in TurnEnd does. If a jump skipped
    // only one of them, the camera would keep following a piece whose turn is over, or miss one
    // whose turn has begun.
    if (camera && at.IsOwn(*at.invoker)) camera->AddTarget(at.invoker->Object());
    if (at.isJump) return;
    at.player.SyncStats();
    at.player.TurnStartEvent(at.event.invokerId, at.event.globalTurn);
}
void TurnEnd(const Moment& at) {
    if (!at.invoker) return;
    ChessCameraController* camera = ChessCameraController::Instance();
    if (camera && at.IsOwn(*at.invoker)) camera->RemoveTarget(at.invoker->Object());
    if (at.isJump) return;
    if (ChessHudRoot* hud = ChessHudRoot::Instance()) hud->RefreshEffectList(*at.invoker);
    // Stats first, then the event, the same order as in TurnStart and CreateSkillEnd.
    at.player.SyncStats();
    at.player.TurnEndEvent(at.event.invokerId);
}
void CreateSkillEnd(const Moment& at) {
    if (at.isJump) return;
    at.player.SyncStats();
    at.player.CreateSkillEndEvent();
}
void CounterStart(const Moment& at) {
    if (!at.isJump) UIChessGameCaption::Show(Localizer::LT("code.chessactions.2"));
}
void ActionBlocked(const Moment& at) {
    if (!at.isJump) UIChessGameCaption::Show(Localizer::LT("code.chessactions.1"));
}
void SelectSkillPrepare(const Moment& at) {
    if (!at.isJump) at.player.SelectSkillEvent(at.event.invokerId);
}

using Apply = void (*)(const Moment&);

/// An event that is shown in a moment.
class ChessActionMoment final : public ChessAction {
public:
    ChessActionMoment(ChessBattlePlayer& player, const ChessBattleEvent& event, Apply apply)
        : ChessAction(player), _event(event), _apply(apply) {}
    bool IsInstant() const override { return true; }

protected:
    bool OnRun(float, int32_t jumpEventIdx) override {
        // The figures are looked up now and not when the action is built, because the action that
        // creates them may itself still have been waiting then. NoJump is -1, so both it and 0
        // mean that everything is shown.
        _apply(Moment(_player, _event, jumpEventIdx > 0));
        return true;
    }

private:
    // A copy: the action may wait long after Build has returned, while the log grows and may move
    // its elements.
    ChessBattleEvent _event;
    Apply _apply;
};

// ---- what takes its time ----

/// All gauges fill together, as long as the duel has waited for the next one.
class ChessActionActionGaugeSetup final : public ChessAction {
public:
    // 150 ticks pass in one second, so a wait of 300 ticks is shown in two.
    static constexpr float SecPerTick = 1.0f / 150;
    ChessActionActionGaugeSetup(ChessBattlePlayer& player, const ChessBattleEvent& event, int32_t tickSpan)
        : ChessAction(player), _invokerId(event.invokerId), _to(event.actionGauge), _duration(float(tickSpan) * SecPerTick) {}
    bool IsInstant() const override { return false; }

protected:
    bool OnRun(float dt, int32_t jumpEventIdx) override {
        ChessActorBody* body = _player.FindBodyByBattleActorId(_invokerId);
        // A gauge without a figure is over at once, so that it doesn't hold up the others in its
        // parallel group.
        if (!body) return true;
        // Read at the first frame, not when built, because earlier actions may still change the
        // gauge until then.
        if (std::exchange(_begins, false)) _from = body->ActionGauge;
        _elapsed = jumpEventIdx > 0 ? _duration : std::min(_duration, _elapsed + dt);
        // From 20 to 100 in two seconds the gauge stands at 60 after one. If no ticks have passed
        // there is nothing to divide by, and the end value is set directly.
        body->ActionGauge = _duration > 0 ? Lerp(_from, _to, _elapsed / _duration) : _to;
        return _elapsed >= _duration;
    }

private:
    int32_t _invokerId;
    float _from = 0, _to, _duration, _elapsed = 0;
    bool _begins = true;
};

/// Runs up to whom it strikes, or halfway to several.
class ChessActionApproach final : public ChessAction {
public:
    ChessActionApproach(ChessBattlePlayer& player, const ChessBattleEvent& event)
        : ChessAction(player), _invokerId(event.invokerId), _targetIds(event.targetIds) {}
    bool IsInstant() const override { return false; }

protected:
    bool OnRun(float dt, int32_t jumpEventIdx) override {
        constexpr float Speed = 10, Longest = 5, Reach = 2;
        ChessActorBody* body = _player.FindBodyByBattleActorId(_invokerId);
        // With no targets there is no middle to run to, and in a jump nobody sees the run.
        if (jumpEventIdx > 0 || !body || _targetIds.empty()) return true;
        if (std::exchange(_begins, false)) {
            Vec3 middle;
            for (const int32_t id : _targetIds)
                if (const ChessActorBody* target = _player.FindBodyByBattleActorId(id))
                    middle += target->Pos() * (1 / float(_targetIds.size()));
            _from = body->Pos();
            const Vec3 way = _from - middle;
            // From x = 0 to a single target at x = 10 he stops at 8, within Reach; with several
            // around 10 he stops at 5.
            _to = middle + (_targetIds.size() > 1 ? way * 0.5f : Normalized(way) * Reach);
            // Those 8 units take 0.8 seconds. Beyond 50 units the limit of 5 seconds holds, and he
            // runs faster instead.
            _duration = std::min(Longest, Length(_to - _from) / Speed);
            body->ChangeState(State::Run1);
            body->LookAt(_to);
        }
        _elapsed = std::min(_duration, _elapsed + dt);
        // Whoever already stands there has a duration of 0, which must not become a divisor; he is
        // simply put in place.
        body->SetPos(_duration > 0 ? Lerp(_from, _to, _elapsed / _duration) : _to);
        if (_elapsed < _duration) return false;
        // He ran by a state that was set once at the beginning, so it has to be ended here by
        // hand.
        body->ChangeState(State::Stay1);
        return true;
    }

private:
    int32_t _invokerId;
    std::vector<int32_t> _targetIds;
    Vec3 _from, _to;
    float _duration = 0, _elapsed = 0;
    bool _begins = true;
};

class ChessActionReturn final : public ChessAction {
public:
    ChessActionReturn(ChessBattlePlayer& player, const ChessBattleEvent& event) : ChessAction(player), _invokerId(event.invokerId) {}
    bool IsInstant() const override { return false; }

protected:
    bool OnRun(float dt, int32_t jumpEventIdx) override {
        constexpr float Duration = 0.5f;
        ChessActorBody* body = _player.FindBodyByBattleActorId(_invokerId);
        const ChessBattleScene* scene = ChessBattleScene::Instance();
        // The home place comes from the scene, so without one there is nowhere to go back to, and
        // the action ends rather than block its sequence.
        if (jumpEventIdx > 0 || !body || !scene) return true;
        // Taken when the way back begins: when this action is built, the approach hasn't happened
        // yet.
        if (std::exchange(_begins, false)) _from = body->Pos();
        _elapsed = std::min(Duration, _elapsed + dt);
        // The way takes half a second however long it is, quick at first and slowing towards the
        // place that belongs to client and order.
        body->SetPos(
            Lerp(_from, scene->GetBodyPosAndRot(body->ClientId(), body->Order()).position, EaseAt(Ease::OutCirc, _elapsed / Duration)));
        return _elapsed >= Duration;
    }

private:
    int32_t _invokerId;
    Vec3 _from;
    float _elapsed = 0;
    bool _begins = true;
};

/// Plays the skill's animation. All that the skill does happens when its first blow lands; at the latest when the animation is over, so
/// that no harm is ever lost.
class ChessActionUseSkill final : public ChessActionHitGroup {
public:
    ChessActionUseSkill(ChessBattlePlayer& player, const ChessBattleEvent& event)
        : ChessActionHitGroup(player),
          _invokerId(event.invokerId),
          _skillType(event.skillType),
          _targetIds(event.targetIds),
          _skill(ChessRows().FindChessSkillData(event.skillType)) {}
    // A plain hit group is instant. This one must say no, so that a sequence waits for it and a
    // jump can stop before it.
    bool IsInstant() const override { return false; }

protected:
    bool OnRun(float dt, int32_t jumpEventIdx) override {
        ChessActorBody* body = _player.FindBodyByBattleActorId(_invokerId);
        if (jumpEventIdx > 0) {
            // Blows that have landed already are marked as done by Run, so a jump in the middle of
            // the animation doesn't deal them again.
            RunActionsInstantly(jumpEventIdx);
            return true;
        }
        // Nobody to animate or nothing to play: the harm is done right away by Finish instead of
        // waiting for a blow that can't come.
        if (!body || !_skill) return Finish(body);
        if (std::exchange(_begins, false)) Begin(*body);
        _elapsed += dt;
        // Finish is reached only once the time is up, and not in the frames before.
        return _elapsed >= _duration && Finish(body);
    }

private:
    void Begin(ChessActorBody& body) {
        body.ChangeState(_skill->animState);
        // The animation calls this when a blow lands. It reaches back into this action, so the
        // action has to exist as long as the call is set.
        body.HitEvent = [this] { Land(); };
        // Targets of the skill before would otherwise still be on the list when the new ones are
        // added.
        body.ClearTargets();
        Vec3 middle;
        float count = 0;
        for (const int32_t id : _targetIds)
            if (ChessActorBody* target = _player.FindBodyByBattleActorId(id)) {
                body.AddTarget(*target, _skillType, ChessSkillTrigger::SelectTarget);
                middle += target->Object().Position();
                ++count;
            }
        // Only figures that were found are counted: targets at x = 2 and x = 6 make him look at 4.
        // With none he keeps his direction, and nothing is divided by 0.
        if (count > 0) body.LookAt(middle * (1 / count));
        _duration = body.GetActionLength(_skill->animState);
    }
    void Land() {
        if (ChessActorBody* body = _player.FindBodyByBattleActorId(_invokerId)) body->HitEvent = nullptr;
        // The first blow brings everything, and later ones find the flag set. The 0 means no jump,
        // so numbers, sounds and notices appear.
        if (!std::exchange(_hasLanded, true)) RunActionsInstantly(0);
    }
    bool Finish(ChessActorBody* body) {
        if (body) {
            body->HitEvent = nullptr;
            body->BackToInitialRot();
        }
        if (!std::exchange(_hasLanded, true)) {
            // No blow came in time. A place above 0 makes every moment take itself for a jump: the
            // state changes, but without pictures. Being instant, they aren't held back by the
            // check in Run, however high the number is.
            RunActionsInstantly(INT32_MAX);
            // Called only on this path, after the hits have changed the state, and not when the
            // blow landed by itself.
            _player.Settle();
        }
        return true;
    }

    int32_t _invokerId, _skillType;
    std::vector<int32_t> _targetIds;
    const ChessSkillData* _skill;
    float _duration = 0, _elapsed = 0;
    // Land and Finish both set _hasLanded, and whichever comes first brings the hits.
    bool _begins = true, _hasLanded = false;
};

// What may happen inside a group, and how it is shown. A type that isn't listed gets no action
// there: AddHits reads it and goes on.
constexpr struct {
    Type type;
    Apply apply;
} Hits[] = {
    {Type::EffectAdded, EffectAdded},
    {Type::EffectChanged, EffectChanged},
    {Type::EffectRemoved, EffectRemoved},
    {Type::ActionGaugeIncreased, Say<ChessSkillAction::IncActionGauge, true>},
    {Type::ActionGaugeDecreased, Say<ChessSkillAction::DecActionGauge, false>},
    {Type::CooltimeReset, Say<ChessSkillAction::ResetCooltime, true>},
    {Type::CooltimeMaximized, Say<ChessSkillAction::MaximizeCooltime, false>},
    {Type::Missed, Missed},
    {Type::Damaged, Damaged},
    {Type::Healed, Healed},
    {Type::Died, Died},
    {Type::ResurrectionAdded, ResurrectionChanged},  // the turns are seen from the start
    {Type::MaxHpChanged, MaxHpChanged},
};

}  // namespace

// ---- from the log to actions ----

void ChessActionBuilder::AddHits(ChessBattleEventIterator& events, ChessActionComposite& group, Type closing) const {
    // Ends behind the closing event, which is consumed, or with the log. The moments get no place
    // of their own; the caller tracks the group as a whole once this has returned.
    while (events.HasNextEvent()) {
        const ChessBattleEvent& event = events.NextEvent();
        if (event.type == closing) return;
        const auto hit = std::ranges::find_if(Hits, [&](const auto& each) { return each.type == event.type; });
        if (hit != std::end(Hits)) group.Add<ChessActionMoment>(event, hit->apply);
    }
}

void ChessActionBuilder::AddUse(ChessBattleEventIterator& events, ChessActionComposite& sequence, const ChessBattleEvent& start) const {
    const ChessSkillData* skill = ChessRows().FindChessSkillData(start.skillType);
    const bool moves = skill && skill->move;
    if (moves) sequence.Add<ChessActionApproach>(start).Track(events.CurEventIdx());
    // The reference stays good while more actions are added, because the sequence holds pointers
    // and the actions themselves don't move.
    auto& use = sequence.Add<ChessActionUseSkill>(start);
    AddHits(events, use, Type::SelectSkillEnd);
    // Only after AddHits, which moves the iterator: asked earlier, the place would lie before the
    // hits that this action shows.
    use.Track(events.CurEventIdx());
    if (moves) sequence.Add<ChessActionReturn>(start).Track(events.CurEventIdx());
}

// May be called again as the log grows, each time from where the new events begin. The start of
// the turn and the last tick are members because a turn can begin in one call and go on in the
// next.
void ChessActionBuilder::Build(const std::vector<ChessBattleEvent>& log, int32_t from) {
    constexpr float BeforeTurn = 0.5f, ToBeRead = 1;
    ChessBattleEventIterator events(log, from, int32_t(log.size()));
    const auto moment = [&](const ChessBattleEvent& event, Apply apply) {
        _root.Add<ChessActionMoment>(event, apply).Track(events.CurEventIdx());
    };
    // Reads everything up to the closing event at once, so the iterator is already behind it when
    // the caller looks at the result.
    const auto group = [&](Type closing) -> ChessActionHitGroup& {
        auto& hits = _root.Add<ChessActionHitGroup>();
        AddHits(events, hits, closing);
        hits.Track(events.CurEventIdx());
        return hits;
    };
    // Looks without consuming, so an event of another type is left for the main loop.
    const auto isNext = [&](Type type) { return events.HasNextEvent() && events.PeekEvent().type == type; };

    while (events.HasNextEvent()) {
        const ChessBattleEvent& event = events.NextEvent();
        switch (event.type) {
            case Type::ActorCreated: {
                auto& all = _root.Add<ChessActionParallel>();
                // RunInit plays leading actions with this mark before the duel starts, and stops
                // at the first without it. So creations in a row are gathered into one.
                all.isCreation = true;
                all.Add<ChessActionMoment>(event, ActorCreated);
                while (isNext(Type::ActorCreated)) all.Add<ChessActionMoment>(events.NextEvent(), ActorCreated);
                all.Track(events.CurEventIdx());
                break;
            }
            case Type::ActionGaugeSetup: {
                // The ticks since the last turn ended: ended at 300, set up at 450, makes 150,
                // shown in one second. All gauges of the group share it and so are full together.
                const int32_t span = event.tick - _lastTurnTick;
                auto& all = _root.Add<ChessActionParallel>();
                all.Add<ChessActionActionGaugeSetup>(event, span).Track(events.CurEventIdx());
                while (isNext(Type::ActionGaugeSetup)) {
                    const ChessBattleEvent& next = events.NextEvent();
                    all.Add<ChessActionActionGaugeSetup>(next, span).Track(events.CurEventIdx());
                }
                all.Track(events.CurEventIdx());
                break;
            }
            case Type::TurnStart:
                // The count before adding is the index that the TurnStart moment is about to get:
                // with 12 actions it becomes number 12.
                _curTurnStartIdx = _root.ActionCount();
                moment(event, TurnStart);
                break;
            case Type::TurnEnd:
                moment(event, TurnEnd);
                // No turn is open any more, so a later PreTurnStart has no place at which to
                // insert a pause.
                _curTurnStartIdx = -1;
                _lastTurnTick = event.tick;
                break;
            case Type::PreTurnStart:
                // The group stands first in the condition because it must be read in any case. If
                // it shows something, a pause goes before the turn: with TurnStart at 12 and the
                // group at 13, the pause takes 12 and they move to 13 and 14.
                if (group(Type::PreTurnEnd).ActionCount() > 0 && _curTurnStartIdx >= 0)
                    _root.InsertAction(_curTurnStartIdx, std::make_unique<ChessActionDelay>(_player, BeforeTurn));
                break;
            case Type::PostTurnStart:
                group(Type::PostTurnEnd);
                break;
            case Type::CreateSkillStart:
                group(Type::CreateSkillEnd);
                // AddHits has consumed the closing event, so the opening one is handed over;
                // CreateSkillEnd reads nothing from it.
                _root.Add<ChessActionMoment>(event, CreateSkillEnd);
                break;
            case Type::CounterStart: {
                auto& sequence = _root.Add<ChessActionSequence>();
                sequence.Add<ChessActionMoment>(event, CounterStart);
                // Everybody who strikes back does so at the same time, each in a sequence of his
                // own, after the caption.
                auto& all = sequence.Add<ChessActionParallel>();
                while (isNext(Type::SelectSkillStart)) {
                    const ChessBattleEvent& start = events.NextEvent();
                    auto& one = all.Add<ChessActionSequence>();
                    AddUse(events, one, start);
                    one.Track(events.CurEventIdx());
                }
                // Consumed before the places are taken, so that both lie behind the whole counter.
                // Whatever else follows is left to the main loop.
                if (isNext(Type::CounterEnd)) events.MoveToNextEvent();
                all.Track(events.CurEventIdx());
                sequence.Track(events.CurEventIdx());
                break;
            }
            case Type::SelectSkillPrepare:
                moment(event, SelectSkillPrepare);
                break;
            case Type::SelectSkillStart: {
                // Approach, blow and return are one action for the root, so a jump to a place
                // inside them stops before all three.
                auto& sequence = _root.Add<ChessActionSequence>();
                AddUse(events, sequence, event);
                sequence.Track(events.CurEventIdx());
                break;
            }
            case Type::ActionBlocked:
                moment(event, ActionBlocked);
                // Holds the next action back for a second while the caption can be read. Without a
                // place of its own it never stops a jump.
                _root.Add<ChessActionDelay>(ToBeRead);
                break;
            case Type::ResurrectionChanged:
                moment(event, ResurrectionChanged);
                break;
            case Type::Resurrected:
                moment(event, Resurrected);
                _root.Add<ChessActionDelay>(ToBeRead);
                break;
            // Already consumed by NextEvent, so an event without a case is passed over and the
            // loop still comes to its end.
            default:
                break;
        }
    }
}

}  // namespace game
