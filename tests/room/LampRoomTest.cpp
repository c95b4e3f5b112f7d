/*
 * Walks through waiting rooms as a player does: scripts given to Do open views and tap buttons,
 * and the tests then look into the arena service, the manager and the chat to see what came of it.
 * Answers arrive over several frames, so a state is waited for before it is read.
 */
#include "arena/chat/Chat.h"
#include "arena/net/NetworkService.h"
#include "data/ArenaGameRecords.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "screens/parts/hero/UIActorSelectionPopup.h"
#include "screens/room/ArenaManager.h"
#include "tests/startup/RoadFixture.h"

namespace game {

TEST_F(RoadFixture, WhoeverWasLentAHeroFindsHimChosenWhenHeLooksForAnother) {
    GoToCampAsNewGuest();
    ASSERT_EQ(Do("live open lamps\n sleep 1\n open DominionRoomView\n wait ChooseFirst\n tap ChooseFirst\n sleep 1"), "");
    // Looks up the last popup at each call, because the first one closes and another opens later;
    // a reference kept from the first would be stale.
    const auto heroes = []() -> UIActorList& { return *UIPopupBase::GetLastPopup()->Object().GetInChildren<UIActorList>(); };
    // A lent hero carries NilId and can't be told by his id, so the test remembers his race, and
    // does so before Yes closes the list.
    heroes().SelectAndFocus([](const UIActorListElem& elem) { return elem.Source()->_id == NilId; });
    ASSERT_EQ(heroes().SelectedElems().size(), 1u);
    const int32_t race = heroes().SelectedElems()[0]->Source()->race;
    UIPopupBase::GetLastPopup()->Yes();
    const auto own = [] { return NetworkServiceManager::Find<NS_Arena>()->FindEntry(Team()._id)->actorInfo; };
    // Both must have happened: the entry holds the hero, and the popup is gone, so that the next
    // one found is the new one.
    ASSERT_TRUE(FramesUntil([&] { return own() && !UIPopupBase::GetLastPopup(); }));
    EXPECT_EQ(own()->race, race);
    ASSERT_EQ(Do("wait \"Another hero\"\n tap \"Another hero\"\n sleep 1"), "");
    ASSERT_EQ(heroes().SelectedElems().size(), 1u);
    EXPECT_EQ(heroes().SelectedElems()[0]->Source()->race, race);
}

TEST_F(RoadFixture, NobodyIsAskedBackIntoTheRoomInWhichHeWaits) {
    GoToCampAsNewGuest();
    ASSERT_EQ(Do("live open lamps\n sleep 1\n open DominionRoomView\n wait ChooseFirst"), "");
    bool isKnown = false;
    ArenaManager::Instance().CheckPlayingGame([&isKnown](bool) { isKnown = true; });  // as while another game goes on without him
    // The answer comes by callback, and until then the two questions below would be asked too
    // early.
    ASSERT_TRUE(FramesUntil([&isKnown] { return isKnown; }));
    EXPECT_TRUE(ArenaManager::Instance().AwaitsEnd()) << "the server names that room";
    EXPECT_FALSE(ArenaManager::Instance().HasPlayingGame());
}

TEST_F(RoadFixture, OwnHeroesStandTwoByTwoBeforeAGreatBoss) {
    GoToCampAsWorkbench();
    ASSERT_EQ(Do("open WorldBossView\n wait \"Face the boss\"\n sleep 1\n tap \"Face the boss\"\n wait Multi\n sleep 1\n tap Multi\n "
                 "wait \"Call somebody\" 30\n sleep 2\n tap \"Call somebody\"\n wait \"Bring\"\n sleep 1\n tap \"Bring\"\n sleep 2\n "
                 "tap \"Bring\"\n sleep 2"),
              "");
    const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    ASSERT_TRUE(arena && arena->GameInfo());
    // Both taps on "Bring" end in one entry beside the player's own, and the last entry holds one
    // sub actor.
    ASSERT_EQ(arena->GameInfo()->entries.size(), 2u);
    EXPECT_EQ(arena->GameInfo()->entries.back()->subActorInfos.size(), 1u);
}

TEST_F(RoadFixture, WhatIsSaidInARoomGoesAfterAWhile) {
    GoToCampAsNewGuest();
    ASSERT_EQ(Do("live open lamps\n sleep 1\n open DominionRoomView\n wait ChooseFirst"), "");
    const auto room = [] { return SDK::Chat::GetFirstOnlineRoom(ChatRoomType::Custom); };
    // The chat room may come online later than the view, so it is asked for anew in each frame.
    ASSERT_TRUE(FramesUntil([&] { return room() != nullptr; }));
    SDK::Chat::SendMessageToRoom(ChatRoomType::Custom, room()->roomId, "The lamp is lit");
    // The words must be seen first, as a check that they are gone would also pass if they had
    // never appeared.
    EXPECT_EQ(Do("wait \"The lamp is lit\" 3\n gone \"The lamp is lit\" 7"), "") << "it lies over his name and his hero";
}

}  // namespace game
