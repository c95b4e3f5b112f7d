// The nodes that do something.

#include "screens/lesson/TutorialActions.h"

#include "account/team/RozoAndPetUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/show/intro/IntroTutorial.h"
#include "battle/show/speech/Speech.h"
#include "data/AchievementRecords.h"
#include "engine/json/Json.h"
#include "screens/hero/HeroView.h"
#include "screens/hero/HeroViewContextEnchant.h"
#include "screens/hero/HeroViewContextEvolution.h"
#include "screens/hero/HeroViewContextLevelUp.h"
#include "screens/hero/HeroViewContextSkill.h"
#include "screens/lesson/UITutorialDialog.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/progress/UIRewardAlert.h"
#include "screens/parts/progress/UIUnlockPopup.h"
#include "screens/progress/CompleteAchievementSequence.h"
#include "ui/ViewLoader.h"

namespace game::Tutorial {
namespace {

// Null when there is no current view or it is of another type, so callers have to check.
template <class V>
V* Current() {
    return dynamic_cast<V*>(ViewLoader::Instance().CurrentView());
}

// Opens the box on the first update and then stays unfinished until the box calls back.
class Talk : public Action {
public:
    explicit Talk(const Json& json) : msgs(TextsOf(json["msgs"])) {}

protected:
    void OnInit() override { alreadyOpen = false; }
    void OnUpdate() override {
        // Only the first update gets past this line, or the box would be opened again on each one.
        // OnInit clears the flag, so the node can be run again.
        if (std::exchange(alreadyOpen, true)) return;
        UITutorialDialog* box = UITutorialDialog::Instance();
        if (!box || msgs.empty()) return Finish(true);  // nobody can say it, and nobody waits for it
        box->Show(msgs, ForThisRun([this] { Finish(true); }));
    }

private:
    List<String> msgs;
    bool alreadyOpen = false;
};
const ActionOf<Talk> talk("Talk");

/// Kew says a sentence by the way. Hands stay free.
class Aside : public Action {
public:
    explicit Aside(const Json& json) : says(TextOf(json, "says")) {}

protected:
    void OnUpdate() override {
        UIRewardAlert::Say(Localizer::LT(says), Empty);
        Finish(true);
    }

private:
    String says;
};
const ActionOf<Aside> aside("Aside");

const ActionOf<Reward> reward("Reward");
const ActionOf<Refresh> refresh("Refresh");

// Lessons know it as "Empty"; the class name differs from the value `Empty` that Aside passes
// above.
class Empty_ : public Action {
public:
    explicit Empty_(const Json&) {}

protected:
    void OnUpdate() override { Finish(true); }
};
const ActionOf<Empty_> empty("Empty");

/// A screen does something by itself. What isn't there yet is waited for, ten steps at most.
class CallMethod : public Action {
public:
    explicit CallMethod(const Json& json) : method(TextOf(json, "method")) {
        if (!json["args"].IsNull()) args = TextsOf(json["args"]);
    }

protected:
    void OnInit() override { _tryCount = 0; }
    void OnUpdate() override {
        constexpr int32_t Patience = 10;
        // The call is tried once per update until it works. Ten failures are waited out, and the
        // eleventh makes the count 11 and fails the step.
        if (Call()) Finish(true);
        else if (++_tryCount > Patience) Finish(false);
    }

private:
    // False means "not yet" to OnUpdate, which tries again. An unknown method or a missing number
    // looks the same, and so fails only when the patience has run out.
    bool Call() {
        const String argument = args.ValueAt(0);
        if (method == "UIQuickMenu.Hide") {
            UIQuickMenu::Hide(false);
            return true;
        }
        if (method == "UIUnlockPopup.ShowImmediately") return Unlock(argument);
        if (method == "IntroTutorial.OfferTale") return OfferTale();
        // The methods above work on any screen; those below need the hero view to be the current
        // one.
        HeroView* heroes = Current<HeroView>();
        if (!heroes) return false;
        const std::optional<int32_t> number = NumberIn(argument.View());
        if (method == "HeroView.SelectActorByLevel") return number && heroes->SelectActorByLevel(*number);
        if (method == "HeroView.SelectActorByRace") return number && heroes->SelectActorByRace(*number);
        if (method == "HeroView.SelectLeastPractised") return heroes->SelectLeastPractised();
        if (method == "HeroView.SelectWhoHasCards") return heroes->SelectWhoHasCards();
        if (method == "HeroView.SelectWhoIsRefined") return heroes->SelectWhoIsRefined();
        return method == "HeroView.FocusTabByContextName" && heroes->FocusTabByContextName(argument);
    }
    // Always true, so the step never waits for the offer: if the tale was heard there is nothing
    // to do.
    static bool OfferTale() {
        if (Session::Instance().TeamSaveData()->HasHeardTale()) return true;
        SpeechParam speech;
        speech.race = RozoAndPetUtil::RozoRaceType;
        speech.costume = RozoAndPetUtil::RozoCostumeType();
        speech.localKey = "ui.tale.offer";
        speech.waitForInput = true;
        // If the speech can't be shown its callback won't bring the offer, so it is made directly.
        if (!SpeechManager::Instance().Show(speech, [](Speech&) { IntroTutorial::OfferTale(); })) IntroTutorial::OfferTale();
        return true;
    }
    bool Unlock(const String& name) {
        // The argument has to be spelled exactly like a name of UnlockId; any other returns false.
        for (const EnumType::Name& known : EnumTypeOf<UnlockId>()->names)
            if (name == known.name) {
                // Shared with the popup's callback, because the release has to stay open after
                // this function returns and until the popup closes.
                const auto input = std::make_shared<InputRelease>();
                input->Open();
                UIUnlockPopup::ShowImmediately(known.value, [input](UIPopupResult) { input->Close(); });
                return true;
            }
        return false;
    }

    String method;
    List<String> args;
    int32_t _tryCount = 0;
};
const ActionOf<CallMethod> callMethod("CallMethod");

/// The forge shows how something is made that the lesson gives.
class FakeCraftEffect : public Action {
public:
    explicit FakeCraftEffect(const Json& json) : itemType(IntOf(json, "itemType")) {}

protected:
    void OnInit() override { _isPlaying = false; }
    void OnUpdate() override {
        if (std::exchange(_isPlaying, true)) return;
        input.Open();
        // Carries the outcome from `answer` to `finish`, which takes no arguments. Both hold the
        // pointer, so it stays valid however late the answer comes.
        const auto done = std::make_shared<bool>();
        const Func<void()> finish = ForThisRun([this, done] {
            input.Close();
            Finish(*done);
        });
        const auto answer = [done, finish](bool isSuccess) {
            *done = isSuccess;
            finish();
        };
        // If nobody has set the hook, or it declines, the answer is given here. Otherwise the
        // input opened above would stay open and the step would never end.
        if (!Tutorials::playCraftEffect || !Tutorials::playCraftEffect(itemType, answer)) answer(false);
    }

private:
    int32_t itemType;
    InputRelease input;
    bool _isPlaying = false;
};
const ActionOf<FakeCraftEffect> fakeCraftEffect("FakeCraftEffect");

// Works only while that tab is the view's current context; otherwise nothing is refreshed and the
// result is false.
template <class Tab>
bool CountAnew(ViewBase& view) {
    Tab* tab = view.GetCurrentViewContext<Tab>();
    if (tab) tab->RefreshByTutorialReward();
    return tab != nullptr;
}

}  // namespace

// These are the names that CallMethod::Call handles. A method added there has to be added here
// too, or it will be reported as unknown.
bool CanCall(std::string_view method) {
    constexpr std::string_view Known[] = {
        "HeroView.FocusTabByContextName", "HeroView.SelectActorByLevel", "HeroView.SelectActorByRace", "HeroView.SelectLeastPractised",
        "HeroView.SelectWhoHasCards",     "HeroView.SelectWhoIsRefined", "IntroTutorial.OfferTale",    "UIQuickMenu.Hide",
        "UIUnlockPopup.ShowImmediately"};
    return std::ranges::find(Known, method) != std::end(Known);
}

// ---- Reward ----

Reward::Reward(const Json& json)
    : rewardAchievementId(IntOf(json, "rewardAchievementId")),
      suppressRewardPopup(json["suppressRewardPopup"].Bool(false)),
      says(json["says"].Text()) {}
void Reward::OnInit() { alreadySendRequest = false; }
void Reward::OnUpdate() {
    if (std::exchange(alreadySendRequest, true)) return;
    // An achievement that already has a value isn't asked for again, and the step fails.
    if (Team().FindAchievementValueById(rewardAchievementId) != 0) return Finish(false);
    // With words the step ends at once, and the empty callback drops the outcome.
    if (!says.empty()) {
        CompleteAchievementSequence::RunById(rewardAchievementId, [](bool) {}, {.showsRewards = false, .said = Localizer::LT(says)});
        return Finish(true);
    }
    const Func<void()> finish = ForThisRun([this] {
        input.Close();
        Finish(true);
    });
    // The flag is ignored: the step finishes as true whether or not the achievement went through.
    // Input is opened by `answered` and closed again by `finish`.
    CompleteAchievementSequence::RunById(rewardAchievementId, [finish](bool) {
        finish();
    }, {.showsRewards = !suppressRewardPopup, .reason = Localizer::LT("ui.reward.kept"), .answered = ForThisRun([this] { input.Open(); })});
}

// Focuses the tab that is already current, by its own name; on any other view nothing happens.
void ShowOwnTabs() {
    if (HeroView* heroes = Current<HeroView>()) heroes->FocusTabByContextName(heroes->CurrentContextName());
}

// ---- Refresh ----

Refresh::Refresh(const Json& json) : target(TextOf(json, "target")) {}
bool Refresh::RefreshTarget(const String& target) {
    // Pairs each tab's name with the CountAnew made for its type, so another tab needs only a new
    // row. Naming a tab that isn't the open one returns false.
    constexpr std::pair<const char*, bool (*)(ViewBase&)> Tabs[] = {
        {"HeroViewContextEnchant", &CountAnew<HeroViewContextEnchant>},
        {"HeroViewContextEvolution", &CountAnew<HeroViewContextEvolution>},
        {"HeroViewContextLevelUp", &CountAnew<HeroViewContextLevelUp>},
        {"HeroViewContextSkill", &CountAnew<HeroViewContextSkill>},
    };
    HeroView* view = Current<HeroView>();
    for (const auto& [name, countAnew] : Tabs)
        if (view && target == name) return countAnew(*view);
    return false;
}

}  // namespace game::Tutorial
