#include "ui/ViewParam.h"

#include <stdexcept>
#include <utility>

#include "engine/base/Guard.h"

namespace game {
namespace {

Dict<int32_t, Ptr<ViewParam> (*)()>& Creators() {
    static Dict<int32_t, Ptr<ViewParam> (*)()> creators;
    return creators;
}

}  // namespace

void ViewParam::DoAndClearStartupActions(ViewBase& view) {
    for (size_t i = 0; i < _reservedStartupActions.size(); ++i) {  // one may reserve another
        const Func<void(ViewBase&)> action = _reservedStartupActions[i];
        Guarded("startup action", [&] { action(view); });
    }
    _reservedStartupActions.clear();
}

ViewParamCreator::Create ViewParamCreator::Register(ViewType type, Create create) { return std::exchange(Creators()[int32_t(type)], create); }

Ptr<ViewParam> ViewParamCreator::CreateDefaultViewParam(ViewType type) {
    const auto create = Creators().ValueOf(int32_t(type));
    if (!create) throw std::logic_error("Should return default ViewParam instance");
    return create();
}

}  // namespace game
