/*
 * Shows three kinds of notice over the open screen: a fading line about buffs, sliding kill
 * notices, and the marks between rounds. Each kind keeps one instance per world. A new buff line
 * or round result destroys the one before, while kill notices gather in the same view. Their
 * timing runs on unscaled time, so the pace of the battle does not change it.
 */
#include "screens/pvp/UIFlagPvpNotices.h"

#include <algorithm>
#include <cmath>

#include "account/hero/AbilityUtility.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/hud/HudRoot.h"
#include "data/BattleStatRecords.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/HeroRecords.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UIWidget.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIFlagPvpBuffNotification, labelMessage, labelBuff, widget)
MEMBERS(UIFlagPvpKillNotice, labelKillerName, labelTargetName, labelKillCount, texKillerPort, texTargetPort)
MEMBERS(UIFlagPvpNotification, container, spacing, keepDuration, smoothTime, startX, warpThresholdX)
MEMBERS(UIBattleFlagPvpGrandRoundResult, marksWon, marksLost, rootResult, rootWaitTime, switcherByIsVictory, labelWaitTime, aniDelay,
        waitTime)

/// Over the screen that is open. Null without a template.
template <class T>
static T* MakeOverView(const char* path) {
    // Without an open view nothing is instantiated, as there would be no parent to put it under.
    // Callers have to expect null.
    const ViewBase* view = ViewLoader::Instance().CurrentView();
    GameObject* object = view ? UILoader::Instantiate(path) : nullptr;
    if (!object) return nullptr;
    object->SetParent(&view->Object(), true);
    return object->Get<T>();
}

// ---- everybody strikes harder ----

void UIFlagPvpBuffNotification::ShowTimeBuffs(float time, const List<int32_t>& ops) {
    if (instance) instance->Object().Destroy();
    instance = MakeOverView<UIFlagPvpBuffNotification>("ui/prefab/UIFlagPvpBuffNotification");
    if (instance) instance->Init(time, ops);
}

void UIFlagPvpBuffNotification::Init(float time, const List<int32_t>& ops) {
    constexpr float Stays = 2, Fades = 0.5f;
    // Adding a half before the cut rounds to the nearest second: 29.6 gives 30, 29.4 gives 29.
    Write(labelMessage, Localizer::LTFormat("code.uiflagpvpbuffnotification.1", int32_t(time + 0.5f)));
    String lines = Empty;
    for (const int32_t op : ops) {
        const int32_t ability = ExtraBuffOpUtil::GetAbilityType(op);
        const float amount = ExtraBuffOpUtil::GetAbilityAmount(op);
        if (!lines.empty()) lines += "\n";
        // The closing text tells the direction, so the number goes without its sign: -20 on a
        // percent ability is written as 20% and takes the third text instead of the second.
        lines += SkillDescTool::BuildAbilityName(ActorAbilityType(ability)) + " " +
                 Format(AbilityUtility::IsNonPercentAbility(ability) ? "{0}" : "{0}%", std::abs(amount)) + " " +
                 Localizer::LT(amount > 0 ? "code.uiflagpvpbuffnotification.2" : "code.uiflagpvpbuffnotification.3");
    }
    Write(labelBuff, lines);
    TweenOptions options;
    options.seconds = Stays + Fades;
    options.clock = TweenClock::Unscaled;
    // Held as a Ref and tested, because a newer notice may have destroyed this one before the
    // tween ends.
    options.done = [self = Ref<UIFlagPvpBuffNotification>(this)] {
        if (self) self->Object().Destroy();
    };
    fade = GetWorld().GetTweens().Run(this, 0, Stays + Fades, options, [this](float seconds) {
        // The value runs from 0 to 2.5. At 1 the quotient is 3 and is clamped to full opacity, at
        // 2.25 it is 0.5, and at 2.5 nothing is left to see.
        if (widget) widget->SetAlpha(std::clamp((Stays + Fades - seconds) / Fades, 0.0f, 1.0f));
    });
}

// ---- from round to round ----

// ---- who has defeated whom ----

void UIFlagPvpKillNotice::Set(const IActor& killer, const IActor& target) {
    const auto show = [](const IActor& who, const Ref<UILabel>& name, const Ref<UITexture>& face) {
        const ActorSchema& hero = *who.Parameter().Schema();
        Write(name, ActorDescTool::GetActorName(hero.race));
        if (face) face->SetPicture(PortraitTable::Instance().GetTexture(hero.race, hero.costume));
    };
    show(killer, labelKillerName, texKillerPort);
    show(target, labelTargetName, texTargetPort);
    const Ptr<BattleStat> stat = BattleStatManager::Instance().GetBattleStat(killer.Parameter().ActorId().View());
    // One is added for the kill being told, which the statistics are taken not to hold yet. A
    // killer without a record therefore shows 1.
    Write(labelKillCount, Format("{0}", (stat ? stat->kills : 0) + 1));
}

void UIFlagPvpNotification::ShowKill(const IActor& killer, const IActor& target) {
    // Asked first, so that the fall of somebody called neither makes the view nor adds a line.
    if (SummonSlave::MasterOf(target)) return;
    const IActor* master = SummonSlave::MasterOf(killer);
    // Made at the first kill and then kept, so that later notices stack with those still on show.
    if (!instance) instance = MakeOverView<UIFlagPvpNotification>("ui/prefab/UIFlagPvpKillNotification");
    if (instance) instance->Add(master ? *master : killer, target);
}

void UIFlagPvpNotification::Add(const IActor& killer, const IActor& target) {
    const bool isOurs = killer.TeamFlag == HudRoot::OwnSide();
    GameObject* made =
        container ? UILoader::Instantiate(isOurs ? "ui/prefab/UIFlagPvpKillHero" : "ui/prefab/UIFlagPvpDiedByHero") : nullptr;
    if (!made) return;
    made->SetParent(container.Get(), true);
    made->SetLocalPosition({startX, 0, 0});
    if (auto* notice = made->Get<UIFlagPvpKillNotice>()) notice->Set(killer, target);
    _descs.push_back({.obj = made});
    // Counts from the newest, at the back. With a spacing of 52 it wants height 0, the one before
    // it -52, the next -104. A notice still beyond warpThresholdX takes its row at once, as a new
    // one does at startX; the others glide there in Move.
    for (size_t i = 0; i < _descs.size(); ++i) {
        Desc& notice = _descs[_descs.size() - 1 - i];
        notice.desiredY = float(i) * -spacing;
        if (!notice.obj) continue;
        Vec3 place = notice.obj->LocalPosition();
        if (place.x > warpThresholdX) notice.obj->SetLocalPosition({place.x, notice.desiredY, place.z});
    }
}

void UIFlagPvpNotification::OnUpdate() {
    const float seconds = GetWorld().Clock().unscaledDelta;
    // The oldest notice has the lowest row and is normally the first to go, so the others need no
    // new row when it is erased.
    std::erase_if(_descs, [this, seconds](Desc& notice) { return !Move(notice, seconds); });
}
bool UIFlagPvpNotification::Move(Desc& notice, float seconds) const {
    constexpr float Near = 0.1f, AnySpeed = 1e9f;
    if (!notice.obj) return false;
    Vec3 place = notice.obj->LocalPosition();
    place.y = SmoothDamp(place.y, notice.desiredY, notice.yVel, smoothTime, AnySpeed, seconds);
    // A resting notice keeps its x, but its height goes on moving, because newer ones push it
    // down.
    if (notice.step != Step::Resting)
        place.x = SmoothDamp(place.x, notice.step == Step::Entering ? 0 : startX, notice.xVel, smoothTime, AnySpeed, seconds);
    // Smoothing only draws near its goal, so arrival is tested with a margin: Entering ends below
    // 0.1, and with a startX of 420 Leaving ends beyond 419.9. The chain allows one change of step
    // in a frame, and elapsed grows only while the notice rests.
    if (notice.step == Step::Entering && place.x < Near) notice.step = Step::Resting;
    else if (notice.step == Step::Resting && (notice.elapsed += seconds) > keepDuration) notice.step = Step::Leaving;
    else if (notice.step == Step::Leaving && place.x > startX - Near) {
        notice.obj->Destroy();
        return false;
    }
    notice.obj->SetLocalPosition(place);
    return true;
}

// ---- between rounds ----

void UIBattleFlagPvpGrandRoundResult::Show(int totalRound, const std::vector<bool>& wins, Func<void()> done) {
    if (instance) instance->Object().Destroy();
    instance = MakeOverView<UIBattleFlagPvpGrandRoundResult>("ui/prefab/UIBattleFlagPvpGrandRoundResult");
    if (!instance) return done();
    instance->GetWorld().Start(*instance, instance->Play(totalRound, wins, std::move(done)));
}

Routine UIBattleFlagPvpGrandRoundResult::Play(int totalRound, std::vector<bool> wins, Func<void()> done) {
    // One entry stands for each round fought: of 3 rounds, 2 entries lead to the countdown and 3
    // to the final result. At least one is required, as wins.back() is read below.
    const bool isDecided = int(wins.size()) >= totalRound;
    for (size_t i = 0; i < std::min(marksWon.size(), marksLost.size()); ++i) {
        // A round not fought yet shows neither mark, which is why both lines test the index first.
        game::Show(marksWon[i], i < wins.size() && wins[i]);
        game::Show(marksLost[i], i < wins.size() && !wins[i]);
    }
    game::Show(rootResult, false);
    game::Show(rootWaitTime, !isDecided);
    Write(labelWaitTime,
          Localizer::LT(wins.back() ? "code.uibattleflagpvpgrandroundresult.won" : "code.uibattleflagpvpgrandroundresult.lost"));
    UISoundTable::PlaySound(wins.back() ? UISoundType::RoundWin : UISoundType::RoundLose);
    co_await UnscaledSeconds(aniDelay);
    if (isDecided) {
        const auto won = std::ranges::count(wins, true);
        // Needs more rounds won than lost: 2 of 3 is a victory, 1 of 2 is not.
        const bool isVictory = won > int64_t(wins.size()) - won;
        Switch(switcherByIsVictory, isVictory);
        if (isVictory) UISoundTable::PlaySound(UISoundType::Victory);
        game::Show(rootResult, true);
        co_await UnscaledSeconds(aniDelay);
    } else {
        // Writes over the text that told how the round went. A waitTime of 3 counts 3, 2, 1; a
        // fraction is rounded up, so 2.4 counts the same.
        for (int left = int(std::ceil(waitTime)); left > 0; --left) {
            Write(labelWaitTime, Localizer::LTFormat("code.uibattleflagpvpgrandroundresult.1", left));
            co_await UnscaledSeconds(1);
        }
    }
    // Both branches end here. The callback comes last, after the view has been told to go.
    const Func<void()> goOn = std::move(done);
    Object().Destroy();
    goOn();
}

}  // namespace game
