/*
 * Decides what happens when a guild already owns a square, mark or ornament offered by the pub.
 * Extend is the gate: it sends the product back to the ordinary purchase by returning false, or it
 * takes over and either offers a longer lease or explains why there is nothing to gain. Ask checks
 * the remaining time and the guild's coins, then Send passes the request, the question and the
 * change to the guild record to HouseChange. The lease is computed afresh from the team's guild
 * record and the product, so nothing is stored here.
 */
#include "screens/guild/HouseLease.h"

#include "account/guild/GuildApi.h"
#include "account/guild/GuildDeals.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "screens/guild/HouseChange.h"
#include "server/requests/GuildSquareRequests.h"
#include "text/TimeFormatter.h"

namespace game {

namespace {

// Whatever is neither a square nor a mark is read as an ornament, so callers have to rule out
// other kinds first, as Words does.
int32_t TypeOf(const GameResourceData& product) {
    return GameResourceType(product.type) == GameResourceType::GuildSquare ? product.guildSquare
           : GameResourceType(product.type) == GameResourceType::GuildMark ? product.guildMark
                                                                           : product.guildOrnament;
}
GuildDeals::Lease LeaseOf(const GameResourceData& product) {
    return GuildDeals::LeaseOf(Team().guild.get(), GameResourceType(product.type), TypeOf(product));
}

/// Whoever is to pay for more wants to know how much there still is.
String TimeLeft(const GuildDeals::Lease& lease) {
    // The trailing space joins this to the question in Send; a lease that has run out adds
    // nothing.
    const int64_t left = lease.expireTime - Now();
    return left > 0 ? Localizer::LTFormat("ui.guild.timeleft", TimeFormatter::GetRemainTimeString(left)) + " " : String(Empty);
}

template <class R>
void Send(const GameResourceData& product, const GuildDeals::Lease& lease, RequestSequence::ResultCallback callback) {
    HouseChange<R>::Run({.command = "GuildShop",
                         .refused = "code.guildmgrviewcontextconfig.1",
                         .question = TimeLeft(lease) + Localizer::LTFormat("ui.guild.extend", lease.cost,
                                                                           TimeFormatter::GetSpecifiedTimeString(lease.duration, 1)),
                         .done = "code.uishopproductpopup.15"},
                        {Team().guildId, TypeOf(product), int32_t(ShopType::GuildPub), product.tag},
                        [kind = GameResourceType(product.type), type = TypeOf(product)](GuildSchema& guild, int64_t time) {
        // Kind and type are captured by value, so this change doesn't need the product reference
        // to outlive the call.
        return GuildDeals::Extend(guild, kind, type, time);
    }, std::move(callback));
}

}  // namespace

// An owned thing whose expiry is 0 counts as not lent.
bool HouseLease::IsLent(const GameResourceData& product) {
    return GuildDeals::Has(Team().guild.get(), product) && LeaseOf(product).expireTime > 0;
}
bool HouseLease::IsOver(const GameResourceData& product) {
    return GuildDeals::Has(Team().guild.get(), product) && GuildApi::IsExpired(LeaseOf(product).expireTime, Now());
}
String HouseLease::Words(const GameResourceData& product) {
    using enum GameResourceType;
    const auto kind = GameResourceType(product.type);
    // This has to come before LeaseOf, because TypeOf would take a foreign kind for an ornament.
    if (kind != GuildSquare && kind != GuildMark && kind != GuildOrnament) return Empty;
    const GuildDeals::Lease lease = LeaseOf(product);
    return lease.duration > 0 ? Localizer::LTFormat("ui.guild.lent", lease.duration / PlanSchemaUtil::OneDay, lease.cost)
                              : Localizer::LT("ui.guild.forgood");
}
bool HouseLease::CanExtend(const GameResourceData& product) { return LeaseOf(product).CanExtend(Now()); }

void HouseLease::Ask(const GameResourceData& product, RequestSequence::ResultCallback callback) {
    const GuildDeals::Lease lease = LeaseOf(product);
    // Borrows the callback by reference, which works because it runs before Ask returns and before
    // the switch moves the callback away.
    const auto refuse = [&callback](const String& why) {
        UIAlert::Show(why);
        callback(false);
    };
    if (!lease.CanExtend(Now()))
        return refuse(Localizer::LTFormat("code.uishopproductpopup.14", TimeFormatter::GetRemainTimeString(lease.duration)));
    // Needs a team with a guild, as the record is read directly. Exactly the cost is enough: at a
    // cost of 500, 500 coins pass and 499 are refused.
    if (Team().guild->gcoin < lease.cost) return refuse(Localizer::LT("Error_NotEnoughGCoin"));
    switch (GameResourceType(product.type)) {
        case GameResourceType::GuildSquare:
            return Send<GameRequest::ExtendGuildSquareExpireTime>(product, lease, std::move(callback));
        case GameResourceType::GuildMark:
            return Send<GameRequest::ExtendGuildMarkExpireTime>(product, lease, std::move(callback));
        default:
            return Send<GameRequest::ExtendGuildOrnamentExpireTime>(product, lease, std::move(callback));
    }
}

// True means the callback has been called or handed on; false means it wasn't used and the normal
// purchase should go ahead.
bool HouseLease::Extend(const GameResourceData& product, RequestSequence::ResultCallback callback) {
    const GuildSchema* guild = Team().guild.get();
    if (!GuildDeals::Has(guild, product)) return false;
    const ShopData* pub = RowOf::Shop(int32_t(ShopType::GuildPub));
    const bool hasRoom = GuildDeals::RoomFor(guild, product) > 0;
    const bool isForSale = hasRoom && product.stock > 0 && pub && pub->IsUnlockedProduct(product.tag, Team());
    // A running lease with room and an unlocked product in stock goes to the normal purchase. If
    // it has expired, or no further one can be bought, Ask takes over.
    if (IsLent(product)) {
        // One that is bought today goes with those that are there: when their time is over, it comes first.
        if (isForSale && !GuildApi::IsExpired(LeaseOf(product).expireTime, Now())) return false;
        Ask(product, std::move(callback));
        return true;
    }
    // What is left here is owned without an end date, so only a lack of room stops another
    // purchase.
    if (hasRoom) return false;
    UIAlert::Show(product.type == int32_t(GameResourceType::GuildOrnament)
                      ? Localizer::LTFormat("ui.guild.enoughofit", GuildApi::GetGuildOrnamentCnt(guild, product.guildOrnament))
                      : Localizer::LT("ui.guild.hasforgood"));
    callback(false);
    return true;
}

}  // namespace game
