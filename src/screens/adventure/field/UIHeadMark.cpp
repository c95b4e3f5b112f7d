/*
 * Hangs pooled signs over adventure entities and decides when an arrow at the screen's edge stands
 * in for one. Show spawns a sign, dresses it by its mark and, if the mark has a quest, registers
 * an entry with the arrow manager. That entry answers from the sign's current state until the
 * sign's use number changes. Remove changes the number and hands the sign back to the pool, so a
 * reused sign doesn't keep an older entry alive.
 */
#include "screens/adventure/field/UIHeadMark.h"

#include <algorithm>
#include <memory>

#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/hud/OffScreenIndicator.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UISystem.h"
#include "screens/adventure/field/AdventureField.h"
#include "ui/UIFollowTarget.h"
#include "ui/UILoader.h"
#include "ui/UISpawnPool.h"

namespace game {

MEMBERS(UIHeadMark, switcherByKind)
METHODS(UIHeadMark, GoThere)

/// By whose quest it is, or by what is to be done with a quest's target. Those of special quests have another colour.
static String KindOf(const AdventureEntityObject::Mark& mark) {
    // Indexed by the value of HeadMark, so the order here must follow the enum's.
    static constexpr const char* Kinds[] = {"", "Main", "Sub", "Areal", "Special", "Target", "Speech", "RaidBoss"};
    if (mark.kind != HeadMark::Target) return Kinds[size_t(mark.kind)];
    const char* objective = EnumTypeOf<QuestObjectiveData_Type>()->NameOf(int32_t(mark.objective));
    const bool isSpecial = mark.quest && mark.quest->Group().Data().type == QuestGroupData_Type::SpecialQuest;
    // An objective named X gives "ToX", or "ToX_1" in a special quest; one without a name gives
    // "ToBattle".
    return std::string("To") + (objective ? objective : "Battle") + (isSpecial ? "_1" : "");
}

namespace {

/// For as long as the sign hangs there.
class MarkEntry : public OffScreenEntry {
public:
    MarkEntry(UIHeadMark& mark, AdventureEntityObject& object) : _mark(&mark), _object(&object), _use(mark.Use()) {}
    // The pool may hand the same sign out again, so a live pointer alone doesn't prove that it is
    // still the same use.
    bool IsGone() const override { return !_mark || !_object || _mark->Use() != _use; }
    bool IsVisible() const override { return !IsGone() && _mark->Object().IsActive() && !_mark->IsSeen() && _mark->IsNearest(); }
    Vec3 Position() const override { return _object->Object().Position(); }
    float Height() const override { return _object->Height(); }
    String PrefabPath() const override { return "ui/prefab/QuestArrow"; }
    void OnAttach(OffScreenIndicator& arrow) const override {
        // The arrow carries a sign of its own. It gets the same mark and the same entity, so
        // GoThere works from the arrow too.
        UIHeadMark* sign = arrow.Object().GetInChildren<UIHeadMark>();
        if (!sign) return;
        sign->SetWhat(_mark->What());
        sign->SetWhose(*_object);
    }

private:
    Ref<UIHeadMark> _mark;
    Ref<AdventureEntityObject> _object;
    int32_t _use;
};

}  // namespace

UIHeadMark* UIHeadMark::Show(AdventureEntityObject& object, const AdventureEntityObject::Mark& mark) {
    GameObject* root = AdventureField::MarkRoot();
    GameObject* made = mark.kind != HeadMark::None && root ? UISpawnPool::Spawn(UILoader::LoadPrefab("ui/prefab/HeadMark"), root) : nullptr;
    UIHeadMark* shown = made ? made->Get<UIHeadMark>() : nullptr;
    if (!shown) return nullptr;
    shown->SetWhat(mark);
    shown->_whose = &object;
    OffScreenIndicatorManager* arrows = OffScreenIndicatorManager::Instance();
    if (arrows && mark.quest) arrows->Add(std::make_unique<MarkEntry>(*shown, object));
    UIFollowTarget& place = UIFollowTarget::Attach(*made, *root, 0, object.Height());
    place.target = &object.Object();
    // Placed now, without waiting for the follower's next update.
    place.UpdatePosition();
    return shown;
}
void UIHeadMark::Remove(UIHeadMark* mark) {
    if (!mark) return;
    // The owner is dropped before despawning, because IsNearest skips siblings that have none.
    mark->_whose = nullptr;
    ++mark->_use;
    UISpawnPool::Despawn(&mark->Object());
}
void UIHeadMark::SetWhat(const AdventureEntityObject::Mark& mark) {
    _what = mark;
    switcherByKind.Switch(KindOf(mark));
}
bool UIHeadMark::IsSeen() const {
    constexpr float Half = 30;  // units
    const UICamera* screen = GetWorld().Service<UISystem>().CameraOf(Object().Layer());
    const bool isHidden = std::ranges::none_of(Object().Children(), [](const auto& part) { return part->IsActive(); });
    if (!screen || isHidden) return false;  // behind the camera, or beyond the picture
    // FromWorld gives shares of the screen, scaled here to units. On a screen of 1000 by 500,
    // shares of 0.02 and 0.5 give (20, 250), which is within 30 of the left edge and so not seen.
    const Vec2 size = screen->Size(), share = screen->FromWorld(Object().Position());
    const Vec2 at{share.x * size.x, share.y * size.y};
    return at.x > Half && at.x < size.x - Half && at.y > Half && at.y < size.y - Half;
}
bool UIHeadMark::IsNearest() const {
    const IActor* leader = Stage::PlayerActor();
    const GameObject* root = Object().Parent();
    // With nobody to measure from, or nothing to compare with, the sign counts as nearest and may
    // keep its arrow.
    if (!leader || !root || !_whose) return true;
    const auto away = [leader](const UIHeadMark& mark) { return Length(mark._whose->Object().Position() - leader->Position()); };
    return std::ranges::none_of(root->Children(), [&](const auto& child) {
        const UIHeadMark* other = child->template Get<UIHeadMark>();
        // The owner is tested before the distance is taken, since away reads it. The comparison is
        // strict, so two signs at the same distance both count as nearest.
        return other && other != this && other->_whose && other->_what == _what && away(*other) < away(*this);
    });
}
void UIHeadMark::GoThere() {
    AdventureField* field = AdventureField::Current();
    if (field && _whose) field->GoTo(*_whose);
}
void UIHeadMark::SetShown(bool on) { Object().SetActive(on); }

}  // namespace game
