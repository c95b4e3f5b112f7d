/*
 * Turns JSON into a flat list of nodes, makes game objects from it, and brings standing copies up
 * to a changed template. AddNode lays the tree out parents first, each subtree in one piece, with
 * nested templates copied in; FindNode, Build and the renewal count on that order. Values aren't
 * read at that point: each keeps a pointer into the JSON, and Binder sets it once the copy's
 * objects stand, since it may name any of them. After FollowCopies, new copies are remembered, and
 * RenewCopies compares their old template with the new one to see what has to be touched.
 */
#include "engine/object/Template.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace engine {
namespace {

constexpr int DeepestTree = 64;

/// Templates that are being read, one inside the other: one that holds itself would never end.
thread_local std::vector<const String*> beingRead;

/// "Sheet/Level:UILabel.Show" in its three parts.
struct ReferenceText {
    std::string_view object, type, method;

    // Splits from the end: the method behind the last dot, then the type behind the last colon,
    // and the rest is the path. So the example gives "Show", "UILabel" and "Sheet/Level". Without
    // withMethod a dot stays part of the text. A missing part is left empty, and the views hold
    // only as long as the text they cut up.
    explicit ReferenceText(std::string_view text, bool withMethod) {
        if (const size_t dot = withMethod ? text.rfind('.') : std::string_view::npos; dot != std::string_view::npos) {
            method = text.substr(dot + 1);
            text = text.substr(0, dot);
        }
        const size_t colon = text.rfind(':');
        object = text.substr(0, colon);
        if (colon != std::string_view::npos) type = text.substr(colon + 1);
    }
};

}  // namespace

// ---- reading ----

Ptr<const Template> Template::Read(Ptr<const Json> json, const String& path, const Finder& finder) {
    const auto made = std::make_shared<Template>();
    made->path = path;
    made->self = made;
    beingRead.push_back(&made->path);
    // A shared_ptr to null still calls its deleter, so the path leaves beingRead on every way out,
    // an exception included.
    const std::shared_ptr<void> ending(nullptr, [](void*) { beingRead.pop_back(); });
    // Values point into this JSON, so it has to live as long as the template. AddNode takes over
    // the texts of nested templates for the same reason.
    made->texts.push_back(json);
    if (json->Has("roots")) {
        for (const Json& root : (*json)["roots"]) made->AddNode(root, -1, -1, finder, 0);
    } else {
        made->AddNode(*json, -1, -1, finder, 0);
    }
    // Only the nodes of the first root: the loop stops at the second node without a parent, where
    // paths begin anew and would clash. FindNode uses this index for root 0 and scans for the
    // others.
    for (size_t i = 0; i < made->nodes.size() && (i == 0 || made->nodes[i].parent >= 0); ++i) made->places.Add(made->nodes[i].path, int(i));
    // A trial copy finds what only a copy can show: references that lead nowhere or don't fit.
    World trial;
    std::vector<GameObject*> objects;
    GameObject& shelf = trial.Create("shelf");
    shelf.SetActive(false);
    made->Build(trial, &shelf, objects, &made->problems);
    for (const JsonProblem& problem : made->problems) LogError(path + ": " + problem.where + ": " + problem.what);
    return made;
}

// Appends the node and then its children, depth first. A problem with the node itself is reported
// before anything is added, so its children are missing as well; an unknown component costs only
// that component. Nodes are reached by index, since the recursion makes the vector grow and would
// leave references dangling.
void Template::AddNode(const Json& json, int parent, int root, const Finder& finder, int depth) {
    const int index = int(nodes.size());
    if (parent < 0) root = index;
    const std::string name(json["name"].Text("object"));
    // The root's path is empty and doesn't show in those below it: child A of the root is "A", its
    // child B "A/B".
    const std::string place =
        parent < 0 || nodes[size_t(parent)].path.empty() ? (parent < 0 ? std::string() : name) : nodes[size_t(parent)].path + "/" + name;
    if (depth > DeepestTree) return Report(place, "objects lie too deep");

    const Json& nested = json["template"];
    if (nested.IsText()) {
        // Tested before the finder is asked: a template that is still being read further out would
        // lead back here without end.
        for (const String* outer : beingRead)
            if (*outer == nested.Text()) return Report(place, "the template \"" + std::string(nested.Text()) + "\" holds itself");
        const Ptr<const Template> other = finder ? finder(nested.Text()) : nullptr;
        if (!other || other->nodes.empty()) return Report(place, "no template \"" + std::string(nested.Text()) + "\"");
        texts.insert(texts.end(), other->texts.begin(), other->texts.end());
        for (const Node& node : other->nodes) {
            if (node.parent < 0 && &node != &other->nodes.front()) break;  // a scene: its first root alone
            // The nested nodes land from index on, so inner numbers move by that much: with index
            // 10, a node whose parent was 2 now has 12, and a value whose paths began at 0 begins
            // at 10. It thus goes on finding its own nested objects, whatever lies around them.
            // The nested root alone takes the outer parent.
            Node copy = node;
            copy.parent = node.parent < 0 ? parent : node.parent + index;
            for (Part& part : copy.parts)
                for (Value& value : part.values) value.base += index;
            copy.path = node.path.empty() ? place : place.empty() ? std::string(node.path) : place + "/" + node.path;
            nodes.push_back(std::move(copy));
        }
        if (json.Has("name")) nodes[size_t(index)].name = name;
        SetNode(nodes[size_t(index)], json);
        // Order counts: the outer fields have replaced those of the nested root, and now the
        // overrides reach into its objects. Values set there name objects of the outer tree, hence
        // root and not index as their base.
        Override(json["override"], index, root);
    } else {
        Node& node = nodes.emplace_back();
        node.name = name;
        node.path = place;
        node.parent = parent;
        node.layer = parent < 0 ? 0 : nodes[size_t(parent)].layer;
        SetNode(node, json);
    }
    for (const Json& component : json["components"]) {
        const std::string_view typeName = component["type"].Text();
        const ComponentType* type = ComponentType::Find(typeName);
        if (!type) {
            Report(place, "no component class \"" + std::string(typeName) + "\"");
            continue;
        }
        Part part{type, {}, true};
        SetPart(part, component, root, place + ":" + type->name);
        nodes[size_t(index)].parts.push_back(std::move(part));
    }
    for (const Json& child : json["children"]) AddNode(child, index, root, finder, depth + 1);
}

// Changes only what the JSON names, because it also runs over nodes copied from a nested template.
// The defaults handed to the readers are therefore the present values.
void Template::SetNode(Node& node, const Json& json) {
    const auto vector = [&](const char* name, Vec3& to) {
        const Json& value = json[name];
        if (value.IsNumber()) to = {value.Float(), value.Float(), value.Float()};
        else if (value.IsList()) to = {value[0].Float(to.x), value[1].Float(to.y), value[2].Float(to.z)};
    };
    vector("position", node.position);
    vector("rotation", node.rotation);
    vector("scale", node.scale);
    node.active = json["active"].Bool(node.active);
    node.layer = json["layer"].Int(node.layer);
    if (json.Has("tag")) node.tag = json["tag"].Text();
}

void Template::SetPart(Part& part, const Json& json, int base, const std::string& where) {
    for (const Json& value : json) {
        const std::string_view name = value.Name();
        if (&value == &json["type"] || name == "//") continue;  // its class; a member of that name follows
        if (name == "enabled") {
            part.enabled = value.Bool(true);
            continue;
        }
        const Member* member = part.type->FindMember(name);
        if (!member) {
            Report(where, "component " + std::string(part.type->name) + " has no member \"" + std::string(name) + "\"");
            continue;
        }
        // The later value replaces the earlier one, which leaves at most one per member. SetValues
        // relies on that when it looks up a member's former value.
        std::erase_if(part.values, [&](const Value& v) { return v.member == member; });
        part.values.push_back({member, &value, base});
    }
}

// Here root is the nested template's own root, from which the names of the changes are searched,
// and base is where the paths in the new values begin. A name without a type changes the object,
// one with a type the first component of that class on it.
void Template::Override(const Json& overrides, int root, int base) {
    for (const Json& change : overrides) {
        const ReferenceText target(change.Name(), false);
        const std::string where(change.Name());
        const int index = FindNode(target.object, root);
        if (index < 0) {
            Report(where, "the nested template has no such object");
            continue;
        }
        Node& node = nodes[size_t(index)];
        if (target.type.empty()) {
            SetNode(node, change);
            continue;
        }
        Part* part = nullptr;
        for (Part& p : node.parts)
            if (!part && p.type->name == target.type) part = &p;
        if (part) SetPart(*part, change, base, where);
        else Report(where, "the object has no such component");
    }
}

// Gives -1 when there is no such node; an empty path means the root itself. The scan works because
// a subtree lies in one piece: from root 10 it ends at the first later node whose parent is below
// 10. While a template is still being read, places is empty, and root 0 is scanned too.
int Template::FindNode(std::string_view wanted, int root) const {
    const std::string& base = nodes[size_t(root)].path;
    if (const int* known = root == 0 ? places.Find(wanted) : nullptr) return *known;
    for (size_t i = size_t(root); i < nodes.size() && (int(i) == root || nodes[i].parent >= root); ++i) {
        std::string_view at = nodes[i].path;
        // Cuts off the root's own path and its slash: under "Sheet", "Sheet/Level" is compared as
        // "Level" and "Sheet" as empty.
        if (!base.empty()) at.remove_prefix(at.size() == base.size() ? at.size() : base.size() + 1);
        if (at == wanted) return int(i);
    }
    return -1;
}

// ---- making copies ----

/// Sets members of a copy's components. What a value refers to is looked up among the copy's objects, in the order of the nodes.
class Template::Binder {
public:
    Binder(const Template& made, const std::vector<GameObject*>& objects, std::vector<JsonProblem>* found)
        : made(made), objects(objects), found(found) {
        reading.problems = found;
        reading.references = [this](const Json& json, const Type& type, void* value) { return Refer(json, type, value); };
    }

    void Set(const Node& node, const Part& part, const Value& value, Component& component) {
        root = value.base;
        const std::string where = found ? node.path + ":" + part.type->name + "." + value.member->name : std::string();
        ReadJsonValue(*value.json, *value.member->type, value.member->In(static_cast<void*>(&component)), reading, where);
    }

private:
    GameObject* ObjectAt(std::string_view at) const {
        const int index = made.FindNode(at, root);
        return index < 0 ? nullptr : objects[size_t(index)];
    }

    // Returns whether the reference could be made. In an event's list, the entries ahead of a
    // missing object stay bound. A component that doesn't fit isn't a failure yet: the object's
    // others are tried first.
    bool Refer(const Json& json, const Type& type, void* value) const {
        switch (type.kind) {
            case Kind::Asset: {
                static_cast<AssetPath*>(value)->SetPath(json.IsText() ? String(json.Text()) : String());
                return json.IsText() || json.IsNull();
            }
            case Kind::Event: {
                const auto& ops = *static_cast<const EventOps*>(type.reference);
                bool all = true;
                for (size_t i = 0; i < (json.IsList() ? json.size() : 1); ++i) {
                    const ReferenceText text((json.IsList() ? json[i] : json).Text(), true);
                    GameObject* object = ObjectAt(text.object);
                    bool bound = false;
                    if (!object) return false;
                    for (const auto& component : object->Components()) {
                        if (!text.type.empty() && text.type != component->GetType().name) continue;
                        const Method* method = component->GetType().FindMethod(text.method);
                        if (!method || !ops.fits(*method)) continue;
                        ops.bind(value, component.get(), method);
                        bound = true;
                        break;
                    }
                    all &= bound;
                }
                return all;
            }
            default: {
                const auto& ops = *static_cast<const ReferenceOps*>(type.reference);
                if (json.IsNull()) return ops.assign(value, nullptr);
                const ReferenceText text(json.Text(), false);
                GameObject* object = json.IsText() ? ObjectAt(text.object) : nullptr;
                if (!object) return false;
                if (type.kind == Kind::Object) return ops.assign(value, object);
                for (const auto& component : object->Components())
                    if ((text.type.empty() || text.type == component->GetType().name) && ops.assign(value, component.get())) return true;
                ops.assign(value, nullptr);
                return false;
            }
        }
    }

    const Template& made;
    const std::vector<GameObject*>& objects;
    std::vector<JsonProblem>* found;
    JsonReading reading;
    int root = 0;  // where the paths of the value in work begin
};

/// Without its components, and switched off.
GameObject& Template::BuildNode(const Node& node, World& world, GameObject* parent) const {
    GameObject& object = world.Create(node.name, parent);
    object.SetActive(false);
    object.SetLayer(node.layer);
    if (!node.tag.empty()) object.SetTag(node.tag);
    object.SetLocalPosition(node.position);
    if (!(node.rotation == Vec3())) object.SetLocalAngles(node.rotation);
    object.SetLocalScale(node.scale);
    return object;
}

// Works in two passes, first the objects and components, then the values, so that a value can
// refer to a node further down. Parents precede children in nodes, which is why
// objects[node.parent] is there already. On return the roots are still off, and the caller
// switches them on when the values are in place.
void Template::Build(World& world, GameObject* parent, std::vector<GameObject*>& objects, std::vector<JsonProblem>* found) const {
    objects.reserve(nodes.size());
    std::vector<Component*> components;  // of all nodes, in order
    for (const Node& node : nodes) {
        GameObject& object = BuildNode(node, world, node.parent < 0 ? parent : objects[size_t(node.parent)]);
        object.SetActive(node.parent >= 0 && node.active);  // roots wait until all stands
        for (const Part& part : node.parts) {
            if (!part.type->create) continue;
            Component& component = object.Add(*part.type);
            if (!part.enabled) component.SetEnabled(false);
            components.push_back(&component);
        }
        objects.push_back(&object);
    }
    Binder binder(*this, objects, found);
    size_t next = 0;
    for (const Node& node : nodes)
        for (const Part& part : node.parts) {
            // Has to skip the same parts as the first pass, or next would run out of step with
            // components.
            if (!part.type->create) continue;
            Component& component = *components[next++];
            for (const Value& value : part.values) binder.Set(node, part, value, component);
        }
}

GameObject& Template::Instantiate(World& world, GameObject* parent) const {
    if (nodes.empty()) throw std::logic_error(path + ": an empty template");
    std::vector<GameObject*> objects;
    Build(world, parent, objects, nullptr);
    if (copies) Remember(objects);
    if (nodes.front().active) objects.front()->SetActive(true);
    return *objects.front();
}

std::vector<GameObject*> Template::InstantiateScene(World& world) const {
    std::vector<GameObject*> objects, roots;
    Build(world, nullptr, objects, nullptr);
    if (copies) Remember(objects);
    for (size_t i = 0; i < nodes.size(); ++i)
        if (nodes[i].parent < 0) roots.push_back(objects[i]);
    size_t root = 0;
    for (const Node& node : nodes) {
        if (node.parent >= 0) continue;
        if (node.active) roots[root]->SetActive(true);
        ++root;
    }
    return roots;
}

// ---- templates that change while their copies stand ----

struct Template::Copy {
    Ptr<const Template> made;
    std::vector<Ref<GameObject>> objects;  // by node
    class Renewal;
};
// Null until FollowCopies is called: copies made before that aren't remembered, and RenewCopies
// must not be called earlier.
std::vector<Template::Copy>* Template::copies = nullptr;

namespace {

bool SameJson(const Json& a, const Json& b) {
    if (a.GetKind() != b.GetKind() || a.size() != b.size() || a.Text() != b.Text() || a.Bool() != b.Bool() || a.Double() != b.Double())
        return false;
    for (size_t i = 0; i < a.size(); ++i)
        if (a[i].Name() != b[i].Name() || !SameJson(a[i], b[i])) return false;
    return true;
}

/// The n-th of those that are alike: objects may have several components of one class.
template <class List, class Is>
auto* FindNth(List& list, size_t n, const Is& is) {
    // Since n goes down only on a match, 0 gives the first and 1 the second; past the last the
    // result is null.
    for (auto& item : list)
        if (is(item) && n-- == 0) return &item;
    return static_cast<decltype(&*list.begin())>(nullptr);
}

/// What a member has when no template sets it.
void Reset(const ComponentType& type, const Member& member, Component& component) {
    void* value = member.In(static_cast<void*>(&component));
    switch (member.type->kind) {
        case Kind::Event:
            return;
        case Kind::Asset:
            return static_cast<AssetPath*>(value)->SetPath(Empty);
        case Kind::Object:
        case Kind::Component:
            static_cast<const ReferenceOps*>(member.type->reference)->assign(value, nullptr);
            return;
        default:
            // The default is whatever a newly made component has. It travels as JSON in a list of
            // one, from which [0] takes it back. This needs a type with create, which RenewParts
            // has checked for the parts it passes on.
            const std::unique_ptr<Component> fresh(type.create());
            JsonWriter writer;
            WriteJsonValue(writer.BeginList(), *member.type, member.In(static_cast<void*>(fresh.get())));
            if (const Ptr<const Json> json = Json::Parse(writer.EndList().Result())) ReadJsonValue((*json)[0], *member.type, value);
    }
}

}  // namespace

void Template::FollowCopies() {
    static std::vector<Copy> all;
    copies = &all;
}

void Template::Remember(const std::vector<GameObject*>& objects) const {
    // Swept only when the vector is full, so that dead copies aren't searched for at each new one.
    // A copy counts as dead once its first object is gone.
    if (copies->size() == copies->capacity()) std::erase_if(*copies, [](const Copy& copy) { return !copy.objects.front(); });
    copies->push_back({self.lock(), {objects.begin(), objects.end()}});
}

// Asks the finder for the template at each copy's path; the same pointer coming back means that
// nothing has changed. A missing or empty new template leaves the copy as it is. Copies in which
// nothing had to be touched don't appear in the result.
std::vector<Template::ChangedCopy> Template::RenewCopies(const Finder& finder) {
    std::vector<ChangedCopy> changed;
    for (size_t i = 0; i < copies->size(); ++i) {
        Copy copy = (*copies)[i];  // new objects may make further copies
        if (!copy.objects.front() || copy.objects.front()->IsDying()) continue;
        const Ptr<const Template> fresh = finder(copy.made->path);
        if (!fresh || fresh == copy.made || fresh->nodes.empty()) continue;
        const ChangedCopy result = fresh->Change(copy);
        if (result.root) changed.push_back(result);
        (*copies)[i] = std::move(copy);
    }
    return changed;
}

/// Objects that lie side by side under one name are told apart by their order.
std::vector<std::string> Template::PlacesOfNodes() const {
    // A name is root number, path and count: two children Slot of the first root become "1/Slot#0"
    // and "1/Slot#1", the second root of a scene "2/#0". An index would not do, since one added
    // node shifts those behind it. Root paths are empty, so a renamed root is still matched.
    std::vector<std::string> names;
    Dict<String, int> seen;
    int root = 0;
    for (const Node& node : nodes) {
        if (node.parent < 0) ++root;
        const std::string name = std::to_string(root) + "/" + node.path;
        names.push_back(name + "#" + std::to_string(seen[name]++));
    }
    return names;
}

/// Whether both bind their events to the same methods. A bound event can't be unbound: its object is made anew, but for the root, which
/// keeps what it was bound to.
bool Template::BindAlike(const Node& a, const Node& b) {
    const auto within = [](const Node& node, const Node& other) {
        for (const Part& part : node.parts)
            for (const Value& value : part.values) {
                if (value.member->type->kind != Kind::Event) continue;
                bool found = false;
                for (const Part& same : other.parts)
                    for (const Value& bound : same.values) found |= bound.member == value.member && SameJson(*bound.json, *value.json);
                if (!found) return false;
            }
        return true;
    };
    return within(a, b) && within(b, a);
}

/// Whether a value names an object for which `isWanted` says yes.
bool Template::Names(const Json& json, int root, const std::vector<bool>& isWanted) const {
    // Goes down into lists and objects, so a reference inside a list is found. A text that merely
    // reads like a path can match too.
    for (const Json& item : json)
        if (Names(item, root, isWanted)) return true;
    const int index =
        json.IsText() ? FindNode(ReferenceText(json.Text(), json.Text().find(".") != std::string_view::npos).object, root) : -1;
    return index >= 0 && isWanted[size_t(index)];
}

/// Brings one copy to where its template is now, in two steps: first all objects and components stand, then their values are set, which
/// may refer to any of them.
class Template::Copy::Renewal {
public:
    Renewal(const Template& to, Copy& c)
        : now(to), old(*c.made), copy(c), world(c.objects.front()->GetWorld()), objects(to.nodes.size()), isNew(to.nodes.size()) {}

    ChangedCopy Run() {
        const std::vector<std::string> names = now.PlacesOfNodes(), oldNames = old.PlacesOfNodes();
        Dict<String, int> former;
        for (size_t i = 0; i < oldNames.size(); ++i) former.Add(oldNames[i], int(i));
        for (size_t i = 0; i < now.nodes.size(); ++i) {
            const int* at = former.Find(names[i]);
            RenewNode(i, at ? *at : -1);
        }

        Binder binder(now, objects, nullptr);
        // Not earlier: SetValues asks isNew and isRebuilt, which show all additions only when
        // every node has been through RenewNode.
        for (const Piece& piece : pieces) SetValues(piece, binder);

        for (size_t i = now.nodes.size(); i-- > 0;)  // children first, so that a new tree awakes as one
            if (isNew[i] && now.nodes[i].active) objects[i]->SetActive(true);
        for (const std::string& name : names) former.Remove(name);
        for (const auto& [name, index] : former)
            if (GameObject* gone = copy.objects[size_t(index)].Get()) gone->Destroy();
        isRebuilt |= former.size() > 0;

        // This may drop the last hold on the old template, so neither old nor the pieces may be
        // used below. Nodes whose object the game has destroyed are stored as absent, and the next
        // renewal won't bring them back.
        copy = {now.self.lock(), {objects.begin(), objects.end()}};
        return {isChanged || isRebuilt ? objects.front() : nullptr, isRebuilt};
    }

private:
    /// A component, with what its template says and said of it.
    struct Piece {
        const Node& node;
        const Part& part;
        const Part* old;  // null: the component is new
        Component& component;
    };

    /// `formerly`: the same node of the old template; -1: there was none.
    void RenewNode(size_t i, int formerly) {
        // Ends in one of three ways: the standing object is kept and adjusted, a new one is made,
        // or the node stays without an object. Children of a new parent are made anew, since what
        // stood under the former one goes away with it.
        const Node& node = now.nodes[i];
        GameObject* parent = node.parent < 0 ? nullptr : objects[size_t(node.parent)];
        if (parent && isNew[size_t(node.parent)]) formerly = -1;
        const Node* before = formerly < 0 ? nullptr : &old.nodes[size_t(formerly)];
        GameObject* object = before ? copy.objects[size_t(formerly)].Get() : nullptr;
        if (before ? !object : !parent) return;  // the game has destroyed it
        if (before && parent && !BindAlike(node, *before)) {
            object->Destroy();
            before = nullptr;
        }
        if (before) Place(*object, node, *before);
        else object = &AddObject(i, *parent);
        objects[i] = object;
        RenewParts(*object, node, before);
    }

    void Place(GameObject& object, const Node& node, const Node& before) {
        // Compares template with template, not with the object: what the game has moved itself
        // stays put unless the template changed that very field.
        const bool isMoved = !(node.position == before.position), isTurned = !(node.rotation == before.rotation),
                   isScaled = !(node.scale == before.scale);
        if (isMoved) object.SetLocalPosition(node.position);
        if (isTurned) object.SetLocalAngles(node.rotation);
        if (isScaled) object.SetLocalScale(node.scale);
        if (node.active != before.active) object.SetActive(node.active);
        if (node.layer != before.layer) object.SetLayer(node.layer);
        isChanged |= isMoved || isTurned || isScaled || node.active != before.active || node.layer != before.layer;
    }

    /// Behind whoever stands before it in the template.
    GameObject& AddObject(size_t i, GameObject& parent) {
        const int under = now.nodes[i].parent;
        GameObject& object = now.BuildNode(now.nodes[i], world, &parent);
        isNew[i] = isRebuilt = true;
        // Walks back from the node towards its parent to the nearest sibling that still stands;
        // those the game has destroyed have no object here and are passed over.
        for (size_t k = i; k-- > size_t(under);)
            if (now.nodes[k].parent == under && objects[k]) {
                object.SetSiblingIndex(objects[k]->SiblingIndex() + 1);
                break;
            }
        return object;
    }

    /// Which of its class a component is on its object, and the same one of another node.
    static std::pair<size_t, const Part*> Pair(const Node& of, const Part& part, const Node& with) {
        const auto alike = [&](const Part& other) { return other.type == part.type; };
        // Counts the parts of that class ahead of this one, so part has to be an element of
        // of.parts. With classes A, B, A the last gets 1 and is paired with the second A of the
        // other node, or with null if there is none.
        const size_t n = size_t(std::count_if(of.parts.data(), &part, alike));
        return {n, FindNth(with.parts, n, alike)};
    }

    void RenewParts(GameObject& object, const Node& node, const Node* before) {
        const auto standing = [&](const Part& part, size_t n) {
            return FindNth(object.Components(), n, [&](const auto& c) { return &c->GetType() == part.type; });
        };
        for (const Part& part : node.parts) {
            if (!part.type->create) continue;
            const auto [n, was] = before ? Pair(node, part, *before) : std::pair<size_t, const Part*>(0, nullptr);
            const auto* there = was ? standing(part, n) : nullptr;
            // In the old template but no longer on the object: the game has removed it, and it
            // isn't added again.
            if (was && !there) continue;
            Component& component = there ? **there : object.Add(*part.type);
            // A component fresh from Add is taken to be enabled. One that stood is judged by what
            // the old template said, so a switch the game has thrown survives an unchanged
            // setting.
            if (part.enabled != (was ? was->enabled : true)) component.SetEnabled(part.enabled);
            isRebuilt |= !was;
            pieces.push_back({node, part, was, component});
        }
        if (!before) return;
        for (const Part& part : before->parts) {
            const auto [n, stays] = Pair(*before, part, node);
            if (stays || !part.type->create) continue;
            if (const auto* there = standing(part, n)) world.Destroy(**there);
            isRebuilt = true;
        }
    }

    void SetValues(const Piece& piece, Binder& binder) {
        const auto valueOf = [](const Part* part, const Member* member) -> const Value* {
            return part ? FindNth(part->values, 0, [&](const Value& value) { return value.member == member; }) : nullptr;
        };
        std::vector<const Value*> set;
        std::vector<const Member*> reset;
        for (const Value& value : piece.part.values) {
            const Value* was = valueOf(piece.old, value.member);
            // A value with the same text must still be set again if it names an object that was
            // made anew, as it refers to the former one. Kind::String is left out because its text
            // refers to nothing.
            const bool refers = value.member->type->kind != Kind::String && isRebuilt && now.Names(*value.json, value.base, isNew);
            const bool isBound = was && value.member->type->kind == Kind::Event;  // the root's; others are alike here
            if (!was || refers || (!isBound && !SameJson(*value.json, *was->json))) set.push_back(&value);
        }
        if (piece.old)
            for (const Value& value : piece.old->values)
                if (!valueOf(&piece.part, value.member)) reset.push_back(value.member);
        if (set.empty() && reset.empty()) return;

        isChanged = true;
        const bool wasOn = piece.old && piece.component.Enabled();
        if (wasOn) piece.component.SetEnabled(false);  // what it has made of its values it makes again
        for (const Member* member : reset) Reset(*piece.part.type, *member, piece.component);
        for (const Value* value : set) {
            const Type& type = *value->member->type;
            if (type.kind == Kind::List) type.list->reset(value->member->In(static_cast<void*>(&piece.component)));
            binder.Set(piece.node, piece.part, *value, piece.component);
        }
        if (wasOn) piece.component.SetEnabled(true);
    }

    const Template &now, &old;
    Copy& copy;
    World& world;
    std::vector<GameObject*> objects;  // by node, as those below
    std::vector<bool> isNew;
    std::vector<Piece> pieces;
    // The first tells of placement or values, the second of objects or components that came or
    // went. Either makes Run name the root in its result.
    bool isChanged = false, isRebuilt = false;
};

Template::ChangedCopy Template::Change(Copy& copy) const { return Copy::Renewal(*this, copy).Run(); }

}  // namespace engine
