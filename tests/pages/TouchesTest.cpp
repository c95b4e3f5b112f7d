#include <regex>
#include <set>
#include <sstream>

#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISystem.h"
#include "tests/pages/PageInWords.h"
#include "tests/pages/PagesFixture.h"
#include "tests/server/Forger.h"
#include "ui/Refusals.h"
#include "ui/ViewBase.h"

namespace game {
namespace {

/// Touches each button of every page once. What a touch asks of the servers is written down and refused, so each finds the company as the
/// one before found it.
class TouchesTest : public PagesFixture {
protected:
    TouchesTest() {
        heard = Refusals::onRefused().Add([this](const String& text) { told = text.View(); });
        forger.refuses = [this](const std::string& path) {
            return (isTouching || (isOnWay && !path.starts_with("Refresh"))) && !OnlyLooks(path);  // a shop's tab comes with its goods
        };
    }
    ~TouchesTest() override { Refusals::onRefused().Remove(heard); }

    // ---- what is asked ----

    /// What changes nothing is answered: pages that open need it.
    static bool OnlyLooks(std::string_view path) {
        constexpr std::string_view Begins[] = {"Get", "Find", "Enter", "Sync", "Record", "SetTeamProgress", "SetUserProgress"};
        return path == "GetFriendCommonRewards" ||
               (path.find("Reward") == path.npos && std::ranges::any_of(Begins, [&](auto begin) { return path.starts_with(begin); }));
    }
    std::string Asked() const {
        std::string all;
        for (const auto& [path, data] : forger.sent)
            if (!OnlyLooks(path)) all += (all.empty() ? "" : ", ") + path + " " + data;
        return all;
    }

    // ---- what can be touched ----

    struct Button {
        std::string path;
        Vec2 place;  // in units
        std::string Touch() const { return Format("tap {0} {1}\n", int(place.x), int(place.y)); }
    };
    struct Visit {
        Button button;
        std::string way;  // what is touched before it
    };
    static const UICollider* At(Vec2 place) { return App().Ui().Pick({place.x / 1280, place.y / 720}); }
    static std::string PathOf(const UICollider& collider) {
        std::string path;
        for (const GameObject* object = &collider.Object(); object; object = object->Parent())
            path = std::string(object->Name().View()) + (path.empty() ? "" : "/") + path;
        static const std::regex wraps("(Group/)+");  // what shines at times is there twice, once a group further down
        return std::regex_replace(path, wraps, "Group/");
    }
    /// Of the popup that lies above all, or of the screen with its menus.
    std::vector<Button> Buttons() {
        // Others open rooms when they like, and whoever records himself sees no buttons.
        constexpr std::string_view Never[] = {"Room", "GameList", "DominionModeSelect", "ArenaMatching", "toggleRecording", "trackers/"};
        std::vector<Button> buttons;
        const UIPopupBase* popup = UIPopupBase::GetLastPopup();
        for (const auto& [name, at] : Driver::Touchables(App())) {
            const UICollider* collider = At(at);
            if (!collider || (popup && !collider->Object().IsBelow(popup->Object()))) continue;
            const std::string path = PathOf(*collider);
            if (std::ranges::any_of(Never, [&](std::string_view part) { return path.find(part) != path.npos; })) continue;
            buttons.push_back({path, at});
        }
        return buttons;
    }
    /// Whatever its page was left with may lie there now. A button that shines at times has a twin in another group.
    static bool IsThere(const Button& button) {
        const UICollider* found = At(button.place);
        return found && Short(PathOf(*found)) == Short(button.path);
    }
    /// Each kind once; a second one where the first is chosen already.
    void LookFor(const std::string& way) {
        for (const Button& button : Buttons())
            if (known.insert(button.path).second) visits.push_back({button, way});
            else if (!visits.empty() && button.path == visits.back().button.path) seconds.insert({button.path, {button, way}});
    }
    /// Its own name, and that of what it belongs to.
    static std::string Short(const std::string& path) {
        static const std::regex holder("(Group|Left|Right|Sheet|Page|root|View|Scroll|Entries|exclusiveHidingSlides)?( ?\\d+)?");
        std::vector<std::string> parts;
        std::istringstream names(path);
        for (std::string name; std::getline(names, name, '/');)
            if (!std::regex_match(name, holder)) parts.push_back(name);
        return parts.size() < 2 ? path : parts[parts.size() - 2] + "/" + parts.back();
    }

    // ---- what comes of it ----

    struct Sight {
        Sight() {  // for how long a room waits is another time each second
            std::erase_if(texts, [](const std::string& text) { return text.starts_with("Waiting "); });
            static const std::regex again("In \\d+ s");  // until one can ask once more
            for (std::string& text : texts) text = std::regex_replace(text, again, "…");
        }
        const UIPopupBase* popup = UIPopupBase::GetLastPopup();
        ViewType view = ViewLoader::Instance().CurrentViewType();
        std::string ground = PagesInWords::Ground();
        std::vector<std::string> texts = Driver::VisibleTexts(World::Here());
        size_t buttons = Driver::Touchables(App()).size();  // of pictures alone, too
        bool operator==(const Sight&) const = default;
    };
    /// The first will do: all others stand on pages of their own.
    static std::string WordsOf(const GameObject& object) {
        std::vector<UILabel*> labels;
        object.GetAllInChildren(labels);
        const auto first = std::ranges::find_if(labels, [](const UILabel* label) { return label->IsActive() && !label->Text().empty(); });
        return first == labels.end() ? "" : " | " + StripMarkup((*first)->Text().View());
    }
    /// "" when nothing is seen.
    std::string WhatCame(const Sight& before) const {
        const Sight now;
        if (const std::string asked = Asked(); !asked.empty()) return "asks " + asked;
        if (!told.empty()) return "says " + told;
        if (now.view != before.view)
            return "leads to " + (NameOf(now.view) + (now.ground.empty() ? "" : " " + now.ground) +
                                  WordsOf(ViewLoader::Instance().CurrentView()->Object()));
        if (now.popup && now.popup != before.popup)
            return "opens " + (std::string(now.popup->Object().Name().View()) + WordsOf(now.popup->Object()));
        if (before.popup && !now.popup) return "closes it";
        if (now == before) return "";
        const auto isNew = [&before](const std::string& text) { return std::ranges::find(before.texts, text) == before.texts.end(); };
        const auto first = std::ranges::find_if(now.texts, isNew);
        return first == now.texts.end() ? "shows less, or pictures" : "shows | " + *first;
    }
    /// Ids and ports are others each time.
    static std::string ByName(const std::string& text) {
        static const std::regex others("127.0.0.1:\\d+|[0-9a-fA-F]{24}");
        std::string named;
        size_t at = 0;
        for (auto found = std::sregex_iterator(text.begin(), text.end(), others); found != std::sregex_iterator(); ++found) {
            const String id = found->str();
            const Ptr<ItemSchema> thing = Team().FindItemById(id);
            const Ptr<ActorSchema> hero = Team().FindActor(id);
            named += text.substr(at, size_t(found->position()) - at);
            named += thing ? Format("thing {0}", thing->type) : hero ? Format("hero {0}", hero->race) : std::string("…");
            at = size_t(found->position() + found->length());
        }
        return named + text.substr(at);
    }
    std::string Touch(const std::string& touch) {
        told.clear();
        BeginAnew();
        const Sight before;
        forger.sent.clear();
        isTouching = true;
        Take(touch + "sleep 0.4");
        FramesUntil([] { return !ViewLoader::Instance().IsLoading(); });
        isTouching = false;
        std::string came = ByName(WhatCame(before));
        std::ranges::replace(came, '\n', ' ');
        constexpr int Most = 8;
        const Sight after;
        for (int i = 0; i < Most && UIPopupBase::GetLastPopup() && UIPopupBase::GetLastPopup() != before.popup; ++i)
            UIPopupBase::GetLastPopup()->DestroyForcefully();
        if (UIPopupBase::GetLastPopup() != after.popup) Take("sleep 0.3");
        const Sight now;
        stands = now == before;
        isSamePage = now.view == before.view && now.popup == before.popup;
        return came;
    }

    // ---- pages ----

    /// What was in the way; "" when it is open. `way`: what is touched there first.
    std::string Open(const Page& page, int tab, const std::string& way) {
        const bool isFirst = visits.empty(), isAtCamp = page.name == "CampView" || page.place.starts_with("open CampView");
        std::string steps = page.place.empty() ? page.steps : page.place + "\nsleep 1\n" + page.steps;
        if (isFirst || !isPopup) steps = (isAtCamp ? "open BagView\n" : "open CampView\n") + steps;  // it comes anew
        steps += page.place.empty() && (isFirst || isAtCamp) ? "\nalone" : "\nsleep 1";
        UIPopupBase::ForceDestroyAllPopup();
        BeginAnew();
        std::string trouble = Take(steps);
        for (int tries = 0; tries < 3 && !trouble.empty(); ++tries) {  // it has cards to be turned, or asks whether they may be lost
            if (UIPopupBase* question = UIPopupBase::GetLastPopup()) tries % 2 ? question->Yes() : question->No();
            trouble = Take("sleep 1\nmaybe TurnAll\nsleep 3\nmaybe Leave\nsleep 1\nopen BagView\n" + steps);
        }
        if (!trouble.empty()) return "isn't here: " + trouble;
        if (tab > 0 && !TurnToTab(tab, opened)) return "no more";
        if (tab > 0) Take("sleep 1");
        isOnWay = true;
        if (!way.empty()) Take(way);
        isOnWay = false;
        return "";
    }
    /// False: there are no more tabs.
    bool TouchAll(const Page& page, int tab) {
        visits.clear();
        seconds.clear();
        if (const std::string trouble = Open(page, tab, ""); !trouble.empty()) {
            if (tab == 0) lines += trouble + "\n";
            return false;
        }
        isPopup = UIPopupBase::GetLastPopup();
        LookFor("");
        std::string way;  // that was touched since it has opened
        stands = true;
        for (size_t i = 0; i < visits.size(); ++i) {
            const Visit visit = visits[i];
            if ((!stands || way != visit.way) && !Open(page, tab, visit.way).empty()) break;
            way = visit.way;
            if (!IsThere(visit.button)) {  // the page has come back as it was left, with its map open
                Open(page, tab, "");
                Take("key escape\nsleep 1");
                if (!Open(page, tab, visit.way).empty()) break;
            }
            const bool isThere = IsThere(visit.button);  // else another of its kind may be: lists open where they were left
            const std::string name = Short(visit.button.path), came = isThere ? Touch(visit.button.Touch()) : "";
            const bool isPlain = !isThere || (name.ends_with("/Shut") ? came == "closes it" : came.empty());
            if (!isPlain) lines += name + " " + came + "\n";
            if (const auto second = seconds.find(visit.button.path); came.empty() && second != seconds.end()) {
                visits.push_back(second->second);
                seconds.erase(second);
            }
            if (isThere && !stands && isSamePage) LookFor(way + visit.button.Touch() + "sleep 0.4\n");
        }
        return page.place.empty() && !isPopup;
    }

    Subscription heard;
    Forger forger;
    bool isTouching = false, isOnWay = false;
    std::string told;  // by the last touch
    bool stands = false, isSamePage = false;

    std::string lines;  // of this page
    std::set<std::string> known;
    std::vector<Visit> visits;  // of this page and tab
    std::map<std::string, Visit> seconds;
    bool isPopup = false;
    String opened;  // the tab with which the page has opened
};

/// Whoever changes what a button does reads it here: where it leads, what it says, or what it asks of the servers.
TEST_F(TouchesTest, LeadWhereTheyLed) {
    ExpectAsBefore("touches.txt", [this](std::ostream& file) {
        for (const Page& page : AllPages()) {
            if (Page::LeadsOut(page.name) || page.steps.ends_with("now")) continue;  // it would be over before anybody touches it
            lines.clear();
            opened = Empty;
            isPopup = false;
            for (int tab = 0; TouchAll(page, tab); ++tab) {
            }
            if (!lines.empty()) file << "\n== " << page.name << "\n" << lines;
        }
    });
}

}  // namespace
}  // namespace game
