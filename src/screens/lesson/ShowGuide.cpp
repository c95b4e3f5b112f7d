// The nodes that point at something, and how they find it.

#include "data/ForgeRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/SkillRecords.h"
#include "engine/base/Log.h"
#include "engine/json/Json.h"
#include "engine/object/World.h"
#include "engine/ui/UICamera.h"
#include "screens/economy/UIGotchaInfo.h"
#include "screens/hero/HeroViewContextFood.h"
#include "screens/inn/UIInnRelationInfo.h"
#include "screens/item/UIItemCraftInfo.h"
#include "screens/lesson/GuidedLists.h"
#include "screens/lesson/TutorialActions.h"
#include "screens/lesson/UIGuide.h"
#include "screens/mission/MissionWidgets.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/hero/UISkillInfo.h"
#include "screens/parts/item/UIItemList.h"
#include "screens/progress/UIAchievementInfo.h"
#include "ui/ViewLoader.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {
namespace {

// The list is created on first use, so it exists by the time the first kind registers itself,
// whatever order the static objects of different files are built in.
std::vector<const GuidedListKind*>& Kinds() {
    static std::vector<const GuidedListKind*> kinds;
    return kinds;
}

using Key = std::optional<int32_t>;
// Where several entries share a key, such as two items of one type, FindByKey takes the first in
// the list.
const GuidedList<UIItemList> things("ItemElem", [](const ItemSchema& item) -> Key { return item.type; });
const GuidedList<UIActorList> heroes("ActorElem", [](const ActorSchema& hero) -> Key { return hero.race; });
// A resource without an item yields an empty key, which equals no number, so it can be reached by
// index only.
const GuidedList<UIGameResourceList> resources("GameResourceElem", [](const GameResourceData& resource) -> Key {
    return resource.item ? Key(resource.item->type) : Key();
});
// Stays means that the list isn't scrolled to the entry before it is pointed at.
const GuidedList<UIActorSkillList> skills("SkillElem", [](const UnifiedSkillSchema& skill) -> Key { return skill.sid(); },
                                          GuidedList<UIActorSkillList>::Stays);
const GuidedList<UIMissionList> missions("MissionElem", [](const MissionSchema& mission) -> Key { return mission.type; });
// Without a key function only the "[2]" form finds an entry; a search by number returns null.
const GuidedList<UIAchievementList> achievements("AchievementElem", nullptr);
const GuidedList<UIConsumableFoodList> foods("ConsumableFoodElem", nullptr);
const GuidedList<UIGotchaList> draws("GotchaElem", nullptr, GuidedList<UIGotchaList>::Stays);
const GuidedList<UIItemCraftList> recipes("ItemCraftElem", [](const ItemCraftData& recipe) -> Key { return recipe.targetItemType; });
const GuidedList<UIInnRelationList> guests("InnRelationElem", [](const UIInnRelationInfoSource& guest) -> Key { return guest.race; });
// The forge's shelf of heroes' own things, by whose they are.
const GuidedList<UIItemList> ownWeapons("ExclusiveWeaponElem", [](const ItemSchema& item) -> Key {
    // A key of its own over the same list type as "ItemElem": here the number in a lesson is
    // matched with a race, not with an item type.
    return item.CachedItemData() ? Key(item.CachedItemData()->exclusiveRaceType) : Key();
});

}  // namespace

// The pointer is kept and never taken out again, so a kind has to live as long as anybody may call
// Find. Those above are static for that reason.
GuidedListKind::GuidedListKind(const char* name) : name(name) { Kinds().push_back(this); }
const GuidedListKind* GuidedListKind::Find(std::string_view name) {
    // If two kinds shared a name, the one registered first would win.
    for (const GuidedListKind* kind : Kinds())
        if (name == kind->name) return kind;
    return nullptr;
}

namespace Tutorial {
namespace {

/// Itself, one right below it, or the first of those further down.
GameObject* FindChildRecursive(GameObject& object, const String& childName) {
    // An inactive or dying object ends the search for everything below it too, so a hit has no
    // inactive object between it and the start.
    if (object.IsDying() || !object.IsActive()) return nullptr;
    if (object.Name() == childName) return &object;
    // All direct children are checked before any of them is entered. If A holds an X and stands
    // before a sibling X, the sibling is found, not the one inside A.
    for (const auto& child : object.Children())
        if (child->Name() == childName && !child->IsDying() && child->IsActive()) return child.get();
    for (const auto& child : object.Children())
        if (GameObject* found = FindChildRecursive(*child, childName)) return found;
    return nullptr;
}

// Names may skip levels, since each is searched at any depth below the last hit. Only the first
// hit for a name is followed: if the next name isn't below it, the result is null, even if another
// object of the same name would have led on. An empty list gives the root itself.
GameObject* FindBelow(GameObject& root, const List<String>& names) {
    GameObject* found = &root;
    for (const String& name : names)
        if (found) found = FindChildRecursive(*found, name);
    return found;
}

/// Each name below the one before it, in the first root that has them all.
GameObject* FindByNames(World& world, const List<String>& names, UIGuideObjectType type) {
    // For UI targets, roots without a UIRoot are passed over; NonUI searches every root. Scenes
    // come first and the kept roots last, so a match in a scene wins.
    const auto search = [&](const auto& roots) -> GameObject* {
        for (const auto& root : roots)
            if (type == UIGuideObjectType::NonUI || root->template GetInChildren<UIRoot>())
                if (GameObject* found = FindBelow(*root, names)) return found;
        return nullptr;
    };
    for (const auto& scene : world.Scenes())
        if (GameObject* found = search(scene->Roots())) return found;
    return search(world.KeptRoots());
}

}  // namespace

bool IsThere(const String& path) {
    return FindByNames(TutorialManager::Instance().GetWorld(), PartsOf(path.View(), '.'), UIGuideObjectType::UI) != nullptr;
}

namespace {

/// "HeroView.Type_1": the entry for that record. "ShopView.[2]": the third.
GameObject* FindTargetElem(World& world, List<String> names, const GuidedListKind& kind) {
    // The last part names the entry and the parts before it name the list, which is why `names` is
    // taken by value and shortened. With a single part nothing is left to search for, and the
    // first UI root stands for the list.
    const String last = names.back();
    names.pop_back();
    GameObject* listObject = FindByNames(world, names, UIGuideObjectType::UI);
    if (!listObject || !kind.IsOn(*listObject)) return nullptr;
    // Starting the second search at 0 when there is no '[' is harmless, as the check below wants
    // both brackets.
    const size_t open = last.find('['), close = last.find(']', open == last.npos ? 0 : open);
    // For "[2]" `open` is 0 and `close` is 2, so one character from position 1 is read and the
    // index is 2. Brackets without a number fall through to the key.
    if (open != last.npos && close != last.npos)
        if (const auto index = NumberIn(last.View().substr(open + 1, close - open - 1))) return kind.FindByIndex(*listObject, *index);
    constexpr std::string_view Type = "Type_";
    // "Type_1" leaves "1", and a bare "1" is read the same way.
    const std::string_view rest = last.View().starts_with(Type) ? last.View().substr(Type.size()) : last.View();
    const auto key = NumberIn(rest);
    return key ? kind.FindByKey(*listObject, *key) : nullptr;
}

class HideGuide : public Action {
public:
    HideGuide() = default;
    explicit HideGuide(const Json&) {}

protected:
    void OnUpdate() override {
        UIGuideManager::DestroyCurGuide();
        Finish(true);
    }
};
const ActionOf<HideGuide> hideGuide("HideGuide");

/// Points at a thing. If it is to be touched, waits for that and takes the pointer away.
class ShowGuide : public Action {
public:
    // Bad data throws here, when the node is built, and not in the middle of a lesson. An offset
    // of "10,5" becomes the vector (10, 5).
    explicit ShowGuide(const Json& json)
        : guideType(NamedOf<UIGuideType>(json, "guideType")), targetType(TextOf(json, "targetType")), targetVar(TextOf(json, "targetVar")) {
        if (json.Has("guideObjType")) guideObjType = NamedOf<UIGuideObjectType>(json, "guideObjType");
        if (json.Has("scale")) scale = RealOf(json, "scale");
        if (json.Has("offset")) {
            const List<String> parts = PartsOf(TextOf(json, "offset").View(), ',');
            const auto x = NumberIn(parts.ValueAt(0).View()), y = NumberIn(parts.ValueAt(1).View());
            if (!x || !y) throw std::runtime_error("offset takes two whole numbers");
            offset = {float(*x), float(*y)};
        }
        // "GameObject" is the one target type that isn't the name of a registered list.
        if (targetType != "GameObject" && !GuidedListKind::Find(targetType.View()))
            throw std::runtime_error("no list is called " + targetType);
    }
    bool LeadsHand() const override { return true; }

protected:
    void OnInit() override {
        _tryCount = 0;
        CreateGuide();
    }
    void OnUpdate() override {
        if (!_curTarget) {
            const UIGuide* guide = UIGuideManager::CurGuide();
            // Updates spent loading a view or behind a guide that is still telling don't count as
            // tries.
            if (ViewLoader::Instance().IsLoading() || (guide && guide->IsTelling())) return;  // it may have gone by being touched
            constexpr int32_t Patience = 11;
            CreateGuide();
            // Failed tries 1 to 10 wait for the next update and the eleventh gives up. The try
            // made in OnInit isn't counted.
            if (_curTarget || ++_tryCount < Patience) return;
            LogWarning("a lesson points at " + targetVar + ", and there is no such thing");
            return Finish(false);
        }
        // No sequence means that the guide needs no touch, so the step is done once it points at
        // its target.
        if (!_seq) return Finish(true);
        if (!UIGuideManager::CurGuide()) return Finish(false);  // it was given up
        _seq->Update();
        SetStatus(_seq->Status());
    }

private:
    // Entries of lists are looked up among UI roots whatever guideObjType says; it only matters
    // for plain objects.
    GameObject* FindTarget() const {
        World& world = TutorialManager::Instance().GetWorld();
        const List<String> names = PartsOf(targetVar.View(), '.');
        const GuidedListKind* kind = GuidedListKind::Find(targetType.View());
        return kind ? FindTargetElem(world, names, *kind) : FindByNames(world, names, guideObjType);
    }
    void CreateGuide() {
        // Cleared before the search, so that a failed try leaves no sequence from an earlier
        // target behind.
        _seq = nullptr;
        GameObject* target = FindTarget();
        _curTarget = target;
        if (!target) return;
        // The callback holds its own copies of the target and path, and not `this`. A touch on any
        // other object raises no event.
        const bool hangs = UIGuideManager::CreateGuide(*target, guideType, guideObjType, offset, scale,
                                                       [target = _curTarget, path = targetVar](const Ref<GameObject>& touched) {
            if (touched == target) TutorialManager::Instance().InvokeEvent(ReqEventType::Touch, path);
        });
        if (!hangs) return Finish(false);
        if (guideType != UIGuideType::Click && guideType != UIGuideType::Press) return;
        std::vector<std::unique_ptr<Action>> steps;
        // Waits for the very event that the callback above raises, with the same path; only then
        // does HideGuide take the pointer away.
        steps.push_back(std::make_unique<WaitForEvent>(ReqEventType::Touch, targetVar));
        steps.push_back(std::make_unique<HideGuide>());
        _seq = std::make_unique<Sequence>(std::move(steps));
        // WaitForEvent ignores what came before its first step, so without this update a touch
        // made before the next OnUpdate would be lost.
        _seq->Update();  // it hears from now on
    }

    UIGuideType guideType;
    UIGuideObjectType guideObjType = UIGuideObjectType::UI;
    String targetType, targetVar;
    Vec2 offset;
    float scale = 1;
    Ref<GameObject> _curTarget;
    std::unique_ptr<Sequence> _seq;
    int32_t _tryCount = 0;
};
const ActionOf<ShowGuide> showGuide("ShowGuide");

}  // namespace
}  // namespace Tutorial
}  // namespace game
