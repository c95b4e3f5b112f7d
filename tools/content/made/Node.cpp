/*
 * Builds a tree of named objects with components and writes it out as JSON. Component values are
 * kept as finished JSON text from the moment they are set, and Write passes them through raw.
 * References between nodes are paths made of names, worked out when they are set, so a node has to
 * hang in its tree before another value refers to it. Children and components lie in deques that
 * only grow at the end, which keeps the references handed out by Add and With usable while
 * building goes on.
 */
#include "tools/content/made/Node.h"

#include <algorithm>

#include "engine/json/Json.h"

namespace content {
namespace {

std::string Quoted(std::string_view text) {
    engine::JsonWriter writer;
    writer.Text(text);
    return writer.Take();
}

}  // namespace

Node::Component& Node::Component::SetJson(const std::string& valueName, std::string json) {
    // A name that is set again keeps its place and takes the new text, so the written object has
    // no key twice.
    for (auto& [known, value] : values) {
        if (known != valueName) continue;
        value = std::move(json);
        return *this;
    }
    values.emplace_back(valueName, std::move(json));
    return *this;
}
Node::Component& Node::Component::Set(const char* valueName, const char* value) { return SetJson(valueName, Quoted(value)); }
Node::Component& Node::Component::Set(const char* valueName, double value) {
    engine::JsonWriter writer;
    writer.Float(float(value));
    return SetJson(valueName, writer.Take());
}
Node::Component& Node::Component::Set(const char* valueName, const Node& value, const char* component) {
    // The path is stored as text at this point, not as a link to the node.
    return SetJson(valueName, Quoted(value.Reference(component)));
}
bool Node::Component::Has(std::string_view valueName) const {
    return std::any_of(values.begin(), values.end(), [&](const auto& value) { return value.first == valueName; });
}

int Node::Component::NumberOf(std::string_view valueName) const {
    // A stored zero and a missing value both give 0; Has tells them apart.
    for (const auto& [known, json] : values)
        if (known == valueName) return engine::Json::Parse(json)->Int();
    return 0;
}

Node& Node::Add(std::string childName, Area childArea) {
    // Slash and colon separate the parts of a reference, so a name must not contain them.
    std::replace_if(childName.begin(), childName.end(), [](char c) { return c == '/' || c == ':' || c == '.'; }, ' ');
    const auto isTaken = [&](const std::string& wanted) {
        return std::any_of(children.begin(), children.end(), [&](const Node& child) { return child.name == wanted; });
    };
    std::string unique = childName;
    // With "Row" taken, the next one becomes "Row 2", then "Row 3".
    for (int i = 2; isTaken(unique); ++i) unique = childName + " " + std::to_string(i);
    Node& child = children.emplace_back(std::move(unique), childArea);
    child.parent = this;
    return child;
}

Node& Node::AddTemplate(std::string childName, Area childArea, std::string path) {
    Node& child = Add(std::move(childName), childArea);
    child.nested = std::move(path);
    return child;
}

Node::Component& Node::With(std::string type) { return components.emplace_back(std::move(type)); }

Node::Component* Node::Find(std::string_view type) {
    for (Component& component : components)
        if (component.type == type) return &component;
    return nullptr;
}

std::string Node::Path() const {
    // The root adds nothing to a path, and its own path is empty.
    if (!parent) return {};
    const std::string above = parent->Path();
    return above.empty() ? name : above + "/" + name;
}

void Node::Write(engine::JsonWriter& writer) const {
    writer.BeginObject().Name("name").Text(name);
    if (!nested.empty()) writer.Name("template").Text(nested);
    if (layer >= 0) writer.Name("layer").Int(layer);
    if (!isActive) writer.Name("active").Bool(false);
    if (parent) {
        // Areas are absolute, positions go from the parent's middle to the child's, with y turned
        // upwards. A strip at {400, 0, 480, 27} on a 1280 by 720 root gets x = 640 - 640 = 0 and y
        // = 360 - 13.5 = 346.5.
        const double x = area.x + area.width / 2 - parent->area.x - parent->area.width / 2,
                     y = parent->area.y + parent->area.height / 2 - area.y - area.height / 2;
        if (x != 0 || y != 0) writer.Name("position").BeginList().Float(float(x)).Float(float(y)).Int(0).EndList();
    }
    if (!components.empty()) {
        writer.Name("components").BeginList();
        for (const Component& component : components) {
            writer.BeginObject().Name("type").Text(component.type);
            for (const auto& [valueName, json] : component.values) writer.Name(valueName).Raw(json);
            writer.EndObject();
        }
        writer.EndList();
    }
    if (!children.empty()) {
        writer.Name("children").BeginList();
        for (const Node& child : children) child.Write(writer);
        writer.EndList();
    }
    writer.EndObject();
}

std::string Node::ToJson() const {
    engine::JsonWriter writer("\n");
    Write(writer);
    return writer.Take();
}

std::string ListOf(const std::vector<std::string>& texts) {
    std::string json = "[";
    // Only the opening bracket makes the size 1, so the first text gets no comma.
    for (const std::string& text : texts) json += (json.size() > 1 ? ",\"" : "\"") + text + "\"";
    return json + "]";
}

std::string SceneJson(const std::deque<Node>& roots) {
    engine::JsonWriter writer("\n");
    writer.BeginObject().Name("roots").BeginList();
    for (const Node& root : roots) root.Write(writer);
    writer.EndList().EndObject();
    return writer.Take();
}

}  // namespace content
