#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"

namespace game {

/// A way to something that another feature opens: it sets the way. Until then the player hears that it isn't open yet.
template <class... Args>
struct Way {
    Func<void(Args...)> open;
    void operator()(Args... args) const;
    bool IsOpen() const { return bool(open); }
    Way& operator=(Func<void(Args...)> value) {
        open = std::move(value);
        return *this;
    }
};

void SayNotOpenYet();

template <class... Args>
void Way<Args...>::operator()(Args... args) const {
    open ? open(args...) : SayNotOpenYet();
}

enum class MailSchemaType : int32_t;

enum class UnlockId : int32_t;

/// Where menus lead that is no view.
struct Ways {
    /// The one rule for everything that leads somewhere: it is there, and the player has its content. Null: so it is. Otherwise what he
    /// is told.
    static String WhyClosed(bool isThere, UnlockId content);

    static inline Way<> options;
    static inline Way<MailSchemaType> mailBox;
    static inline Way<> dailyReward, unifiedEvents, adverts;
    static inline Func<bool()> hasUnifiedEvents;       // without it: none
    static inline Way<int32_t, int32_t> unifiedEvent;  // its type and sub type, chosen from the start
    static inline Way<int32_t> guide;                  // the options' page about that GuideType
    /// By the kind of product: "Crystal", "Gold", "Energy", "CostumeCoin". `closed` hears once, when the shop is closed again.
    static inline Way<const String&, Func<void()>> specialShop;

    /// What the store's shelves promise on top now. Told by the shops; without them nothing.
    struct ShopMarks {
        bool firstBuyBonus = false, mileageBonus = false;
    };
    static inline Func<ShopMarks()> shopMarks;

    // ---- houses: they ask the server first, and say themselves why not ----
    static inline Way<> guild, guildInfo, guildShop, guildMail;
    /// Whether the player has a house and may ask its server; says itself why not.
    static inline Func<bool()> isGuildAvailable;
    static bool IsGuildAvailable();
    static inline Way<> guildMgr, guildSquareMgr, guildRanking, guildRankReward, guildMemberWeeklyAchievement, guildAchievement;
    static inline Way<> guildWar, guildWarMgr, guildWarFortress;

    // ---- the arena's server ----
    static inline Way<> plaza, raidOffice, raid;
};

}  // namespace game
