#include "engine/object/Template.h"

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
    beingRead.push_back(&made->path);
    const std::shared_ptr<void> ending(nullptr, [](void*) { beingRead.pop_back(); });
    made->texts.push_back(json);
    if (json->Has("roots")) {
        for (const Json& root : (*json)["roots"]) made->AddNode(root, -1, -1, finder, 0);
    } else {
        made->AddNode(*json, -1, -1, finder, 0);
    }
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

void Template::AddNode(const Json& json, int parent, int root, const Finder& finder, int depth) {
    const int index = int(nodes.size());
    if (parent < 0) root = index;
    const std::string name(json["name"].Text("object"));
    const std::string place =
        parent < 0 || nodes[size_t(parent)].path.empty() ? (parent < 0 ? std::string() : name) : nodes[size_t(parent)].path + "/" + name;
    if (depth > DeepestTree) return Report(place, "objects lie too deep");

    const Json& nested = json["template"];
    if (nested.IsText()) {
        for (const String* outer : beingRead)
            if (*outer == nested.Text()) return Report(place, "the template \"" + std::string(nested.Text()) + "\" holds itself");
        const Ptr<const Template> other = finder ? finder(nested.Text()) : nullptr;
        if (!other || other->nodes.empty()) return Report(place, "no template \"" + std::string(nested.Text()) + "\"");
        texts.insert(texts.end(), other->texts.begin(), other->texts.end());
        for (const Node& node : other->nodes) {
            if (node.parent < 0 && &node != &other->nodes.front()) break;  // a scene: its first root alone
            Node copy = node;
            copy.parent = node.parent < 0 ? parent : node.parent + index;
            for (Part& part : copy.parts)
                for (Value& value : part.values) value.base += index;
            copy.path = node.path.empty() ? place : place.empty() ? std::string(node.path) : place + "/" + node.path;
            nodes.push_back(std::move(copy));
        }
        if (json.Has("name")) nodes[size_t(index)].name = name;
        SetNode(nodes[size_t(index)], json);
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
        if (name == "type" || name == "//") continue;
        if (name == "enabled") {
            part.enabled = value.Bool(true);
            continue;
        }
        const Member* member = part.type->FindMember(name);
        if (!member) {
            Report(where, "component " + std::string(part.type->name) + " has no member \"" + std::string(name) + "\"");
            continue;
        }
        std::erase_if(part.values, [&](const Value& v) { return v.member == member; });
        part.values.push_back({member, &value, base});
    }
}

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

int Template::FindNode(std::string_view wanted, int root) const {
    const std::string& base = nodes[size_t(root)].path;
    if (const int* known = root == 0 ? places.Find(wanted) : nullptr) return *known;
    for (size_t i = size_t(root); i < nodes.size() && (int(i) == root || nodes[i].parent >= root); ++i) {
        std::string_view at = nodes[i].path;
        if (!base.empty()) at.remove_prefix(at.size() == base.size() ? at.size() : base.size() + 1);
        if (at == wanted) return int(i);
    }
    return -1;
}

const ComponentType* Template::RootType() const {
    return nodes.empty() || nodes.front().parts.empty() ? nullptr : nodes.front().parts.front().type;
}

// ---- making copies ----

void Template::Build(World& world, GameObject* parent, std::vector<GameObject*>& objects, std::vector<JsonProblem>* found) const {
    objects.reserve(nodes.size());
    std::vector<Component*> components;  // of all nodes, in order
    for (const Node& node : nodes) {
        GameObject& object = world.Create(node.name, node.parent < 0 ? parent : objects[size_t(node.parent)]);
        object.SetActive(node.parent >= 0 && node.active);  // roots wait until all stands
        object.SetLayer(node.layer);
        if (!node.tag.empty()) object.SetTag(node.tag);
        object.SetLocalPosition(node.position);
        if (!(node.rotation == Vec3())) object.SetLocalAngles(node.rotation);
        object.SetLocalScale(node.scale);
        for (const Part& part : node.parts) {
            if (!part.type->create) continue;
            Component& component = object.Add(*part.type);
            if (!part.enabled) component.SetEnabled(false);
            components.push_back(&component);
        }
        objects.push_back(&object);
    }

    int root = 0;  // where the paths of the value in work begin
    const auto objectAt = [&](std::string_view at) -> GameObject* {
        const int index = FindNode(at, root);
        return index < 0 ? nullptr : objects[size_t(index)];
    };
    JsonReading reading;
    reading.problems = found;
    reading.references = [&](const Json& json, const Type& type, void* value) {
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
                    GameObject* object = objectAt(text.object);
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
                GameObject* object = json.IsText() ? objectAt(text.object) : nullptr;
                if (!object) return false;
                if (type.kind == Kind::Object) return ops.assign(value, object);
                for (const auto& component : object->Components())
                    if ((text.type.empty() || text.type == component->GetType().name) && ops.assign(value, component.get())) return true;
                ops.assign(value, nullptr);
                return false;
            }
        }
    };
    size_t next = 0;
    for (size_t i = 0; i < nodes.size(); ++i) {
        for (const Part& part : nodes[i].parts) {
            if (!part.type->create) continue;
            Component& component = *components[next++];
            for (const Value& value : part.values) {
                root = value.base;
                const std::string where = found ? nodes[i].path + ":" + part.type->name + "." + value.member->name : std::string();
                ReadJsonValue(*value.json, *value.member->type, value.member->In(static_cast<void*>(&component)), reading, where);
            }
        }
    }
}

GameObject& Template::Instantiate(World& world, GameObject* parent) const {
    if (nodes.empty()) throw std::logic_error(path + ": an empty template");
    std::vector<GameObject*> objects;
    Build(world, parent, objects, nullptr);
    if (nodes.front().active) objects.front()->SetActive(true);
    return *objects.front();
}

std::vector<GameObject*> Template::InstantiateScene(World& world) const {
    std::vector<GameObject*> objects, roots;
    Build(world, nullptr, objects, nullptr);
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

}  // namespace engine
