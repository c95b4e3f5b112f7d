/*
 * Works out where a piece stands and which way it faces from its order and the size of its side,
 * using the counts that Setup stores and the spans kept in the fields, while the instance set in
 * OnCreate lets other code reach the table.
 */
#include "chess/show/ChessBattleScene.h"

#include "engine/object/Members.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(ChessBattleScene, distanceFromOrigin, frontLineSideSpan, backLineSideSpan, backSpan, fov, distance, height, startCameras)

static PerWorld<Ref<ChessBattleScene>> instance;

void ChessBattleScene::OnCreate() { instance = this; }
ChessBattleScene* ChessBattleScene::Instance() { return instance.Get(); }

void ChessBattleScene::Setup(int32_t leftTeamClientId, int32_t leftTeamActorNum, int32_t rightTeamActorNum) {
    _leftTeamClientId = leftTeamClientId;
    _leftTeamActorNum = leftTeamActorNum;
    _rightTeamActorNum = rightTeamActorNum;
}

ChessBattleScene::Place ChessBattleScene::GetBodyPosAndRot(int32_t clientId, int32_t order) const {
    // Indexed by the count of the side: five pieces give two in front and three behind, and counts
    // above six keep three in front.
    constexpr int32_t FrontOf[] = {0, 1, 2, 2, 2, 2, 3};
    const bool isLeft = clientId == _leftTeamClientId;
    const int32_t count = isLeft ? _leftTeamActorNum : _rightTeamActorNum;
    const Vec3 outwards{isLeft ? -1.0f : 1.0f, 0, 0};
    const int32_t front = count > 6 ? 3 : FrontOf[count < 0 ? 0 : count];
    const bool isInFront = order < front;
    const int32_t inLine = isInFront ? front : count - front, slot = isInFront ? order : order - front;
    // Four pieces leave two behind, so their span is doubled: with 2.6 they stand at -2.6 and 2.6,
    // the outer places of a line of three.
    const float span = isInFront ? frontLineSideSpan : count == 4 ? 2 * backLineSideSpan : backLineSideSpan;
    const float side = (float(slot) - float(inLine - 1) / 2) * span;
    const Vec3 line = Object().Position() + outwards * (distanceFromOrigin + (isInFront ? 0 : backSpan));
    return {line + Vec3{0, 0, side}, LookRotation(-outwards)};
}

}  // namespace game
