#include <set>

#include "arena/net/NetworkService.h"
#include "engine/ui/UILabel.h"
#include "tests/battle/BattleSources.h"
#include "tests/pages/PageInWords.h"
#include "tests/pages/PagesFixture.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewBase.h"

namespace game {
namespace {

class PagesTest : public PagesFixture {
protected:
    PagesTest() {
        app.beforeFrame = [this, usual = app.beforeFrame](float seconds) {
            usual(seconds);
            if (ViewLoader::HasInstance() && IsIn(ViewType::LoginView)) Listen();
        };
    }
    /// Before the game words stand there for as long as something takes: each is written down once.
    void Listen() {
        constexpr size_t Word = 5;  // shorter ones are signs, and the version
        std::vector<UILabel*> labels;
        ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(labels);
        for (const UILabel* label : labels)
            if (const std::string text(label->Text().View().substr(0, label->Text().find('\n')));
                label->IsActive() && text.size() >= Word && heard.insert(text).second)
                way += text + "\n";
    }
    /// What these pages say, each with its tabs.
    void Tell(std::ostream& file, const std::vector<Page>& pages) {
        PagesInWords words;
        const std::string number(Team()._id.View());  // another one each time
        std::string place;
        for (const Page& page : pages) {
            BeginAnew();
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
    }

    std::set<std::string> heard;
    std::string way;
};

/// Whoever changes a word, a price, a lock or a badge reads on which pages players see it, and what else has changed with it.
TEST_F(PagesTest, SayWhatTheySaidBefore) {
    ExpectAsBefore("pages.txt", [this](std::ostream& file) {
        file << "== LoginView, on the way in\n" << way;
        Tell(file, AllPages());
    });
}

/// Battles are fought before these pages, and `over` decides them.
class ReportsTest : public PagesTest {
protected:
    ~ReportsTest() override { NetworkServiceManager::ShutdownAll(); }

    static std::vector<Page> ReportsOfBattles() {
        std::vector<Page> pages = Page::Read("tools/popups.txt", {});
        std::erase_if(pages, [](const Page& page) { return !page.name.starts_with("ReportView-") || !NeverSaysTheSame(page); });
        return pages;
    }

    BattleSources sources;
};

TEST_F(ReportsTest, SayWhatTheySaidBefore) {
    ExpectAsBefore("reports.txt", [this](std::ostream& file) { Tell(file, ReportsOfBattles()); });
}

}  // namespace
}  // namespace game
