#include "ui/Screen.h"

#include <stdexcept>

#include "engine/record/Record.h"
#include "ui/ViewLoader.h"

namespace game {

Screens::Facts& Screens::Declared() {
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

ViewType Screens::TypeOfClass(const char* name) {
    int32_t type = 0;
    if (!EnumTypeOf<ViewType>()->Parse(name, type)) throw std::logic_error(std::string("ViewType has no ") + name);
    return ViewType(type);
}

}  // namespace game
