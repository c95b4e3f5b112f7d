/*
 * Tries on each listed page whether the lists that can be scrolled answer a finger, the wheel and
 * keys, and then whether a refused ranking is asked for again. Grips samples the screen for
 * touchable things that ListAround can tie to a scrollable list. Follows makes one movement at
 * such a place, measures how far the list went and puts it back, so that the next movement starts
 * from the same offset. Places are fractions of the screen, and all of this works on whatever page
 * stands open at that moment.
 */
#include <cmath>
#include <map>
#include <set>

#include "engine/ui/UICollider.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISystem.h"
#include "tests/pages/PagesFixture.h"
#include "ui/UIPopupBase.h"
#include "ui/UITurnedByArrows.h"

namespace game {
namespace {

class ListsTest : public PagesFixture {
protected:
    /// The list that a touch there means, if it hides anything worth a movement.
    static UIScrollView* ListAround(const UICollider& touched) {
        // A vertical list of 700 in a window of 685 hides only 15, so it is passed over and the
        // search goes on to the list around it.
        constexpr float Little = 20;
        const auto* ground = touched.Object().Get<UIDragForwarder>();
        // A drag forwarder names its list outright; without one the search starts among the
        // parents. Each further step begins at the parent of the current list, since starting at
        // the list itself could find it again.
        for (UIScrollView* view = ground ? ground->ScrollView() : touched.Object().GetInParent<UIScrollView>(); view;
             view = view->Object().Parent()->GetInParent<UIScrollView>()) {
            // The bounds are dropped before they are measured, so that rows added or removed since
            // the last measurement count.
            view->InvalidateBounds();
            const Vec2 all = view->Bounds().Size(), seen = view->Object().Get<UIPanel>()->ClipSize();
            if (!view->Fits() && (IsStrip(*view) ? all.x - seen.x : all.y - seen.y) > Little) return view;
        }
        return nullptr;
    }
    static bool IsStrip(const UIScrollView& view) { return view.movement == UIScrollView::Movement::Horizontal; }
    /// Where a page is about them, Left and Right leave the strips beside them alone.
    static bool KeysTurnCards() {
        const Component* popup = UIPopupBase::GetLastPopup();
        // Asked with Left whichever arrow Follows has sent. The last popup goes before the view
        // beneath it.
        return UITurnedByArrows::TurnFirst((popup ? popup : ViewLoader::Instance().CurrentView())->Object(), Key::Left);
    }

    /// Each kind of what lies in a list: its name, and where.
    static std::map<std::string, Vec2> Grips() {
        // A grid of 127 by 71 points, 10 apart. Anything that falls between them is not tried.
        constexpr int Step = 10;
        std::map<std::string, Vec2> grips;
        for (int y = Step; y < 720; y += Step)
            for (int x = Step; x < 1280; x += Step) {
                const Vec2 place{float(x) / 1280, float(y) / 720};
                const UICollider* hit = App().Ui().Pick(place);
                // try_emplace keeps the first place found for a name, so twenty rows built alike
                // give one grip for each kind of part and not twenty.
                if (hit && ListAround(*hit)) grips.try_emplace(hit->Object().Parent()->Name() + "/" + hit->Object().Name(), place);
            }
        return grips;
    }

    // The frame after the event gives the game time to act on it before the next one comes; a
    // press, a move and a release therefore fall into separate frames.
    void Send(InputEvent::Kind kind, Vec2 place, int finger, float wheel = 0, Key key = Key::None) {
        InputEvent event;
        event.kind = kind;
        event.finger = finger;
        event.position = place;
        event.delta = {0, wheel};
        event.key = key;
        App().Handle(event);
        Frame(0.02f);
    }
    /// Towards what is hidden.
    enum class Hand { Finger, Wheel, Key, KeyAlone };  // the last: the mouse is elsewhere
    // True if the list moved far enough, and also if there is nothing left to move. A caller that
    // wants to know whether anything was tried has to count for itself.
    bool Follows(Vec2 place, Hand hand) {
        constexpr float Least = 15;
        const UICollider* hit = App().Ui().Pick(place);
        // Held as a Ref because the movement may destroy the list; it is tested again before its
        // offset is read.
        const Ref<UIScrollView> view = hit ? ListAround(*hit) : nullptr;
        if (!view) return true;  // the page has changed meanwhile
        const Vec2 before = view->Offset(), amount = view->DragAmount();
        // At a drag amount of 0 the way is -1: a finger at 0.5 goes to 0.4, the wheel turns by -1,
        // or End is pressed. At 1 the way is 1: the finger goes to 0.6, or PageUp is pressed. So a
        // list at either end is never pushed against that end.
        const float way = (IsStrip(*view) ? amount.x : amount.y) > 0.5f ? 1 : -1;
        const Vec2 pull = IsStrip(*view) ? Vec2{way * 0.05f, 0} : Vec2{0, way * 0.1f};
        const bool isKey = hand == Hand::Key || hand == Hand::KeyAlone;
        if (hand == Hand::Wheel) {
            Send(InputEvent::Kind::Wheel, place, 0, way);
        } else if (isKey) {
            // The pointer is placed first, because this is all that tells the two key cases apart:
            // over the grip, or in a corner of the screen.
            Send(InputEvent::Kind::PointerMove, hand == Hand::Key ? place : Vec2{0.999f, 0.001f}, 0);
            Send(InputEvent::Kind::KeyDown, place, 0, 0,
                 IsStrip(*view) ? way > 0 ? Key::Left : Key::Right
                 : way > 0      ? Key::PageUp
                                : Key::End);
        } else {
            Send(InputEvent::Kind::PointerDown, place, 1);
            Send(InputEvent::Kind::PointerMove, place + pull, 1);
            Send(InputEvent::Kind::PointerUp, place + pull, 1);
        }
        if (!view) return true;
        // A movement of 12 would not count, one of 16 does. An arrow key may leave a strip where
        // it is if the page turns its cards instead.
        const bool follows = Length(view->Offset() - before) > Least || (isKey && IsStrip(*view) && KeysTurnCards());
        // Stopped first, so that what is left of the swing does not add to the way back. From 100
        // to 130, the list is then moved by -30.
        view->StopMoving();
        view->MoveBy(before - view->Offset());
        Frame(0.1f);
        return follows;
    }
};

/// Rows are full of buttons, and players take hold wherever they like.
TEST_F(ListsTest, AreMovedByWhateverLiesInThem) {
    ComeIn();
    ASSERT_EQ(Do("crowd"), "");
    UIAchievementAlert::Suppress(ViewLoader::Instance());
    // Follows also says true where it finds no list, so the count at the end keeps the test from
    // passing on empty pages.
    size_t tried = 0;
    std::string place;
    for (const Page& page : AllPages()) {
        BeginAnew();
        // A page that did not open gives no grips and ends the loop below after one round; it is
        // not a failure here.
        const bool isOpen = Take(page.StepsFrom(place)).empty();
        // Remembered because the steps to the next page depend on where the last one left the
        // game.
        if (!page.place.empty()) place = page.place;
        String opened;
        int tab = 0;
        // Further tabs are tried only on a page without a place of its own and with no popup open,
        // for as long as TurnToTab finds another.
        do {
            if (tab > 0) Take("sleep 2");
            const std::map<std::string, Vec2> grips = isOpen ? Grips() : std::map<std::string, Vec2>();
            for (const auto& [name, at] : grips) {
                EXPECT_TRUE(Follows(at, Hand::Finger)) << page.name << " " << tab + 1 << ": a finger on " << name;
                EXPECT_TRUE(Follows(at, Hand::Wheel)) << page.name << " " << tab + 1 << ": the wheel over " << name;
                EXPECT_TRUE(Follows(at, Hand::Key)) << page.name << " " << tab + 1 << ": a key with the mouse on " << name;
            }
            std::set<UIScrollView*> lists;
            for (const auto& [name, at] : grips)
                if (const UICollider* hit = App().Ui().Pick(at)) lists.insert(ListAround(*hit));
            // With two lists on the page, a key pressed with the mouse elsewhere would not say
            // which of them is meant.
            if (lists.size() == 1)
                EXPECT_TRUE(Follows(grips.begin()->second, Hand::KeyAlone))
                    << page.name << " " << tab + 1 << ": a key with the mouse elsewhere";
            tried += grips.size();
        } while (isOpen && page.place.empty() && !UIPopupBase::GetLastPopup() && TurnToTab(++tab, opened));
        UIPopupBase::ForceDestroyAllPopup();
    }
    EXPECT_GT(tried, 150u);
    UIAchievementAlert::Unsuppress(ViewLoader::Instance());
}

/// The servers may have had a bad moment.
TEST_F(ListsTest, ARankingThatWasRefusedAsksAgain) {
    ComeIn();
    ASSERT_EQ(Do("enlist"), "");
    const struct {
        const char *request, *page, *opens;
    } cases[] = {
        {"GetFlagPvpRankingPaged", "FlagPvpView", "tap \"Ranking\""},
        {"GetSurvivalPvpRankingPaged", "SurvivalPvpView", "tap \"Ranking\""},
        {"GetChessRankingPaged", "ChessMainView", "tap ShowRanking"},
        {"GetGuildRankingPaged", "CampView", "open UIGuildRankingPopup"},
        {"GetGuildWarGuildRankingPaged", "GuildWarMainView", "open UIGuildWarRankingListPopup"},
        {"GetWorldBossRankingList", "WorldBossView", "open UIWorldBossRankingListPopup"},
        {"GetManorDefenseRankingList", "ManorDefenseView", "open UIManorDefenseRankingListPopup"},
        {"GetMiniGameRankingPaged", "CampView", "open UIMiniGameRankingListPopup 11"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.request);
        const std::string page = "open CampView\nalone\nopen " + std::string(one.page) + "\nalone\nsleep 2\n";
        ASSERT_EQ(Take(page + one.opens + "\nsleep 3"), "");
        // The words of the ranking when it is answered, against which both later readings are
        // held.
        const std::string seen = Words();
        ASSERT_EQ(Take("alone\n" + page), "");
        // Refused only after the page has been built anew and just before the ranking opens, so
        // that the refusal meets the request of the ranking.
        sandbox->Refuse(one.request, "ContentsLocked");
        ASSERT_EQ(Take(one.opens + std::string("\nsleep 3")), "");
        // This shows that the refusal was felt; without it the last comparison would prove
        // nothing. After five more seconds, with no touch in between, the words must be the first
        // ones again.
        EXPECT_NE(Words(), seen);
        ASSERT_EQ(Take("sleep 5"), "");
        EXPECT_EQ(Words(), seen);
    }
}

}  // namespace
}  // namespace game
