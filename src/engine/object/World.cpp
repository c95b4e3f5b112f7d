/*
 * Drives components through each frame and removes what was destroyed. Step starts waiting
 * components and runs the phases, with routines and tweens between them; Destroy only marks and
 * queues, and a separate call to Sweep runs the last hooks and frees the memory. GoLive and
 * GoQuiet likewise just note a change, which TidyPhases brings into the phase lists before a phase
 * runs, so hooks can switch components without disturbing the list being walked. Component hooks
 * run through Guarded.
 */
#include "engine/object/World.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

#include "engine/base/Guard.h"

namespace engine {

/// Live components by their exact class, and which exact classes a search for a base means.
struct World::Index {
    // Filled by Create and emptied by SweepComponent, so it also holds components that are
    // switched off or dying but not yet swept.
    std::unordered_map<const ComponentType*, std::vector<Component*>> components;
    struct Derived {
        size_t known = 0;  // how many classes there were
        std::vector<const ComponentType*> types;
    };
    mutable std::unordered_map<const ComponentType*, Derived> derived;
};

World::World() : index(std::make_unique<Index>()) {
    kept.name = "kept";
    if (!IsAnywhere()) Enter();
}

World::~World() {
    // The hooks that End runs may ask for Here, so this world is entered first; its values end
    // last because those hooks may still use them.
    const Scope here(*this);
    End();
    values.EndAll();
}

World& World::Here() {
    World* const world = WorldValues::Here().world;
    if (!world) throw std::logic_error("this thread is in no world");
    return *world;
}

void World::End() {
    // Routines end before anything is destroyed, so those running until now get no turn in Sweep's
    // step for the frame's end.
    routines.EndAll();
    for (const auto& scene : scenes)
        for (const auto& root : scene->roots) Destroy(*root);
    for (const auto& root : kept.roots) Destroy(*root);
    Sweep();
}

// ---- a frame ----

void World::Step(float seconds) {
    constexpr int MostPhysicsSteps = 8;  // after a stall the world goes on slower rather than never catching up
    clock.unscaledDelta = seconds;
    clock.delta = seconds * clock.scale;
    // The first frame has nothing to smooth from. Later ones go a fifth of the way: 0.02 with a
    // delta of 0.03 becomes 0.022.
    clock.smoothDelta = clock.frame ? Lerp(clock.smoothDelta, clock.delta, 0.2f) : clock.delta;
    clock.unscaledTime += seconds;
    clock.time += double(clock.delta);
    ++clock.frame;

    // Time left below one step waits for the next frame: with steps of 0.02, a frame of 0.05 runs
    // two and keeps 0.01. Scaled time is used, so a scale of 0 halts physics.
    physicsDue += double(clock.delta);
    for (int step = 0; physicsDue >= double(PhysicsStep); ++step) {
        if (step == MostPhysicsSteps) {
            physicsDue = 0;
            break;
        }
        physicsDue -= double(PhysicsStep);
        StartPending();
        RunPhase(PhysicsPhase, &Component::OnPhysics);
        routines.Step(clock, RoutineWait::Kind::Physics);
    }
    StartPending();
    RunPhase(UpdatePhase, &Component::OnUpdate);
    routines.Step(clock, RoutineWait::Kind::Frame);
    tweens.Update(clock.delta, clock.unscaledDelta);
    // Routines and tweens may have brought new components; they get OnStart here, ahead of
    // OnAnimate.
    StartPending();
    RunPhase(AnimatePhase, &Component::OnAnimate);
    RunPhase(LatePhase, &Component::OnLateUpdate);
    StartPending();
}

void World::RunPhase(Phase phase, void (Component::*hook)()) {
    TidyPhases();
    std::vector<Entry>& entries = phases[phase];
    for (size_t i = 0; i < entries.size(); ++i) {
        Component& component = *entries[i].component;
        // An earlier hook in this phase may have switched this one off or destroyed it; its entry
        // stays until the next tidying.
        if (!component.live || component.dying) continue;
        Guarded(component.GetType().name, [&] { (component.*hook)(); });
    }
}

void World::TidyPhases() {
    if (phasesStale) {
        phasesStale = false;
        for (auto& phase : phases)
            std::erase_if(phase, [](const Entry& e) {
                // Removal goes by `live`, not `listed`: a component in several phases loses the
                // flag at the first list but must leave them all.
                if (!e.component->live) e.component->listed = false;
                return !e.component->live;
            });
    }
    if (entering.empty()) return;
    for (const Ref<Component>& ref : entering) {
        Component* component = ref.Get();
        // One that went live, quiet and live again before this is queued twice; `listed` lets it
        // in once.
        if (!component || !component->live || component->listed) continue;
        component->listed = true;
        const ComponentType& type = component->GetType();
        for (int phase = 0; phase < PhaseCount; ++phase) {
            if (!(type.phases >> phase & 1)) continue;
            const Entry entry{component, type.Order()};
            auto& entries = phases[phase];
            // Goes behind entries of equal order, so these run in the order they came: a new 0
            // among 0, 0, 5 becomes the third.
            entries.insert(
                std::upper_bound(entries.begin(), entries.end(), entry, [](const Entry& a, const Entry& b) { return a.order < b.order; }),
                entry);
        }
    }
    entering.clear();
}

void World::StartPending() {
    // The position is a member, so a nested call continues behind the running hook and resets both
    // list and position. The outer loop then sees only what was added afterwards.
    while (nextStart < pendingStart.size()) {  // a start hook may ask for the rest, and bring more after that
        Component* component = pendingStart[nextStart++].Get();
        if (!component || !component->live || component->started || component->dying) continue;
        // Set before the hook, so a failing OnStart is not tried again.
        component->started = true;
        Guarded(component->GetType().name, [&] { component->OnStart(); });
    }
    pendingStart.clear();
    nextStart = 0;
}

// ---- hooks of components ----

void World::Create(Component& component) {
    if (component.created) return;
    component.created = true;
    index->components[&component.GetType()].push_back(&component);
    Guarded(component.GetType().name, [&] { component.OnCreate(); });
}

void World::GoLive(Component& component) {
    if (component.live || component.dying) return;
    Create(component);
    component.live = true;
    ++treeVersion;
    const ComponentType& type = component.GetType();
    // May queue a component twice if it is switched off and on before its start; StartPending
    // skips the second by `started`.
    if (type.hasStart && !component.started) pendingStart.push_back(&component);
    if (type.phases && !component.listed) entering.push_back(&component);
    Guarded(type.name, [&] { component.OnEnable(); });
}

void World::GoQuiet(Component& component) {
    if (!component.live) return;
    component.live = false;
    ++treeVersion;
    phasesStale |= component.listed;
    Guarded(component.GetType().name, [&] { component.OnDisable(); });
}

void World::Quit() {
    // Collected first, because a hook may create components and so change the index under the
    // loop. The order between classes is not fixed.
    std::vector<Ref<Component>> all;
    for (const auto& [type, components] : index->components) all.insert(all.end(), components.begin(), components.end());
    for (const Ref<Component>& component : all)
        if (component) Guarded(component->GetType().name, [&] { component->OnQuit(); });
}

// ---- objects ----

GameObject& World::Create(const String& name, GameObject* parent) {
    std::unique_ptr<GameObject> made(new GameObject(*this, name));
    GameObject& object = *made;
    object.parent = parent;
    object.scene = parent ? parent->scene : activeScene;
    // A child made below a dying parent is dying too, but not queued: the parent's sweep reaches
    // it.
    object.dying = parent && parent->dying;
    object.active = !parent || parent->active;
    object.Siblings().push_back(std::move(made));
    return object;
}

void World::Destroy(GameObject& object) {
    // Tests `destroyed` rather than `dying`, since an object may be dying merely through its
    // parent and can still be queued itself.
    if (object.destroyed) return;
    object.destroyed = true;
    object.MarkDying(true);
    doomedObjects.push_back(&object);
}

void World::Destroy(Component& component) {
    if (component.dying) return;
    component.dying = true;
    doomedComponents.push_back(&component);
}

void World::Sweep() {
    routines.Step(clock, RoutineWait::Kind::FrameEnd);
    // Hooks may destroy more: the lists grow while they are walked.
    for (size_t o = 0, c = 0; o < doomedObjects.size() || c < doomedComponents.size();) {
        // Components go first, including those that an object's hooks have just added to the
        // queue. An entry whose memory went with its object yields null.
        if (c < doomedComponents.size()) {
            Component* component = doomedComponents[c++].Get();
            if (!component) continue;
            SweepComponent(*component);
            // The phase lists hold plain pointers, so the entry must leave them before the
            // component is freed.
            TidyPhases();
            auto& siblings = component->object->components;
            siblings.erase(std::find_if(siblings.begin(), siblings.end(), [&](const auto& s) { return s.get() == component; }));
        } else if (GameObject* object = doomedObjects[o++].Get()) {
            SweepObject(*object);
            TidyPhases();
            auto& siblings = object->Siblings();
            const auto at = std::find_if(siblings.begin(), siblings.end(), [&](const auto& s) { return s.get() == object; });
            const std::unique_ptr<GameObject> last = std::move(*at);  // out of the tree before its memory goes
            siblings.erase(at);
        }
    }
    doomedObjects.clear();
    doomedComponents.clear();
    std::erase_if(scenes, [&](const auto& scene) { return scene->roots.empty() && scene->name.IsNull(); });
}

void World::SweepObject(GameObject& object) {
    // An object's components go before its children's. Counting by index allows for hooks that add
    // components.
    for (size_t i = 0; i < object.components.size(); ++i) SweepComponent(*object.components[i]);
    if (object.hadRoutines) routines.EndAllOf(object);
    object.active = false;
    // A hook may have moved children out, or may do so now.
    std::vector<Ref<GameObject>> below;
    for (const auto& child : object.children) below.push_back(child.get());
    // Children that a hook freed or moved elsewhere are passed over. The rest are freed with their
    // parent, when Sweep lets go of it.
    for (const Ref<GameObject>& child : below)
        if (child && child->parent == &object) SweepObject(*child);
}

void World::SweepComponent(Component& component) {
    GoQuiet(component);
    if (!component.created) return;
    // Cleared before the hook, so OnDestroy runs once even if the component is swept again.
    component.created = false;
    Guarded(component.GetType().name, [&] { component.OnDestroy(); });
    if (component.object->hadRoutines) routines.EndAllOf(component);
    auto& all = index->components[&component.GetType()];
    all.erase(std::find(all.begin(), all.end(), &component));
}

// ---- scenes ----

Scene& World::AddScene(const String& name) {
    scenes.push_back(std::make_unique<Scene>());
    scenes.back()->name = name;
    if (activeScene == &kept) activeScene = scenes.back().get();
    return *scenes.back();
}

void World::RemoveScene(Scene& scene) {
    for (const auto& root : scene.roots) Destroy(*root);
    const String name = scene.name;
    scene.name = nullptr;  // found no more; the frame's end takes it away
    if (activeScene == &scene) {
        activeScene = &kept;
        // There is no early exit, so the scene added last among those still named becomes active.
        for (const auto& other : scenes)
            if (!other->name.IsNull()) activeScene = other.get();
    }
    SceneRemoved(name);
}

Scene* World::FindScene(std::string_view name) const {
    for (const auto& scene : scenes)
        if (!scene->name.IsNull() && scene->name == name) return scene.get();
    return nullptr;
}

void World::Keep(GameObject& root) {
    if (root.parent) throw std::logic_error("only a root object can be kept: " + root.name);
    // The list is fetched while the object still belongs to its old scene, since MoveTo changes
    // that.
    auto& from = root.Siblings();
    const auto at = std::find_if(from.begin(), from.end(), [&](const auto& o) { return o.get() == &root; });
    std::unique_ptr<GameObject> self = std::move(*at);
    from.erase(at);
    root.MoveTo(kept);
    kept.roots.push_back(std::move(self));
}

// ---- search ----

const std::vector<const ComponentType*>& World::TypesOf(const ComponentType& base) const {
    Index::Derived& derived = index->derived[&base];
    const auto all = ComponentType::All();
    // Goes on where the last call stopped: with 40 classes known and 42 present, only two are
    // tested.
    for (; derived.known < all.size(); ++derived.known)
        if (all[derived.known]->DerivesFrom(base)) derived.types.push_back(all[derived.known]);
    return derived.types;
}

Component* World::FindOf(const ComponentType& type, bool withInactive) const {
    const auto found = index->components.find(&type);
    if (found == index->components.end()) return nullptr;
    for (Component* component : found->second)
        if (!component->dying && (withInactive || component->object->IsActive())) return component;
    return nullptr;
}

GameObject* World::FindObject(std::string_view name) const {
    const auto search = [&](const Scene& scene) -> GameObject* {
        for (const auto& root : scene.roots) {
            // An inactive or dying root hides everything below it. Otherwise its whole tree is
            // searched before the next root.
            if (root->dying || !root->active) continue;
            if (root->name == name) return root.get();
            if (GameObject* found = root->FindDeep(name)) return found;
        }
        return nullptr;
    };
    for (const auto& scene : scenes)
        if (GameObject* found = search(*scene)) return found;
    return search(kept);
}

// ---- routines ----

RoutineHandle World::Start(Ref<Living> owner, GameObject* object, Routine routine) {
    // Marks the object for a component's routine too, as both sweeps ask this flag before they
    // look for routines to end.
    if (object) object->hadRoutines = true;
    return routines.Start(clock, owner, object, std::move(routine));
}
RoutineHandle World::Start(Component& owner, Routine routine) { return Start(&owner, owner.object, std::move(routine)); }
RoutineHandle World::Start(GameObject& owner, Routine routine) { return Start(&owner, &owner, std::move(routine)); }
RoutineHandle World::Start(Routine routine) { return Start(nullptr, nullptr, std::move(routine)); }

}  // namespace engine
