/*
 * Turns the description of an item in a chat message's extras into a name and a rank on the
 * reader's side. The notice "exposeEquip" builds its sentence from that, and other notices can
 * read a second item under another key. Look does not use the description but asks the server by
 * the item's id.
 */
#include "screens/chat/ChatEquip.h"

#include <charconv>

#include "account/item/ItemDescTool.h"
#include "arena/chat/ChatImpl_Pelworth.h"
#include "engine/text/TextLayout.h"
#include "screens/chat/ChatUtil.h"
#include "screens/parts/item/UIItemSheetPopup.h"
#include "server/AskServer.h"
#include "server/requests/ItemRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {

static const ChatImpl_Pelworth::NoticeWords shown("exposeEquip", [](const List<String>& extras, const String& teamName) -> String {
    const auto thing = ChatEquip::Read(extras);
    return thing ? Localizer::LTFormat("ChatEquipShareMsg", EscapeMarkup(teamName.View()), thing->name, thing->rank) : String();
});

std::optional<ChatEquip::Described> ChatEquip::Read(const List<String>& extras, std::string_view key) {
    const String params = ChatUtil::ValueInExtras(extras, key), rank = ChatUtil::ValueInExtras(extras, "item-rank");
    int32_t numbers[5] = {};
    std::string_view rest = params.View();
    // Five numbers are needed. "7,0,12,3,5" gives type 7 and rarity 5, while "7,0,12" fails at the
    // fourth, as nothing is left to read. One character is skipped after each number without a
    // look at it, and min() keeps that step inside the text after the last.
    for (int32_t& number : numbers) {
        const auto read = std::from_chars(rest.data(), rest.data() + rest.size(), number);
        if (read.ec != std::errc()) return {};
        rest.remove_prefix(std::min(size_t(read.ptr - rest.data()) + 1, rest.size()));
    }
    const String name =
        ItemDescTool::GetItemName(numbers[0], numbers[1], numbers[2], numbers[3], numbers[4], nullptr, {false, false, false, false});
    if (name.empty() || rank.empty()) return {};  // a thing that this client doesn't know
    return Described{numbers[0], numbers[4], name, ItemDescTool::BuildItemBuffOpPotentialRankName(std::atoi(rank.c_str()))};
}

void ChatEquip::Look(const String& itemId) {
    AskServer<GameRequest::FindItemById>({itemId}, [](const auto& answer) {
        if (answer.item) UIItemSheetPopup::Show(answer.item);
        else UIAlert::Refuse("code.uichatelem.9");
    });
}

}  // namespace game
