/*
 * Checks which result a player's shortage or overflow leads to, and whether it comes at once or
 * only after a popup is answered. The fixture's Show passes a callback that collects results, and
 * Answer closes the newest popup and runs frames until the outcome can be read. Comparing the
 * whole collected vector also proves that the callback ran exactly once. Some tests install static
 * hooks, which have to be emptied again because they refer to a test's local variables.
 */
#include "data/ItemRecords.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/item/BagViewParam.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using enum GameResourceType;
using Data = GameResourceDataUtil;
using Notice = GameResourceNotAppliablePopupUtil;
using Option = Notice::RewardOption;
using Result = Notice::Result;

class NotAppliableNoticeTest : public GameFixture {
protected:
    // Both popup paths get the same template, whose touch outside means No; the test about touches
    // beside the question builds on that value.
    NotAppliableNoticeTest() {
        templates["scene/S"] = SceneText("NoView");
        for (const char* path : {"ui/popup/MessagePopup", "_Prefab/LoginMessagePopup"})
            templates[path] = R"({"name":"MessagePopup","components":[{"type":"UIMessagePopup","outsideTouchResult":"No"}]})";
        Open("S");
    }
    // The hook is static and would otherwise outlive the locals it captured, and the immediate
    // answer for energy needs it unset.
    ~NotAppliableNoticeTest() override { Notice::showLocations = nullptr; }

    // Earlier answers are dropped first, so a test sees only what this call produced.
    void Show(const GameResources& list, Option option = Option::Ok) {
        results.clear();
        Notice::Show(list, option, [this](Result result) { results.push_back(result); });
    }
    void Answer(UIPopupResult result) {
        // A failed assertion here leaves only Answer, not the calling test, whose own check of the
        // results then fails too.
        ASSERT_TRUE(UIPopupBase::GetLastPopup());
        UIPopupBase::GetLastPopup()->CloseWithResult(result);
        Frames(10);
    }

    // Declared before the resources below, because members are initialised in this order and the
    // row for 25001 should exist when they are made.
    const GameData data{{"ItemBalanceData", R"({"itemDataMap": {"25001": {"kindType":20}}})"}};
    std::vector<Result> results;
    const Ptr<GameResourceData> gold = Data::MakePointCost(Gold, 1), energy = Data::MakePointCost(Energy, 1),
                                honor = Data::MakePointReward(Honor, 1), thing = Data::MakeMaterialReward(25001, 1),
                                hero = Data::MakeActorReward(1, 1);
};

}  // namespace

TEST_F(NotAppliableNoticeTest, WhatIsToldAtOnceIsAnsweredAtOnce) {
    // The order in the list doesn't decide. Gold comes last in the second case, yet the missing
    // cost outranks both overflows, and a point overflow outranks the full bag that alone would
    // open a question.
    struct {
        GameResources list;
        Result result;
    } cases[] = {
        {{}, Result::Ok},
        {{honor, thing, gold}, Result::OverCost},
        {{thing, honor}, Result::OverflowPoint},
        {{hero}, Result::Failed},
        {{energy}, Result::OverCost},  // nobody shows where to get it
    };
    for (const auto& c : cases) {
        Show(c.list);
        EXPECT_EQ(results, std::vector{c.result});
        EXPECT_FALSE(UIPopupBase::GetLastPopup());
    }
}

TEST_F(NotAppliableNoticeTest, MissingEnergyIsAnsweredOnceHoweverItsPopupEnds) {
    Func<void()> move;
    UIPopupCallback close;
    Notice::showLocations = [&](const String&, bool, GameResourceType, Func<void()> moved, UIPopupCallback closed) {
        move = moved;
        close = closed;
    };
    Show({energy});
    EXPECT_TRUE(results.empty());
    close(UIPopupResult::Close);
    EXPECT_EQ(results, std::vector{Result::OverCost});

    // Moving away also closes the popup, so both callbacks run; the close must not add a plain
    // OverCost after the first answer.
    Show({energy});
    move();
    close(UIPopupResult::Close);
    EXPECT_EQ(results, std::vector{Result::OverCostAndMoveView});
}

TEST_F(NotAppliableNoticeTest, AFullBagIsAnsweredByThePlayer) {
    // Yes means moving to the bag except under Ok, where there is only something to acknowledge.
    // With CanBattle, No keeps the overflow as the answer, while Close gives up with Failed.
    struct {
        Option option;
        UIPopupResult answer;
        Result result;
    } cases[] = {
        {Option::Ok, UIPopupResult::Yes, Result::OverflowInventory},
        {Option::OnlyMoveView, UIPopupResult::Yes, Result::OverflowInventoryAndMoveView},
        {Option::CanBattle, UIPopupResult::Yes, Result::OverflowInventoryAndMoveView},
        {Option::CanBattle, UIPopupResult::No, Result::OverflowInventory},
        {Option::CanBattle, UIPopupResult::Close, Result::Failed},
    };
    for (const auto& c : cases) {
        Show({thing}, c.option);
        EXPECT_TRUE(results.empty());
        Answer(c.answer);
        EXPECT_EQ(results, std::vector{c.result}) << int(c.option) << " " << int(c.answer);
    }
}

TEST_F(NotAppliableNoticeTest, ATouchBesideTheQuestionDoesntBeginTheBattle) {
    for (const Option option : {Option::OnlyMoveView, Option::CanBattle}) {
        Show({thing}, option);
        ASSERT_TRUE(UIPopupBase::GetLastPopup());
        // The template says No, which under CanBattle would give OverflowInventory. Expecting
        // Failed therefore requires Show to have replaced the popup's outside touch result.
        Answer(UIPopupBase::GetLastPopup()->outsideTouchResult);
        EXPECT_EQ(results, std::vector{Result::Failed});
    }
}

TEST_F(NotAppliableNoticeTest, AnOpenBagTurnsToWhatIsInTheWay) {
    // The bag has to be open already, so that Yes switches its tab through changeMode.
    ViewLoader::Instance().PushStackForce(ViewType::BagView, std::make_shared<BagViewParam>());
    String tab;
    *BagViewParam::changeMode = [&tab](const String& mode) { tab = mode; };
    // In mixed lists the first item doesn't settle the tab: 6001 beside 25001 and 10 turns Equip
    // into Rune, and 60005 beside 30000 turns Consumable into Material. The tab variable isn't
    // reset between cases, so neighbouring cases must expect different tabs for a missing switch
    // to be noticed.
    struct {
        List<int32_t> items;
        const char* tab;
    } cases[] = {{{25001, 10, 6001}, "Rune"},  {{25001, 10}, "Equip"}, {{8011}, "ElStone"}, {{22001}, "Pet"},
                 {{30000, 60005}, "Material"}, {{30000}, "Consumable"}};
    for (const auto& c : cases) {
        GameResources list = Empty;
        for (const int32_t type : c.items) {
            const auto item = std::make_shared<ItemSchema>();
            item->type = type;
            list.push_back(Data::MakeItemReward(item));
        }
        Show(list, Option::OnlyMoveView);
        Answer(UIPopupResult::Yes);
        EXPECT_EQ(tab, c.tab);
    }
    *BagViewParam::changeMode = nullptr;
}

}  // namespace game
