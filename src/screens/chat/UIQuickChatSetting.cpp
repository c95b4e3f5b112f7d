/*
 * Lets the player edit three battle phrases, one list row each, and shows the company's
 * representative hero beside them. The context makes the row sources with idx 1 to 3; a row reads
 * its phrase from the team save data in OnRefresh and writes it back in OnSubmit, once the field
 * has lost focus with a changed text. OnSubmit ends in another refresh whether the text was taken
 * or refused, so the field shows what the save data returns.
 */
#include "screens/chat/UIQuickChatSetting.h"

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "arena/chat/Chat.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "text/TextValidator.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIQuickChatSettingListElem, sprChat, labelTitle, inputMsg)
MEMBERS(UIQuickChatSettingList)
MEMBERS(TeamViewContextQuickChat, listQuickChat, modelSpeaker)

String UIQuickChatSettingListElem::GetChatSpriteName(int32_t index) {
    // An index outside 1 to 3 falls back to the first icon: 2 gives Main_Icon_QuickChat2, 7 gives
    // Main_Icon_QuickChat1.
    return Format("Main_Icon_QuickChat{0}", index >= 1 && index <= 3 ? index : 1);
}

void UIQuickChatSettingListElem::OnStart() {
    if (!inputMsg) return;
    inputMsg->limit = SDK::Chat::GetCharacterLimit();
    inputMsg->OnChange.Add(this, [this] { OnChange(); });
    // Submitting only drops the focus. The saving hangs on FocusChanged, so leaving the field in
    // another way takes the same path.
    inputMsg->OnSubmit.Add(this, [this] { inputMsg->Unfocus(); });
    inputMsg->FocusChanged.Add(this, [this](bool isFocused) {
        if (!isFocused && inputMsg->Text() != _oldMsg) OnSubmit();
    });
}

void UIQuickChatSettingListElem::OnRefresh() {
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    if (!Source() || !save) return;
    const int32_t idx = Source()->idx;
    _oldMsg = save->GetQuickChatMsg(idx, true);
    if (sprChat) sprChat->SetSprite(GetChatSpriteName(idx));
    Write(labelTitle, Localizer::LTFormat("code.uiquickchatsettinglistelem.1", idx));
    if (!inputMsg) return;
    inputMsg->SetPlaceholder(TeamSaveData::GetDefaultQuickChatMsg(idx));
    inputMsg->SetText(_oldMsg);
}

void UIQuickChatSettingListElem::OnChange() {
    std::string typed(inputMsg->Text().View());
    // The text is set again only if a backslash was erased. Should that raise OnChange once more,
    // the second pass finds none and ends.
    if (std::erase(typed, '\\')) inputMsg->SetText(typed);
}

void UIQuickChatSettingListElem::OnSubmit() {
    TeamSaveData* save = Session::Instance().TeamSaveData();
    if (!Source() || !save) return;
    // Spaces at both ends are cut before the checks, so "  hi " is checked and saved as "hi".
    std::string_view text = inputMsg->Text().View();
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    const char* why = SDK::Chat::IsBannedWord(text)                            ? "code.chatimpl_pelworth.1"
                      : !TextValidator::Instance().IsValidString(String(text)) ? "code.uichatcontextmsg.19"
                                                                               : nullptr;
    if (why) UIAlert::Refuse(why);
    else save->SetQuickChatMsg(Source()->idx, text);
    OnRefresh();  // nothing written: the usual phrase is there again
}

void TeamViewContextQuickChat::OnStartup() {
    List<Ptr<UIQuickChatSettingListElemSource>> phrases = Empty;
    for (int32_t idx = 1; idx <= MaxQuickChat; ++idx)
        phrases.push_back(std::make_shared<UIQuickChatSettingListElemSource>(UIQuickChatSettingListElemSource{idx}));
    if (listQuickChat) listQuickChat->SetSourceList(phrases).Renew();
    const Ptr<ActorSchema> hero = Team().FindActor(Team().repActorId);
    if (!modelSpeaker) return;
    modelSpeaker->Object().SetActive(hero != nullptr);
    if (hero) modelSpeaker->SetActorRaceType(hero->race, hero->costume).Refresh();
}

}  // namespace game
