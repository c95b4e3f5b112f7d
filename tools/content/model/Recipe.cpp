/*
 * Finds the values of a figure by looking through layers, and turns materials into surfaces. The
 * constructor stacks the layers from the costume down to the defaults; the other methods read
 * through operator[], except where something has to come from the figure itself. Layers are
 * pointers into the table, which must outlive the recipe.
 */
#include "tools/content/model/Recipe.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/scenery/SceneryParts.h"

namespace content {

using namespace engine;

namespace {

constexpr int GildedCostume = 1;  // everybody has it, made by one rule

// Adding a half rounds to the nearest step: 0.5 becomes 128.
uint8_t Share(float value) { return uint8_t(Clamp01(value) * 255 + 0.5f); }

Costume::Surface Look(const Json& material, Color color) {
    const float darker = material["mul"].Float(1);
    const Color mixed{color.r * darker, color.g * darker, color.b * darker, 1};
    return {mixed.Packed(), {Share(material["glow"].Float()), Share(material["grain"].Float(0.6f)), Share(material["shine"].Float()), 0}};
}

}  // namespace

// The table's gilded set steps in for costume 1 when the figure has none of its own. "like"
// reaches one figure deep: a "like" of that other figure isn't followed.
Recipe::Recipe(const Json& table, std::string_view figure, int costume) : table(table), own(&table["figures"][figure]) {
    if (own->IsNull()) throw std::runtime_error("no figure " + std::string(figure));
    if (costume) {
        const Json& set = (*own)["costumes"][std::to_string(costume)];
        layers.push_back(set.IsNull() && costume == GildedCostume ? &table["about"]["gilded"] : &set);
    }
    layers.push_back(own);
    if ((*own)["like"].IsText()) layers.push_back(&table["figures"][(*own)["like"].Text()]);
    layers.push_back(&table["defaults"]);
}

// Values aren't merged: a list in a costume hides the figure's whole list of that name.
const Json& Recipe::operator[](std::string_view name) const {
    for (const Json* layer : layers)
        if (layer->Has(name)) return (*layer)[name];
    return (*layers.back())[name];
}

// "none" in an upper layer ends the search there and is then removed, so a costume can take off a
// hat that the figure wears.
std::vector<std::string_view> Recipe::Pieces(std::string_view group) const {
    const Json& value = (*this)[group];
    std::vector<std::string_view> names;
    if (value.IsText()) names.push_back(value.Text());
    for (const Json& name : value) names.push_back(name.Text());
    std::erase(names, "none");
    return names;
}

// "shapes" can be replaced by a costume or taken over through "like", but "more" is read from the
// figure itself and is added in either case.
std::vector<const Json*> Recipe::OwnShapes() const {
    std::vector<const Json*> shapes;
    for (const Json& shape : (*this)["shapes"]) shapes.push_back(&shape);
    for (const Json& shape : (*own)["more"]) shapes.push_back(&shape);
    return shapes;
}

std::vector<int> Recipe::Costumes() const {
    std::vector<int> numbers{0, GildedCostume};
    for (const Json& set : (*own)["costumes"]) {
        // A name that isn't a number stays 0, which is already in the list, and so adds nothing.
        int number = 0;
        std::from_chars(set.Name().data(), set.Name().data() + set.Name().size(), number);
        if (std::find(numbers.begin(), numbers.end(), number) == numbers.end()) numbers.push_back(number);
    }
    return numbers;
}

Costume::Surface Recipe::Surface(std::string_view name) const {
    // A dye may put another material in the place of the one asked for; without one, the name
    // stands for itself. A "$name" colour is then looked up through the layers, so a costume can
    // change it.
    const Json& material = table["materials"][table["dyes"][(*this)["dyed"].Text()][name].Text(name)];
    if (material.IsNull()) throw std::runtime_error("no material " + std::string(name));
    const std::string_view color = material["colour"].Text();
    return Look(material, ColorOf(color.starts_with('$') ? (*this)[color.substr(1)].Text() : color));
}

// For things that have no Recipe: `colors` is asked first, then `defaults`.
Costume::Surface SurfaceOf(const Json& material, const Json& colors, const Json& defaults) {
    const std::string_view color = material["colour"].Text();
    if (!color.starts_with('$')) return Look(material, ColorOf(color));
    const std::string_view name = color.substr(1);
    return Look(material, ColorOf(colors.Has(name) ? colors[name].Text() : defaults[name].Text()));
}

}  // namespace content
