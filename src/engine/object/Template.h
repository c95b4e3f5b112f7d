#pragma once

#include <vector>

#include "engine/base/Ptr.h"
#include "engine/json/Json.h"
#include "engine/object/Component.h"
#include "engine/record/RecordJson.h"

namespace engine {

class GameObject;
class World;

/// An authored tree of objects, made as often as needed. Scenes have the same form.
///
///     { "name": "LevelUpPopup", "layer": 22, "position": [0, 0, 0], "rotation": [0, 0, 0], "scale": 1, "active": true, "tag": "",
///       "components": [ { "type": "UIActorLevelUpPopup", "labelCurLevel": "Sheet/Level", "enabled": true } ],
///       "children": [ { "name": "Sheet", ... },
///                     { "name": "Close", "template": "ui/CloseButton",
///                       "override": { "Icon:UISprite": { "sprite": "close" }, "Label": { "active": false } } } ] }
///
/// A reference is the path of an object from the template's root ("" is the root itself), with ":Class" where an object has several
/// components that fit. An event is a list of such references with a method: ["Sheet:UIActorLevelUpPopup.OnClose"]. Pictures, sounds
/// and other templates are named by path. What is unknown or doesn't fit is reported when the template is read, and skipped.
class Template {
public:
    static constexpr const char* AssetKind = "template";

    /// Finds the templates that others are nested from.
    using Finder = Func<Ptr<const Template>(const String& path)>;
    static Ptr<const Template> Read(Ptr<const Json> json, const String& path, const Finder& finder = nullptr);

    const String& Path() const { return path; }
    const std::vector<JsonProblem>& Problems() const { return problems; }

    /// A new tree below `parent`, or a root. Its hooks run before the call returns, when it and all above it are active.
    /// Values are copied, references lead into the copy.
    GameObject& Instantiate(World& world, GameObject* parent = nullptr) const;
    /// All roots of a scene, switched on together once every one of them stands.
    std::vector<GameObject*> InstantiateScene(World& world) const;

    // ---- for workshops, where templates change while the program runs ----
    /// From now on every copy is remembered.
    static void FollowCopies();
    struct ChangedCopy {
        GameObject* root;
        bool isRebuilt;  // it has other objects, components or bindings than before
    };
    /// Reads the templates of all copies that still stand again, by `finder`, and changes each copy where its template has: what the game
    /// has set since stays.
    static std::vector<ChangedCopy> RenewCopies(const Finder& finder);

private:
    struct Value {
        const Member* member;
        const Json* json;
        int base;  // the node from which its references are counted: the root of the template it was written in
    };
    struct Part {
        const ComponentType* type;
        std::vector<Value> values;
        bool enabled = true;
    };
    struct Node {
        String name, tag, path;  // path from its root
        int parent;              // -1: a root
        int layer = 0;
        Vec3 position, rotation, scale{1, 1, 1};
        bool active = true;
        std::vector<Part> parts;
    };

    class Binder;
    struct Copy;
    static std::vector<Copy>* copies;  // null: nobody follows them
    void Remember(const std::vector<GameObject*>& objects) const;
    ChangedCopy Change(Copy& copy) const;
    static bool BindAlike(const Node& a, const Node& b);
    bool Names(const Json& json, int root, const std::vector<bool>& isWanted) const;
    std::vector<std::string> PlacesOfNodes() const;

    void AddNode(const Json& json, int parent, int root, const Finder& finder, int depth);
    void SetNode(Node& node, const Json& json);
    void SetPart(Part& part, const Json& json, int base, const std::string& where);
    void Override(const Json& overrides, int root, int base);
    int FindNode(std::string_view nodePath, int root) const;
    void Report(const std::string& where, std::string what) { problems.push_back({where, std::move(what)}); }
    GameObject& BuildNode(const Node& node, World& world, GameObject* parent) const;
    void Build(World& world, GameObject* parent, std::vector<GameObject*>& objects, std::vector<JsonProblem>* found) const;

    String path;
    std::vector<Node> nodes;   // parents before their children
    Dict<String, int> places;  // of the first root's nodes, by path
    std::vector<Ptr<const Json>> texts;
    std::vector<JsonProblem> problems;
    std::weak_ptr<const Template> self;
};

}  // namespace engine
