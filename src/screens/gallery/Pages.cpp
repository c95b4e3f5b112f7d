/*
 * Turns a text file of pages into script steps, and deals the pages out when several runs share
 * them. Read yields the pages in the order of the file, each with the steps of the screen above
 * which it opens. TakeShare relies on that order, since it tells groups apart by comparing
 * neighbours, and StepsFrom leaves out the way to a screen where one already stands. TurnToTab
 * works on the current view alone and keeps its memory in the caller's string.
 */
#include "screens/gallery/Pages.h"

#include <algorithm>
#include <fstream>
#include <stdexcept>

#include "ui/UITab.h"
#include "ui/ViewBase.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// Leads out of the game or the account, stands where nobody has an account yet, or is a refusal itself.
constexpr std::string_view outside[] = {"UIClosePopup",
                                        "UIAuthCancelPopup",
                                        "UISelectLanguagePopup",
                                        "UIRecoverTeamPopup",
                                        "UIMaintenance",
                                        "UINetworkErrorPopup",
                                        "UIOptionAuthPopup",
                                        "UISelectTeamPopup",
                                        "UICdnDisk",
                                        "LoginView",
                                        "TitleView",
                                        "IntroVideo",
                                        "UIAlert"};

std::string Trimmed(const std::string& text) {
    const size_t begin = text.find_first_not_of(" \t"), end = text.find_last_not_of(" \t");
    return begin == text.npos ? std::string() : text.substr(begin, end + 1 - begin);
}

/// Whatever their keys are.
template <class Tab>
void ChooseTab(ViewBase& view, int& left, String& opened) {
    // Only the first active row is used. Keys are compared as text, so strings and numbers go the
    // same way. With tabs a, b, c, opened on a and left at 1, b lowers left to 0 and c is chosen,
    // leaving -1.
    std::vector<Tab*> rows;
    view.Object().GetAllInChildren(rows);
    for (Tab* row : rows)
        if (row->IsActive()) {
            // Filled only while empty, so the caller keeps one string for all turns on a screen
            // and starts the next screen with an empty one.
            if (opened.empty()) opened = Format("{0}", row->Source());
            row->Select([&](const auto& key) {
                const auto* tab = row->GetTabConfigBySource(key);
                const bool isOpen = tab && !tab->isLocked && tab->gameObject && tab->gameObject->IsActive();
                return isOpen && Format("{0}", key) != opened && left-- == 0;
            });
            return;  // what stands further in belongs to one of these
        }
}

}  // namespace

bool TurnToTab(int which, String& opened) {
    ViewBase* view = ViewLoader::Instance().CurrentView();
    int left = which - 1;
    if (view) ChooseTab<UITabString>(*view, left, opened);
    // Number tabs are tried only if the row of string tabs has counted nothing. A left below zero
    // means that a tab was chosen, which is why which must be at least 1.
    if (view && left == which - 1) ChooseTab<UITabInt>(*view, left, opened);
    return left < 0;
}

bool Page::LeadsOut(std::string_view name) {
    // Names are matched by their beginning, so "UIAlert" also shuts out longer names that start
    // with it.
    return std::ranges::any_of(outside, [&](std::string_view begin) { return name.starts_with(begin); });
}

std::string Page::StepsFrom(const std::string& before) const {
    constexpr std::string_view Now = "now";
    // Steps that end in "now" lose that word and get neither "alone" nor the closing wait.
    std::string all = place.empty() || place == before ? steps : place + "\nsleep 1\n" + steps;
    if (all.ends_with(Now)) return all.substr(0, all.size() - Now.size());
    return all + (place.empty() ? "\nalone" : "") + "\nsleep 2\n";  // what covers a screen on arrival has a page of its own
}

std::vector<Page> Page::Read(const std::string& file, const std::vector<std::string>& wanted) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error("there is no " + file);
    const auto stepsOf = [](std::string text) {
        std::ranges::replace(text, ';', '\n');
        return text;
    };
    std::vector<Page> pages;
    std::string line, place;
    while (std::getline(in, line)) {
        line = line.substr(0, line.find('#'));
        const std::string text = Trimmed(line);
        if (text.empty()) continue;
        // Only a space sets a line in; one that begins with a tab is read as a screen. Pages
        // before the first screen have an empty place.
        if (line[0] != ' ') {
            place = stepsOf(text);
            continue;
        }
        const size_t colon = text.find(':');
        // The name ends at the first colon or space. Without a colon the whole text is opened,
        // including what follows the name.
        const std::string name = text.substr(0, std::min(colon, text.find(' ')));
        if (wanted.empty() || std::ranges::find(wanted, name) != wanted.end())
            pages.push_back({name, colon == text.npos ? "open " + text : stepsOf(text.substr(colon + 1)), place});
    }
    return pages;
}

void Page::TakeShare(std::vector<Page>& pages, const std::string& share) {
    // stoi stops at the slash, so "2/3" gives 2 and then 3.
    const size_t which = size_t(std::stoi(share)), of = size_t(std::stoi(share.substr(share.find('/') + 1)));
    size_t place = 0;
    std::vector<Page> own;
    for (size_t i = 0; i < pages.size(); ++i) {
        // Counts groups: a page without a place is one by itself, neighbours with the same place
        // are one together. Places A, A, none, B give 1, 1, 2, 3, and "2/3" takes the third page.
        place += pages[i].place.empty() || i == 0 || pages[i].place != pages[i - 1].place;
        if (place % of == which % of) own.push_back(pages[i]);
    }
    pages = std::move(own);
}

}  // namespace game
