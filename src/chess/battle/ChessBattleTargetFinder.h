#pragma once

#include "chess/battle/ChessBattleWorld.h"

namespace game::ChessBattleTargetFinder {

using Targets = std::vector<ChessBattleActor*>;

/// On whom one action of a skill acts. Appends to `outTargets`.
void FindActionTargets(ChessBattleWorld& world, ChessBattleActor& owner, ChessBattleActor* invoker, ChessSkillTarget target,
                       ChessSkillTargetFilter filter, ChessSkillTargetSorter sorter, Targets& outTargets);
/// Whom a player, or the computer, may choose for a skill.
void FindPossibleTargets(ChessBattleWorld& world, ChessBattleActor& owner, const ChessSkillData& skill, Targets& outTargets);

void FindCandidates(ChessBattleWorld& world, ChessBattleActor& owner, ChessBattleActor* invoker, ChessSkillTarget target,
                    ChessSkillTargetFilter filter, Targets& outTargets);
/// True: left out.
bool IsFiltered(const ChessBattleWorld& world, const ChessBattleActor& owner, const ChessBattleActor& target,
                ChessSkillTargetFilter filter);

}  // namespace game::ChessBattleTargetFinder
