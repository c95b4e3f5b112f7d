/*
 * Builds text keys from ids and mission types and looks up the words for places, stages and
 * missions. Where a text may be missing, a fallback is given along with the key. The step of a
 * mission is put together from smaller pieces: BuildMissionDegree splits the degree by the
 * mission's table row, then joins the words for difficulty and step. Titles and the heads of quest
 * names come from QuestWords.
 */
#include "account/modes/StageDescTool.h"

#include "account/progress/QuestWords.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "text/Words.h"

namespace game {
namespace {

// The type becomes part of the key, so a new mission type needs texts under the matching keys.
String Text(std::string_view format, MissionType type) { return Localizer::LT(Format(format, type)); }

// Relies on the order of the enum: whatever stands between Escort and Solo counts as everyday,
// including a type inserted there later.
bool IsEveryday(MissionType type) { return type >= MissionType::Escort && type <= MissionType::Solo; }

}  // namespace

String StageDescTool::BuildWorldPointName(int32_t uid) { return LTOr(Format("WorldPointName_{0}", uid), Empty); }
String StageDescTool::BuildWorldPointDesc(int32_t uid) {
    // A place without a description of its own shares the default one.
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
String StageDescTool::BuildMissionSpriteName(MissionType type) { return Format("Main_Icon_Mission_{0}", type); }

String StageDescTool::BuildMissionDifficulty(MissionType type, int32_t difficulty) {
    const MissionData* data = RowOf::Mission(int32_t(type));
    if (!data) return "NODATA";
    // Advent and event missions share one wording. A set type without a case falls through to the
    // empty text.
    switch (MissionSetType(data->setType)) {
        case MissionSetType::Normal:
            return LTOf("NormalMissionDifficulty_{0}", difficulty);
        case MissionSetType::Advent:
        case MissionSetType::Event:
            return LTOf("AdventMissionDifficulty_{0}", difficulty);
    }
    return Empty;
}
String StageDescTool::BuildMissionLowerDegree(int32_t lowerDegree) {
    // Degrees count from 0 but are shown from 1, so degree 0 reads as step 1.
    return Format(Localizer::LT("code.stagedesctool.1"), lowerDegree + 1);
}

String StageDescTool::BuildMissionDegree(MissionType type, int32_t degree) {
    const MissionData* data = RowOf::Mission(int32_t(type));
    if (!data) return "NODATA";
    // Outside the normal set a degree isn't divided into difficulties, so the whole number is the
    // step.
    if (MissionSetType(data->setType) != MissionSetType::Normal) return BuildMissionLowerDegree(degree);
    // Splits the running degree into a difficulty and the step within it. The step starts at 0
    // again in each difficulty, so it must not be mixed up with the degree passed in.
    const auto position = data->GetDifficultyAndDifficultyDegree(degree);
    const String step = BuildMissionLowerDegree(position.degree);
    // An empty list, or one that ends in 0, means that there is no difficulty to name, and the
    // step stands alone.
    if (data->difficultiesByDegree.empty() || data->difficultiesByDegree.back() == 0) return step;
    const String difficulty = BuildMissionDifficulty(type, position.difficulty);
    // A difficulty with a single step goes without the step, which would tell nothing. Otherwise
    // both are shown, the difficulty first.
    return position.degreeCount == 1 ? difficulty : Format("{0}, {1}", difficulty, step);
}

String StageDescTool::BuildNormalMissionLockedDesc(const String& questName) {
    // Just the head of the quest's name goes into the sentence, not the full name.
    return Format(Localizer::LT("NormalMissionLockedDesc"), QuestWords::Head(questName));
}
String StageDescTool::BuildAdventMissionLockedDesc(const String& questName) {
    return Format(Localizer::LT("AdventMissionLockedDesc"), QuestWords::Head(questName));
}

// Other types give an empty name, not a key without a picture behind it.
String MissionDescTool::BuildMissionRewardIconName(MissionType type) {
    return IsEveryday(type) ? Format("MissionRewardIcon_{0}", type) : String(Empty);
}
String MissionDescTool::BuildMissionRewardDesc(MissionType type) {
    return IsEveryday(type) ? Text("MissionRewardDesc_{0}", type) : String(Empty);
}

}  // namespace game
