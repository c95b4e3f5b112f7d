#pragma once

#include <memory>
#include <vector>

#include "engine/base/Func.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Event.h"
#include "engine/object/GameObject.h"
#include "engine/object/Routine.h"
#include "engine/object/Tween.h"

namespace engine {

/// A set of objects that comes and goes together. The kept scene outlives all others.
class Scene {
public:
    const String& Name() const { return name; }
    const std::vector<std::unique_ptr<GameObject>>& Roots() const { return roots; }

private:
    friend class World;
    friend class GameObject;
    String name;
    std::vector<std::unique_ptr<GameObject>> roots;
};

/// What time it is in one world. A frame sees one value of each.
struct WorldClock {
    float delta = 0, unscaledDelta = 0, smoothDelta = 0;
    double time = 0, unscaledTime = 0;
    uint64_t frame = 0;
    float scale = 1;
};

/// Objects with their own time, routines and tweens, and with their own singletons and PerWorld variables. Each client is one, and so is
/// whatever battle is fought apart from any client.
///
/// A frame is Step, then drawing, then Sweep. Everything runs on the main thread, in one defined order: physics
/// steps, updates, routines, tweens, animation, late updates; within one of them by class (ComponentType::SetOrder),
/// then in the order in which components became active.
class World {
public:
    World();
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    // ---- in which world a thread is ----
    /// What is asked of no world by name means this one: singletons, PerWorld variables, handlers of events. A client's input and frames
    /// are in his own. Otherwise a thread is in the one that it has entered last: its newest application, or the first world that it has
    /// made. Throws where there is none.
    static World& Here();
    World& Enter() {
        values.Enter();
        return *this;
    }
    static bool IsAnywhere() { return WorldValues::Place() != nullptr; }
    /// As long as it lives, this thread is in that world: to speak for one of several clients, or to fight a battle of its own.
    struct Scope : WorldValues::Scope {
        explicit Scope(World& world) : WorldValues::Scope(&world.values) {}
    };

    // ---- time ----
    const WorldClock& Clock() const { return clock; }
    void SetTimeScale(float value) { clock.scale = value; }
    /// One frame of `seconds` real time.
    void Step(float seconds);
    /// Ends the frame: last hooks of what was destroyed, whose references then read as absent.
    void Sweep();
    /// Start hooks of everything made or switched on so far. Whoever needs it ready within the same call asks for it.
    void StartPending();
    /// Tells every component that the program ends, before anything is destroyed.
    void Quit();
    /// Destroys everything at once.
    void End();

    // ---- objects ----
    GameObject& Create(const String& name, GameObject* parent = nullptr);
    void Destroy(GameObject& object);
    void Destroy(Component& component);

    // ---- scenes ----
    Scene& AddScene(const String& name);  // becomes the active one if there is none
    void RemoveScene(Scene& scene);       // with all its objects, at the frame's end
    Scene* FindScene(std::string_view name) const;
    Scene& ActiveScene() const { return *activeScene; }
    void SetActiveScene(Scene& scene) { activeScene = &scene; }
    const std::vector<std::unique_ptr<Scene>>& Scenes() const { return scenes; }  // in loading order; the kept one is not among them
    void Keep(GameObject& root);                                                  // it now survives scenes
    const std::vector<std::unique_ptr<GameObject>>& KeptRoots() const { return kept.roots; }
    Event<const String&> SceneRemoved;

    // ---- search ----
    /// The first live component of a class or of one derived from it. Inactive objects count when asked for.
    template <class T>
    T* Find(bool withInactive = false) const {
        for (const ComponentType* type : TypesOf(T::StaticType()))
            if (Component* found = FindOf(*type, withInactive)) return static_cast<T*>(found);
        return nullptr;
    }
    GameObject* FindObject(std::string_view name) const;  // an active root or anything below one

    // ---- across frames ----
    /// Runs to its first wait inside this call. Ends with its owner, or when the owner's object is switched off.
    RoutineHandle Start(Component& owner, Routine routine);
    RoutineHandle Start(GameObject& owner, Routine routine);
    RoutineHandle Start(Routine routine);  // nobody's: ends with the world
    Tweens& GetTweens() { return tweens; }

    // ---- services ----
    /// The world's one T, made at first use: T(World&). Ends with the world, after all objects.
    template <class T>
    T& Service() {
        return service<T>.GetIn(values, [this] { return std::make_unique<T>(*this); });
    }

    /// Raised whenever an object comes, goes, moves in the tree or is switched, or a component is: caches over the tree compare it.
    uint32_t TreeVersion() const { return treeVersion; }

    /// Seconds of scaled time between two physics steps.
    static constexpr float PhysicsStep = 0.02f;
    Event<GameObject&> LayerChanged;

private:
    friend class GameObject;
    friend class Component;

    struct Entry {
        Component* component;
        int order;
    };

    void Create(Component& component);
    void GoLive(Component& component);
    void GoQuiet(Component& component);
    void RunPhase(Phase phase, void (Component::*hook)());
    void TidyPhases();  // takes in what went live and drops what went quiet
    const std::vector<const ComponentType*>& TypesOf(const ComponentType& base) const;
    Component* FindOf(const ComponentType& type, bool withInactive) const;
    void SweepObject(GameObject& object);
    void SweepComponent(Component& component);
    RoutineHandle Start(Ref<Living> owner, GameObject* object, Routine routine);

    WorldClock clock;
    double physicsDue = 0;
    std::vector<Entry> phases[PhaseCount];
    std::vector<Ref<Component>> entering;  // live, and not yet in `phases`
    bool phasesStale = false;
    std::vector<Ref<Component>> pendingStart;
    size_t nextStart = 0;  // in it
    std::vector<Ref<GameObject>> doomedObjects;
    std::vector<Ref<Component>> doomedComponents;
    struct Index;
    std::unique_ptr<Index> index;  // components by exact class
    std::vector<std::unique_ptr<Scene>> scenes;
    Scene kept;
    Scene* activeScene = &kept;
    Tweens tweens;
    Routines routines;
    template <class T>
    static inline constinit PerWorld<T> service{};
    WorldValues values{this};
    uint32_t treeVersion = 1;
};

}  // namespace engine
