/*
 * Ties the bare board's two members to their names and puts it on the "Void" scene, without a bar.
 */
#include "screens/pvp/TournamentSimView.h"

#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "ui/Screen.h"

namespace game {

MEMBERS(TournamentSimView, gridLabels, labelProto)

static const Screen<TournamentSimView> screen({.scene = "Void", .bar = Bar::None, .fillsWideWindows = false});

}  // namespace game
