/*
 * Makes the texts for stages, world points and missions, mostly by building a key from an id or
 * type and translating it. A mission's degree takes more: its row in the balance data decides
 * whether it reads as a plain step or as a difficulty with a step inside it, which PositionOf
 * works out. Nothing is kept between calls.
 */
#include "modes/StageDescTool.h"

#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "progress/QuestWords.h"
#include "text/Words.h"

namespace game {
namespace {

// Null when the balance data are absent or have no row for the type; callers then show NODATA.
const MissionData* DataOf(MissionType type) {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    return stages ? stages->FindMissionData(type) : nullptr;
}
String Text(std::string_view format, MissionType type) { return Localizer::LT(Format(format, type)); }

// Relies on the order of the enum: a type placed between Escort and Solo counts as one of these
// too.
bool IsEveryday(MissionType type) { return type >= MissionType::Escort && type <= MissionType::Solo; }

struct DifficultyPosition {
    int32_t difficulty = 0, degreeCount = 0, degree = 0;  // how many steps the difficulty has, and which of them this is
};
// Walks through the groups of steps until the degree falls into one. With groups of 3, 3 and 2
// steps and difficulties 1, 1 and 2, degree 4 leaves 1 in the second group; the 3 steps before it
// share the difficulty, so the result is difficulty 1, step 4 of 6, counted from 0. Degree 7 gives
// difficulty 2, step 1 of 2.
DifficultyPosition PositionOf(const MissionData& mission, int32_t degree) {
    // Past the end the difficulty is 0, which lets the loop compare the last group with the one
    // after it.
    const auto difficultyOf = [&mission](size_t higher) {
        return higher < mission.difficultiesByDegree.size() ? mission.difficultiesByDegree[higher] : 0;
    };
    DifficultyPosition position;
    if (mission.difficultiesByDegree.empty()) return position;
    size_t higher = 0;
    int32_t left = std::max(degree, 0), run = 0;
    for (; higher < mission.lowerDegreeNums.size() && left >= mission.lowerDegreeNums[higher]; ++higher) {
        left -= mission.lowerDegreeNums[higher];
        // Steps already passed within the same difficulty; starts again at 0 when the next group
        // has another.
        run = difficultyOf(higher) == difficultyOf(higher + 1) ? run + mission.lowerDegreeNums[higher] : 0;
    }
    position.difficulty = difficultyOf(higher);
    position.degree = run + left;
    // Counts groups of this difficulty wherever they stand, while run counts only neighbours. The
    // two fit together as long as equal difficulties are adjacent in the data.
    for (size_t i = 0; i < mission.lowerDegreeNums.size(); ++i)
        if (difficultyOf(i) == position.difficulty) position.degreeCount += mission.lowerDegreeNums[i];
    return position;
}

}  // namespace

String StageDescTool::BuildWorldPointName(int32_t uid) { return LTOr(Format("WorldPointName_{0}", uid), Empty); }
String StageDescTool::BuildWorldPointDesc(int32_t uid) {
    // The default text is an argument, so it is looked up even when the point has its own.
    return LTOr(Format("WorldPointDesc_{0}", uid), Localizer::LT("WorldPointDesc_Default"));
}
String StageDescTool::BuildWorldAreaName(int32_t areaId) { return Localizer::LT(Format("WorldAreaName_{0}", areaId)); }
String StageDescTool::BuildStoryText(int32_t worldPointUid) { return Localizer::LT(Format("Story_{0}", worldPointUid)); }
String StageDescTool::BuildStageName(int32_t stageId) { return LTOr(Format("Stagename_Normal_{0}", stageId), Empty); }
String StageDescTool::BuildWorldPointTitle(int32_t uid, bool removeHeadOnStoryPoint) {
    return QuestWords::PointTitle(uid, removeHeadOnStoryPoint);
}

String StageDescTool::BuildMissionName(MissionType type) { return Text("MissionType_{0}", type); }
String StageDescTool::BuildMissionDesc(MissionType type) { return Text("MissionDesc_{0}", type); }
String StageDescTool::BuildMissionDescShort(MissionType type) { return Text("MissionDesc_{0}_Short", type); }
// A sprite's name, so it isn't translated.
String StageDescTool::BuildMissionSpriteName(MissionType type) { return Format("Main_Icon_Mission_{0}", type); }

String StageDescTool::BuildMissionDifficulty(MissionType type, int32_t difficulty) {
    const MissionData* data = DataOf(type);
    if (!data) return "NODATA";
    // The row holds the set type as a plain number. It chooses between two families of keys for
    // the same difficulty number.
    const bool isNormal = MissionSetType(data->setType) == MissionSetType::Normal;
    return Localizer::LT(Format(isNormal ? "NormalMissionDifficulty_{0}" : "AdventMissionDifficulty_{0}", difficulty));
}
String StageDescTool::BuildMissionLowerDegree(int32_t lowerDegree) {
    // Steps count from 0 inside and from 1 on the screen.
    return Format(Localizer::LT("code.stagedesctool.1"), lowerDegree + 1);
}

String StageDescTool::BuildMissionDegree(MissionType type, int32_t degree) {
    const MissionData* data = DataOf(type);
    if (!data) return "NODATA";
    // Outside the normal set the degree isn't divided into difficulties and is itself the step.
    if (MissionSetType(data->setType) != MissionSetType::Normal) return BuildMissionLowerDegree(degree);
    const auto position = PositionOf(*data, degree);
    const String step = BuildMissionLowerDegree(position.degree);
    // A list that ends in 0 names no difficulty, so the step stands alone.
    if (data->difficultiesByDegree.empty() || data->difficultiesByDegree.back() == 0) return step;
    const String difficulty = BuildMissionDifficulty(type, position.difficulty);
    // A difficulty with a single step needs no step number beside it.
    return position.degreeCount == 1 ? difficulty : Format("{0} {1}", difficulty, step);
}

String StageDescTool::BuildNormalMissionLockedDesc(const String& questName) {
    return Format(Localizer::LT("NormalMissionLockedDesc"), QuestWords::Head(questName));
}
String StageDescTool::BuildAdventMissionLockedDesc(const String& questName) {
    return Format(Localizer::LT("AdventMissionLockedDesc"), QuestWords::Head(questName));
}

// Types outside the everyday range have neither icon nor description; both methods give an empty
// text for them.
String MissionDescTool::BuildMissionRewardIconName(MissionType type) {
    return IsEveryday(type) ? Format("MissionRewardIcon_{0}", type) : String(Empty);
}
String MissionDescTool::BuildMissionRewardDesc(MissionType type) {
    return IsEveryday(type) ? Text("MissionRewardDesc_{0}", type) : String(Empty);
}

}  // namespace game
