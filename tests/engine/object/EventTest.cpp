/*
 * Checks that handlers may change an Event while one of them is being destroyed, and that handlers
 * of dead owners are let go even if the event is never raised.
 */
#include "engine/object/Event.h"

#include <gtest/gtest.h>

#include <memory>

using namespace engine;

TEST(Event, WhoeverGoesWithAHandlerMayLeaveAndEnterTheSameEvent) {
    struct Guest {
        Event<>& event;
        Subscription own;
        ~Guest() {
            event.Remove(own);
            for (int i = 0; i < 20; ++i) event.Add([] {});
        }
    };
    Event<> event;
    int heard = 0;
    const auto hear = [&heard] { ++heard; };
    std::shared_ptr<Guest> guest(new Guest{event, event.Add(hear)});
    // The handler holds the last reference to guest, so removing it runs ~Guest, which removes and
    // adds handlers in the midst of that removal.
    const Subscription last = event.Add([guest = std::move(guest)] {});
    for (int i = 0; i < 8; ++i) event.Add(hear);
    event.Remove(last);
    event();
    EXPECT_EQ(heard, 8);
}

TEST(Event, WhatIsNeverToldKeepsNobodyWhoHasGone) {
    struct Guest : Living {};
    Event<> event;
    const auto held = std::make_shared<int>();
    for (int i = 0; i < 1000; ++i) {
        const Guest guest;
        event.Add(&guest, [held] {});
    }
    // Each kept handler would hold one reference, so without clearing up the count would pass
    // 1000.
    EXPECT_LT(held.use_count(), 10);
}
