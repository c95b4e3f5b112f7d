#pragma once

#include "core/ViewParam.h"
#include "ui/UIPopupBase.h"

namespace game {

/// Another screen closes all popups. Whoever has left this one only to make room in his bag, to turn the cards that he has got here, or for
/// a battle or a stall's game to which it has led isn't done with it: `reserve` hears where he comes back to.
void ReturnAfterErrands(const UIPopupBase& popup, Func<void(ViewParam& left)> reserve);

}  // namespace game
