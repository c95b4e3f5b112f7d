/*
 * Makes the screen templates in memory from the content folder, lays the handwritten ones over
 * them and checks the result in two ways. One test parses and reads the templates as data; the
 * other shows real message popups and answers them by touch. The fixture's constructor fills the
 * set before a test body starts, so the screens can be loaded by path.
 */
#include "engine/render/Renderer.h"
#include "tests/content/ContentFixture.h"
#include "tests/ui/GameFixture.h"
#include "tools/content/layout/Builder.h"
#include "tools/content/made/BattleTemplates.h"
#include "tools/content/made/DuelTemplates.h"
#include "tools/content/play/PlayTemplates.h"
#include "ui/UIMessagePopup.h"

namespace game {
namespace {

class MadeTemplates : public GameFixture {
protected:
    MadeTemplates() {
        // Being static, the set is made once per process; a later fixture object just copies its
        // entries.
        static const content::MadeTemplates made = [] {
            content::MadeTemplates all;
            content::MakeScenes("content", all);
            content::MakeBattleTemplates("content", all);
            content::MakePlayTemplates("content", all);
            content::MakeDuelTemplates("content", all);
            // Comes last, so a compiled layout replaces an entry stored above under the same path.
            for (const auto& [path, json] : content::CompileLayouts("content").templates) all[path] = json;
            return all;
        }();
        for (const auto& [path, json] : made) templates.Add(path, json);
        namespace fs = std::filesystem;
        const fs::path byHand = "content/template";
        for (const auto& entry : fs::recursive_directory_iterator(byHand))
            if (entry.is_regular_file())
                templates[fs::relative(entry.path(), byHand).replace_extension().string()] = ReadFile(entry.path().string()).value_or("");
    }

    /// Touches the middle of an object as a finger would.
    void Tap(GameObject& object) {
        const UIWidget& widget = *object.widget;
        Vec3 corners[4];
        widget.WorldCorners(corners);
        InputEvent event;
        event.finger = 1;
        // Corners 0 and 2 lie across from each other, so halfway between them is the middle.
        event.position = app.Ui().CameraOf(object.Layer())->FromWorld(Lerp(corners[0], corners[2], 0.5f));
        // Press and release share one position, and a frame runs after each of them.
        for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            event.kind = kind;
            app.Handle(event);
            Frames(1);
        }
    }
};

}  // namespace

TEST_F(MadeTemplates, EveryScreenOfTheGameHasOneWithoutFaults) {
    for (const auto& [path, text] : templates) {
        String error;
        const Ptr<const Json> json = Json::Parse(text.View(), &error);
        ASSERT_TRUE(json) << path << ": " << error;
        // A template may refer to others, which the callback loads by path.
        const auto read = Template::Read(json, path, [](const String& other) { return LoadAsset<const Template>(other); });
        for (const JsonProblem& problem : read->Problems()) ADD_FAILURE() << path << ": " << problem.where << ": " << problem.what;
    }
}

TEST_F(MadeTemplates, MessagesAreAnsweredByTouch) {
    Open("Void");
    // Without a text for "no" the popup has a single button; with one, the pair under "Two" is
    // used.
    struct {
        const char *no, *button;
        UIPopupResult result;
    } const cases[] = {{nullptr, "Sheet/Buttons/Yes", UIPopupResult::Yes},
                       {UIMessagePopup::OwnNo, "Sheet/Buttons/Two/Yes", UIPopupResult::Yes},
                       {"Never", "Sheet/Buttons/Two/No", UIPopupResult::No}};
    for (const auto& c : cases) {
        UIPopupResult result = UIPopupResult::None;
        UIMessagePopup* popup = UIMessagePopup::Show("Title", "Message", nullptr, c.no, [&](UIPopupResult r) { result = r; });
        ASSERT_TRUE(popup);
        Frames(10);
        Tap(*popup->Object().Find(c.button));
        Frames(10);
        EXPECT_EQ(result, c.result) << c.button;
    }
}

}  // namespace game
