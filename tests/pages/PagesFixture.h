#pragma once

#include <algorithm>
#include <atomic>
#include <sstream>

#include "account/guild/GuildApi.h"
#include "core/Clock.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/AssetTable.h"
#include "engine/text/Format.h"
#include "engine/ui/UISprite.h"
#include "sandbox/Fights.h"
#include "screens/gallery/Pages.h"
#include "screens/gallery/PopupTrial.h"
#include "screens/hero/HeroView.h"
#include "screens/menu/UITopBar.h"
#include "screens/progress/UIAchievementAlert.h"
#include "tests/Today.h"
#include "tests/pages/PageInWords.h"
#include "tests/pages/SaidBefore.h"
#include "tests/startup/RoadFixture.h"
#include "ui/UIBlockerManager.h"

namespace game {

struct StandingClock final : Clock {
    int64_t UtcMs() const override { return tests::Today; }
    int64_t MonotonicMs() const override { return passed; }
    int64_t LocalOffsetMs(int64_t) const override { return 0; }
    std::atomic<int64_t> passed = 0;
};

/// Neither time nor chance: what a page says follows from the code and the rows alone.
struct SameEachTime {
    SameEachTime() {
        clock.passed = 0;
        SetClock(clock);
        sameSeed = 1;
    }
    ~SameEachTime() {
        SetClock(before);
        sameSeed = 0;
    }
    static void SetClock(const Clock& clock) {
        Clock::StandInForDevice(clock);
        TimeUtil::Reset();
    }
    /// For the hands, which houses refuse when they touch twice at once; the servers' time stands.
    static void TakeBreath() {
        clock.passed += 1000;
        TimeUtil::SyncTick(tests::Today);
    }
    static inline StandingClock clock;
    const Clock& before = Clock::Device();
};

/// A company that has come far, before whom every page opens and says the same each time.
class PagesFixture : public SameEachTime, public RoadFixture {
protected:
    PagesFixture() {
        UseBuiltContent();                        // whether or not somebody has made the rest
        ServerSettings::Instance().chatPort = 1;  // nobody is there: others talk when they like
        Fights::decide = [](const std::vector<std::string>& fights, const std::string&, const std::stop_token&) {
            return std::vector<bool>(fights.size(), true);  // what they decide is tried elsewhere
        };
        AssetLoader<TextureAsset>::load = [](const String& path) {
            const auto picture = std::make_shared<TextureAsset>();
            picture->path = path;
            picture->size = {100, 100};
            return picture;
        };
        TableFiles::load = [built = Build({"table", "playtable", "squaretable"})](const String& name) -> Ptr<const Json> {
            for (const char* part : {"/table/", "/playtable/", "/squaretable/"})
                if (const auto text = ReadFile(built + part + name + ".json")) return Json::Parse(*text);
            if (name != "PortraitTable" && name != "IllustTable") return nullptr;
            std::string faces;
            for (int race = 1; race < 100; ++race)
                faces += (race > 1 ? "," : "") + Format(R"({"type":{0},"texturePath":"face {0}"})", race);
            return Json::Parse("{\"datas\":[" + faces + "]}");
        };
        TableFiles::Changed();
    }
    ~PagesFixture() override {
        Fights::decide = Fights::Decide;
        AssetLoader<TextureAsset>::load = nullptr;
        TableFiles::load = nullptr;
        TableFiles::Changed();
    }

    /// Into the camp, with a house and its spare keys. However slow the machine is, the client gives up no answer.
    void ComeIn() {
        constexpr float Patience = 600;         // seconds
        UITopBarManager::Instance().Preload();  // as when the program starts
        GoToCampAsWorkbench();
        GameClient& client = GameClient::Instance();
        client.createHttp = [usual = client.createHttp](const String& url, std::string body, float, float, int64_t longest) {
            return usual(url, std::move(body), Patience, Patience, longest);
        };
        EXPECT_EQ(Do("house\n alone"), "");
        const auto giveKeys = [id = Team()._id](TeamSchema& member) { GuildApi::AddViceMasterLocal(*member.guild, id); };
        sandbox->Change(Team()._id, giveKeys);
        giveKeys(Team());
    }
    /// What `write` tells of the pages is as it stands in that file beside this one.
    void ExpectAsBefore(const std::string& name, const Func<void(std::ostream&)>& write) {
        ComeIn();
        ASSERT_FALSE(HasFailure());
        std::ostringstream now;
        UIAchievementAlert::Suppress(ViewLoader::Instance());
        write(now);
        UIAchievementAlert::Unsuppress(ViewLoader::Instance());
        SaidBefore::Expect("tests/pages/" + name, now.str());
    }

    /// Where others play along, a battle decides what is said, or it is over in a moment.
    static bool NeverSaysTheSame(const Page& page) {
        static constexpr std::string_view Ways[] = {"BattleView", "battle ",          "PlazaView",    "Solo",
                                                    "Multi",      "FaceHim",          "tap Play",     "fort plan",
                                                    "TheirForts", "counter Wanderer", "open UIEffect"};
        const std::string steps = page.place + "\n" + page.steps;
        return std::ranges::any_of(Ways, [&steps](std::string_view way) { return steps.find(way) != steps.npos; });
    }
    static std::vector<Page> AllPages() {
        std::vector<Page> listed = Page::Read("tools/popups.txt", {}), pages;
        for (const std::string& name : PopupTrial::Screens())
            if (std::ranges::find(listed, name, &Page::name) == listed.end()) pages.push_back({name, "open " + name, {}});
        pages.insert(pages.end(), listed.begin(), listed.end());
        std::erase_if(pages, NeverSaysTheSame);
        // A line to live servers goes on beneath what comes after a room, and takes its share of the luck.
        std::ranges::stable_partition(pages, [](const Page& page) { return page.place.find("live ") == String::npos; });
        return pages;
    }

    /// What can be read now.
    std::string Words() {
        std::string all;
        for (const std::string& line : PagesInWords().Read(app.GetWorld(), "")) all += line + "\n";
        return all;
    }
    /// No page depends on what was drawn before it.
    void BeginAnew() {
        *HeroView::lastShown = {};
        DrawAnew();
        TakeBreath();
    }
    static void DrawAnew() { MersenneTwister::Instance() = MersenneTwister(1); }
    /// The game stands still while a server thinks, or does what it has left for later; but live servers talk while it goes on, and need
    /// time of their own. What has stopped the hands; "" when they came to the end.
    std::string Take(const std::string& steps) {
        constexpr double Patience = 90;
        const auto enough = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        Driver hands(App());
        hands.Load(steps);
        const double since = App().Seconds();
        while (hands.Step()) {
            if (ViewLoader::Instance().IsLoading()) DrawAnew();  // nor on what the page draws from which one comes
            Frame(0.1f);
            WaitWhile([] { return GameClient::Instance().HasAnyRequest(); }, 1e-6f);
            WaitWhile(SaysOneMoment, 0.001f);
            sandbox->Rest();
            if (App().Seconds() - since > Patience && std::chrono::steady_clock::now() > enough) return "nothing came";
        }
        WaitWhile(UIBlockerManager::IsBlocked, 0.001f);
        return hands.Error().substr(0, hands.Error().find('\n'));
    }
    /// A live server's answer is awaited, and nothing can be touched before it comes.
    static bool SaysOneMoment() {
        const GameObject* notice = UIBlockerManager::IsBlocked() ? World::Here().FindObject("progressObj") : nullptr;
        return notice && notice->IsActive();
    }
    /// Each frame takes so much of the game's time.
    void WaitWhile(bool (*waits)(), float seconds) {
        const auto enough = std::chrono::steady_clock::now() + std::chrono::minutes(10);
        while (waits() && std::chrono::steady_clock::now() < enough) {
            std::this_thread::sleep_for(std::chrono::microseconds(200));
            if (ViewLoader::Instance().IsLoading()) DrawAnew();
            Frame(seconds);
        }
    }
};

}  // namespace game
