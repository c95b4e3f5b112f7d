#include <algorithm>
#include <fstream>
#include <map>

#include "core/Clock.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/tables/AssetTable.h"
#include "engine/text/Format.h"
#include "engine/ui/UISprite.h"
#include "screens/gallery/Pages.h"
#include "screens/gallery/PopupTrial.h"
#include "screens/progress/UIAchievementAlert.h"
#include "tests/pages/PageInWords.h"
#include "tests/startup/RoadFixture.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIPopupBase.h"

namespace game {
namespace {

/// Neither time nor chance: what a page says follows from the code and the rows alone.
struct SameEachTime {
    struct StandingClock final : Clock {
        int64_t UtcMs() const override { return 1'799'229'600'000; }  // 2027-01-06 10:00, when most festivals run
        int64_t MonotonicMs() const override { return 0; }
        int64_t LocalOffsetMs(int64_t) const override { return 0; }
    };
    SameEachTime() {
        static const StandingClock standing;
        SetClock(standing);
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
    const Clock& before = Clock::Device();
};

using Pages = std::map<std::string, std::vector<std::string>>;

Pages ReadPages(const std::string& path) {
    Pages pages;
    std::ifstream file(path);
    std::string name;
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("== ")) name = line.substr(3);
        else if (!line.empty()) pages[name].push_back(line);
    return pages;
}

/// What has gone and what has come, in the order in which it is read.
std::string Difference(const std::vector<std::string>& before, const std::vector<std::string>& now) {
    std::string all;
    const auto tell = [&all](const char* sign, const std::vector<std::string>& lines, const std::vector<std::string>& others) {
        for (const std::string& line : lines)
            if (std::ranges::count(lines, line) > std::ranges::count(others, line)) all += "    " + (sign + line) + "\n";
    };
    tell("- ", before, now);
    tell("+ ", now, before);
    return all.empty() && before != now ? "    the same in another order\n" : all;
}

/// Each change once, with all pages on which it is seen.
std::string Differences(const Pages& before, const Pages& now) {
    std::map<std::string, std::string> changes;
    const auto linesOf = [](const Pages& pages, const std::string& name) {
        const auto found = pages.find(name);
        return found == pages.end() ? std::vector<std::string>() : found->second;
    };
    Pages all = before;
    all.insert(now.begin(), now.end());
    for (const auto& [name, lines] : all)
        if (const std::string change = Difference(linesOf(before, name), linesOf(now, name)); !change.empty())
            changes[change] += (changes[change].empty() ? "" : ", ") + name;
    std::string text;
    for (const auto& [change, names] : changes) text += names + ":\n" + change;
    return text;
}

class PagesTest : public SameEachTime, public RoadFixture {
protected:
    PagesTest() {
        UseBuiltContent();                        // whether or not somebody has made the rest
        ServerSettings::Instance().chatPort = 1;  // nobody is there: others talk when they like
        AssetLoader<TextureAsset>::load = [](const String& path) {
            const auto picture = std::make_shared<TextureAsset>();
            picture->path = path;
            picture->size = {100, 100};
            return picture;
        };
        TableFiles::load = [](const String& name) -> Ptr<const Json> {
            if (const auto text = ReadFile("content/table/" + name + ".json")) return Json::Parse(*text);
            if (name != "PortraitTable" && name != "IllustTable") return nullptr;
            std::string faces;
            for (int race = 1; race < 100; ++race)
                faces += (race > 1 ? "," : "") + Format(R"({"type":{0},"texturePath":"face {0}"})", race);
            return Json::Parse("{\"datas\":[" + faces + "]}");
        };
        TableFiles::Changed();
    }
    ~PagesTest() override {
        AssetLoader<TextureAsset>::load = nullptr;
        TableFiles::load = nullptr;
        TableFiles::Changed();
    }

    /// Where others play along, a battle decides what is said, or it is over in a moment.
    static bool NeverSaysTheSame(const Page& page) {
        static constexpr std::string_view Ways[] = {"BattleView",       "battle ",      "PlazaView", "Solo",      "Multi",
                                                    "FaceHim",          "live ",        "tap Play",  "fort plan", "TheirForts",
                                                    "counter Wanderer", "open UIEffect"};
        const std::string steps = page.place + "\n" + page.steps;
        return std::ranges::any_of(Ways, [&steps](std::string_view way) { return steps.find(way) != steps.npos; });
    }
    static std::vector<Page> AllPages() {
        std::vector<Page> listed = Page::Read("tools/popups.txt", {}), pages;
        for (const std::string& name : PopupTrial::Screens())
            if (std::ranges::find(listed, name, &Page::name) == listed.end()) pages.push_back({name, "open " + name, {}});
        pages.insert(pages.end(), listed.begin(), listed.end());
        std::erase_if(pages, NeverSaysTheSame);
        return pages;
    }

    /// The game stands still while a server thinks. What has stopped the hands; "" when they came to the end.
    std::string Take(const std::string& steps) {
        constexpr double Patience = 90;
        Driver hands(App());
        hands.Load(steps);
        const double since = App().Seconds();
        while (hands.Step()) {
            Frame(0.1f);
            WaitWhile([] { return GameClient::Instance().HasAnyRequest(); }, 1e-6f);
            if (App().Seconds() - since > Patience) return "nothing came";
        }
        WaitWhile(UIBlockerManager::IsBlocked, 0.001f);
        return hands.Error().substr(0, hands.Error().find('\n'));
    }
    /// Each frame takes so much of the game's time.
    void WaitWhile(bool (*waits)(), float seconds) {
        const auto enough = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (waits() && std::chrono::steady_clock::now() < enough) {
            std::this_thread::sleep_for(std::chrono::microseconds(200));
            Frame(seconds);
        }
    }
};

/// Whoever changes a word, a price, a lock or a badge reads on which pages players see it, and what else has changed with it.
TEST_F(PagesTest, SayWhatTheySaidBefore) {
#if __has_feature(address_sanitizer)
    GTEST_SKIP() << "servers answer too late there";
#endif
    const std::string kept = "tests/pages/pages.txt", made = (std::filesystem::temp_directory_path() / "lantern-road-pages.txt").string();
    GoToCampAsWorkbench();
    ASSERT_FALSE(HasFailure());
    EXPECT_EQ(Do("house\n alone"), "");
    UIAchievementAlert::Suppress(ViewLoader::Instance());
    std::ofstream file(made);
    PagesInWords words;
    const std::string number(Team()._id.View());  // another one each time
    std::string place;
    for (const Page& page : AllPages()) {
        MersenneTwister::Instance() = MersenneTwister(1);  // no page depends on what was drawn before it
        const std::string trouble = Take(page.StepsFrom(place));
        if (!page.place.empty()) place = page.place;
        String opened;
        int tab = 0;
        do {
            const std::string name = tab == 0 ? page.name : page.name + " " + std::to_string(tab + 1);
            if (tab > 0) Take("sleep 2");
            file << "\n== " << name << "\n" << (trouble.empty() ? "" : "isn't here: " + trouble + "\n");
            if (trouble.empty())
                for (std::string line : words.Read(app.GetWorld(), name)) {
                    if (const size_t at = line.find(number); at != line.npos) line.replace(at, number.size(), "…");
                    file << line << "\n";
                }
        } while (trouble.empty() && page.place.empty() && !UIPopupBase::GetLastPopup() && TurnToTab(++tab, opened));
        UIPopupBase::ForceDestroyAllPopup();
    }
    UIAchievementAlert::Unsuppress(ViewLoader::Instance());
    file.close();
    const std::string differences = Differences(ReadPages(kept), ReadPages(made));
    if (!differences.empty()) ADD_FAILURE() << differences << "All of it is meant? cp " << made << " " << kept;
}

}  // namespace
}  // namespace game
