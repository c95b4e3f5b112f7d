// Every screen, tab and popup that opens by itself, photographed one after the other.

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <optional>
#include <utility>

#include "engine/app/Application.h"
#include "engine/app/Driver.h"
#include "engine/base/Log.h"
#include "screens/gallery/PageFaults.h"
#include "screens/gallery/Pages.h"
#include "screens/gallery/PopupTrial.h"
#include "screens/progress/UIAchievementAlert.h"
#include "ui/Screen.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewBase.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// What is opened, one after the other, each by steps that a script could have as well.
struct Album {
    std::string folder, place;
    std::vector<std::string> windows;  // in which each page is photographed; none: as it is
    size_t window = 0;
    std::vector<Page> pages;
    std::vector<std::string> everybodys;  // pages, where several programs share the work
    size_t next = 0;
    int tab = 0;
    String opened;  // the tab with which the page has opened
    std::optional<Driver> hands;
    double since = 0;

    explicit Album(const std::vector<std::string>& words);  // of the step "album"
    bool IsTaking() {
        constexpr double Patience = 90;  // seconds for a step that never gets what it waits for
        const bool isLate = Application::Instance()->Seconds() - since > Patience;
        if (isLate) LogWarning(pages[next].name + ": nothing came");
        return !isLate && hands->Step();
    }
    /// So that somebody notices which are missing, should one of the programs end before it has taken its own.
    void WriteNames() const {
        std::ofstream out(folder + "/pages.txt");
        for (const std::string& name : everybodys) out << name << "\n";
        for (const Page& page : pages) std::filesystem::remove(folder + "/" + page.name + ".png");  // of an earlier album
    }
    void Take() {
        since = Application::Instance()->Seconds();
        const Page& page = pages[next];
        std::string steps = tab ? "sleep 2\n" : page.StepsFrom(place);
        if (!page.place.empty()) place = page.place;
        // Only the first window waits for what opens: in the others it stands already, and finds its new place.
        if (window) steps = "window " + windows[window] + "\nsleep 0.5\n";
        hands.emplace(*Application::Instance());
        hands->Load(steps + "photo " + Folder() + "/" + Name("-") + ".png\n");
    }
    std::string Name(const char* beforeTab) const { return pages[next].name + (tab ? beforeTab + std::to_string(tab + 1) : std::string()); }
    std::string Folder() const { return window ? folder + "-" + windows[window] : folder; }
    /// For whoever reads a language through from end to end.
    void WriteWords() const {
        std::ofstream out(Folder() + "/words.txt", std::ios::app);
        out << "\n" << Name(" ") << "\n";
        for (const std::string& text : Driver::VisibleTexts(World::Here())) out << "  " << text << "\n";
        std::ofstream faults(Folder() + "/faults.txt", std::ios::app);
        for (const std::string& fault : FaultsInSight()) faults << Name(" ") << ": " << fault << "\n";
    }
    void TurnPage() {
        WriteWords();
        const std::string trouble = hands->Error().substr(0, hands->Error().find('\n'));
        if (!trouble.empty()) LogWarning(pages[next].name + ": " + trouble);
        if (trouble.empty() && window + 1 < windows.size()) {
            ++window;
            return;
        }
        const bool isView = trouble.empty() && !UIPopupBase::GetLastPopup();
        if (std::exchange(window, 0)) SetWindow();
        UIPopupBase::ForceDestroyAllPopup();
        if (isView && pages[next].place.empty() && TurnToTab(++tab, opened)) return;
        tab = 0;
        opened = Empty;
        ++next;
    }
    /// The first one again, before anything else opens.
    void SetWindow() const {
        Driver steps(*Application::Instance());
        steps.Load("window " + windows[0]);
        while (steps.Step()) {
        }
    }
};

bool IsSize(const std::string& word) { return word.find_first_not_of("0123456789x") == word.npos && word.find('x') != word.npos; }

/// Where nobody comes but through a battle, a room, a draw or the first start.
constexpr ViewType elsewhere[] = {ViewType::NullView,          ViewType::IntroVideo1View,      ViewType::BattleView,
                                  ViewType::ReportView,        ViewType::RaidFinaleView,       ViewType::RaidRoomView,
                                  ViewType::WorldBossRoomView, ViewType::DuelRoomView,         ViewType::DominionRoomView,
                                  ViewType::TournamentSimView, ViewType::GuildWarFortressView, ViewType::GotchaPickView};
/// What popups show that begin with nothing.
constexpr const char* given[][2] = {{"UIExtendBagSizePopup", "Equip"}, {"UIUnlockPopup", "10200"}};

}  // namespace

std::vector<std::string> PopupTrial::Screens() {
    std::vector<std::string> names;
    for (const EnumType::Name& known : EnumTypeOf<ViewType>()->names) {
        const ScreenFacts& facts = game::Screens::Of(ViewType(known.value));
        if (ViewLoader::Instance().CanShow(ViewType(known.value)) && !facts.needsParam && !facts.isBeforeGame &&
            std::ranges::find(elsewhere, ViewType(known.value)) == std::end(elsewhere))
            names.push_back(known.name);
    }
    return names;
}

std::vector<std::string> PopupTrial::Everything() {
    std::vector<std::string> names = Screens();
    for (const std::string& name : Names()) {
        const auto known = std::ranges::find(given, name, [](const auto& pair) { return std::string(pair[0]); });
        names.push_back(known == std::end(given) ? name : name + " " + (*known)[1]);
    }
    return names;
}

namespace {

/// alone: whatever greets the player on a screen is closed, until nothing has come for two seconds.
const DriverStep alone("alone", [](const std::vector<std::string>&) {
    constexpr double Quiet = 2;
    static double since = 0;
    const double now = Application::Instance()->Seconds();
    if (since == 0 || UIPopupBase::GetLastPopup()) since = now;
    UIPopupBase::CloseAllPopup();
    if (now - since < Quiet) return false;
    since = 0;
    return true;
});

Album::Album(const std::vector<std::string>& words) : folder(words.at(1)) {
    std::vector<std::string> names(words.begin() + 2, words.end());
    const auto take = [&names](const auto& fits) {
        std::string word;
        if (!names.empty() && fits(names[0])) {
            word = names[0];
            names.erase(names.begin());
        }
        return word;
    };
    const std::string file = take([](const std::string& word) { return word[0] == '@'; });
    for (std::string size = take(IsSize); !size.empty(); size = take(IsSize)) windows.push_back(size);
    const std::string share = take([](const std::string& word) { return word.find('/') != word.npos; });
    const std::vector<Page> listed = file.empty() ? std::vector<Page>() : Page::Read(file.substr(1), names);
    if (names.empty()) names = listed.empty() ? PopupTrial::Everything() : PopupTrial::Screens();
    for (const std::string& name : names)
        if (std::ranges::find(listed, name, &Page::name) == listed.end())
            pages.push_back({name.substr(0, name.find(' ')), "open " + name, {}});
    pages.insert(pages.end(), listed.begin(), listed.end());
    for (const Page& page : pages) everybodys.push_back(page.name);
    if (!share.empty()) Page::TakeShare(pages, share);
}

/// album FOLDER [@FILE] [WIDTHxHEIGHT...] [SHARE/OF] [NAME...]: a photograph of each screen with its tabs and of each popup, or of those
/// that are named; words.txt has what they say, pages.txt which there should be. What the file lists is opened above its screen, as that
/// says. Where several windows are given, each page is photographed in all of them; those of the second lie in FOLDER-WIDTHxHEIGHT. Several
/// clients may share the work.
const DriverStep album("album", [](const std::vector<std::string>& words) {
    static std::optional<Album> current;
    if (!current) {
        current.emplace(words);
        UIAchievementAlert::Suppress(ViewLoader::Instance());  // it has a page of its own
        std::filesystem::create_directories(current->folder);
        for (size_t i = 1; i < current->windows.size(); ++i)
            std::filesystem::create_directories(current->folder + "-" + current->windows[i]);
        current->WriteNames();
        if (!current->windows.empty()) current->SetWindow();
        if (!current->pages.empty()) current->Take();
    }
    if (current->hands && current->IsTaking()) return false;
    if (current->hands) current->TurnPage();
    if (current->next < current->pages.size()) return current->Take(), false;
    UIAchievementAlert::Unsuppress(ViewLoader::Instance());
    current.reset();
    return true;
});

}  // namespace
}  // namespace game
