#include <fstream>
#include <regex>
#include <set>
#include <sstream>

#include "core/MersenneTwister.h"
#include "engine/record/RecordJson.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UISystem.h"
#include "screens/progress/UIAchievementAlert.h"
#include "server/Envelope.h"
#include "tests/pages/PagesFixture.h"
#include "tests/pages/SaidBefore.h"
#include "ui/Refusals.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewBase.h"

namespace game {
namespace {

/// Where each button leads: each touch finds the company as the one before found it, for what it asks of the servers is written down, and
/// refused.
class TouchesTest : public PagesFixture {
protected:
    /// What changes nothing is answered: pages that open need it.
    static bool OnlyLooks(std::string_view path) {
        if (path.find("Reward") != path.npos && path != "GetFriendCommonRewards") return false;
        for (const std::string_view begin : {"Get", "Find", "Enter", "Sync", "Record", "SetTeamProgress", "SetUserProgress"})
            if (path.starts_with(begin)) return true;
        return false;
    }
    struct Refusal final : IGameClientHttpResult {
        void Dispose() override {}
        int64_t Downloaded() const override { return 0; }
        int64_t DownloadLength() const override { return 0; }
        bool IsDone() const override { return true; }
        int32_t StatusCode() const override { return 200; }
        String Error() const override { return Empty; }
        const std::string& Body() const override { return body; }
        const std::string body = R"({"errMsg":"NotToday"})";
    };

    TouchesTest() {
        heard = Refusals::onRefused().Add([this](const String& text) { told = text.View(); });
    }
    ~TouchesTest() override { Refusals::onRefused().Remove(heard); }

    void ListenToRequests() {
        GameClient::Instance().createHttp = [this, usual = GameClient::Instance().createHttp](
                                                const String& url, std::string body, float connect, float whole,
                                                int64_t longest) -> std::shared_ptr<IGameClientHttpResult> {
            std::string_view path = url.View().substr(url.find("://") + 3);
            path.remove_prefix(path.find('/') + 1);
            path = path.substr(0, path.find('/'));
            if (!isTouching || OnlyLooks(path)) return usual(url, std::move(body), connect, whole, longest);
            std::string data(GameClient::Instance().Decrypt(FromJson<HttpRequestBody>(body)->encodedDataSet).View());
            data = data.substr(data.find("\"data\":") + 7);
            data.pop_back();
            static const std::regex ids("[0-9a-f]{24}");
            asked += (asked.empty() ? "" : ", ") + std::string(path) + " " + std::regex_replace(data, ids, "…");
            return std::make_shared<Refusal>();
        };
    }

    struct Button {
        std::string path;
        Vec2 at;
    };
    /// Of the popup that lies above all, or of the screen with its menus.
    std::vector<Button> Buttons() {
        std::vector<Button> buttons;
        const UIPopupBase* popup = UIPopupBase::GetLastPopup();
        for (const auto& [name, at] : Driver::Touchables(App())) {
            const UICollider* collider = App().Ui().Pick({at.x / 1280, at.y / 720});
            if (!collider || (popup && !collider->Object().IsBelow(popup->Object()))) continue;
            std::string path;
            for (const GameObject* object = &collider->Object(); object; object = object->Parent())
                path = std::string(object->Name().View()) + (path.empty() ? "" : "/") + path;
            if (path.find("Room") == path.npos && path.find("GameList") == path.npos) buttons.push_back({path, at});  // others open rooms when they like
        }
        return buttons;
    }
    /// The button, and what it belongs to.
    static std::string Short(const std::string& path) {
        static const std::regex plain("(Group|Left|Right|Sheet|Page|root|View|Scroll|Entries|exclusiveHidingSlides)?( ?\\d+)?");
        std::vector<std::string> parts;
        std::istringstream names(path);
        for (std::string name; std::getline(names, name, '/');)
            if (!std::regex_match(name, plain)) parts.push_back(name);
        return parts.size() < 2 ? path : parts[parts.size() - 2] + "/" + parts.back();
    }

    struct Sight {
        const UIPopupBase* popup = UIPopupBase::GetLastPopup();
        ViewType view = ViewLoader::Instance().CurrentViewType();
        std::vector<std::string> texts = Driver::VisibleTexts(World::Here());
        bool operator==(const Sight&) const = default;
    };
    std::string WhatCameOfIt(const Sight& before) const {
        const Sight now;
        if (!asked.empty()) return "asks " + asked;
        if (!told.empty()) return "says " + told;
        if (now.view != before.view) return std::string("leads to ") + NameOf(now.view);
        if (now.popup && now.popup != before.popup) {
            std::string opened = "opens " + std::string(now.popup->Object().Name().View());
            if (!dynamic_cast<const UIMessagePopup*>(now.popup)) return opened;
            std::vector<UILabel*> labels;
            now.popup->Object().GetAllInChildren(labels);
            for (const UILabel* label : labels)
                if (label->IsActive() && !label->Text().empty()) opened += " | " + StripMarkup(label->Text().View());
            return opened;
        }
        if (before.popup && !now.popup) return "closes it";
        std::string news;
        int count = 0;
        for (const std::string& text : now.texts)
            if (std::ranges::find(before.texts, text) == before.texts.end() && ++count <= 2) news += " | " + text;
        return now == before ? "nothing seen" : "shows" + news;
    }

    std::string Touch(const Button& button) {
        asked.clear();
        told.clear();
        TakeBreath();
        MersenneTwister::Instance() = MersenneTwister(1);
        const Sight before;
        isTouching = true;
        Take("tap " + std::to_string(int(button.at.x)) + " " + std::to_string(int(button.at.y)) + "\nsleep 0.4");
        isTouching = false;
        std::string came = WhatCameOfIt(before);
        std::ranges::replace(came, '\n', ' ');
        static const std::regex ports("127.0.0.1:\\d+");
        came = std::regex_replace(came, ports, "…");
        isAsBefore = Sight() == before;
        return came;
    }

    Subscription heard;
    bool isTouching = false, isAsBefore = false;
    std::string asked, told;
};

TEST_F(TouchesTest, LeadWhereTheyLed) {
    const std::string kept = "tests/pages/touches.txt", made = "build/touches.txt";
    std::filesystem::create_directories("build");
    GoToCampAsWorkbench();
    ASSERT_FALSE(HasFailure());
    EXPECT_EQ(Do("house\n alone"), "");
    UIAchievementAlert::Suppress(ViewLoader::Instance());
    ListenToRequests();
    std::ofstream file(made);
    std::set<std::string> known;
    int touches = 0, openings = 0;
    for (const Page& page : AllPages()) {
        if (Page::LeadsOut(page.name) || page.steps.ends_with("now")) continue;  // it would be over before anybody touches it
        const auto begin = std::chrono::steady_clock::now();
        file << "\n== " << page.name << "\n";
        String opened;
        for (int tab = 0;; ++tab) {
            bool isOpen = false, wasOpen = false, hasTab = true;
            const auto open = [&] {
                ++openings;
                UIPopupBase::ForceDestroyAllPopup();
                MersenneTwister::Instance() = MersenneTwister(1);
                TakeBreath();
                const std::string way = !page.place.empty() ? page.place + "\nsleep 1\n" : page.name == "CampView" ? "open BagView\n" : "open CampView\n";
                std::string trouble = Take(way + page.steps + (page.place.empty() && (!wasOpen || page.name == "CampView") ? "\nalone" : "\nsleep 1"));
                for (int tries = 0; tries < 3 && !trouble.empty(); ++tries) {
                    if (UIPopupBase* question = UIPopupBase::GetLastPopup()) tries % 2 ? question->Yes() : question->No();  // "Go on" may be the yes
                    trouble = Take("sleep 1\nopen BagView\n" + way + page.steps + "\nsleep 1");
                }
                if (!trouble.empty() && !wasOpen) file << "isn't here: " << trouble << "\n";
                hasTab = tab == 0 || TurnToTab(tab, opened);
                if (tab > 0 && hasTab) Take("sleep 1");
                return trouble.empty() && hasTab;
            };
            for (;;) {
                if (!isOpen && !open()) break;
                isOpen = wasOpen = true;
                const auto buttons = Buttons();
                const auto next = std::ranges::find_if(buttons, [&](const Button& button) { return known.insert(button.path).second; });
                if (next == buttons.end()) break;
                ++touches;
                const std::string name = Short(next->path), came = Touch(*next);
                if (name.ends_with("Shut") ? came != "closes it" : came != "nothing seen") file << name << " " << came << "\n" << std::flush;
                isOpen = isAsBefore;
            }
            if (!isOpen || !hasTab || !page.place.empty() || UIPopupBase::GetLastPopup()) break;
        }
        const std::chrono::duration<double> took = std::chrono::steady_clock::now() - begin;
        if (took.count() > 1) std::printf("%s %.1f s\n", page.name.c_str(), took.count());
    }
    std::printf("%d touches, %d openings\n", touches, openings);
    UIAchievementAlert::Unsuppress(ViewLoader::Instance());
    file.close();
    if (const std::string changes = SaidBefore::Compare(kept, made); !changes.empty()) ADD_FAILURE() << changes;
}

}  // namespace
}  // namespace game
