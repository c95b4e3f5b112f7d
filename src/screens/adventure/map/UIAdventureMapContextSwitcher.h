#pragma once

#include <vector>

#include "account/adventure/Entity.h"
#include "ui/UIInfo.h"
#include "ui/UITab.h"

namespace engine {
class UILabel;
}

namespace game {

class UIAdventureMapObjectManager;

/// One field, and what of it the map shows.
struct UIAdventureMapContextSource {
    enum class Context : int32_t { Chapter, SubQuest, SpecialQuest };
    Context context = Context::Chapter;
    int32_t areaId = 0;
};
const EnumType* EnumNames(const UIAdventureMapContextSource::Context*);

/// What the map remembers while it is shut, and while the field is loaded anew below it. Begins anew with each story.
struct AdventureMapGlobalController {
    static AdventureMapGlobalController& Instance();

    UIAdventureMapContextSource::Context lastContext = UIAdventureMapContextSource::Context::Chapter;
    int32_t mapAreaId = 0;
    int32_t openedIn = 0;       // where the party stood; 0: it was shut since, and shows the field around the party
    int32_t questPackType = 0;  // only this pack's quests; 0: all
    /// What people on the field want to do, and wait with until the map is shut.
    std::vector<Entity::PendingBehaviorInfo> pendingBehaviors;
};

/// The map that lies over the field: a picture of one area, what there is to do in it, and the way there.
///
/// Whatever would hold up the party meanwhile waits until the map is shut, and shuts it.
class UIAdventureMapContextSwitcher : public UIInfo<UIAdventureMapContextSource> {
    COMPONENT(UIAdventureMapContextSwitcher, UIInfo<UIAdventureMapContextSource>)
    LAYOUT_ASKS((None, AreaName = 1, LampsLit, LampCount, DarkLampArea, SubAreaStoryCompletionPercent = 20,
                 AreaChapterGradeAchievedPercent),
                (Always, HasPrevArea = 1, HasNextArea, HasPoints, HasNoPoints, HasDarkLamp, ContextIsMainQuest = 10, ContextIsSubQuest,
                 ContextIsSpecialQuest = 13, ContextIsSubAreaChapter = 20, ContextIsSubAreaChapterInv,
                 ContextIsSubAreaChapterAndHasMoreStoryQuests))
public:
    using Context = UIAdventureMapContextSource::Context;

    /// Also while the field is loaded anew: it then comes up again.
    static inline PerWorld<bool> isOpen;
    bool Visible() const;
    void Show();
    /// What waited for that begins.
    void Hide();
    /// Forgets what waited: the field is gone.
    static void CleanUp();

    void ChangeMapArea(int32_t areaId);
    /// The area that is looked at; 0 while the map is shut.
    static int32_t ShownArea() { return *isOpen ? AdventureMapGlobalController::Instance().mapAreaId : 0; }
    /// Only if the map is open.
    static void GoOnLookingAt(int32_t areaId);
    /// Wherever it lies: the party sets out.
    static void PutAway();

    // ---- what is touched ----
    void OnSelectContext(const String& context);
    void OnClickPrevArea() { Page(-1); }
    void OnClickNextArea() { Page(1); }
    void OnClickBack() { Hide(); }
    void OnClickShowAreaSelectPopup();
    void LookAtDarkLamp();

protected:
    void OnRefresh() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void Change(Context context, int32_t areaId);
    void Page(int step);
    int AreaIndex() const;
    FormatValue ValueOf(LabelFormatterValueType value) const;
    bool Holds(LabelFormatterConditionType condition) const;
    void OnPendingEntityBehavior(Entity::PendingBehaviorInfo& pending);

    Ref<UIAdventureMapObjectManager> mapObjectManager;
    Ref<UITabString> tabContext;

    static inline PerWorld<Ref<UIAdventureMapContextSwitcher>> current;
    List<int32_t> _mapAreaOrders;
    int32_t _darkLampArea = 0;  // where one passes a lamp by that one could light; 0: nowhere else
};

}  // namespace game
