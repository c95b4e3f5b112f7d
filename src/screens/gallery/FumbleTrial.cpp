// A hand that touches whatever it finds. It knows no road, so it finds what no test thinks of. After each touch rules ask what a player
// would have noticed.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <deque>
#include <filesystem>
#include <map>
#include <optional>
#include <random>
#include <set>
#include <sstream>

#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/app/Driver.h"
#include "screens/gallery/AccountTrial.h"
#include "screens/gallery/PageFaults.h"
#include "screens/gallery/Pages.h"
#include "screens/gallery/Swiftly.h"
#include "screens/gallery/TrialButtons.h"
#include "screens/lesson/TutorialManager.h"
#include "server/GameClient.h"
#include "text/Localizer.h"
#include "ui/Refusals.h"
#include "ui/Screen.h"
#include "ui/UIBlockerManager.h"
#include "ui/UINoticePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

std::map<std::string, int64_t> Purses() {
    // Oil is worked out for this very moment. The names are the same in each call, which
    // JudgePurses relies on when it looks them up.
    std::map<std::string, int64_t> purses{{"oil", Team().GetCurEnergy(Now())}};
    for (const auto type : {GameResourceType::Gold, GameResourceType::Crystal, GameResourceType::Mileage, GameResourceType::Honor,
                            GameResourceType::GuildCoin, GameResourceType::BossCoin, GameResourceType::RaidCoin,
                            GameResourceType::CostumeCoin, GameResourceType::GloryCoin, GameResourceType::PetCoin})
        purses[EnumNames(&type)->NameOf(int32_t(type))] = Team().GetGameResourcePoint(type);
    return purses;
}

/// What nobody would write. Null: nothing.
const char* WrongIn(const std::string& text) {
    // The first mark found decides. Any brace counts as a placeholder left over, and the Korean
    // marks are particles whose form should have been chosen by the word before them.
    const auto has = [&](std::string_view part) { return text.find(part) != text.npos; };
    for (const char* mark : {"{", "}", "%s", "(을)", "(이)", "(은)", "(와)", "(으)"})
        if (has(mark)) return "not filled in";
    return has("0 of 0") || has("0개 중 0") ? "none of none" : nullptr;
}

/// Out of the game, the company or the language.
bool LeadsOut(const std::string& button) {
    // Compared as whole names, for buttons and for other touchables alike.
    constexpr std::string_view all[] = {"Logout", "DeleteTeam", "ExitGame", "SelectLanguage", "BindTeam"};
    return std::ranges::find(all, button) != std::end(all);
}

// Goes round in turns. Begin notes what is in sight and in the purses, chooses a touch and hands
// it to a Driver; once that has run, IsJudged waits for the page to settle, compares it with the
// notes and reports through Tell. Now and then a comparison of the account takes the place of a
// touch.
class Fumbler {
public:
    // The end is reckoned with app, which is initialised first because it is declared first; keep
    // it there.
    Fumbler(double seconds, unsigned seed, std::string folder) : end(app.Seconds() + seconds), luck(seed), folder(std::move(folder)) {
        if (!this->folder.empty()) std::filesystem::create_directories(this->folder);
        // The listener holds this object's address, so the object must stay where it was built.
        heard = Refusals::onRefused().Add([this](const String& text) { answer = text.View(); });
    }
    // Otherwise the next refusal would be written into an object that is gone.
    ~Fumbler() { Refusals::onRefused().Remove(heard); }

    bool GoesOn() {
        return Swiftly([this] {
            constexpr int AtOnce = 5;
            // Asked on each round, also while steps still run, so that a message which is soon
            // replaced isn't missed.
            HearServers();
            if (isAsking) AskWhatIsKept();
            else if (!hands || (!hands->Step() && IsJudged())) Begin();
            return isOut || app.Seconds() > end ? 0 : AtOnce;
        });
    }

private:
    using Clock = std::chrono::steady_clock;

    void HearServers() {
        const std::string now(GameClient::Instance().LastErrMsg().View());
        const bool isRefusal = !now.empty() && now != "Arena_NoResult";  // no game has ended without him: all is well
        // A message that just stays there counts once, for the touch that brought it. That is why
        // Begin clears error but not lastError. After an empty message the same text counts anew.
        if (isRefusal && now != lastError) error = now;
        lastError = now;
    }
    void Do(const std::string& steps) {
        // A new Driver replaces the former, and its error with it.
        hands.emplace(app);
        hands->Load(steps);
    }

    // ---- touches ----

    void Begin() {
        constexpr int Often = 50;          // steps
        constexpr size_t Remembered = 15;  // pages ago one has read a price
        view = ViewLoader::Instance().CurrentViewType();
        isOut = Screens::Of(view).isBeforeGame;
        if (isOut) return (void)std::printf("! out of the game | %s\n", done.c_str());
        // What a page hasn't sent when the player is home again is lost.
        if (++steps >= Often && view == ViewType::CampView && !UIPopupBase::GetLastPopup()) {
            // The count runs past Often until the player is in the camp without a popup, so the
            // check may come after 50 touches or after many more.
            steps = 0;
            isAsking = true;
            // The pause gives the page time to send; GoesOn then turns to AskWhatIsKept.
            return Do("sleep 1");
        }
        // Noted before Next, which may itself close popups.
        before = TrialSight();
        // Includes the page about to be touched, as its own price tag is the likeliest to name
        // what is spent.
        read.push_back(before.texts);
        if (read.size() > Remembered) read.pop_front();
        purses = Purses();
        answer.clear();
        error.clear();
        button.reset();
        isSure = isCoverTold = false;
        // Kept word for word: IsJudged recognises "key escape" and "learn once" by this text.
        done = Next();
        std::printf("%s: %s\n", NameOf(view), done.c_str());
        since = app.Seconds();
        Do(done + "\nsleep 0.4");
    }
    std::string Next() {
        constexpr auto Shortest = std::chrono::milliseconds(2500);  // servers don't believe in quicker victories
        if (const UIPopupBase* popup = UIPopupBase::GetLastPopup(); popup && Page::LeadsOut(popup->Object().Name().View())) {
            UIPopupBase::ForceDestroyAllPopup();
            return "sleep 0.5";
        }
        const bool isBattle = view == ViewType::BattleView;
        // Renewed with each touch outside a battle, so inside one it tells how long ago that was,
        // in real time.
        if (!isBattle) lastElsewhere = Clock::now();
        // One draw serves all branches, and what one of them declines falls to the next. Below 12
        // it ends a battle or presses escape, 12 to 15 drags, up to 74 takes a button and the rest
        // any touchable. In the camp there is no escape, so 0 to 15 drag. A waiting lesson takes
        // everything below 60 first.
        const size_t choice = Any(100);
        if (choice < 60 && TutorialManager::Instance().HasRunningOrDelayedTutorial()) return "learn once";
        // Won in two of three cases.
        if (choice < 12 && isBattle && Clock::now() - lastElsewhere > Shortest) return Any(3) ? "over" : "over lost";
        if (choice < 12 && view != ViewType::CampView) return "key escape";  // there it leads out of the game
        if (choice < 16) return "drag " + Place() + " " + Place();
        std::vector<TrialButton> buttons = TrialButton::All(app);
        std::erase_if(buttons, [](const TrialButton& one) { return LeadsOut(one.name); });
        if (!buttons.empty() && choice < 75) {
            button = buttons[Any(buttons.size())];
            // The last character is cut off so that the remark stays on the same line. Behind #
            // stands what the printout should tell.
            return button->Touch().substr(0, button->Touch().size() - 1) + " # " + button->Kind() + " | " + button->says;
        }
        // Also reached when the page has no buttons. Then button stays empty, and the judgements
        // that need one are passed over.
        auto touchables = Driver::Touchables(app);
        std::erase_if(touchables, [](const auto& one) { return LeadsOut(one.first); });
        if (touchables.empty()) return "tap " + Place();
        const auto& [name, place] = touchables[Any(touchables.size())];
        return "tap " + std::to_string(int(place.x)) + " " + std::to_string(int(place.y)) + " # " + name;
    }
    // The count must not be 0; callers with lists check for empty ones first.
    size_t Any(size_t count) { return luck() % count; }
    std::string Place() { return std::to_string(Any(1280)) + " " + std::to_string(Any(720)); }

    // ---- what came of it ----

    /// False: it takes longer to see.
    bool IsJudged() {
        constexpr double Patience = 6, Longest = 40;  // seconds
        const double waited = app.Seconds() - since;
        const bool isCovered = UIBlockerManager::IsBlocked() || ViewLoader::Instance().IsLoading() ||
                               (!UIPopupBase::GetLastPopup() && Driver::Touchables(app).empty());
        const bool isBattle = view == ViewType::BattleView;  // at its end all bow
        // As long as something covers the page or a request is open, it looks again every 0.2
        // seconds. After 40 seconds it judges what is there.
        if ((isCovered || GameClient::Instance().HasAnyRequest()) && waited < Longest) {
            // The exchange comes last, so the flag is spent only when there is something to tell,
            // and a long cover is told once for each touch.
            if (waited > Patience && !isBattle && !std::exchange(isCoverTold, true)) Tell("covered for long", "");
            return Do("sleep 0.2"), false;
        }
        const TrialSight now;
        const bool isUnchanged = now == before && answer.empty(), isEscape = done == "key escape";
        // Silence gets a second look after two more seconds, once for each touch, since a slow
        // answer would otherwise be taken for none.
        if (isUnchanged && (button || isEscape) && !std::exchange(isSure, true)) return Do("sleep 2"), false;

        if (done == "learn once" && !hands->Error().empty()) Tell("lesson", hands->Error().substr(0, hands->Error().find('\n')));
        // isUnchanged is already settled, so the touch still counts as answered.
        if (answer == Localizer::LT("code.guildrequestutil.2").View()) answer.clear();  // only this hand is so quick
        const auto* notice = dynamic_cast<const UINoticePopup*>(UIPopupBase::GetLastPopup());
        // A notice that this touch opened counts as a refusal, with its own words. One that was
        // there before doesn't.
        if (notice && notice != before.popup && button && button->name != "About") answer = WordsOf(notice->Object());
        if (!error.empty()) Tell("servers refuse", error);
        // A pale button may refuse; one that looks ready shouldn't.
        if (button && !button->isPale && !answer.empty()) Tell("refused", answer);
        if (isEscape && isUnchanged) Tell("escape does nothing", "");
        // A button that has once done something on this view may be silent later.
        if (button && !isUnchanged) worked.insert(NameOf(view) + button->Key());
        // What is so already can't be made so once more; arrows at a list's end needn't say why.
        const bool says = button && !(button->isPale && button->says.empty()) && !worked.contains(NameOf(view) + button->Key());
        if (says && isUnchanged) Tell(button->isPale ? "pale and silent" : "nothing seen", "");
        JudgePurses();
        JudgeWords(now);
        return true;
    }
    void JudgePurses() {
        const std::map<std::string, int64_t> now = Purses();
        for (const auto& [name, had] : purses) {
            // Only losses need a price; gains are passed over.
            if (had <= now.at(name)) continue;
            // Written with separators, as pages write it: from 3,200 gold to 1,700 makes "1,500".
            // It may be part of a longer text on any of the remembered pages.
            const std::string price(Format("{0:N0}", had - now.at(name)).View());
            const auto names = [&](const std::string& text) { return text.find(price) != text.npos; };
            const auto isPage = [&](const auto& texts) { return std::ranges::any_of(texts, names); };
            if (std::ranges::none_of(read, isPage)) Tell("a price that nobody named", name + " " + price);
        }
    }
    void JudgeWords(const TrialSight& now) {
        for (const std::string& text : now.texts)
            if (const char* wrong = WrongIn(text)) Tell(wrong, text);
        // Unfilled words are looked for after each touch, but the layout only when the touch led
        // to another page, and not in battles.
        if (now.IsSamePageAs(before) || now.view == ViewType::BattleView) return;
        for (const std::string& fault : FaultsInSight())  // what is still moving in may be pale, or lie over something
            if (fault.starts_with("cut") || fault.starts_with("a key") || fault.starts_with("without")) Tell("words", fault);
    }
    void AskWhatIsKept() {
        std::string difference;
        // Asked again on each round until the pause is over and Compare has its answer.
        if (hands->Step() || !AccountTrial::Compare(difference)) return;
        isAsking = false;
        // Without a Driver, GoesOn begins the next touch.
        hands.reset();
        std::istringstream records(difference);
        // Each difference is told once in a run, though it will turn up in later checks as well.
        for (std::string record; std::getline(records, record);)
            if (told.insert(record).second) std::printf("! not kept | %s\n", record.c_str());
    }
    /// Once of each button on a page.
    void Tell(const std::string& what, const std::string& detail) {
        // Names the place that was touched, not what opened after it.
        const std::string page = std::string(NameOf(view)) + (before.popup ? " below a popup" : "");
        // Numbers are left out of the key, so the same complaint about 250 and about 300 is told
        // once.
        if (!told.insert(what + page + (button ? button->Kind() : "") + WithoutNumbers(detail)).second) return;
        std::string photo;
        if (!folder.empty()) {
            // The set has just grown, so the name is new in this run. Numbers may be skipped, as
            // records not kept are counted there, too.
            photo = folder + "/" + std::to_string(told.size()) + ".png";
            Driver camera(app);
            camera.Load("photo " + photo);
            // Runs to its end at once, so that the picture shows the page as it was judged. With
            // its own Driver the hands keep their steps and their error.
            while (camera.Step()) {
            }
        }
        std::printf("! %s | %s | %s | %s | %s\n", what.c_str(), page.c_str(), done.c_str(), InOneLine(detail).c_str(), photo.c_str());
    }

    Application& app = *Application::Instance();
    double end, since = 0;
    std::mt19937 luck;
    std::string folder;
    std::optional<Driver> hands;
    int steps = 0;
    bool isAsking = false, isOut = false;
    Clock::time_point lastElsewhere;  // than in a battle

    ViewType view{};  // of the last touch, and what was there before it
    std::string done;
    std::optional<TrialButton> button;
    TrialSight before;
    std::map<std::string, int64_t> purses;
    std::deque<std::vector<std::string>> read;

    // What the game said to the last touch, what the servers said, and the message last heard from
    // them.
    std::string answer, error, lastError;
    bool isSure = false, isCoverTold = false;
    // Both are kept for the whole run, unlike the two flags above, which Begin resets.
    std::set<std::string> told, worked;
    Subscription heard;
};

/// fumble SECONDS [SEED [FOLDER]]: touches and drags at random, and prints each step. Lines that begin with ! tell what a player would have
/// noticed; their photographs go into the folder.
const DriverStep fumble("fumble", [](const std::vector<std::string>& words) {
    return HasEnded<Fumbler>([&words](auto& hand) {
        // Without further words it runs for 60 seconds with seed 1 and takes no photographs. The
        // same seed gives the same draws, but what they touch depends on the pages. Built in
        // place, because its listener holds its address.
        hand.emplace(words.size() > 1 ? std::stod(words[1]) : 60, words.size() > 2 ? std::stoul(words[2]) : 1,
                     words.size() > 3 ? words[3] : std::string());
    });
});

}  // namespace
}  // namespace game
