#include "ui/UIMessagePopup.h"

#include "engine/ui/UILabel.h"
#include "tests/ui/GameFixture.h"

namespace game {

using MessagePopup = GameFixture;

TEST_F(MessagePopup, WhatIsAskedIsTheTitleAndTheFactsStandBelow) {
    templates["scene/S"] = SceneText("NoView");
    for (const char* path : {"ui/popup/MessagePopup", "_Prefab/LoginMessagePopup"})
        templates[path] = R"({"name":"Popup","components":[{"type":"UIMessagePopup","labelTitle":"Title","labelMessage":"Message"}],
            "children":[{"name":"Title","components":[{"type":"UILabel"}]},{"name":"Message","components":[{"type":"UILabel"}]}]})";
    Open("S");
    const struct {
        const char *title, *message, *shownTitle, *shownMessage;
    } cases[] = {
        {"", "Sign out? Your company waits here.", "Sign out?", "Your company waits here."},
        {"", "The line is down. Nothing is lost. Try again?", "Try again?", "The line is down. Nothing is lost."},
        {"", "일행을 삭제할까요?\n모두 사라져요.", "일행을 삭제할까요?", "모두 사라져요."},
        {"", "Your company is deleted.", "", "Your company is deleted."},
        {"Kew asks", "Sign out? Really.", "Kew asks", "Sign out? Really."},
        {"", "Do you want to leave this house, which has been yours for so long?", "",
         "Do you want to leave this house, which has been yours for so long?"},
    };
    for (const auto& c : cases) {
        UIMessagePopup* popup = UIMessagePopup::Show(c.title, c.message, nullptr);
        EXPECT_EQ(popup->Object().Find("Title")->Get<UILabel>()->Text(), c.shownTitle) << c.message;
        EXPECT_EQ(popup->Object().Find("Message")->Get<UILabel>()->Text(), c.shownMessage);
    }
}

}  // namespace game
