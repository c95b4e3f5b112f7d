#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/String.h"
#include "engine/record/Record.h"

namespace game {

/// Something that runs for a time and has a tab on the events' wall.
struct UIUnifiedEventInfoSource {
    /// Stored on the device, and asked for by badges.
    enum class EventType : int32_t {
        None = -1,
        SpecialDailyReward,
        SpecialGrowReward,
        SpecialAchievementReward,
        CashShopAccumEvent,
        MiniGameEvent,
        EventMission,
        EventGotcha,
        EventShop,
        Costume,
        Package,
        Hyperlink,
        SpecialShop,
        SeasonPass,
        JumpingEvent,
        DailyAchievementEvent
    };
    EventType eventType = EventType::None;
    int32_t subType = 0;  // which one of its kind

    bool operator==(const UIUnifiedEventInfoSource&) const = default;
    bool IsPromoType() const { return eventType >= EventType::Costume && eventType <= EventType::Hyperlink; }
    bool CanGetReward(int64_t curServerTick) const;
    bool IsCompleteAllReward() const;
};
using UnifiedEvents = List<Ptr<UIUnifiedEventInfoSource>>;

/// One kind of event. Whoever has a page for it says so beside the page, and every event of the kind gets its tab:
///
///     const UnifiedEventKind games(EventType::MiniGameEvent, {.page = "MiniGameEventContext", .running = Running, .name = NameOf ...});
///
/// Kinds without a page have no tabs.
struct UnifiedEventKind {
    using EventType = UIUnifiedEventInfoSource::EventType;
    struct Facts {
        const char* page = "";  // its template
        List<int32_t> (*running)(int64_t now) = nullptr;
        String (*name)(int32_t subType) = nullptr;
        String (*desc)(int32_t subType) = nullptr;
        String (*picture)(int32_t subType) = nullptr;  // as UINetPicture takes it
        int64_t (*end)(int32_t subType) = nullptr;     // when it is over for this player; 0: nobody knows
        bool (*canGetReward)(int32_t subType, int64_t now) = nullptr;
        bool (*isCompleteAllReward)(int32_t subType) = nullptr;
        int64_t (*begun)(int32_t subType) = nullptr;  // when it was hung up for this player
    };
    UnifiedEventKind(EventType type, const Facts& facts);
    static const Facts* Find(EventType type);

    /// All that run now. In no order that matters.
    static UnifiedEvents Running(int64_t now);
    /// What the player is told to look at: it hangs there since this morning, and he hasn't read it. Null: nothing does.
    static Ptr<UIUnifiedEventInfoSource> NewToday(int64_t now);
    /// As tabs stand: what can be had first, what was taken last.
    static void Sort(UnifiedEvents& events);
};

}  // namespace game
