#include "screens/pvp/UIFlagPvpNotices.h"

#include <algorithm>
#include <cmath>

#include "account/hero/AbilityUtility.h"
#include "account/hero/ExtraBuffOpUtil.h"
#include "account/hero/SkillDescTool.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIWidget.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UILoader.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIFlagPvpBuffNotification, labelMessage, labelBuff, widget)
MEMBERS(UIBattleFlagPvpGrandRoundResult, marksWon, marksLost, rootResult, rootWaitTime, switcherByIsVictory, labelWaitTime, aniDelay,
        waitTime)

/// Over the screen that is open. Null without a template.
template <class T>
static T* MakeOverView(const char* path) {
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
    Write(labelMessage, Localizer::LTFormat("code.uiflagpvpbuffnotification.1", int32_t(time + 0.5f)));
    String lines = Empty;
    for (const int32_t op : ops) {
        const int32_t ability = ExtraBuffOpUtil::GetAbilityType(op);
        const float amount = ExtraBuffOpUtil::GetAbilityAmount(op);
        if (!lines.empty()) lines += "\n";
        lines += SkillDescTool::BuildAbilityName(ActorAbilityType(ability)) + " " +
                 Format(AbilityUtility::IsNonPercentAbility(ability) ? "{0}" : "{0}%", std::abs(amount)) + " " +
                 Localizer::LT(amount > 0 ? "code.uiflagpvpbuffnotification.2" : "code.uiflagpvpbuffnotification.3");
    }
    Write(labelBuff, lines);
    TweenOptions options;
    options.seconds = Stays + Fades;
    options.clock = TweenClock::Unscaled;
    options.done = [self = Ref<UIFlagPvpBuffNotification>(this)] {
        if (self) self->Object().Destroy();
    };
    fade = GetWorld().GetTweens().Run(this, 0, Stays + Fades, options, [this](float seconds) {
        if (widget) widget->SetAlpha(std::clamp((Stays + Fades - seconds) / Fades, 0.0f, 1.0f));
    });
}

// ---- from round to round ----

void UIBattleFlagPvpGrandRoundResult::Show(int totalRound, const std::vector<bool>& wins, Func<void()> done) {
    if (instance) instance->Object().Destroy();
    instance = MakeOverView<UIBattleFlagPvpGrandRoundResult>("ui/prefab/UIBattleFlagPvpGrandRoundResult");
    if (!instance) return done();
    instance->GetWorld().Start(*instance, instance->Play(totalRound, wins, std::move(done)));
}

Routine UIBattleFlagPvpGrandRoundResult::Play(int totalRound, std::vector<bool> wins, Func<void()> done) {
    const bool isDecided = int(wins.size()) >= totalRound;
    for (size_t i = 0; i < std::min(marksWon.size(), marksLost.size()); ++i) {
        game::Show(marksWon[i], i < wins.size() && wins[i]);
        game::Show(marksLost[i], i < wins.size() && !wins[i]);
    }
    game::Show(rootResult, false);
    game::Show(rootWaitTime, false);
    UISoundTable::PlaySound(wins.back() ? UISoundType::RoundWin : UISoundType::RoundLose);
    co_await UnscaledSeconds(aniDelay);
    if (isDecided) {
        const auto won = std::ranges::count(wins, true);
        Switch(switcherByIsVictory, won > int64_t(wins.size()) - won);
        game::Show(rootResult, true);
        co_await UnscaledSeconds(aniDelay);
    } else {
        game::Show(rootWaitTime, true);
        for (int left = int(std::ceil(waitTime)); left > 0; --left) {
            Write(labelWaitTime, Localizer::LTFormat("code.uibattleflagpvpgrandroundresult.1", left));
            co_await UnscaledSeconds(1);
        }
    }
    const Func<void()> goOn = std::move(done);
    Object().Destroy();
    goOn();
}

}  // namespace game
