/*
 * Checks that just the languages with text tables are offered, and that the popup shows a picked
 * language at once but returns to the old one when closed without confirming. Invented tables and
 * a small popup template take the place of real content.
 */
#include "screens/startup/UISelectLanguagePopup.h"

#include "engine/ui/UILabel.h"
#include "tests/text/GameTexts.h"
#include "tests/ui/GameFixture.h"
#include "text/StringResourceManager.h"

namespace game {

class SelectLanguage : public GameFixture {
protected:
    SelectLanguage() {
        StringResourceManager::hasTables = [](const String& code) { return code == "en" || code == "kr"; };
        // Each table has one text, "title", whose words are the language's own code: for "kr" it
        // is {"title": "kr"}. The label thus tells which table it was read from.
        StringResourceManager::readTables = [](const String& code) { return List<std::string>{R"({"title": ")" + code + "\"}"}; };
        StringResourceManager::SetLanguage(SystemLanguageId::English);
        StringResourceManager::ClearAndReload();
    }
    // The hooks are static and would otherwise outlast this test.
    ~SelectLanguage() override { StringResourceManager::hasTables = nullptr, StringResourceManager::readTables = nullptr; }
    const GameTexts texts;
};

TEST_F(SelectLanguage, OnlyWhatHasWordsIsOfferedAndThePopupSpeaksIt) {
    EXPECT_EQ(StringResourceManager::Languages(), (List<SystemLanguageId>{SystemLanguageId::English, SystemLanguageId::Korean}));
    templates["scene/S"] = SceneText("NoView");
    // Both paths get the same template, so the test holds whichever of them the popup is loaded
    // from.
    for (const char* path : {"ui/popup/SelectLanguagePopup", "_Prefab/LoginSelectLanguagePopup"})
        templates[path] = R"({"name":"Popup","components":[{"type":"UISelectLanguagePopup"}],
            "children":[{"name":"Title","components":[{"type":"UILabel"},{"type":"UILabelLocalString","key":"title"}]}]})";
    Open("S");
    UISelectLanguagePopup* popup = UISelectLanguagePopup::Show(SystemLanguageId::English, true, nullptr);
    ASSERT_TRUE(popup);
    const UILabel& title = *popup->Object().Find("Title")->Get<UILabel>();
    UILanguageListElem& korean = app.GetWorld().Create("Korean").Add<UILanguageListElem>();
    korean.SetSource(SystemLanguageId::Korean);
    popup->OnSelectedLanguageListElem(korean);
    EXPECT_EQ(title.Text(), "kr");
    popup->Close();
    EXPECT_EQ(title.Text(), "en") << "nothing was chosen";
}

}  // namespace game
