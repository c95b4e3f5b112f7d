// Pages on the thirtieth evening: whatever a company can have much of, it has.

#include "account/economy/AccountChanges.h"
#include "account/social/ChatBlacklistData.h"
#include "account/social/ChatMessage.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ChatRecords.h"
#include "data/Global.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/Purses.h"
#include "data/TeamRecords.h"
#include "engine/app/Driver.h"
#include "engine/record/Copy.h"
#include "screens/chat/UIChatMsgManager.h"
#include "text/StringResourceManager.h"

namespace game {
namespace {

/// As wide as a name may be.
String WidestName() { return StringResourceManager::Language() == SystemLanguageId::Korean ? "뚝딱뚝딱뚝딱뚝딱뚝딱" : "WWWWWWWWWWWWWWWW"; }

/// crowd: the widest name, eight digits in each purse, a full bag, forty letters, as many blocked companies as may be, and a chat in which
/// everybody talks. Only this client knows of it: after the next sign-in all is as before. Signed in.
const DriverStep crowd("crowd", [](const std::vector<std::string>&) {
    constexpr int32_t Much = 98'765'432;
    constexpr size_t Letters = 40, Lines = 60;
    TeamSchema& team = Team();
    team.name = WidestName();
    for (const Purse& purse : Purses) team.*purse.amount = Much;
    List<Ptr<ItemSchema>> things = Empty;
    for (const Ptr<ItemSchema>& item : team.items)
        if (ItemTypeUtil::IsEquipment(item->type)) things.push_back(item);  // all else stacks
    for (size_t i = 0, full = 0; full < things.size(); ++i) {
        const ItemSchema& thing = *things[i % things.size()];
        const int32_t bag = ItemRows().GetBagIdByItemType(thing.type);
        const bool hasRoom = team.CountItemByBagId(bag) < team.GetBagSize(bag);
        full = hasRoom ? 0 : full + 1;
        if (!hasRoom) continue;
        team.items.push_back(Clone(thing));
        team.items.back()->_id = Global::CreateObjectId();
    }
    const List<Ptr<MailSchema>> letters = team.mails;
    for (size_t i = 0; !letters.empty() && team.mails.size() < Letters; ++i) {
        team.mails.push_back(Clone(*letters[i % letters.size()]));
        team.mails.back()->_id = Global::CreateObjectId();
    }
    auto& blocked = Session::Instance().TeamSaveData()->GetChatBlacklistData().targets;
    while (int32_t(blocked.size()) < BalanceManager::Get<ChatBalanceData>()->maxBlacklistCount)
        blocked.push_back(std::make_shared<ChatBlacklistUser>(ChatBlacklistUser{Global::CreateObjectId(), WidestName()}));
    const auto room = std::make_shared<ChatRoom>();
    room->roomType = ChatRoomType::Channel;
    for (size_t i = 0; i < Lines; ++i) {
        const auto line = std::make_shared<ChatMessage>();
        line->room = room;
        line->userId = "crowd" + std::to_string(i % 7);
        line->nickname = WidestName() + "#" + std::to_string(i % 7);
        line->message = i % 3 ? WidestName() + " " + WidestName() : String("?");
        line->timestamp = Now() + int64_t(i);
        UIChatMsgManager::Instance().AddMessage(line);
    }
    for (const AccountPart part : {AccountPart::Points, AccountPart::Things, AccountPart::Records}) AccountChanges::Note(team, part);
    return true;
});

}  // namespace
}  // namespace game
