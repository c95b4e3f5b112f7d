/*
 * Checks how a message popup divides one string into a title, a text and two answers, and which
 * result its caller hears for each way out. Both tests put templates into the fixture's table,
 * open a scene and run a table of cases through UIMessagePopup::Show. One template is stored under
 * two paths, so either may be loaded. Labels are read back by object name, so the names in the
 * JSON and in Find must agree.
 */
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
    // With no title given, a short question at the start or the end of the message moves into the
    // title, and the rest stays below without the blank or line break between them. A message
    // without a question stays whole, as does the one that is a single long question, and a title
    // from the caller leaves the message untouched.
    const struct {
        const char *title, *message, *shownTitle, *shownMessage;
    } cases[] = {
        {"", "Sign out? Your company waits here.", "Sign out?", "Your company waits here."},
        {"", "The line is down. What you just did counts once it's back. Try again?", "Try again?",
         "The line is down. What you just did counts once it's back."},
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

TEST_F(MessagePopup, AQuestionBringsItsAnswersAndNobodyLeavesByWhatGlows) {
    templates["scene/S"] = SceneText("NoView");
    for (const char* path : {"ui/popup/MessagePopup", "_Prefab/LoginMessagePopup"})
        templates[path] =
            R"({"name":"Popup","components":[{"type":"UIMessagePopup","labelMessage":"Message","labelYes2":"Glows","labelNo":"Plain",
            "outsideTouchResult":"No","usePopupFadeOut":false}],"children":[{"name":"Message","components":[{"type":"UILabel"}]},
            {"name":"Glows","components":[{"type":"UILabel"},{"type":"UICollider"},{"type":"UIButton","OnClick":[":UIMessagePopup.Yes"]}]},{"name":"Plain","components":[{"type":"UILabel"}]}]})";
    Open("S");
    // Brackets at the end hold the plain answer, then the glowing one. A "!" or "+" after an
    // answer makes Enter choose it and is cut from the label: "[Leave!|Stay]" shows "Leave" and
    // Enter gives No. Without a mark Enter gives nothing.
    const struct {
        const char *message, *shown, *plain, *glows;
        UIPopupResult glowing, beside, byEnter;  // what the caller hears
    } cases[] = {
        {"Buy it? [Not now|Buy]", "Buy it?", "Not now", "Buy", UIPopupResult::Yes, UIPopupResult::No, UIPopupResult::None},
        {"Leave? [Leave!|Stay]", "Leave?", "Leave", "Stay", UIPopupResult::No, UIPopupResult::No, UIPopupResult::No},
        {"Again? [Leave|Again+]", "Again?", "Leave", "Again", UIPopupResult::Yes, UIPopupResult::No, UIPopupResult::Yes},
        {"Sure?", "Sure?", "", "", UIPopupResult::Yes, UIPopupResult::No, UIPopupResult::None},
    };
    for (const auto& c : cases)
        for (const char* way : {"glows", "beside", "Enter"}) {
            // None also stands for a callback that has not been called, which is what the rows
            // with None in byEnter expect.
            UIPopupResult heard = UIPopupResult::None;
            UIMessagePopup* popup =
                UIMessagePopup::Show(Empty, c.message, Empty, UIMessagePopup::OwnNo, [&](UIPopupResult result) { heard = result; });
            const auto text = [&](const char* name) { return popup->Object().Find(name)->Get<UILabel>()->Text(); };
            EXPECT_EQ(text("Message"), c.shown);
            EXPECT_EQ(text("Plain"), c.plain);
            EXPECT_EQ(text("Glows"), c.glows);
            InputEvent enter;
            enter.kind = InputEvent::Kind::KeyDown;
            enter.key = Key::Enter;
            Frames(30);
            // Only Enter goes through the app's input. The other two ways hand their result
            // straight to the popup, "beside" with the value that the template has set.
            if (*way == 'E') app.Handle(enter);
            else popup->CloseWithResult(*way == 'b' ? popup->outsideTouchResult : UIPopupResult::Yes);
            Frames(30);
            EXPECT_EQ(heard, *way == 'E' ? c.byEnter : *way == 'b' ? c.beside : c.glowing) << c.message << " " << way;
            // Where Enter gave no answer the popup is still open. It must go while heard exists,
            // because its callback writes there by reference.
            UIPopupBase::ForceDestroyAllPopup();
        }
}

}  // namespace game
