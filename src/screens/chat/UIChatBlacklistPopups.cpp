/*
 * Shows the companies whose chat the player has blocked, takes them off the list again and blocks
 * a new one by its name. The manage popup draws its rows from the team's saved blacklist, and a
 * row hands a tap on remove back to it through `onRemove`. The add popup asks the server for an id
 * before it writes to that same list. Both changes end with `SetChatBlacklistData`, after which
 * the manage popup draws itself anew.
 */
#include "screens/chat/UIChatBlacklistPopups.h"

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/BalanceManager.h"
#include "data/ChatRecords.h"
#include "data/TeamRecords.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"
#include "screens/chat/ChatUtil.h"
#include "screens/menu/UINewsSlip.h"
#include "server/AskServer.h"
#include "server/requests/TeamRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIChatBlackListElem, labelFormatters, switchers)
METHODS(UIChatBlackListElem, OnEvent_ClickRemove)
MEMBERS(UIChatBlackList)
MEMBERS(UIChatBlacklistManagePopup, chatBlackList, labelCount, objNobody)
METHODS(UIChatBlacklistManagePopup, OnEvent_AddClick)
MEMBERS(UIChatBlacklistAddPopup)

void UIChatBlackListElem::OnRefresh() {
    if (!Source()) return;
    AnswerLayout([&](LabelFormatterValueType value) -> FormatValue {
        return value == LabelFormatterValueType::Name ? EscapeMarkup(Source()->teamName.View()) : String(Empty);
    }, [](LabelFormatterConditionType) { return true; });
}
void UIChatBlackListElem::OnEvent_ClickRemove() {
    if (onRemove && Source()) onRemove(*Source());
}

void UIChatBlacklistManagePopup::Show(UIPopupCallback callback) {
    if (auto* popup = UIPopupBase::Show<UIChatBlacklistManagePopup>("Ui/Popup/Chat/ChatBlacklistManagePopup", std::move(callback)))
        popup->Refresh();
}

void UIChatBlacklistManagePopup::Refresh() {
    TeamSaveData* save = Session::Instance().TeamSaveData();
    if (!save) return;
    const auto& blocked = save->GetChatBlacklistData().targets;
    // Set before the list is renewed, so that the rows filled below already know whom to tell.
    chatBlackList->postProcessor = [this](UIChatBlackListElem& elem) { elem.onRemove = [this](const auto& user) { Remove(user); }; };
    chatBlackList->SetSourceList(blocked).Renew();
    Write(labelCount, Format("{0}/{1}", blocked.size(), BalanceManager::Get<ChatBalanceData>()->maxBlacklistCount));
    game::Show(objNobody, blocked.empty());
}

void UIChatBlacklistManagePopup::Remove(const ChatBlacklistUser& user) {
    TeamSaveData& save = *Session::Instance().TeamSaveData();
    auto& blocked = save.GetChatBlacklistData().targets;
    // A copy, because `user` may be the very entry that is erased below.
    const String teamId = user.teamId;
    for (size_t i = 0; i < blocked.size(); ++i)
        if (blocked[i]->teamId == teamId) {
            blocked.erase(blocked.begin() + std::ptrdiff_t(i));
            break;
        }
    save.SetChatBlacklistData();
    Refresh();
}

void UIChatBlacklistManagePopup::OnEvent_AddClick() {
    // The limit itself is already too many: with a maximum of 20, the 20th company can be added
    // and the 21st is refused.
    if (int32_t(chatBlackList->Sources().size()) >= BalanceManager::Get<ChatBalanceData>()->maxBlacklistCount)
        return UIAlert::Refuse("code.uichatelem.7");
    UIChatBlacklistAddPopup::Show([self = Ref<UIChatBlacklistManagePopup>(this)](UIPopupResult result) {
        if (result == UIPopupResult::Yes && self) self->Refresh();
    });
}

void UIChatBlacklistAddPopup::Show(UIPopupCallback callback) {
    UIPopupBase::Show<UIChatBlacklistAddPopup>("Ui/Popup/Chat/ChatBlacklistAddPopup", std::move(callback));
}

void UIChatBlacklistAddPopup::Block(const String& teamId, const String& name) {
    TeamSaveData& save = *Session::Instance().TeamSaveData();
    // Doesn't look for a duplicate; `CheckWhenClose` has done so before it calls this.
    save.GetChatBlacklistData().targets.push_back(std::make_shared<ChatBlacklistUser>(ChatBlacklistUser{teamId, name}));
    save.SetChatBlacklistData();
    UIChatLine::Unsay(name);
}

void UIChatBlacklistAddPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    if (result != UIPopupResult::Yes) return answer(true);
    const String name = Name();
    const auto refuse = [answer](const char* key) {
        UIAlert::Refuse(key);
        answer(false);
    };
    // Spares the server a question whose answer is known. The player's own id is compared again
    // below, once the name has been resolved.
    if (name.empty() || name == Team().name) return refuse("code.uichatblacklistaddpopup.1");
    AskServer<GameRequest::GetTeamIdByName>({name}, [=](const auto& found) {
        TeamSaveData* save = Session::Instance().TeamSaveData();
        if (found._id.empty()) return refuse("code.uichatblacklistaddpopup.2");
        // The session may have ended while the server was asked, and `Block` uses the save data
        // without testing it.
        if (found._id == Team()._id || !save) return refuse("code.uichatblacklistaddpopup.1");
        // `Remove` takes out one entry per tap, so a company listed twice would stay blocked after
        // it.
        if (ChatUtil::IsChatBlacklistTeam(found._id)) return refuse("code.uichatelem.6");
        // The number goes into the stored name: Fox with the number 12 is kept as Fox#12.
        Block(found._id, Format("{0}#{1}", name, found.nameNo));
        answer(true);
    }, [answer] { answer(true); });
}

}  // namespace game
