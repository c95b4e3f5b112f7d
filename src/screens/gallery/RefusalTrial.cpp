// What shines can be done, and what is pale says why not: a hand that touches every button of every page, and tells what came of it.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <optional>
#include <set>
#include <sstream>
#include <utility>

#include "arena/net/NetworkService.h"
#include "engine/app/Application.h"
#include "engine/app/Driver.h"
#include "screens/gallery/AccountTrial.h"
#include "screens/gallery/Pages.h"
#include "screens/gallery/PopupTrial.h"
#include "screens/gallery/Swiftly.h"
#include "screens/gallery/TrialButtons.h"
#include "screens/progress/UIAchievementAlert.h"
#include "server/GameClient.h"
#include "ui/PopupLayer.h"
#include "ui/Refusals.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINoticePopup.h"
#include "ui/UITooltipBase.h"
#include "ui/ViewBase.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

class RefusalTrial {
public:
    RefusalTrial(std::string folder, const std::vector<Page>& pages) : folder(std::move(folder)) {
        std::filesystem::create_directories(this->folder);
        UIAchievementAlert::Suppress(ViewLoader::Instance());
        heard = Refusals::onRefused().Add([this](const String& text) { answer = text.View(); });
        for (Page page : pages) {
            if (constexpr std::string_view Now = "now"; page.steps.ends_with(Now)) page.steps.resize(page.steps.size() - Now.size());
            if (!Page::LeadsOut(page.name)) visits.push_back({page, {}, 0});
        }
        if (!visits.empty()) OpenPage();
    }
    ~RefusalTrial() {
        Refusals::onRefused().Remove(heard);
        UIAchievementAlert::Unsuppress(ViewLoader::Instance());
    }

    bool GoesOn() {
        const bool goesOn = next < visits.size() && Swiftly([this] {
            isLeaving ? CompareAccount() : TakeStep();
            const bool isAnswered = then == &RefusalTrial::Judge || NetworkServiceManager::Find<NS_Arena>();  // by chats and rooms, too
            return next >= visits.size() ? 0 : isAnswered ? 2 : 3;
        });
        if (!goesOn) Sum();
        return goesOn;
    }

private:
    /// A page, or what has opened there after some touches.
    struct Visit {
        Page page;
        std::string touches;
        int tab;
    };

    void TakeStep() {
        constexpr double Patience = 60;  // seconds for steps that never get what they wait for
        if (hands->Step() && app.Seconds() - since < Patience) return;
        if (const std::string trouble = WithoutNumbers(hands->Error()); trouble.empty()) {
            (this->*then)();
        } else if (const size_t why = hands->Error().find(NotHere::Says); why != std::string::npos) {
            LeaveOut(hands->Error().substr(why + NotHere::Says.size()));
        } else if (then == &RefusalTrial::AskWhatIsKept) {
            OpenNextPage();  // something holds him there: the page after it will tell
        } else if (heldBack < 2 || (heldBack < 6 && (trouble != lastTrouble || trouble.find("didn't open") != trouble.npos))) {
            ++heldBack;
            lastTrouble = trouble;
            LeaveWhatHolds();
        } else {  // nothing in the way has gone: there is no such page in this state
            LeaveOut(hands->Error());
        }
    }

    void Do(const std::string& steps, void (RefusalTrial::*afterwards)()) {
        since = app.Seconds();
        then = afterwards;
        hands.emplace(app);
        hands->Load(steps);
    }
    std::string Name() const {
        const Visit& visit = visits[next];
        return visit.page.name + (visit.tab ? "-" + std::to_string(visit.tab + 1) : std::string());
    }

    void Note(const std::string& what, const char* file = "/touched.txt") const {
        std::ofstream(folder + file, std::ios::app) << Name() << " | " << what << "\n";
    }
    void LeaveOut(const std::string& why) {
        std::printf("%s: %s%s\n", Name().c_str(), NotHere::Says.data(), why.substr(0, why.find('\n')).c_str());
        ++leftOut;
        Do("photo " + folder + "/" + Name() + ".png", &RefusalTrial::TurnPage);
    }
    void Sum() const {
        std::printf("%zu pages, %d of which aren't there with this company; %d buttons touched, %d of which refused\n", visits.size(),
                    leftOut, touchCount, refused);
        std::fflush(stdout);
    }

    /// It asks whether what was begun there may be lost, has cards to be turned first, or somebody talks.
    void LeaveWhatHolds() {
        const std::vector<TrialButton> shining = TrialButton::Shining(app);
        const auto touchables = Driver::Touchables(app);
        const auto talk = std::ranges::find(touchables, "Touch", &std::pair<std::string, Vec2>::first);
        const auto leaves = std::ranges::find_if(
            shining, [](const TrialButton& button) { return button.name == "Leave" || button.name == "Shut" || button.name == "TurnAll"; });
        std::string steps;
        if (UIPopupBase* question = UIPopupBase::GetLastPopup()) heldBack % 2 ? question->Yes() : question->No();  // "Go on" may be the yes
        else if (leaves != shining.end()) steps = leaves->Touch();  // beside one of them one could draw once more
        else if (talk != touchables.end()) steps = TrialButton{.at = talk->second}.Touch();
        else if (!shining.empty()) steps = shining.front().Touch();
        Do(steps + "sleep 3", &RefusalTrial::OpenPage);  // in which ten cards turn
    }

    static void CloseAll() {
        UIPopupBase::ForceDestroyAllPopup();
        std::vector<UITooltipBase*> tooltips;
        if (PopupLayer* layer = PopupLayer::Instance()) layer->Object().GetAllInChildren(tooltips, true);
        for (UITooltipBase* tooltip : tooltips) tooltip->DestroySelf();
    }
    /// Each touch may have changed the page, so it comes anew after all that has done something.
    void OpenPage() {
        CloseAll();
        const auto& [name, steps, place] = visits[next].page;
        const ViewBase* here = heldBack == 0 ? ViewLoader::Instance().CurrentView() : nullptr;
        if (here && scene == here && wayToScene == place + steps) TurnToItsTab();
        else if (place.empty() || (here && stage == here && placeOfStage == place)) OpenAtItsPlace();
        else Do(place + "\nsleep 0.4", &RefusalTrial::ComeToItsPlace);
    }
    /// Not a battle, its report or a room.
    static bool IsOnScreen() {
        static const std::vector<std::string> screens = PopupTrial::Screens();
        return std::ranges::find(screens, std::string(NameOf(ViewLoader::Instance().CurrentViewType()))) != screens.end();
    }
    /// What takes long to come in isn't left for each touch.
    void ComeToItsPlace() {
        stage = IsOnScreen() ? nullptr : ViewLoader::Instance().CurrentView();
        placeOfStage = visits[next].page.place;
        OpenAtItsPlace();
    }
    void OpenAtItsPlace() {
        const Page& page = visits[next].page;
        const bool isGreeted = page.place.empty() && std::exchange(greeted, next) != next;
        Do(page.steps + (isGreeted ? "\nalone\n" : "\n") + "sleep 0.7", &RefusalTrial::TurnToItsTab);
    }
    void TurnToItsTab() {
        const Visit& visit = visits[next];
        const ViewBase* here = ViewLoader::Instance().CurrentView();
        if (!IsOnScreen() && stage != here) {  // a battle's report, to which the page's own steps have led
            scene = ViewLoader::Instance().CurrentView();
            wayToScene = visit.page.place + visit.page.steps;
        }
        if (visit.tab > 0 && TurnToTab(visit.tab, opened)) Do("sleep 0.7\n" + visit.touches, &RefusalTrial::TouchNext);
        else Do(visit.touches, &RefusalTrial::TouchNext);
    }
    void TouchNext() {
        constexpr auto OfAHand = std::chrono::milliseconds(400);  // houses refuse who touches twice within that time
        if (std::chrono::steady_clock::now() - lastTouch < OfAHand) return Do("sleep 0.3", &RefusalTrial::TouchNext);
        heldBack = 0;
        constexpr int OfAKind = 3;  // all rows of a list do the same
        const bool isScreenItself = !UIPopupBase::GetLastPopup() && IsOnScreen(), isOfNotice = visits[next].page.name.starts_with("UI");
        for (const TrialButton& found : TrialButton::All(app)) {
            const std::string onScreen = NameOf(ViewLoader::Instance().CurrentViewType()) + ("|" + found.Key());
            if (isScreenItself && !touchedOnScreens.insert(onScreen).second && isOfNotice) continue;
            if (kinds[found.Kind()] < OfAKind && (found.isOfBar ? touchedInBars : touched).insert(found.Key()).second) {
                ++kinds[found.Kind()];
                button = found;
                before = TrialSight();
                answer.clear();
                isSure = false;
                lastTouch = std::chrono::steady_clock::now();
                return Do(button.Touch() + "sleep 0.5", &RefusalTrial::Judge);
            }
        }
        if (touched.empty()) Note("no button");
        touched.clear();
        kinds.clear();
        Visit& visit = visits[next];
        const bool isScreen = visit.page.place.empty() && visit.touches.empty() && !UIPopupBase::GetLastPopup();
        if (isScreen && TurnToTab(++visit.tab, opened)) Do("sleep 0.7", &RefusalTrial::TouchNext);
        else TurnPage();
    }
    void Judge() {
        if (GameClient::Instance().HasAnyRequest()) return Do("sleep 0.3", &RefusalTrial::Judge);  // ten friends are asked one by one
        constexpr std::string_view Explains = "About";                                             // its button tells what a page is for
        const auto* notice = dynamic_cast<const UINoticePopup*>(UIPopupBase::GetLastPopup());
        const bool hasMoved = TrialSight().house != before.house;  // and is told so
        if (notice && notice != before.popup && button.name != Explains && !hasMoved) answer = WordsOf(notice->Object());
        if (answer.empty() && TrialSight() == before && !std::exchange(isSure, true)) return Do("sleep 2", &RefusalTrial::Judge);
        if (answer.empty() || button.isPale) return GoBack();
        const std::string photo = folder + "/" + Name() + "-" + std::to_string(++refused) + ".png";
        std::printf("%s | %s | %s | %s | %s\n", Name().c_str(), button.name.c_str(), button.says.c_str(), answer.c_str(), photo.c_str());
        Do("photo " + photo, &RefusalTrial::GoBack);
    }
    void GoBack() {
        const TrialSight now;
        ++touchCount;
        const std::string outcome = answer.empty() ? now.Since(before) : "refused: " + InOneLine(answer);
        Note(button.name + " | " + button.says + " | " + outcome, button.isPale ? "/pale.txt" : "/touched.txt");
        if (answer.empty()) TryLater(now);
        if (answer.empty() ? now == before : now.IsSamePageAs(before)) TouchNext();
        else OpenPage();
    }
    /// What has opened has buttons, too, and only there it is about something real. It comes last: whoever says yes everywhere is soon
    /// another company.
    void TryLater(const TrialSight& now) {
        if (!now.popup || now.popup == before.popup || now.view != before.view) return;
        const std::string name(now.popup->Object().Name().View());
        const bool isQuestion = dynamic_cast<const UIMessagePopup*>(now.popup);  // each has the same two buttons
        std::string shown = isQuestion ? WithoutNumbers(WordsOf(now.popup->Object())) : name;
        for (const TrialButton& shining : TrialButton::Shining(app)) shown += "|" + shining.name;
        const bool isCircle = visits[next].page.name.find("-" + name) != std::string::npos;  // each purchase asks about another thing
        if (isCircle || Page::LeadsOut(name) || !known.insert(shown).second) return;
        Visit later = visits[next];
        later.page.name += "-" + name;
        later.touches += button.Touch() + "sleep 0.7\n";
        visits.push_back(std::move(later));
    }
    /// What a page doesn't send is lost at the latest when the player has gone elsewhere.
    void TurnPage() {
        UIPopupBase::ForceDestroyAllPopup();
        Do("open CampView\nsleep 0.5", &RefusalTrial::AskWhatIsKept);
    }
    void AskWhatIsKept() { isLeaving = true; }
    void CompareAccount() {
        std::string difference;
        if (!AccountTrial::Compare(difference)) return;
        isLeaving = false;
        std::istringstream records(difference);
        for (std::string record; std::getline(records, record);)
            if (lost.insert(record).second) std::printf("%s | not kept | %s\n", Name().c_str(), record.c_str());
        OpenNextPage();
    }
    void OpenNextPage() {
        heldBack = 0;
        touched.clear();
        kinds.clear();
        opened = Empty;
        if (++next < visits.size()) OpenPage();
    }

    Application& app = *Application::Instance();
    std::string folder;
    std::vector<Visit> visits;
    size_t next = 0, greeted = SIZE_MAX;
    int refused = 0, touchCount = 0, leftOut = 0;
    Ref<ViewBase> stage, scene;
    std::string placeOfStage, wayToScene;  // the steps that have led there
    String opened;                         // the tab with which the page has opened
    std::optional<Driver> hands;
    void (RefusalTrial::*then)() = nullptr;
    double since = 0;
    std::chrono::steady_clock::time_point lastTouch;
    int heldBack = 0;         // so often, by the screen before
    std::string lastTrouble;  // and by what

    std::set<std::string> touched;           // of this page and tab
    std::map<std::string, int> kinds;        // how many there, by their names
    std::set<std::string> touchedInBars;     // once is enough
    std::set<std::string> touchedOnScreens;  // of a notice above one of them nothing more is tried
    std::set<std::string> known;             // what has opened, by its buttons
    TrialButton button;
    TrialSight before;
    std::string answer;
    bool isSure = false;  // that nothing comes of it
    Subscription heard;
    bool isLeaving = false;
    std::set<std::string> lost;  // told once
};

/// refusals FOLDER @FILE [SHARE/OF] [NAME...]: touches every button of every screen with its tabs and of each page that the file lists, or
/// of those that are named, and of what opens there, and prints those that shine and refuse: page, button, what stands on it, the answer,
/// and its photograph. Of each page it also tells what servers don't have as the client does. FOLDER/touched.txt has all that shines, and
/// what came of it, FOLDER/pale.txt what is pale, and what it said. Pages that there aren't with this company are named, too.
const DriverStep refusals("refusals", [](const std::vector<std::string>& words) {
    return HasEnded<RefusalTrial>([&words](auto& trial) {
        std::vector<std::string> names(words.begin() + 3, words.end());
        std::string share;
        if (!names.empty() && names[0].find('/') != std::string::npos) {
            share = names[0];
            names.erase(names.begin());
        }
        std::vector<Page> pages;
        for (const std::string& name : PopupTrial::Screens())
            if (names.empty() || std::ranges::find(names, name) != names.end()) pages.push_back({name, "open " + name, {}});
        for (Page& page : Page::Read(words.at(2).substr(1), names)) pages.push_back(std::move(page));
        if (!share.empty()) Page::TakeShare(pages, share);
        trial.emplace(words.at(1), pages);
    });
});

}  // namespace
}  // namespace game
