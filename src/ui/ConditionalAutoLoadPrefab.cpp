/*
 * Chooses a template by the current view and puts it under its own object. The choice is made
 * once, in OnCreate, from the entries of `configs`; a later change of view doesn't swap the
 * content.
 */
#include "content/PrefabLoader.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "ui/ViewLoader.h"

namespace game {

/// Fills its object with the template that suits the view in which it comes to be.
class ConditionalAutoLoadPrefab : public Component {
    COMPONENT(ConditionalAutoLoadPrefab, Component)
public:
    enum class ConditionType : int32_t { None, View };
    struct Config {
        ConditionType condition = ConditionType::None;  // None: never
        game::ViewType viewType = game::ViewType::NoView;
        String path;
        static const RecordType Type;
    };

protected:
    // The first entry that fits wins, and null entries are passed over. If none fits, the children
    // that the object already has stay.
    void OnCreate() override {
        for (const auto& config : configs)
            if (config && config->condition == ConditionType::View && config->viewType == GetCurrentViewType()) return Load(*config);
    }

private:
    /// While it changes, the one that comes.
    static game::ViewType GetCurrentViewType() {
        // During a change the current type says only Changing, so the top of the stack stands for
        // the view to come. An empty stack counts as NoView.
        const ViewLoader& loader = ViewLoader::Instance();
        if (loader.CurrentViewType() != game::ViewType::Changing) return loader.CurrentViewType();
        return loader.ViewStack().empty() ? game::ViewType::NoView : loader.ViewStack().back()->viewType;
    }
    void Load(const Config& config) {
        while (!Object().Children().empty()) {
            GameObject& child = *Object().Children().back();
            // The loop runs until there are no children left, so each is detached here and doesn't
            // depend on when Destroy takes effect.
            child.SetParent(nullptr);
            child.Destroy();
        }
        // By now the old children are gone: a path that loads nothing leaves the object empty.
        if (const Ptr<const Template> prefab = PrefabLoader::Load(config.path)) prefab->Instantiate(GetWorld(), &Object());
    }

    List<Ptr<Config>> configs = Empty;
};
const EnumType* EnumNames(const ConditionalAutoLoadPrefab::ConditionType*);
RECORD_ENUM_NAMED(ConditionalAutoLoadPrefab::ConditionType, "ConditionalAutoLoadPrefab.ConditionType", None, View)
RECORD_IN(ConditionalAutoLoadPrefab, Config, condition, viewType, path)
MEMBERS(ConditionalAutoLoadPrefab, configs)

}  // namespace game
