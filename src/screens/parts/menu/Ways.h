#pragma once

#include "core/Game.h"
#include "engine/base/Hook.h"
#include "engine/base/List.h"
#include "engine/base/String.h"

namespace game {

/// A way to something that another feature opens: it sets the way. Until then the player hears that it isn't open yet.
template <class... Args>
struct Way {
    Hook<void(Args...)> open;
    Way(const char* name, const char* waitsFor) : open(name, waitsFor) {}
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

    static inline Way<> options{"Ways::options", "options"};
    static inline Way<MailSchemaType> mailBox{"Ways::mailBox", "letters"};
    static inline Way<> dailyReward{"Ways::dailyReward", "daily rewards"};
    static inline Way<> unifiedEvents{"Ways::unifiedEvents", "events"};
    static inline Way<> adverts{"Ways::adverts", "adverts"};
    static inline Hook<bool()> hasUnifiedEvents{"Ways::hasUnifiedEvents", "events"};  // without it: none
    /// The tabs of their page, as badges ask about them: UnifiedEventContext.
    static inline Hook<List<int64_t>()> unifiedEventTabs{"Ways::unifiedEventTabs", "events"};
    static inline Way<int32_t, int32_t> unifiedEvent{"Ways::unifiedEvent", "events"};  // its type and sub type, chosen from the start
    /// The pass of this season on the events' wall, or that there is none.
    static void SeasonPass();
    /// A young company gets its first one after some mornings.
    static String WhyNoSeasonPass();
    static inline Way<int32_t> guide{"Ways::guide", "options"};  // the options' page about that GuideType
    /// By the kind of product: "Crystal", "Gold", "Energy", "CostumeCoin". `closed` hears once, when the shop is closed again.
    static inline Way<const String&, Func<void()>> specialShop{"Ways::specialShop", "the market"};

    /// What the store's shelves promise on top now. Told by the shops; without them nothing.
    struct ShopMarks {
        bool firstBuyBonus = false, mileageBonus = false;
    };
    static inline Hook<ShopMarks()> shopMarks{"Ways::shopMarks", "the market"};

    // ---- houses: they ask the server first, and say themselves why not ----
    static inline Way<> guild{"Ways::guild", "guilds"};
    static inline Way<> guildInfo{"Ways::guildInfo", "guilds"};
    static inline Way<const String&> guildOf{"Ways::guildOf", "guilds"};  // anybody's, by its id
    static inline Way<> guildShop{"Ways::guildShop", "guilds"};
    static inline Way<> guildMail{"Ways::guildMail", "guilds"};
    /// Whether the player has a house and may ask its server; says itself why not.
    static inline Hook<bool()> isGuildAvailable{"Ways::isGuildAvailable", "guilds"};
    static bool IsGuildAvailable();
    static inline Way<> guildMgr{"Ways::guildMgr", "guilds"};
    static inline Way<> guildSquareMgr{"Ways::guildSquareMgr", "guilds"};
    static inline Way<> guildRanking{"Ways::guildRanking", "guilds"};
    static inline Way<> guildRankReward{"Ways::guildRankReward", "guilds"};
    static inline Way<> guildMemberWeeklyAchievement{"Ways::guildMemberWeeklyAchievement", "guilds"};
    static inline Way<> guildAchievement{"Ways::guildAchievement", "guilds"};
    static inline Way<> guildWar{"Ways::guildWar", "guild wars"};
    static inline Way<> guildWarMgr{"Ways::guildWarMgr", "guild wars"};
    static inline Way<> guildWarFortress{"Ways::guildWarFortress", "guild wars"};

    // ---- the arena's server ----
    static inline Way<> plaza{"Ways::plaza", "arena games"};
    static inline Way<> raidOffice{"Ways::raidOffice", "arena games"};
    static inline Way<> raid{"Ways::raid", "arena games"};
    static inline Way<> worldBoss{"Ways::worldBoss", "arena games"};
};

}  // namespace game
