#include "screens/guild/HouseLease.h"

#include "account/guild/GuildDeals.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "screens/guild/HouseChange.h"
#include "server/requests/GuildSquareRequests.h"
#include "text/TimeFormatter.h"

namespace game {

template <class R>
static void Ask(GameResourceType kind, int32_t type, const GameResourceData& product, int32_t cost,
                RequestSequence::ResultCallback callback) {
    HouseChange<R>::Run(
        {.command = "GuildShop",
         .refused = "code.guildmgrviewcontextconfig.1",
         .question = "ui.guild.extend",
         .done = "code.uishopproductpopup.15",
         .sum = cost},
        {Team().guildId, type, int32_t(ShopType::GuildPub), product.tag},
        [kind, type](GuildSchema& guild, int64_t time) { return GuildDeals::Extend(guild, kind, type, time); }, std::move(callback));
}

bool HouseLease::Extend(const GameResourceData& product, RequestSequence::ResultCallback callback) {
    const auto kind = GameResourceType(product.type);
    const int32_t type = kind == GameResourceType::GuildSquare ? product.guildSquare
                         : kind == GameResourceType::GuildMark ? product.guildMark
                                                               : product.guildOrnament;
    const GuildDeals::Lease lease = GuildDeals::LeaseOf(Team().guild.get(), kind, type);
    const int64_t now = TimeUtil::GetCurrentServerTick();
    if (lease.expireTime <= 0 || (product.stock > 0 && lease.expireTime > now)) return false;
    if (!lease.CanExtend(now)) {
        UIAlert::Show(Localizer::LTFormat("code.uishopproductpopup.14", TimeFormatter::GetRemainTimeString(lease.duration)));
    } else if (Team().guild->gcoin < lease.cost) {
        UIAlert::Show(Localizer::LT("Error_NotEnoughGuildCoin"));
    } else if (kind == GameResourceType::GuildSquare) {
        Ask<GameRequest::ExtendGuildSquareExpireTime>(kind, type, product, lease.cost, std::move(callback));
    } else if (kind == GameResourceType::GuildMark) {
        Ask<GameRequest::ExtendGuildMarkExpireTime>(kind, type, product, lease.cost, std::move(callback));
    } else {
        Ask<GameRequest::ExtendGuildOrnamentExpireTime>(kind, type, product, lease.cost, std::move(callback));
    }
    return true;
}

}  // namespace game
