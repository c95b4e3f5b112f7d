#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {
class JsonWriter;
}

namespace content {

/// A rectangle on the screen: units from the upper left corner, downwards.
struct Area {
    double x = 0, y = 0, width = 0, height = 0;

    Area Inset(double by) const { return {x + by, y + by, width - 2 * by, height - 2 * by}; }
};

/// An object of a template in the making, at the middle of its area. Written, it has the form that engine::Template reads.
class Node {
public:
    /// One component with the values that differ from the class's own.
    class Component {
    public:
        explicit Component(std::string type) : type(std::move(type)) {}
        Component& Set(const char* name, const char* value);
        Component& Set(const char* name, const std::string& value) { return Set(name, value.c_str()); }
        Component& Set(const char* name, bool value) { return SetJson(name, value ? "true" : "false"); }
        Component& Set(const char* name, int value) { return SetJson(name, std::to_string(value)); }
        Component& Set(const char* name, double value);
        /// An object, or with a class one of its components.
        Component& Set(const char* name, const Node& value, const char* component = nullptr);
        Component& SetJson(const std::string& name, std::string json);
        bool Has(std::string_view name) const;
        int NumberOf(std::string_view name) const;  // 0 where nothing is set
        const std::string& Type() const { return type; }
        void Become(std::string derived) { type = std::move(derived); }

    private:
        friend class Node;
        std::string type;
        std::vector<std::pair<std::string, std::string>> values;
    };

    Node(std::string name, Area area, int layer = -1) : area(area), layer(layer), name(std::move(name)) {}
    Node(const Node&) = delete;  // children know their parent

    /// Names are made unique among siblings, since references go by them.
    Node& Add(std::string childName, Area childArea);
    /// An instance of another template in the middle of the area.
    Node& AddTemplate(std::string childName, Area childArea, std::string path);
    Component& With(std::string type);
    Component* Find(std::string_view type);
    std::deque<Component>& Components() { return components; }

    /// How members of the template refer to it: the names from below the root, with slashes.
    std::string Path() const;
    std::string Reference(const char* component = nullptr) const { return Path() + (component ? std::string(":") + component : ""); }
    const std::string& Name() const { return name; }
    bool IsTemplate() const { return !nested.empty(); }  // then it has components already, which stand in that one's file
    Node* Parent() const { return parent; }
    const std::deque<Node>& Children() const { return children; }
    std::deque<Node>& Children() { return children; }

    Area area;
    int layer;  // -1: as above it
    bool isActive = true;

    void Write(engine::JsonWriter& writer) const;
    std::string ToJson() const;

private:
    std::string name, nested;
    Node* parent = nullptr;
    std::deque<Component> components;  // neither these nor children move: others refer to them
    std::deque<Node> children;
};

/// Texts as a member that is a list takes them.
std::string ListOf(const std::vector<std::string>& texts);
/// Several roots make a scene.
std::string SceneJson(const std::deque<Node>& roots);

}  // namespace content
