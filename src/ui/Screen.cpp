/*
 * Keeps what each screen declares about itself in one dictionary by ViewType, and answers with
 * default facts for a screen that declared none.
 */
#include "ui/Screen.h"

#include "ui/ViewLoader.h"

namespace game {

Screens::Facts& Screens::Declared() {
    // Made at first use, since Screen objects may declare themselves while other statics are still
    // being set up.
    static Facts facts;
    return facts;
}

const ScreenFacts& Screens::Of(ViewType type) {
    static const ScreenFacts usual;
    const ScreenFacts* facts = Declared().Find(int32_t(type));
    return facts ? *facts : usual;
}

ScreenState Screens::StateOf(ViewType type) {
    ViewLoader& loader = ViewLoader::Instance();
    const ViewBase* view = loader.GetView<ViewBase>(type);
    return {loader.GetViewParam<ViewParam>(type), view ? view->GetCurTabMenuType() : 0};
}

void Screens::Declare(const char* view, ScreenFacts facts) {
    if (facts.number) AddViewType(facts.number, view);
    Declared()[int32_t(ViewNamed(view))] = std::move(facts);
}

}  // namespace game
