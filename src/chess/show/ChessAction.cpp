/*
 * Plays groups of actions frame by frame: parallel ones side by side, a sequence by an index that
 * moves on when an action is over.
 */
#include "chess/show/ChessAction.h"

#include <algorithm>

namespace game {

bool ChessActionComposite::IsInstant() const {
    return std::ranges::all_of(_actions, [](const auto& action) { return action->IsInstant(); });
}

bool ChessActionParallel::OnRun(float dt, int32_t jumpEventIdx) {
    bool done = true;
    // &= doesn't short-circuit, so later actions get their frame even while an earlier one still
    // runs.
    for (const auto& action : _actions) done &= action->Run(dt, jumpEventIdx);
    return done;
}

bool ChessActionSequence::OnRun(float dt, int32_t jumpEventIdx) {
    while (_idx < _actions.size()) {
        ChessAction& action = *_actions[_idx];
        if (!action.Run(dt, jumpEventIdx)) break;
        ++_idx;
        // The time is spent; a jump goes on.
        if (jumpEventIdx <= 0 && !action.IsInstant()) break;
    }
    return _idx >= _actions.size();
}

void ChessActionRoot::RunInit() {
    while (_idx < _actions.size() && _actions[_idx]->isCreation && _actions[_idx]->Run(0, 0)) ++_idx;
}

}  // namespace game
