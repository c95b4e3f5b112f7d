/*
 * Carries the scene tree: who is below whom, what is active or dying, and where each object
 * stands. A node is owned by its parent's children list or, without a parent, by its scene's
 * roots. What depends on ancestors is stored in each node, so changes walk down the tree:
 * MarkActive for activity, MarkDying for dying, PlaceChanged for the cached matrix. Matrices are
 * worked out on demand from the parent's. Hooks run through the World once the marks are set, and
 * may change the tree themselves.
 */
#include "engine/object/GameObject.h"

#include <algorithm>

#include "engine/base/LetterCase.h"
#include "engine/object/World.h"

namespace engine {
namespace {

// Brings an angle into 0 up to but not including 360: -90 gives 270 and 725 gives 5. A tiny
// negative angle can round to exactly 360, which the last line turns into 0.
float Wrapped(float degrees) {
    if (degrees >= 0 && degrees < 360) return degrees;
    const float wrapped = degrees - 360 * std::floor(degrees / 360);
    return wrapped < 360 ? wrapped : 0;
}

Vec3 AnglesOf(Quat q) {
    // Rounding can carry this slightly past 1 or -1, where Acos has no answer.
    const float sine = Clamp(2 * (q.w * q.x - q.y * q.z), -1, 1);
    const float toDegrees = 180 / Pi;
    // Looking straight up or down, the turns about y and z share one axis and can't be told apart,
    // so y gets the whole turn and z is 0.
    if (std::abs(sine) > 0.99999f) return {sine > 0 ? 90.0f : 270.0f, Wrapped(2 * exact::Atan2(q.y, q.w) * toDegrees), 0};
    return {Wrapped((Pi / 2 - exact::Acos(sine)) * toDegrees),
            Wrapped(exact::Atan2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y)) * toDegrees),
            Wrapped(exact::Atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z)) * toDegrees)};
}

}  // namespace

GameObject::GameObject(World& w, const String& n) : world(&w), name(n) {}
GameObject::~GameObject() = default;

void GameObject::SetLayer(int value) {
    if (layer == value) return;
    layer = value;
    world->LayerChanged(*this);
}

void GameObject::Destroy() { world->Destroy(*this); }

// ---- activity ----

void GameObject::SetActive(bool value) {
    if (activeSelf == value) return;
    activeSelf = value;
    UpdateActivity();
}

void GameObject::UpdateActivity() {
    const bool value = activeSelf && (!parent || parent->active);
    if (active == value) return;
    // Refs rather than pointers, because a hook may destroy components that are still waiting in
    // this list.
    std::vector<Ref<Component>> changed;
    // The whole tree is marked before the first hook runs, so a hook that asks IsActive gets the
    // new answer for any object in it.
    MarkActive(value, changed);
    // All are created before the first is enabled, so that they find each other ready.
    if (value)
        for (const Ref<Component>& c : changed)
            if (c && c->object->active) world->Create(*c);
    for (const Ref<Component>& c : changed) {
        if (!c || !c->enabled || c->object->active != value) continue;  // a hook has changed it again
        if (value) world->GoLive(*c);
        else world->GoQuiet(*c);
    }
}

// Collects the components in tree order, parents first. A child that is switched off itself is
// passed over with all below it: it was inactive before and stays so.
void GameObject::MarkActive(bool value, std::vector<Ref<Component>>& changed) {
    active = value;
    if (!value && hadRoutines) {
        hadRoutines = false;
        world->routines.EndAllOf(*this);
    }
    for (const auto& c : components) changed.push_back(c.get());
    for (const auto& child : children)
        if (child->activeSelf && child->active != value) child->MarkActive(value, changed);
}

// ---- tree ----

std::vector<std::unique_ptr<GameObject>>& GameObject::Siblings() const { return parent ? parent->children : scene->roots; }

void GameObject::SetParent(GameObject* value, bool keepLocal) {
    if (value == parent) return;
    // IsBelow counts the object itself, so this refuses it as its own parent, too.
    if (value && value->IsBelow(*this)) throw std::logic_error("an object can't be put below itself: " + name);
    // A copy, since the cached matrix is overwritten once the object has its new parent.
    const Mat4 place = WorldMatrix();
    const Quat rotation = Rotation();

    // Siblings goes by the present parent, so the old list must be fetched before parent changes.
    auto& from = Siblings();
    const auto at = std::find_if(from.begin(), from.end(), [&](const auto& o) { return o.get() == this; });
    // The list owns this object: erasing the entry without moving the pointer out first would
    // delete it.
    std::unique_ptr<GameObject> self = std::move(*at);
    from.erase(at);
    parent = value;
    // Without a new parent the scene stays, and the object becomes one of that scene's roots.
    if (value) MoveTo(*value->scene);
    Siblings().push_back(std::move(self));

    if (!keepLocal) {
        // The lengths of the matrix's three axes are the scale in the world.
        const Vec3 scale{Length({place.m[0], place.m[1], place.m[2]}), Length({place.m[4], place.m[5], place.m[6]}),
                         Length({place.m[8], place.m[9], place.m[10]})};
        if (value) {
            const Mat4& above = value->WorldMatrix();
            const Vec3 aboveScale{Length({above.m[0], above.m[1], above.m[2]}), Length({above.m[4], above.m[5], above.m[6]}),
                                  Length({above.m[8], above.m[9], above.m[10]})};
            // A world scale of 2 below a parent of scale 4 becomes 0.5 locally. Where the parent's
            // is 0 nothing can be divided, and 1 is taken.
            localScale = {aboveScale.x != 0 ? scale.x / aboveScale.x : 1, aboveScale.y != 0 ? scale.y / aboveScale.y : 1,
                          aboveScale.z != 0 ? scale.z / aboveScale.z : 1};
        } else {
            localScale = scale;
        }
        SetRotation(rotation);
        SetPosition({place.m[12], place.m[13], place.m[14]});
    }
    // Needed in every case: localScale was written directly, the setters skip equal values, and
    // with keepLocal the matrix still changes with the parent.
    PlaceChanged();
    ++world->treeVersion;
    const bool below = parent && parent->dying;
    if (dying && !below && !destroyed) MarkDying(false);  // saved from a dying parent
    // Going below a dying parent makes this tree die with it.
    if (below) MarkDying(true);
    UpdateActivity();
}

// Stopping early relies on a whole tree standing in one scene.
void GameObject::MoveTo(Scene& target) {
    if (scene == &target) return;
    scene = &target;
    for (const auto& child : children) child->MoveTo(target);
}

void GameObject::MarkDying(bool value) {
    dying = value;
    for (const auto& c : components) c->dying = value;
    // A child that was destroyed itself keeps its mark, so saving its parent doesn't bring it
    // back.
    for (const auto& child : children)
        if (!child->destroyed) child->MarkDying(value);
}

int GameObject::SiblingIndex() const {
    const auto& all = Siblings();
    return int(std::find_if(all.begin(), all.end(), [&](const auto& o) { return o.get() == this; }) - all.begin());
}

void GameObject::SetSiblingIndex(int index) {
    ++world->treeVersion;
    auto& all = Siblings();
    // Out of range indices go to the nearest end.
    const int from = SiblingIndex(), to = std::clamp(index, 0, int(all.size()) - 1);
    // Those between move up by one and keep their order: in A B C D, moving A to 2 gives B C A D,
    // and moving D to 1 gives A D B C.
    if (from < to) std::rotate(all.begin() + from, all.begin() + from + 1, all.begin() + to + 1);
    else std::rotate(all.begin() + to, all.begin() + from, all.begin() + from + 1);
}

bool GameObject::IsBelow(const GameObject& other) const {
    for (const GameObject* at = this; at; at = at->parent)
        if (at == &other) return true;
    return false;
}

GameObject* GameObject::Find(std::string_view path) const {
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (const auto& child : children) {
        if (child->dying || child->name != first) continue;
        if (slash == std::string_view::npos) return child.get();
        // When the rest of the path fails here, the search goes on with the next child of the same
        // name.
        if (GameObject* found = child->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

GameObject* GameObject::FindDeep(std::string_view wanted) const {
    for (const auto& child : children) {
        if (child->dying) continue;
        if (SameIgnoringCase(child->name, wanted)) return child.get();
        if (GameObject* found = child->FindDeep(wanted)) return found;
    }
    return nullptr;
}

// ---- place ----

void GameObject::PlaceChanged() {
    // Raised before the early return, so a change counts even while the matrix is unknown.
    ++placeVersion;
    if (!matrixKnown) return;  // then nothing below is known either
    matrixKnown = false;
    for (const auto& child : children) child->PlaceChanged();
}

void GameObject::SetLocalPosition(Vec3 value) {
    if (localPosition == value) return;
    localPosition = value;
    PlaceChanged();
}

void GameObject::SetLocalRotation(Quat value) {
    if (localRotation == value) return;
    localRotation = value;
    // The angles are derived again when next asked for.
    anglesKnown = false;
    PlaceChanged();
}

Vec3 GameObject::LocalAngles() const {
    if (!anglesKnown) {
        localAngles = AnglesOf(localRotation);
        anglesKnown = true;
    }
    return localAngles;
}

void GameObject::SetLocalAngles(Vec3 degrees) {
    localAngles = {Wrapped(degrees.x), Wrapped(degrees.y), Wrapped(degrees.z)};
    // Keeps the angles as given; deriving them from the rotation could yield another triple for
    // the same turn.
    anglesKnown = true;
    localRotation = Euler(localAngles);
    PlaceChanged();
}

void GameObject::SetLocalScale(Vec3 value) {
    if (localScale == value) return;
    localScale = value;
    PlaceChanged();
}

const Mat4& GameObject::WorldMatrix() const {
    if (!matrixKnown) {
        const Mat4 local = Mat4::Compose(localPosition, localRotation, localScale);
        // Asking the parent first makes every matrix above known, too. PlaceChanged relies on this
        // when it stops at an unknown one.
        worldMatrix = parent ? parent->WorldMatrix() * local : local;
        matrixKnown = true;
    }
    return worldMatrix;
}

uint32_t GameObject::PlaceVersion() const {
    WorldMatrix();  // so that the next change above reaches this one
    return placeVersion;
}

Vec3 GameObject::Position() const {
    const Mat4& m = WorldMatrix();
    return {m.m[12], m.m[13], m.m[14]};
}

void GameObject::SetPosition(Vec3 value) { SetLocalPosition(parent ? parent->WorldMatrix().Inverted().Point(value) : value); }

Quat GameObject::Rotation() const { return parent ? parent->Rotation() * localRotation : localRotation; }
// The conjugate undoes the parent's rotation, which holds for unit quaternions.
void GameObject::SetRotation(Quat value) { SetLocalRotation(parent ? Conjugate(parent->Rotation()) * value : value); }

// ---- components ----

Component& GameObject::Add(const ComponentType& type) {
    Component* made = type.create ? type.create() : nullptr;
    if (!made) throw std::logic_error(std::string("no object can be made of the class ") + type.name);
    // The object owns the component from here on, before any of its hooks can run.
    components.emplace_back(made);
    made->object = this;
    made->dying = dying;
    // On an inactive object Create and GoLive wait until UpdateActivity switches it on.
    if (active) {
        world->Create(*made);
        // Read after Create, so a component that disables itself there doesn't go live.
        if (made->enabled) world->GoLive(*made);
    }
    return *made;
}

}  // namespace engine
