#include "tools/content/draw/Svg.h"

#include <charconv>
#include <map>
#include <stdexcept>
#include <string>

#include "tools/content/draw/Colors.h"

namespace content {
namespace {

struct Element {
    std::string_view name;
    std::map<std::string_view, std::string_view> attributes;
    bool opens = false, closes = false;

    std::string_view Text(std::string_view attribute, std::string_view otherwise = {}) const {
        const auto found = attributes.find(attribute);
        return found == attributes.end() ? otherwise : found->second;
    }
    float Number(std::string_view attribute, float otherwise = 0) const;
};

std::vector<float> Numbers(std::string_view text) {
    std::vector<float> numbers;
    const char *at = text.data(), *const end = at + text.size();
    while (at < end) {
        float value;
        const auto [next, error] = std::from_chars(at, end, value);
        if (error == std::errc()) numbers.push_back(value);
        at = error == std::errc() ? next : at + 1;
    }
    return numbers;
}

float Element::Number(std::string_view attribute, float otherwise) const {
    const std::vector<float> numbers = Numbers(Text(attribute));
    return numbers.empty() ? otherwise : numbers[0];
}

/// The next element from `at` on; a name of its own for none.
Element Next(std::string_view svg, size_t& at) {
    Element element;
    at = svg.find('<', at);
    if (at == svg.npos) return element;
    const size_t end = svg.find('>', at);
    if (end == svg.npos) throw std::runtime_error("svg: a tag has no end");
    std::string_view tag = svg.substr(at + 1, end - at - 1);
    at = end + 1;
    element.closes = tag.starts_with('/') || tag.ends_with('/');
    element.opens = !tag.starts_with('/');
    if (!element.opens) tag.remove_prefix(1);
    const size_t nameEnd = tag.find_first_of(" \n\t/");
    element.name = tag.substr(0, nameEnd);
    for (size_t i = nameEnd; i < tag.size();) {
        const size_t start = tag.find_first_not_of(" \n\t/", i), equals = tag.find("=\"", i);
        if (start == tag.npos || equals == tag.npos) break;
        const size_t close = tag.find('"', equals + 2);
        if (close == tag.npos) throw std::runtime_error("svg: an attribute of <" + std::string(element.name) + "> has no end");
        element.attributes[tag.substr(start, equals - start)] = tag.substr(equals + 2, close - equals - 2);
        i = close + 1;
    }
    return element;
}

Affine TransformOf(std::string_view text) {
    Affine result;
    while (!text.empty()) {
        const size_t open = text.find('('), close = text.find(')');
        if (open == text.npos || close == text.npos) break;
        const std::string_view kind = text.substr(text.find_first_not_of(" ,"), open - text.find_first_not_of(" ,"));
        std::vector<float> n = Numbers(text.substr(open + 1, close - open - 1));
        if (n.empty()) throw std::runtime_error("svg: a transform without numbers");
        if (kind == "translate") result = result * Affine::Move(n[0], n.size() > 1 ? n[1] : 0);
        else if (kind == "scale") result = result * Affine::Scale(n[0], n.size() > 1 ? n[1] : n[0]);
        else if (kind == "rotate") result = result * Affine::Turn(n[0], n.size() > 2 ? Vec2{n[1], n[2]} : Vec2());
        else throw std::runtime_error("svg: unknown transform \"" + std::string(kind) + "\"");
        text.remove_prefix(close + 1);
    }
    return result;
}

struct Gradient {
    std::vector<Paint::Stop> stops;
    bool radial = false;
    Vec2 from, to;
};

}  // namespace

Vec2 SvgSize(std::string_view svg) {
    size_t at = 0;
    for (Element element = Next(svg, at); !element.name.empty(); element = Next(svg, at)) {
        const std::vector<float> box = Numbers(element.Text("viewBox"));
        if (element.name == "svg" && box.size() == 4) return {box[2], box[3]};
    }
    throw std::runtime_error("svg: expected a view box");
}

void DrawSvg(Canvas& canvas, std::string_view svg) {
    const Affine base = canvas.transform;
    std::vector<Affine> groups{base};
    std::map<std::string_view, Gradient> gradients;
    Gradient* open = nullptr;

    size_t at = 0;
    for (Element element = Next(svg, at); !element.name.empty(); element = Next(svg, at)) {
        if (element.name == "g") {
            if (element.opens) groups.push_back(groups.back() * TransformOf(element.Text("transform")));
            if (element.closes) groups.pop_back();
        } else if (element.name == "linearGradient" || element.name == "radialGradient") {
            if (!element.opens) continue;
            open = &gradients[element.Text("id")];
            open->radial = element.name == "radialGradient";
            open->from = {element.Number("x1"), element.Number("y1")};
            open->to = {element.Number("x2"), element.Number("y2")};
        } else if (element.name == "stop" && open) {
            Color color = ColorOf(element.Text("stop-color", "#000000"));
            color.a *= element.Number("stop-opacity", 1);
            open->stops.push_back({element.Number("offset"), color});
        } else if (element.name == "path" || element.name == "circle") {
            if (!element.opens) continue;
            const Path path = element.name == "path" ? Path::FromSvg(element.Text("d"))
                                                     : Path::Circle({element.Number("cx"), element.Number("cy")}, element.Number("r"));
            canvas.transform = groups.back() * TransformOf(element.Text("transform"));
            const auto paint = [&](std::string_view attribute, std::string_view opacity) {
                const std::string_view value = element.Text(attribute, attribute == "fill" ? "#000000" : "none");
                if (value == "none") return Paint(Color{0, 0, 0, 0});
                if (value.starts_with("url(#")) {
                    const Gradient& gradient = gradients[value.substr(5, value.size() - 6)];
                    if (gradient.stops.empty()) throw std::runtime_error("svg: unknown paint " + std::string(value));
                    if (!gradient.radial) return Paint::Line(gradient.from, gradient.to, gradient.stops);
                    const Rect box = path.Bounds();  // a radial one fills the shape's own box
                    return Paint::Around({box.x + box.width / 2, box.y + box.height / 2}, {box.width / 2, box.height / 2}, gradient.stops);
                }
                Color color = ColorOf(value);
                color.a *= element.Number(opacity, 1);
                return Paint(color);
            };
            canvas.Fill(path, paint("fill", "fill-opacity"));
            if (element.attributes.contains("stroke"))
                canvas.Stroke(path, element.Number("stroke-width", 1), paint("stroke", "stroke-opacity"));
        } else if (element.name != "svg" && element.name != "defs" && element.name != "?xml") {
            throw std::runtime_error("svg: unknown element <" + std::string(element.name) + ">");
        }
    }
    canvas.transform = base;
}

}  // namespace content
