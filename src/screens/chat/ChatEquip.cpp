#include "screens/chat/ChatEquip.h"

#include <charconv>

#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "arena/chat/ChatImpl_Pelworth.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "engine/text/TextLayout.h"
#include "screens/chat/ChatUtil.h"
#include "screens/item/UIItemSheetPopup.h"
#include "server/requests/ItemRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {

static const ChatImpl_Pelworth::NoticeWords shown("exposeEquip", ChatEquip::GetExposeEquipNotificationMessage);

List<String> ChatEquip::ExtrasOf(const ItemSchema& item) {
    const int32_t rank = BalanceManager::GetItemBalanceData()->CalcItemBuffOpPotentialRank(ItemSchemaUtil::GetItemPotentialAvgRate(item));
    return {"equip", Format("equip-id={0}", item._id),
            Format("item-params={0},{1},{2},{3},{4}", item.type, item.setBonus, item.grade, item.level, item.rarity),
            Format("item-rank={0}", rank), "user-style"};
}

String ChatEquip::GetExposeEquipNotificationMessage(const List<String>& extras, const String& teamName) {
    const String params = ChatUtil::ValueInExtras(extras, "item-params"), rank = ChatUtil::ValueInExtras(extras, "item-rank");
    int32_t numbers[5] = {};
    std::string_view rest = params.View();
    for (int32_t& number : numbers) {
        const auto read = std::from_chars(rest.data(), rest.data() + rest.size(), number);
        if (read.ec != std::errc()) return nullptr;
        rest.remove_prefix(std::min(size_t(read.ptr - rest.data()) + 1, rest.size()));
    }
    if (rank.empty()) return nullptr;
    const String name =
        ItemDescTool::GetItemName(numbers[0], numbers[1], numbers[2], numbers[3], numbers[4], nullptr, {false, false, false, false});
    if (name.empty()) return nullptr;  // a thing that this client doesn't know
    return Localizer::LTFormat("ChatEquipShareMsg", EscapeMarkup(teamName.View()), name,
                               ItemDescTool::BuildItemBuffOpPotentialRankName(std::atoi(rank.c_str())));
}

void ChatEquip::Look(const String& itemId) {
    GameRequest::FindItemById::Request({itemId}, [](GameResponseType type, const auto& answer) {
        if (type != GameResponseType::OK || !answer) return false;
        if (answer->item) UIItemSheetPopup::Show(answer->item);
        else UIAlert::Show(Localizer::LT("code.uichatelem.9"));
        return true;
    });
}

}  // namespace game
