/*
 * Makes models from the content folder and checks them as finished data. The first test goes
 * through the names the maker knows: it writes and reads back the model, then poses its costumes
 * and measures how low they reach. The other two use "tallo" as a sample for states, events and
 * exits, and for the differences between costumes.
 */
#include <gtest/gtest.h>

#include "engine/model/Pose.h"
#include "tools/content/model/MakeModels.h"

using namespace engine;
using namespace content;

TEST(Models, EverybodyCanBeMadeAndStandsOnTheGround) {
    const ModelMaker maker("content");
    for (const std::string& name : maker.Names()) {
        const Model model = maker.Make(name);
        String error;
        ASSERT_TRUE(Model::Read(model.Write(), &error)) << name << ": " << error;
        // A model without bones cannot be posed, so only its writing and reading is tested.
        if (model.bones.empty()) continue;
        EXPECT_GE(model.FindBone("Bone001 Spine"), 0) << name;

        const StatePlayer player(&model);
        std::vector<BonePlace> places(model.bones.size());
        for (const Costume& costume : model.costumes) {
            PlaceBones(player, costume, places);
            // Starts well above the ground, so a costume with no vertices to measure fails instead
            // of passing.
            float lowest = 9;
            for (const uint16_t part : costume.parts) {
                if (model.parts[part].name == "weapon") continue;  // a staff may reach below
                for (const ModelVertex& v : model.parts[part].vertices) {
                    const BonePlace& bone = places[v.bone];
                    // A vertex is stored relative to its bone: it is scaled, then turned, then
                    // moved to where the bone is.
                    lowest = std::min(lowest, (bone.at + Rotate(bone.turn, v.position * bone.scale)).y);
                }
            }
            if (name != "foldwing" && name != "pennon") EXPECT_NEAR(lowest, 0, 0.06f) << name << " in costume " << costume.number;
        }
    }
}

TEST(Models, StatesFollowTheTables) {
    const ModelMaker maker("content");
    const Model tallo = maker.Make("tallo");
    // Making the same model twice has to give the same output.
    EXPECT_EQ(tallo.Write(), maker.Make("tallo").Write());
    EXPECT_EQ(tallo.states[0].name, "stay1");

    // FindState gives an index into states; the state has to exist for the cast to be valid.
    const ModelState& attack = tallo.states[size_t(tallo.FindState("attack1"))];
    EXPECT_FLOAT_EQ(attack.length, 0.952f);  // 0.8 s at the tempo of a heavy body, 0.84
    EXPECT_FLOAT_EQ(attack.hit, 0.345f);
    ASSERT_FALSE(attack.events.empty());
    const auto hit = std::find_if(attack.events.begin(), attack.events.end(), [](const ModelEvent& e) { return e.function == "hit"; });
    ASSERT_NE(hit, attack.events.end());
    EXPECT_TRUE(hit->text.starts_with("attack1.hit@{"));

    // Who was knocked down stands up before going back to idle.
    const ModelState& down = tallo.states[size_t(tallo.FindState("down1"))];
    ASSERT_EQ(down.exits.size(), 1u);
    EXPECT_EQ(down.exits[0].parameter, "isDown");
    // An exit names its target by index, not by name.
    EXPECT_EQ(tallo.states[size_t(down.exits[0].to)].name, "standup1");
}

TEST(Models, ACostumeChangesColoursAndPieces) {
    const ModelMaker maker("content");
    const Model tallo = maker.Make("tallo");  // "Back Door": other colours and an acorn for a hat
    const Costume &plain = tallo.CostumeOf(0), &other = tallo.CostumeOf(2);
    EXPECT_EQ(other.number, 2);
    EXPECT_NE(plain.parts, other.parts);
    // The palette is compared in packed form, so the plain RGB numbers are converted first.
    const auto colorOf = [](uint32_t rgb) { return Color::Rgb(rgb).Packed(); };
    const auto has = [](const Costume& costume, uint32_t color) {
        return std::any_of(costume.palette.begin(), costume.palette.end(), [&](const auto& surface) { return surface.color == color; });
    };
    EXPECT_TRUE(has(plain, colorOf(0xa5694a)));
    EXPECT_TRUE(has(other, colorOf(0x4a9a8c)));
    EXPECT_FALSE(has(plain, colorOf(0x4a9a8c)));
    EXPECT_TRUE(has(tallo.CostumeOf(1), colorOf(0xf0bc48)));  // gilded
    // A number that no costume has falls back to costume 0.
    EXPECT_EQ(tallo.CostumeOf(77).number, 0);
}
