/*
 * Puts a page into the state in which a player may have left it, lets goods or a hero arrive, and
 * checks that what was chosen and scrolled is as before. Choose and Pull prepare the page, Hand
 * writes its state down as text, and Come changes the team and notes the change. Hand therefore
 * has to run after the first two and again after Come. The second test does the same by hand for
 * one hero list.
 */
#include <regex>
#include <set>

#include "account/economy/AccountChanges.h"
#include "data/ItemRecords.h"
#include "engine/record/Copy.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIToggle.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "tests/pages/PageInWords.h"
#include "tests/pages/PagesFixture.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewBase.h"

namespace game {
namespace {

class ArrivalsTest : public PagesFixture {
protected:
    /// The second of each kind, where it can be chosen.
    void Choose() {
        // Toggles of one name under the same list make one kind. Those outside a group, outside
        // the page or inside a tab string are left out, so that no tap here turns to another tab.
        std::map<std::string, std::vector<Vec2>> kinds;
        const GameObject& page = ViewLoader::Instance().CurrentView()->Object();
        for (const auto& [name, at] : Driver::Touchables(App())) {
            // Touchables are measured on 1280 by 720, while Pick is given fractions: 640 and 360
            // become 0.5 and 0.5.
            const UICollider* one = App().Ui().Pick({at.x / 1280, at.y / 720});
            const UIToggle* toggle = one ? one->Object().Get<UIToggle>() : nullptr;
            if (toggle && toggle->group != 0 && one->Object().IsBelow(page) && !one->Object().GetInParent<UITabString>())
                kinds[std::string(one->Object().Name().View()) + PathAbove(one->Object())].push_back(at);
        }
        for (const auto& [kind, places] : kinds) {
            if (places.size() < 2) continue;
            Take(Format("tap {0} {1}\nsleep 0.5", int(places[1].x), int(places[1].y)));
            // A popup left open would lie over the next place to be tapped, and would end the
            // test's loop over tabs.
            if (UIPopupBase* opened = UIPopupBase::GetLastPopup()) opened->DestroyForcefully();
        }
    }
    static std::string PathAbove(const GameObject& object) {
        // The list is sought two levels up. Without a grandparent the path is empty and the name
        // alone tells the kind.
        const GameObject* list = object.Parent() ? object.Parent()->Parent() : nullptr;
        return list ? " " + std::string(list->Name().View()) : "";
    }
    static std::vector<UIScrollView*> Lists() {
        std::vector<UIScrollView*> all;
        ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(all);
        // A hidden list, or one whose contents fit, has no place to lose.
        std::erase_if(all, [](UIScrollView* one) { return !one->IsActive() || one->Fits(); });
        return all;
    }
    size_t Pull() {
        for (UIScrollView* list : Lists()) {
            list->InvalidateBounds();
            const bool isStrip = list->movement == UIScrollView::Movement::Horizontal;
            // Half way leaves room on both sides, so that a jump to either end shows.
            list->SetDragAmount(isStrip ? 0.5f : 0, isStrip ? 0 : 0.5f);
        }
        Take("sleep 1.5");
        return Lists().size();
    }
    std::string Hand() {
        // Matches a bracket that begins with a star and holds no other bracket, such as "[* Squad
        // 1]".
        static const std::regex chosen(R"(\[\* [^\[\]]*\])");
        std::string all;
        for (const std::string& line : PagesInWords().Read(app.GetWorld(), ""))
            for (auto one = std::sregex_iterator(line.begin(), line.end(), chosen); one != std::sregex_iterator(); ++one)
                all += one->str() + "\n";
        // Offsets are cut to tens, so 123 and 127 both read 12 and a tiny drift goes unseen.
        for (UIScrollView* list : Lists())
            all += Format("{0} {1}\n", list->Object().Parent()->Parent()->Name(), int(Length(list->Offset()) / 10));
        return all;
    }
    /// One of each kind, as by a letter.
    void Come() {
        // A kind is entered last in the condition below, so that a stack or an item without a row
        // doesn't use it up for a later single one.
        std::set<int32_t> kinds;
        // Copies wait here until the loop is over, because adding them at once could change the
        // very list it walks.
        List<Ptr<ItemSchema>> news = Empty;
        for (const auto& item : Team().items)
            if (const ItemData* row = item->CachedItemData(); row && item->count <= 1 && kinds.insert(row->kindType).second) {
                news.push_back(Clone(item));
                // The counter makes each id different, also from those of earlier calls.
                news.back()->_id = Format("{0}", 100000000000000000 + arrived++) + "aaaaaa";
            }
        for (const auto& item : news) Team().AddItem(item);
        Team().gold += 1000;
        AccountChanges::Note(Team(), AccountPart::Things);
        AccountChanges::Note(Team(), AccountPart::Points);
        Take("sleep 1");
    }
    int64_t arrived = 0;
};

/// What is chosen stays so, and lists stay where one has pulled them.
TEST_F(ArrivalsTest, DisturbNobody) {
    ComeIn();
    UIAchievementAlert::Suppress(ViewLoader::Instance());
    size_t pulled = 0;
    for (const std::string& name : PopupTrial::Screens()) {
        if (NeverSaysTheSame({name, "open " + name, {}})) continue;
        BeginAnew();
        if (!Take("open CampView\nalone\nopen " + name + "\nalone\nsleep 1").empty()) continue;
        String opened;
        int tab = 0;
        // Goes on from tab to tab until there is no further one or a popup has opened.
        do {
            Take("sleep 1");
            Choose();
            pulled += Pull();
            const std::string before = Hand();
            Come();
            EXPECT_EQ(Hand(), before) << name << ", tab " << tab + 1;
        } while (!UIPopupBase::GetLastPopup() && TurnToTab(++tab, opened));
        UIPopupBase::ForceDestroyAllPopup();
    }
    // Without this the test would also pass if no list had been found to pull.
    EXPECT_GT(pulled, 50u);
    UIAchievementAlert::Unsuppress(ViewLoader::Instance());
}

TEST_F(ArrivalsTest, AHeroWhoComesByLetterStandsAmongTheOthers) {
    ComeIn();
    auto& heroes = Team().actors;
    // Holds the hero while he is out of the team, so that the same object can come back.
    const Ptr<ActorSchema> late = heroes.back();
    heroes.pop_back();
    ASSERT_EQ(Take("open HeroView\nalone\nsleep 1"), "");
    std::vector<UIActorList*> lists;
    ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(lists);
    ASSERT_FALSE(lists.empty());
    lists[0]->SelectIndex(2);
    const Ptr<ActorSchema> chosen = lists[0]->Source();
    heroes.push_back(late);
    AccountChanges::Note(Team(), AccountPart::Heroes);
    Take("sleep 1");
    EXPECT_TRUE(lists[0]->FilteredSources().Contains(late));
    // Compares the hero and not his index, which may shift when another is sorted in before him.
    EXPECT_EQ(lists[0]->Source(), chosen);
}

}  // namespace
}  // namespace game
