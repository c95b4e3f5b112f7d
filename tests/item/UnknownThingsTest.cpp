/*
 * Feeds the item widget with things whose type, rarity, options or owner the rows and the team may
 * not know. Nothing may throw while the labels are asked for, and the count has to come through
 * whatever else is missing.
 */
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/object/World.h"
#include "engine/record/RecordJson.h"
#include "screens/parts/item/UIItemInfo.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

class UnknownThings : public GameFixture {};

/// They come from chats, rankings and accounts that are older than the rows.
TEST_F(UnknownThings, ShowWhatTheyCan) {
    const GameData data = GameData::World();
    Session::Instance().Init(std::make_shared<TeamSchema>());
    templates["scene/Things"] = R"({"roots":[{"name":"Root","layer":8,"components":[{"type":"UIRoot"}]}]})";
    Open("Things");
    // One widget serves for the whole loop, so it also has to cope with going from one odd thing
    // to the next.
    auto& info = app.GetWorld().Create("Thing", app.GetWorld().FindObject("Root")).GetOrAdd<UIItemInfo>();

    const auto op = [](int32_t category, int32_t idx) { return ItemSchemaUtil::MakeOpVal(category, idx, 40000); };
    // Places beyond the row, various categories and, with -1, an option that has all its bits set.
    // The seed is the same in the others, as it is the place and category that matter.
    const List<int32_t> odd = {op(0, 0), op(0, 200), op(1, 3), op(2, 9), op(7, 0), op(5, 1), -1};
    for (const int32_t type : {0, 999999, 21, 5011, 6001, 11001, 8001, 25001, 200001, 60099}) {
        const auto item = std::make_shared<ItemSchema>();
        item->type = type;
        item->count = 3;
        item->level = 99;
        item->rarity = 99;
        item->heroBonus = item->setBonus = 777;
        item->heroes = {555};
        // The team is fresh and was given no heroes, so this wearer can't be found in it.
        item->actorId = "5f00000000000000000000ff";
        item->ops = odd;
        info.SetSource(item);
        // The answers are thrown away: what counts is that no value of the enum makes the widget
        // fail. Type 0 is only shown and not asked for labels.
        for (const auto& value : EnumTypeOf<UIItemInfo::LabelFormatterValueType>()->names)
            if (type != 0) info.LabelFormatterValueProvider(UIItemInfo::LabelFormatterValueType(value.value));
        for (const auto& condition : EnumTypeOf<UIItemInfo::LabelFormatterConditionType>()->names)
            if (type != 0) info.LabelFormatterConditionChecker(UIItemInfo::LabelFormatterConditionType(condition.value));
        if (type != 0) EXPECT_EQ(info.LabelFormatterValueProvider(UIItemInfo::LabelFormatterValueType::Quantity).Text(""), "3") << type;
    }
    Session::End();
}

}  // namespace
}  // namespace game
