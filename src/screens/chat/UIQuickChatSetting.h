#pragma once

#include "screens/team/TeamView.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UIInput;
class UISprite;
}  // namespace engine

namespace game {

struct UIQuickChatSettingListElemSource {
    int32_t idx = 0;  // from 1
};

/// A phrase for battles with others. What is written counts once the player has left the field.
class UIQuickChatSettingListElem : public UIInfo<UIQuickChatSettingListElemSource> {
    COMPONENT(UIQuickChatSettingListElem, UIInfo<UIQuickChatSettingListElemSource>)
public:
    static String GetChatSpriteName(int32_t index);

protected:
    void OnStart() override;
    void OnRefresh() override;

private:
    void OnSubmit();
    void OnChange();

    Ref<UISprite> sprChat;
    Ref<UILabel> labelTitle;
    Ref<UIInput> inputMsg;
    String _oldMsg;
};
class UIQuickChatSettingList : public UIList<UIQuickChatSettingListElem, UIQuickChatSettingListElemSource> {
    COMPONENT(UIQuickChatSettingList, UIList<UIQuickChatSettingListElem, UIQuickChatSettingListElemSource>)
};

class TeamViewContextQuickChat : public TeamViewContext {
    COMPONENT(TeamViewContextQuickChat, TeamViewContext)
protected:
    void OnStartup() override;

private:
    static constexpr int32_t MaxQuickChat = 3;
    Ref<UIQuickChatSettingList> listQuickChat;
    Ref<UIModelViewer> modelSpeaker;  // who stands for the company
};

}  // namespace game
