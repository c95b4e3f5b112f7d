/*
 * Checks the lookup tables behind colours, icons, sounds, cameras and effects: which row answers,
 * what happens when none does, and when something is loaded. Tables with a shared instance are
 * reached through TableFiles::load, which the fixture points at texts held in memory; the other
 * tests build a table directly with FromJson. Asset loading and sound output are hooks too, so a
 * test can record what was asked for. These hooks and the instances are global, so the fixture
 * clears them around each test. A text has to be added before its table is first read.
 */
#include <gtest/gtest.h>

#include "data/CommonRecords.h"
#include "data/tables/BattleTables.h"
#include "data/tables/ChessAnimatorDataTable.h"
#include "data/tables/ColorTable.h"
#include "data/tables/IconTables.h"
#include "data/tables/LookTables.h"
#include "data/tables/SceneTables.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Asset.h"
#include "engine/text/TextSpacing.h"
#include "engine/ui/UISprite.h"

namespace game {
namespace {

/// Tables as a test writes them down.
class Tables : public testing::Test {
protected:
    Tables() {
        // Counts every request, including those for missing files, so that a test can tell a
        // remembered miss from a second look.
        TableFiles::load = [this](const String& name) -> Ptr<const Json> {
            ++asked;
            const char* const* text = files.Find(name);
            return text ? Json::Parse(*text) : nullptr;
        };
        // Drops instances that earlier tests may have filled, so the next access asks the loader
        // above.
        ForgetAll();
    }
    ~Tables() override {
        // This hook captures the fixture and the ones below capture locals of the test body, which
        // are gone by now; left in place, they would be called with dangling references.
        TableFiles::load = nullptr;
        ForgetAll();
        AssetLoader<TextureAsset>::load = nullptr;
        AssetLoader<AudioClip>::load = nullptr;
        SoundOutput::play = nullptr;
        SoundOutput::stop = nullptr;
        SoundOutput::frame = nullptr;
    }
    static void ForgetAll() {
        ColorTable::Forget();
        ItemIconTable::Forget();
        PortraitTable::Forget();
        SkillIconTable::Forget();
        UISoundTable::Forget();
        MusicTable::Forget();
        ActorCameraConfigTable::Forget();
    }
    // Holds pointers, not copies, so a text must outlive the test; string literals do.
    Dict<String, const char*> files;
    int asked = 0;
};

}  // namespace

TEST_F(Tables, AMissingTableIsEmptyAndLookedForAgainWhenContentChanges) {
    const LogCapture log;
    EXPECT_EQ(ColorTable::GetColorHexRGB(ColorType::ItemLevel), "FFFFFF");
    ColorTable::GetColor(ColorType::ItemLevel);
    // Two reads, one request: the miss is remembered until TableFiles::Changed lets the table be
    // looked for again.
    EXPECT_EQ(asked, 1);
    EXPECT_FALSE(ColorTable::HasInstance());
    files.Add("ColorTable", R"({"datas":[{"type":"ItemLevel","color":[0.5,0,1]},{"type":"ItemLevel","color":"ffffff"}]})");
    TableFiles::Changed();
    // Of two rows for one type the first counts, and 0.5 * 255 = 127.5 is cut to 7F.
    EXPECT_EQ(ColorTable::MakeColorString("12", ColorType::ItemLevel), "[c][7F00FF]12[-][/c]");
    EXPECT_TRUE(ColorTable::HasInstance());
}

TEST_F(Tables, IconsFallBackToTheDefault) {
    files.Add(
        "ItemIconTable",
        R"({"defaultSpriteName":"parcel","datas":[{"type":1,"subType":3,"spriteName":"sword"},{"type":2},{"type":2,"spriteName":"late"}]})");
    const ItemIconTable& icons = ItemIconTable::Instance();
    // Without a subtype the row for subtype 3 is still found; a subtype that has no row gets the
    // default, not the nearest one.
    EXPECT_EQ(icons.GetSpriteName(1), "sword");
    EXPECT_EQ(icons.GetSpriteName(1, 3), "sword");
    EXPECT_EQ(icons.GetSpriteName(1, 4), "parcel");
    EXPECT_EQ(icons.GetSpriteName(2), "parcel");  // its first row counts, name or none
}

TEST_F(Tables, PicturesOfCostumesAndSteps) {
    files.Add("PortraitTable", R"({"datas":[{"type":7,"texturePath":"p/mira.png"}]})");
    files.Add("SkillIconTable", R"({"datas":[{"type":5,"texturePath":"s/5.png"}]})");
    String loaded;
    AssetLoader<TextureAsset>::load = [&](const String& path) -> Ptr<TextureAsset> {
        loaded += path + " ";
        // Costume 3 has no picture of its own, so the portrait falls back to the path without a
        // suffix. The list in loaded shows that the costume is tried first.
        if (path == "p/mira_3.png") return nullptr;
        const auto texture = std::make_shared<TextureAsset>();
        texture->path = path;
        return texture;
    };
    PortraitTable& portraits = PortraitTable::Instance();
    EXPECT_EQ(portraits.GetTexture(7, 2)->path, "p/mira_2.png");
    // Loading a costume does not count as loading the plain portrait, which is what IsLoaded asks
    // about.
    EXPECT_FALSE(portraits.IsLoaded(7));
    EXPECT_EQ(portraits.GetTexture(7, 3)->path, "p/mira.png");
    EXPECT_TRUE(portraits.IsLoaded(7));
    EXPECT_EQ(portraits.GetTexture(8, 0), nullptr);
    EXPECT_EQ(loaded, "p/mira_2.png p/mira_3.png p/mira.png ");
    portraits.UnloadAll();
    EXPECT_FALSE(portraits.IsLoaded(7));
    // The suffix is ready + 2, up to the 3 steps given: 0 reads _2 and 1 reads _3. Step 2 would
    // need _4 and takes the plain icon, as -1 does.
    struct {
        int32_t ready;
        const char* path;
    } steps[] = {{-1, "s/5.png"}, {0, "s/5_2.png"}, {1, "s/5_3.png"}, {2, "s/5.png"}};
    for (const auto& c : steps) EXPECT_EQ(SkillIconTable::Instance().GetTexture(5, c.ready, 3)->path, c.path);
}

TEST_F(Tables, ASoundOfTheInterfaceHasTakesThatTakeTurnsAndAreOneInAFrame) {
    files.Add("UISoundTable", R"({"datas":[{"type":"GoldInc","audioClipPath":"a"},{"type":"Gold","audioClipPath":"x"},
        {"type":"GoldInc","audioClipPath":"b"},{"type":"GoldInc","audioClipPath":"c"}]})");
    AssetLoader<AudioClip>::load = [](const String& path) { return AudioClip::FromSamples(path, {0, 0}); };
    String played, stopped;
    uint64_t frame = 1;
    SoundOutput::play = [&](const Ptr<AudioClip>& clip, bool, bool) { played += clip->Name(); };
    SoundOutput::stop = [&](const Ptr<AudioClip>& clip) { stopped += clip->Name(); };
    SoundOutput::frame = [&] { return frame; };
    // The hook reads this same variable, so raising it starts a new frame. The second call within
    // a frame is dropped and does not use up a take: five frames play a, b, c, a, b.
    for (; frame <= 5; ++frame)
        for (int i = 0; i < 2; ++i) UISoundTable::PlaySound(UISoundType::GoldInc);
    EXPECT_EQ(played, "abcab");
    // The next turn would be c, but a loop begins with the first take. Stopping goes through all
    // three, whichever was played.
    UISoundTable::PlaySound(UISoundType::GoldInc, true);
    EXPECT_EQ(played, "abcaba") << "a loop is ended by its first take";
    UISoundTable::StopSound(UISoundType::GoldInc);
    EXPECT_EQ(stopped, "abc");
}

TEST_F(Tables, InterfaceSoundsBeginOnceAFrameAndMusicGoesOn) {
    files.Add("UISoundTable",
              R"({"datas":[{"type":"ClickMain","audioClipPath":"ui_click"},{"type":"ClickBack","audioClipPath":"ui_click"}]})");
    files.Add(
        "MusicTable",
        R"({"datas":[{"categoryType":"CampView","audioClipPaths":["m/a.ogg","m/b.ogg","m/c.ogg"],"audioClipVolumes":[0.5],"loopType":"LoopSequentially"}]})");
    AssetLoader<AudioClip>::load = [](const String& path) {
        // Turns "m/a.ogg" into "a". Without a slash rfind gives npos, and adding 1 wraps to 0, so
        // "ui_click" stays whole.
        const String file = path.substr(path.rfind('/') + 1);
        return AudioClip::FromSamples(file.substr(0, file.find('.')), {0, 0});
    };
    int played = 0;
    uint64_t frame = 1;
    SoundOutput::play = [&](const Ptr<AudioClip>&, bool, bool) { ++played; };
    SoundOutput::frame = [&] { return frame; };
    // The limit of one start a frame belongs to the clip, not to the sound type: both clicks share
    // a file, so the second is silent. Gold has no row here and plays nothing.
    UISoundTable::PlaySound(UISoundType::ClickMain);
    UISoundTable::PlaySound(UISoundType::ClickBack);  // the same clip
    UISoundTable::PlaySound(UISoundType::Gold);
    EXPECT_EQ(played, 1);
    frame = 2;
    UISoundTable::PlaySound(UISoundType::ClickMain);
    EXPECT_EQ(played, 2);

    MusicTable& music = MusicTable::Instance();
    String order;
    Ptr<AudioClip> clip;
    // Choose is told the previous clip and returns the one after it: none gives a, and after c it
    // begins again with a.
    for (int i = 0; i < 4; ++i) order += (clip = music.Choose(SoundCategoryType::CampView, -1, clip))->Name();
    EXPECT_EQ(order, "abca");
    EXPECT_EQ(music.VolumeOf(SoundCategoryType::CampView, -1, clip), 0.5f);
    EXPECT_EQ(music.Choose(SoundCategoryType::Raid, -1, clip), nullptr);
    // The clip is still held here, so the table must keep the same object under its path.
    music.UnloadUnusedSounds();
    EXPECT_EQ(music.clips.Get("m/a.ogg"), clip) << "what still plays is stopped by its clip";
}

TEST_F(Tables, CameraContextsInheritFromTheirParents) {
    files.Add("ActorCameraConfigTable", R"({"contextConfigs":[
        {"name":"base","actorDatas":[{"raceType":0,"actorAngle":30,"cameraDist":10},{"raceType":7,"cameraDist":4}]},
        {"name":"near","parentName":"base","inheritanceType":"Offset","actorDatas":[{"raceType":0,"cameraDist":1.5},{"raceType":7,"cameraDist":99}]},
        {"name":"same","parentName":"base","actorDatas":[{"raceType":7}]},
        {"name":"round","parentName":"round"}]})");
    // Race 0 is the row for races without their own and fills in values a row leaves out: race 7
    // takes its angle of 30 from there. With Offset the child's race 0 is added to the parent's
    // result, so race 7 gets 4 + 1.5 and its own 99 is not used. A context that is its own parent
    // must end with 0, as an unknown one does.
    struct {
        const char* context;
        int32_t race;
        float angle, distance;
    } cases[] = {{"base", 7, 30, 4}, {"base", 8, 30, 10}, {"near", 8, 30, 11.5f}, {"near", 7, 30, 5.5f},
                 {"same", 7, 30, 4}, {"round", 7, 0, 0},  {"?", 7, 0, 0}};
    for (const auto& c : cases) {
        EXPECT_EQ(ActorCameraConfigTable::GetActorAngle(c.context, c.race), c.angle) << c.context;
        EXPECT_EQ(ActorCameraConfigTable::GetCameraDist(c.context, c.race), c.distance) << c.context;
    }
    const auto zoom = ActorCameraConfigTable::GetCamZoomPosition("near", "base", 8, {1, 0, 0}, {0, 0, 1}, 2, 0);
    // Race 8 in "near" is 10 + 1.5 away, so the camera stands that far back along z.
    EXPECT_FLOAT_EQ(zoom.cameraPosition.z, -11.5f);
}

TEST(LookTables, TheFirstRowThatIsPartOfTheLanguageSetsItsSpacing) {
    const auto table = FromJson<FontConfigTable>(R"({"configs":[{"languageCode":"ZH","spacingXOffset":2,"spacingYOffset":1},
        {"languageCode":"zh-tw","spacingXOffset":9},{"languageCode":"ru","spacingXOffset":-1}]})");
    // "zh-tw" contains "zh" whatever the case, so the first row wins over the later exact one. A
    // language without a row sets both offsets to 0 and so clears what the previous one left in
    // these globals.
    const struct {
        const char* code;
        float x, y;
    } cases[] = {{"zh-tw", 2, 1}, {"RU", -1, 0}, {"en", 0, 0}};
    for (const auto& c : cases) {
        table->ApplyFontConfig(c.code);
        EXPECT_EQ(TextSpacing::xOffset, c.x) << c.code;
        EXPECT_EQ(TextSpacing::yOffset, c.y) << c.code;
    }
}

TEST(SceneTables, CutscenesAndPauses) {
    const auto table = FromJson<CutsceneCollectionDataTable>(
        R"({"datas":[{"stateType":"Stable","chapter":2,"order":1},{"stateType":"Stable","chapter":1,"order":3},
        {"stateType":"Dev","chapter":1,"order":1},{"stateType":"Stable","chapter":1,"order":2,"unlockType":"QuestClear","pointUid":5},{"stateType":"Stable","chapter":1,"order":2}]})");
    std::string orders;
    // Rows that are not Stable are left out, the rest is sorted by chapter and then by order, and
    // the two rows for 1, 2 give one pair.
    for (const Tuple2& pair : table->GetAllStableCutsceneOrders()) orders += std::to_string(pair.x) + std::to_string(pair.y) + " ";
    EXPECT_EQ(orders, "12 13 21 ");
    EXPECT_EQ(table->GetCutsceneUnlockPointUid(1, 2), -1);
    const auto delay = FromJson<CutsceneSpeechDelayConfig>(R"({"minChars":10,"maxChars":50,"minDelay":1,"maxDelay":5})");
    const String ellipsis = "\u2026";
    // Between 10 and 50 characters the delay grows evenly from 1 to 5: 25 give 1 + 15 / 40 * 4 =
    // 2.5, with line breaks not counted. An ellipsis counts as three, so 18 + 6 = 24 give 2.4.
    // Longer texts stay at 5.
    struct {
        String text;
        float seconds;
    } texts[] = {{std::string(10, 'a'), 1},
                 {std::string(25, 'a') + "\r\n\n", 2.5f},
                 {std::string(18, 'a') + ellipsis + ellipsis, 2.4f},
                 {std::string(60, 'a'), 5}};
    for (const auto& c : texts) EXPECT_FLOAT_EQ(delay->CalcWaitDelay(c.text), c.seconds) << c.text;
}

TEST(BattleTables, EffectsFollowFromTheBlow) {
    const auto table = FromJson<BattleEffectTable>(R"({"meleeHit":{"prefabPath":"m"},"rangeHit":{"prefabPath":"r"},
        "meleeStackHit":{"prefabPath":"ms"},"rangeStackHit":{"prefabPath":"rs"},"stackEffects":[{"type":2,"endEffect":{"prefabPath":"e"}}],
        "defaultStackEffect":{"endEffect":{"prefabPath":"any"}},"warningMarks":[{"eftType":"Yellow","line":{"prefabPath":"w"}}]})");
    // Both numbers are sets of bits. In hit, 2 is melee and 4 is range, and melee wins when both
    // are set; 64 in damage picks the stack variant. A hit with neither bit has no effect.
    const struct {
        int32_t hit, damage;
        const char* effect;
    } cases[] = {{2, 0, "m"}, {2 | 4, 64, "ms"}, {4, 1, "r"}, {4, 64 | 1, "rs"}, {8, 64, nullptr}};
    for (const auto& c : cases) {
        const BattleEffectSpawner* spawner = table->GetHitEffectSpawner(c.hit, c.damage);
        // Compares only whether there is an effect, and stops the test on a mismatch before a null
        // spawner could be read.
        ASSERT_EQ(spawner != nullptr, c.effect != nullptr) << c.hit;
        if (spawner) EXPECT_EQ(spawner->prefabPath, c.effect) << c.hit;
    }
    EXPECT_EQ(table->GetStackEffect(ActorStackType(2)).endEffect.prefabPath, "e");
    EXPECT_EQ(table->GetStackEffect(ActorStackType(3)).endEffect.prefabPath, "any");
    EXPECT_EQ(table->GetSpawnersToPreload().size(), 5u);
}

TEST_F(Tables, TextSkinsAreFoundByTheirNamesInLowerCase) {
    files.Add("DamageTextSkinTable", R"({"datas":[{"type":"Miss","prefabName":"Word","skin":{"fontSize":7}},{"show":true,"type":"miss"},
        {"show":true,"type":"heal_friend"}]})");
    // The fixture does not forget this table, so the test does it itself, here and at the end.
    DamageTextSkinTable::Forget();
    // "Miss" and "miss" become one key and the first row keeps it, so the show of the second has
    // no say. The name asked for is not lowered, which is why "Miss" finds nothing below.
    EXPECT_FALSE(DamageTextSkinTable::ShouldShowSkin("miss"));
    EXPECT_EQ(DamageTextSkinTable::GetSkin("miss")->fontSize, 7);
    EXPECT_EQ(DamageTextSkinTable::GetPath("miss"), "Ui/Prefab/DamageText/damagetext_word");
    EXPECT_TRUE(DamageTextSkinTable::ShouldShowSkin("heal_friend"));
    for (const char* unknown : {"", "Miss", "chain"}) EXPECT_FALSE(DamageTextSkinTable::GetSkin(unknown)) << unknown;
    DamageTextSkinTable::Forget();
}

TEST(BattleTables, IndicatorsFollowTheirTargetThroughPresetsAndVariables) {
    const auto table = FromJson<SkillControlDataTable>(R"({"skillControlDatas":[
        {"modelName":"a","animState":"skill1","indicators":[{"indicatorType":"Preset","presetKey":"ring"},{"indicatorType":"Preset","presetKey":"?"}],
         "variables":[{"Key":"doesFollow","Value":"True"},{"Key":"actionRange","Value":"2.5"}]},
        {"modelName":"a","animState":"skill1","indicators":[{"followTarget":true}]},
        {"modelName":"a","animState":"skill2","indicators":[{"useFollowTargetRef":true,"followTargetRef":"doesFollow"}]},
        {"modelName":"a","animState":"skill3","indicators":[{"useFollowTargetRef":true,"followTargetRef":"doesFollow:neg","followTarget":false}]},
        {"modelName":"a","animState":"skill4","indicators":[{"indicatorType":"Preset","presetKey":"round"}]}],
        "skillIndicatorPresets":[{"key":"ring","indicators":[{"useFollowTargetRef":true,"followTargetRef":"doesFollow"}]},
                                 {"key":"round","indicators":[{"indicatorType":"Preset","presetKey":"round"}]}]})");
    // A reference is looked up in the variables of the skill's own row, even when the indicator
    // comes from a preset. skill2 has no such variable and counts as false; skill3 negates that
    // with :neg, and its plain followTarget is ignored. skill4 uses a preset that names itself,
    // which has to end instead of recursing for ever.
    const struct {
        const char* state;
        bool follows;
    } cases[] = {{"skill1", true}, {"skill2", false}, {"skill3", true}, {"skill4", false}, {"skill9", false}};
    for (const auto& c : cases) EXPECT_EQ(table->HasFollowTarget("a", c.state), c.follows) << c.state;
    EXPECT_EQ(table->GetSkillControlData("a", "skill1")->GetVariableAsFloat("actionRange:neg"), -2.5f);
    // The short name Range finds the variable actionRange, and of the two rows for skill1 the
    // first, which has the variables, answers.
    EXPECT_EQ(table->GetSkillControlData("a", "skill1")->GetVariable("Range"), "2.5");
}

TEST(BattleTables, ADuelsBlowsLandAtTheirTimes) {
    const auto table = FromJson<ChessAnimatorDataTable>(R"({"datas":[{"stateType":"Skill1","actionLength":2,"events":[
        {"type":"PlaySound","time":0.1},{"type":"Hit","time":0.4},{"type":"Hit","time":0.8},{"type":"PlayFx","fxData":{"movement":1,"moveDelay":1,"moveDuration":0.5}}]}]})");
    using enum ChessAnimatorState;
    // Hits are numbered among the Hit events alone: the sound at 0.1 is skipped, and number 1 is
    // the hit at 0.8. A number past the last gives 0, and a state without a row has length 1.
    EXPECT_EQ(table->GetHitCount(Skill1), 2);
    EXPECT_EQ(table->GetHitTime(Skill1, 1), 0.8f);
    EXPECT_EQ(table->GetHitTime(Skill1, 2), 0);
    EXPECT_EQ(table->GetActionLength(Skill1), 2);
    EXPECT_EQ(table->GetActionLength(Skill2), 1);
    // The effect lasts through its delay and its movement, 1 + 0.5.
    EXPECT_EQ(table->GetData(Skill1)->events[3].Duration(), 1.5f);
}

}  // namespace game
