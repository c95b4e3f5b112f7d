/*
 * Decides whether gear that was just gained or improved is worth telling, and sends a notice about
 * it to the player's channel. It also registers the function that puts such a notice into words at
 * the reader's end. Both ends share the table of sources: the sender finds a row by the open views
 * and sends its name, and the reader finds the words by that name. The message body carries
 * nothing; item, origin and ticket travel in the extras.
 */
#include "screens/chat/ChatNotifierItemOptain.h"

#include <algorithm>

#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/social/ShownItem.h"
#include "account/team/Session.h"
#include "arena/chat/Chat.h"
#include "arena/chat/ChatImpl_Pelworth.h"
#include "arena/chat/ChatProtocol.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/text/TextLayout.h"
#include "screens/chat/ChatEquip.h"
#include "screens/chat/ChatUtil.h"
#include "screens/parts/item/BagViewParam.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// Where gear comes from: how a notice calls the place, where that is, and what its readers are told.
struct Source {
    std::string_view name;
    ViewType view;
    const char* page;  // null: any
    const char* words;
};
// WordsOf and CheckAndNotify compare FromTicket by address, not by text, so rows must use these
// constants instead of spelling a key again.
constexpr const char *Found = "code.chatnotifieritemoptain.2", *Drawn = "code.gamerequestutil.1", *Crafted = "code.gamerequestutil.2",
                     *FromTicket = "code.gamerequestutil.3", *Improved = "code.chatnotifieritemoptain.3",
                     *RuneFound = "code.chatnotifieritemoptain.1";
// Several rows may share a name for different pages. The reader takes the first row of that name,
// so rows with the same name must have the same words.
constexpr Source sources[] = {
    {"ShopViewContextSpecialGotcha", ViewType::GotchaPickView, nullptr, Drawn},
    {"ShopViewContextSpecialGotcha", ViewType::ShopView, "SpecialGotcha", Drawn},
    {"ShopViewContextHonor", ViewType::ShopView, "Honor", Found},
    {"ShopViewContextHonorGotcha", ViewType::ShopView, "HonorGotcha", Found},
    {"ShopViewContextMileage", ViewType::ShopView, "Mileage", Found},
    {"ShopViewContextGuild", ViewType::ShopView, "GuildPub", Found},
    {"ForgeViewContextExclusive", ViewType::ForgeView, "Exclusive", Crafted},
    {"ForgeViewContextRare", ViewType::ForgeView, "NormalWeapon", Crafted},
    {"ForgeViewContextRare", ViewType::ForgeView, "SetArmor", Crafted},
    {"ForgeViewContextRare", ViewType::ForgeView, "Accessory", Crafted},
    {"BagViewContextConsumable", ViewType::BagView, "Consumable", FromTicket},
    {"Battle", ViewType::BattleView, nullptr, Found},
};

const Source* CurrentSource() {
    const ViewLoader& views = ViewLoader::Instance();
    const Source* found = nullptr;
    // The search goes from the top view down and ends at the first view that has a row, so
    // something without a row that lies over the shop doesn't hide the shop. Null: no open view is
    // a known source.
    views.TraverseStackFromTopToBottom([&](ViewType type, const Ptr<ViewParam>&) {
        const auto* view = views.GetView<ViewBase>(type);
        const String page = view ? view->CurrentContextName() : String(Empty);
        for (const Source& source : sources)
            if (!found && source.view == type && (!source.page || page == source.page)) found = &source;
        return !found;
    });
    return found;
}

String WordsOf(const List<String>& extras, const String& teamName) {
    const String origin = ChatUtil::ValueInExtras(extras, "optain-params");
    // "Optain,Battle" splits into the way and the place, and the place leads to the row with
    // Found. "Upgrade,None" needs no row, since an improvement has words of its own. Without a
    // comma, a readable item or a known place there are no words.
    const size_t comma = origin.find(',');
    const auto thing = ChatEquip::Read(extras);
    if (!thing || comma == std::string::npos) return nullptr;
    const std::string_view place = origin.View().substr(comma + 1);
    const auto source = std::ranges::find(sources, place, &Source::name);
    const bool isImproved = origin.View().substr(0, comma) == "Upgrade";
    if (!isImproved && source == std::end(sources)) return nullptr;
    const char* words = isImproved ? Improved : source->words;
    const String company = EscapeMarkup(teamName.View());
    // Runes have their own words wherever they come from, and so don't need a ticket below either.
    if (!isImproved && ItemTypeUtil::IsRune(thing->type)) words = RuneFound;
    const String rarity = ItemDescTool::BuildItemRarityName(thing->rarity);
    if (words != FromTicket) return Localizer::LTFormat(words, company, thing->name, thing->rank, rarity);
    // The same reader serves for the ticket, but the rank it finds is the gear's, as there is one
    // "item-rank" in the extras. Just the name is used here.
    const auto ticket = ChatEquip::Read(extras, "gotcha-params");
    return ticket ? Localizer::LTFormat(words, company, ticket->name, thing->name, thing->rank, rarity) : String();
}
const ChatImpl_Pelworth::NoticeWords notice("optainEquip", WordsOf);

}  // namespace

void ChatNotifierItemOptain::CheckAndNotify(const ItemSchema& item, ItemOptainType type) {
    constexpr int32_t WorthTelling = 6, WorthTellingImproved = 7, GoodOptions = 2;
    if (!ItemTypeUtil::IsEquipment(item.type) || ItemTypeUtil::IsRune(item.type)) return;
    const bool isImproved = type == ItemOptainType::Upgrade;
    const int32_t rank = ItemRows().CalcItemBuffOpPotentialRank(ItemSchemaUtil::GetItemPotentialAvgRate(item));
    // Improved gear is judged by rarity alone, from 7 up. Other gear needs rarity 6 and rank 2:
    // with rarity 6 and rank 1 it stays untold.
    if (isImproved ? item.rarity < WorthTellingImproved : item.rarity < WorthTelling || rank < GoodOptions) return;
    const Source* source = isImproved ? nullptr : CurrentSource();
    const Ptr<ChatRoom> channel = SDK::Chat::GetFirstOnlineRoom(ChatRoomType::Channel);
    // Gear gained while no known source is open isn't told. An improvement goes out without a
    // source.
    if (!channel || (!isImproved && !source)) return;
    List<String> extras = ShownItem::ExtrasOf(item);
    extras.push_back(isImproved ? String("optain-params=Upgrade,None") : Format("optain-params=Optain,{0}", source->name));
    if (source && source->words == FromTicket) {
        const auto* bag = ViewLoader::Instance().GetViewParam<BagViewParam>(ViewType::BagView);
        const Ptr<const ItemSchema> ticket = bag ? bag->consumableContextParam.openedTicket : nullptr;
        // The reader can't build the sentence for a ticket without the ticket's name, so nothing
        // is sent if it isn't known.
        if (!ticket) return;
        extras.push_back("gotcha-params=" + ShownItem::ParamsOf(*ticket));
    }
    SDK::Chat::SendNotificationMessageToRoom(channel->roomType, channel->roomId, "optainEquip", "()", nullptr, ChatExtras::Join(extras));
}

}  // namespace game
