/*
 * Watches the current mode and fades a line of text in and out when something is worth telling.
 * OnUpdate picks an updater by the mode's type; each compares the present state with what it
 * remembers in told, lastWave, lastSecond or hasArrived, and hands its words to ShowMessage.
 * Nothing new is told before the mode is played or after it has ended.
 */
#include <algorithm>
#include <cmath>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/panel/UIBattleTargetHp.h"
#include "battle/show/screen/BattleView.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIWidget.h"
#include "text/Localizer.h"

namespace game {

/// One line that comes and goes below the strip: a new wave, what happens to the cart, how little time is left.
class UIBattleMissionMessage : public Component {
    COMPONENT(UIBattleMissionMessage, Component)
protected:
    void OnStart() override {
        // UpdateRaid also takes an alpha of zero as the sign that no line is being read.
        if (root) root->SetAlpha(0);
    }
    void OnUpdate() override {
        const GameMode& mode = Stage::CurrentMode();
        if (!mode.IsPlayed() || mode.IsEnded()) return;
        if (mode.Type == GameModeType::Escort) UpdateEscort(mode);
        else if (mode.Type == GameModeType::Defense || mode.Type == GameModeType::ManorDefense) UpdateDefense(mode);
        else if (mode.Type == GameModeType::Conquest || mode.Type == GameModeType::Survival) UpdateTimeAttack(mode);
        else if (mode.Type == GameModeType::Raid) UpdateRaid(mode);
    }

private:
    /// The latest one counts.
    void ShowMessage(const String& words) {
        constexpr float Eases = 0.3f, Stays = 2.2f, Above = 24;
        if (!root || !label || words.empty()) return;
        label->SetText(words);
        Tweens& tweens = GetWorld().GetTweens();
        // Otherwise the fade-out still waiting from the line before would hide the new one too
        // early.
        tweens.CancelAllOf(this);
        // Taken only once, because later calls find the widget where a tween has left it.
        if (!hasPlace) place0 = root->Object().LocalPosition();
        hasPlace = true;
        place = place0 - BelowStrips();
        const auto show = [this](float share) {
            root->SetAlpha(share);
            // At share 0 it stands 24 above its place, at 0.5 it stands 12 above and is half
            // visible. It sinks in and rises out.
            root->Object().SetLocalPosition({place.x, place.y + Above * (1 - share), place.z});
        };
        TweenOptions options;
        options.seconds = Eases;
        options.ease = Ease::OutCubic;
        tweens.Run(this, 0, 1, options, show);
        // Both tweens are started now, so the delay spans the fade-in as well: fading out begins
        // after 2.5 seconds and ends at 2.8.
        options.delay = Eases + Stays;
        tweens.Run(this, 1, 0, options, show);
    }

    /// Whose health hangs above changes: a mission's target does so from the beginning, a great foe when he comes.
    Vec3 BelowStrips() const {
        // A positive y means further down here, since ShowMessage subtracts the result.
        constexpr float Gap = 6;
        constexpr Vec3 BelowWindows{0, 16, 0};  // a manor's strip has two lines
        if (Stage::CurrentMode().Type == GameModeType::Raid) return belowBoss;
        if (Stage::CurrentMode().Type == GameModeType::ManorDefense) return BelowWindows;
        const BattleView* view = BattleView::Instance();
        const UIBattleTargetHp* target = view ? view->FindSubUI<UIBattleTargetHp>() : nullptr;
        return target ? Vec3(0, target->Height() + Gap, 0) : Vec3();
    }

    void UpdateEscort(const GameMode& mode) {
        if (!escorted)
            escorted = ActorManager::Instance().FindActorByFilter([](const IActor& actor) { return actor.HasTag(EscortTargetActor); });
        if (!escorted) return;
        const auto tell = [this](const char* what) {
            ShowMessage(Localizer::LT(Format("MissionMessage_Escort_{0}_{1}", what, escorted->Parameter().RaceType()).View()));
        };
        // Arrival is told first and returns, so a health step reached in the same update is left
        // for a later one.
        if (!hasArrived && mode.Progress() >= 1) {
            hasArrived = true;
            return tell("Arrived");
        }
        static constexpr float Steps[] = {0.75f, 0.5f, 0.25f, 0.1f};
        const float left = escorted->CurHpRatio();
        // Counts the steps already told and never falls, so healing and being struck again doesn't
        // repeat a line. A drop from 0.8 to 0.4 passes two steps at once and gives one message.
        size_t passed = told;
        while (passed < std::size(Steps) && left <= Steps[passed]) ++passed;
        if (passed == told) return;
        told = passed;
        tell(told == std::size(Steps) ? "InDanger" : "Damaged");
    }

    void UpdateDefense(const GameMode& mode) {
        const int wave = Stage::Instance()->CurWave();
        // Numbers below 1 are passed over, and a wave is told once, when its number changes.
        if (wave < 1 || wave == lastWave) return;
        lastWave = wave;
        ShowMessage(Format(Localizer::LT("MissionMessage_Defense_Wave").View(), wave, mode.MaxWave()));
    }

    void UpdateTimeAttack(const GameMode& mode) {
        constexpr int Last = 10;
        const float whole = mode.TimeAttackDuration();
        if (whole <= 0) return;
        // Progress is taken as the share of time used up: 0.25 of 120 seconds leaves 90.
        const int half = int(std::lround(whole / 2)), left = int(whole - Clamp01(mode.Progress()) * whole);
        // Compares with the update before, so a skipped second doesn't lose the mark: going from
        // 12 to 9 passes 10, and the line then says 9.
        const auto passes = [&](int mark) { return lastSecond > mark && left <= mark; };
        // The first update has nothing to compare with and only records the time, so marks already
        // behind aren't told.
        if (lastSecond >= 0 && (passes(half) || passes(Last)))
            ShowMessage(Format(Localizer::LT("code.uibattlemissionmessage.1").View(), left));
        lastSecond = left;
    }

    /// By the server's clock. What becomes due while a line is read waits for its end.
    void UpdateRaid(const GameMode& mode) {
        constexpr int Minute = 60, Last = 10;
        const int left = int(mode.RemainTime()), whole = int(std::lround(mode.PlayTime() + mode.RemainTime()));
        if (left <= 0 || !root || root->Alpha() > 0) return;
        // For a raid of 600 seconds the marks are 590, 300, 60 and 10. Counting those reached lets
        // several at once give a single line: with 250 left at the first look, two count and the
        // line says 4 minutes 10 seconds.
        const int marks[] = {whole - Last, whole / 2, Minute, Last};
        const auto passed = size_t(std::ranges::count_if(marks, [left](int mark) { return left <= mark; }));
        if (passed <= told) return;
        told = passed;
        const int minutes = left / Minute, seconds = left % Minute;
        ShowMessage(minutes == 0   ? Localizer::LTFormat("code.uibattlemissionmessage.1", seconds)
                    : seconds == 0 ? Localizer::LTFormat("code.uibattlemissionmessage.3", minutes)
                                   : Localizer::LTFormat("code.uibattlemissionmessage.2", minutes, seconds));
    }

    Vec3 belowBoss;  // how much further down it is read in raids, where a boss's strip hangs above
    Ref<UIWidget> root;
    Ref<UILabel> label;
    // place0 is the position as laid out, place the lowered one for the present line; running
    // tweens read place through this.
    Vec3 place0, place;
    Ref<IActor> escorted;
    size_t told = 0;  // of the steps of his health, or of a raid's time
    int lastWave = -1, lastSecond = -1;
    bool hasArrived = false, hasPlace = false;
};
MEMBERS(UIBattleMissionMessage, root, label, belowBoss)

}  // namespace game
