#include "engine/object/Members.h"
#include "ui/Screen.h"
#include "ui/ViewBase.h"

namespace game {

class NullViewParam : public ViewParam {};

/// The smallest view: shown by scenes that have nothing to show.
class NullView : public ViewBaseEx<NullViewParam> {
    COMPONENT(NullView, ViewBaseEx<NullViewParam>)
};
MEMBERS(NullView)
static const Screen<NullView> nullView;

}  // namespace game
