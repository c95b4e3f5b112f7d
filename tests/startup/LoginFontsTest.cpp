/*
 * Builds the replacement fonts with the content tool and checks which face of the FontSet draws a
 * letter as the language changes. Japanese gets a face of its own for kana and Han characters
 * while Latin letters keep theirs, and Korean undoes this.
 */
#include <algorithm>
#include <filesystem>

#include "core/FileUtil.h"
#include "engine/app/Application.h"
#include "engine/object/Asset.h"
#include "engine/render/Renderer.h"
#include "engine/text/UIFont.h"
#include "screens/startup/LoginViewFontUtil.h"
#include "tests/team/AccountFixture.h"
#include "text/StringResourceManager.h"
#include "tools/content/Command.h"

namespace game {
namespace {

// The second is a character that Japanese writes in a shape of its own, so it matters which font
// draws it.
constexpr uint32_t Hiragana = 0x3042, Han = 0x76F4;

/// The built-in fonts, as the content tool makes them.
class LoginFonts : public AccountFixture {
protected:
    LoginFonts() {
        const auto makers = content::Maker::All();
        const auto maker =
            std::find_if(makers.begin(), makers.end(), [](const auto* m) { return std::string(m->name) == "Font_Replacement"; });
        const std::string folder = (home / "Font_Replacement").string();
        std::filesystem::create_directories(folder);
        (*maker)->run("content", folder);
        // Reads the fonts just made instead of the game's assets and counts the loads. It holds
        // this fixture, so the destructor has to take it away.
        AssetLoader<const DynamicFont>::load = [this](const String& path) -> Ptr<const DynamicFont> {
            ++loads;
            return std::make_shared<const DynamicFont>(DynamicFont{path, ReadFile((home / (path + ".otf")).string()).value()});
        };
    }
    ~LoginFonts() override {
        AssetLoader<const DynamicFont>::load = nullptr;
        // The FontSet is shared, and the Japanese face would otherwise stay for later tests.
        FontSet::Instance().SetDynamicFont(FontStyle::Bold, nullptr);
    }
    // Declared before the application, which is built with a reference to it and must be destroyed
    // first.
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
    int loads = 0;
};

TEST_F(LoginFonts, JapaneseBringsItsOwnLettersAndOtherLanguagesTakeThemBack) {
    FontSet& fonts = FontSet::Instance();
    const auto font = std::make_shared<const UIFont>(UIFont{FontStyle::Bold});
    const int latin = fonts.FaceFor(FontStyle::Bold, 'a'), before = fonts.FaceFor(FontStyle::Bold, Hiragana);
    StringResourceManager::SetLanguage(SystemLanguageId::Japanese);
    EXPECT_TRUE(LoginViewFontUtil::ApplyReplacementFont(font, nullptr));
    EXPECT_TRUE(LoginViewFontUtil::ApplyReplacementFont(font, nullptr));
    // Applying the font a second time succeeds without loading it again.
    EXPECT_EQ(loads, 1);
    const int given = fonts.FaceFor(FontStyle::Bold, Hiragana);
    EXPECT_NE(given, before);
    EXPECT_EQ(fonts.FaceFor(FontStyle::Bold, Han), given);
    EXPECT_EQ(fonts.FaceFor(FontStyle::Bold, 'a'), latin);
    std::vector<FontSet::Glyph> shaped;
    fonts.Shape(given, &Hiragana, 1, shaped);
    ASSERT_EQ(shaped.size(), 1u);
    // The face must really have the letter: at size 40 its picture is more than 20 wide, not
    // empty.
    EXPECT_GT(fonts.Draw(given, shaped[0].id, 40, 0, 0).width, 20);

    const uint32_t version = fonts.Version();
    StringResourceManager::SetLanguage(SystemLanguageId::Korean);
    // False means that no replacement is in use. The call still has work to do, as it takes the
    // Japanese face away again.
    EXPECT_FALSE(LoginViewFontUtil::ApplyReplacementFont(font, nullptr));
    EXPECT_EQ(fonts.FaceFor(FontStyle::Bold, Hiragana), before);
    EXPECT_NE(fonts.Version(), version);  // labels look again
    EXPECT_EQ(LoginViewFontUtil::LoadReplacementFont("ko"), nullptr);
}

}  // namespace
}  // namespace game
