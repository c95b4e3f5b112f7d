#include "engine/object/Made.h"
#include "engine/object/Members.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "tests/content/ContentFixture.h"
#include "tests/ui/GameFixture.h"
#include "tools/content/layout/Builder.h"
#include "tools/content/made/BattleTemplates.h"
#include "tools/content/made/DuelTemplates.h"
#include "tools/content/made/ScreenMaker.h"
#include "tools/content/play/PlayTemplates.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIMessagePopup.h"
#include "ui/UISpawnPool.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {
namespace {

struct Lamp {
    String name;
    int32_t oil = 0;
};

class UILampInfo : public UIInfo<Lamp> {
    COMPONENT(UILampInfo, UIInfo<Lamp>)
public:
    void OnRefresh() override {
        labelName->SetText(Source()->name);
        labelOil->SetText(std::to_string(Source()->oil));
    }
    Ref<UILabel> labelName, labelOil;
};
MEMBERS(UILampInfo, labelName, labelOil)

class UILampList : public UIList<UILampInfo, Lamp> {
    COMPONENT(UILampList, UIList<UILampInfo, Lamp>)
};
MEMBERS(UILampList)

/// One member of each kind that screens are made of.
class LampView : public ViewBase {
    COMPONENT(LampView, ViewBase)
public:
    void OnLightAll() { ++lit; }
    void OnSelectLamp(UILampInfo& lamp) { chosen = lamp.Source()->name; }
    void OnChangeStreet(const String& key) { street = key; }

    Ref<UILampList> listLamp;
    Ref<UILampInfo> infoKeeper;
    Ref<UITabString> tabStreet;
    Ref<UILabel> labelRemainTime, labelSecret;
    Ref<GameObject> rootEffect;
    List<Ref<UILabel>> labelsHour;
    Ref<UILabel> labelTide, labelOpen, labelClosed;
    UISwitcherByBool switcherCanLightAll, switcherIsNight;
    UISwitcherByString switcherByDoor;
    int lit = 0;
    String chosen, street;
};
MEMBERS(LampView, listLamp, infoKeeper, tabStreet, labelRemainTime, labelSecret, rootEffect, labelsHour, labelTide, labelOpen, labelClosed,
        switcherCanLightAll, switcherIsNight, switcherByDoor)
METHODS(LampView, OnLightAll, OnSelectLamp, OnChangeStreet)
MADE(LampView, R"({"title": "Lamps", "listLamp": {"count": 5, "selectOnRenew": true}, "tabStreet": {"keys": ["Mill", "Harbour"]},
                   "labelSecret": {"hidden": true}, "labelsHour": {"count": 2}, "labelTide": {"page": "Harbour"},
                   "switcherByDoor": {"shows": {"Open": ["labelOpen"], "Closed": ["labelClosed"]}}})")

class MadeTemplates : public GameFixture {
protected:
    MadeTemplates() {
        static const content::MadeTemplates made = [] {
            content::MadeTemplates all;
            const content::Brush brush(Theme::Load("content/look/theme.json"));
            content::MakeScenes("content", all);
            content::MakeBattleTemplates("content", all);
            content::MakePlayTemplates("content", all);
            content::MakeDuelTemplates("content", all);
            for (const auto& [path, json] : content::CompileLayouts(brush, "content").templates) all[path] = json;
            content::ScreenMaker(brush, all).MakeAll();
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
        event.position = app.Ui().CameraOf(object.Layer())->FromWorld(Lerp(corners[0], corners[2], 0.5f));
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
        const auto read = Template::Read(json, path, [](const String& other) { return LoadAsset<const Template>(other); });
        for (const JsonProblem& problem : read->Problems()) ADD_FAILURE() << path << ": " << problem.where << ": " << problem.what;
    }
}

TEST_F(MadeTemplates, MembersAreThereAndTouchesReachTheirMethods) {
    templates.Add("scene/Lamps", SceneText("NoView"));
    Open("Lamps");
    GameObject& root = *app.GetWorld().FindObject("Root");
    root.Add<UISpawnPool>();
    LampView& view = *LoadAsset<const Template>("ui/prefab/LampView")->Instantiate(app.GetWorld(), &root).Get<LampView>();
    Frames(2);
    ASSERT_TRUE(view.listLamp && view.infoKeeper && view.tabStreet && view.labelRemainTime && view.labelSecret && view.rootEffect);
    ASSERT_EQ(view.labelsHour.size(), 2u);
    EXPECT_TRUE(view.labelsHour[0] && view.labelsHour[1]);
    EXPECT_EQ(view.street, "Mill");
    EXPECT_FALSE(view.labelSecret->IsActive());

    view.infoKeeper->SetSource(std::make_shared<Lamp>(Lamp{"Tallo", 3}));
    EXPECT_EQ(view.infoKeeper->labelName->Text(), "Tallo");

    view.listLamp->SetSourceList({std::make_shared<Lamp>(Lamp{"First", 1}), std::make_shared<Lamp>(Lamp{"Second", 2})}).Renew();
    Frames(2);
    EXPECT_EQ(view.chosen, "First");
    Tap(view.listLamp->ContElems()[1]->Object());
    EXPECT_EQ(view.chosen, "Second");
    EXPECT_EQ(view.listLamp->ContElems()[1]->labelOil->Text(), "2");

    GameObject* button = root.FindDeep("OnLightAll");
    ASSERT_TRUE(button);
    Tap(*button);
    EXPECT_EQ(view.lit, 1);
    EXPECT_FALSE(view.labelTide->Object().IsActive());  // stands on the other page
    Tap(*root.FindDeep("Harbour"));
    EXPECT_EQ(view.street, "Harbour");
    EXPECT_TRUE(view.labelTide->Object().IsActive());

    view.switcherByDoor.Switch("Closed");
    EXPECT_FALSE(view.labelOpen->Object().IsActive());
    EXPECT_TRUE(view.labelClosed->Object().IsActive());
    view.switcherCanLightAll.Switch(false);
    EXPECT_TRUE(button->Find("Locked")->IsActive());
    view.switcherCanLightAll.Switch(true);
    EXPECT_FALSE(button->Find("Locked")->IsActive());
}

TEST_F(MadeTemplates, MessagesAreAnsweredByTouch) {
    Open("Void");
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
