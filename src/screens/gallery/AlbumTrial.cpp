// Every screen, tab and popup that opens by itself, photographed one after the other.

#include <algorithm>
#include <filesystem>
#include <optional>

#include "engine/app/Driver.h"
#include "engine/base/Log.h"
#include "screens/gallery/PopupTrial.h"
#include "ui/Screen.h"
#include "ui/UIPopupBase.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// The tabs of a screen, whatever their keys are.
template <class Tab>
void ChooseTab(ViewBase& view, int& left) {
    std::vector<Tab*> rows;
    view.Object().GetAllInChildren(rows);
    for (Tab* row : rows)
        if (row->IsActive()) {
            row->Select([&](const auto& key) {
                const auto* tab = row->GetTabConfigBySource(key);
                return tab && !tab->isLocked && tab->gameObject && tab->gameObject->IsActive() && left-- == 0;
            });
            return;  // what stands further in belongs to one of these
        }
}

bool HasTab(int which) {
    ViewBase* view = ViewLoader::Instance().CurrentView();
    int left = which;
    if (view) ChooseTab<UITabString>(*view, left);
    if (view && left == which) ChooseTab<UITabInt>(*view, left);
    return left < 0;
}

/// What is opened, one after the other, each by steps that a script could have as well.
struct Album {
    std::string folder;
    std::vector<std::string> names;
    size_t next = 0;
    int tab = 0;
    std::optional<Driver> hands;

    std::string Name() const { return names[next]; }
    void Take() {
        const std::string file = Name().substr(0, Name().find(' ')) + (tab ? "-" + std::to_string(tab + 1) : std::string());
        hands.emplace(*Application::Instance());
        hands->Load((tab ? std::string() : "open " + Name()) + "\nsleep 2\nphoto " + folder + "/" + file + ".png\n");
    }
    void TurnPage() {
        const bool isView = hands->Error().empty() && !UIPopupBase::GetLastPopup();
        if (!hands->Error().empty()) LogWarning(Name() + ": " + hands->Error().substr(0, hands->Error().find('\n')));
        UIPopupBase::ForceDestroyAllPopup();
        if (isView && HasTab(++tab)) return;
        tab = 0;
        ++next;
    }
};

/// Where nobody comes but through a battle, a room or the first start.
constexpr ViewType elsewhere[] = {ViewType::NullView,          ViewType::IntroVideo1View,     ViewType::BattleView,
                                  ViewType::ReportView,        ViewType::RaidFinaleView,      ViewType::RaidRoomView,
                                  ViewType::WorldBossRoomView, ViewType::DuelRoomView,        ViewType::DominionRoomView,
                                  ViewType::TournamentSimView, ViewType::GuildWarFortressView};
/// What popups show that begin with nothing.
constexpr const char* given[][2] = {{"UIExtendBagSizePopup", "Equip"}, {"UIItemSellWarningPopup", "Dovan"}, {"UIUnlockPopup", "10200"}};

}  // namespace

std::vector<std::string> PopupTrial::Everything() {
    std::vector<std::string> names;
    for (const EnumType::Name& known : EnumTypeOf<ViewType>()->names) {
        const ScreenFacts& facts = Screens::Of(ViewType(known.value));
        if (ViewLoader::Instance().CanShow(ViewType(known.value)) && !facts.needsParam && !facts.isBeforeGame &&
            std::ranges::find(elsewhere, ViewType(known.value)) == std::end(elsewhere))
            names.push_back(known.name);
    }
    for (const std::string& name : Names()) {
        const auto known = std::ranges::find(given, name, [](const auto& pair) { return std::string(pair[0]); });
        names.push_back(known == std::end(given) ? name : name + " " + (*known)[1]);
    }
    return names;
}

namespace {

/// album FOLDER [NAME...]: a photograph of each screen with its tabs and of each popup, or of those that are named.
const DriverStep album("album", [](const std::vector<std::string>& words) {
    static std::optional<Album> current;
    if (!current) {
        current.emplace();
        current->folder = words.at(1);
        current->names = words.size() > 2 ? std::vector(words.begin() + 2, words.end()) : PopupTrial::Everything();
        std::filesystem::create_directories(current->folder);
        current->Take();
    }
    if (current->hands->Step()) return false;
    current->TurnPage();
    if (current->next < current->names.size()) return current->Take(), false;
    current.reset();
    return true;
});

}  // namespace
}  // namespace game
