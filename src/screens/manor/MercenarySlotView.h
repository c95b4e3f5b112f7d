#pragma once

#include "screens/manor/MercenaryWidgets.h"
#include "ui/ViewBase.h"

namespace game {

struct ManorDefenseMercenarySlotViewParam : ViewParam {
    int32_t manorType = 1;
};

/// Which hired hands come when a manor calls: its places, and everybody who could mind one.
class ManorDefenseMercenarySlotView : public ViewBaseEx<ManorDefenseMercenarySlotViewParam> {
    COMPONENT(ManorDefenseMercenarySlotView, ViewBaseEx<ManorDefenseMercenarySlotViewParam>)
public:
    void OnSelectedMercenarySlotListElem(UIMercenarySlotListElem& elem);
    /// Gives him the chosen place. Whoever has it takes his in return, if he has one here.
    void OnSelectedMercenaryListElem(UIMercenaryListElem& elem);
    void HireSomebody();

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    void Renew();
    void ChooseEmptySlot();  // stays where it is when there is none
    Ptr<ManorSchema> Manor() const;

    Ref<UIMercenarySlotList> slotList;
    Ref<UIMercenaryList> mercenaryList;
    Ref<GameObject> stateSome, stateNone;  // somebody has been hired, or nobody
    int32_t _slot = 0;
    bool _hasJustFilled = false;  // that slot, and none was chosen since
};

}  // namespace game
