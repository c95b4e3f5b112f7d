#pragma once

#include <map>
#include <string>

#include "engine/json/Json.h"
#include "tools/content/model/MakeModels.h"
#include "tools/content/photo/ItemTable.h"
#include "tools/content/photo/Portrait.h"

namespace content {

/// Takes every picture that the game's data asks for: things and equipment for tiles, skills on their discs, portraits.
///
/// Each becomes a file of its own, since a player sees few of them at a time: item/sword-yard-4.png, skill/anvil-earth.png,
/// portrait/tallo.png. Beside them stand the tables that say which number has which picture.
class PictureMaker {
public:
    explicit PictureMaker(const std::string& source);

    void AddItems();
    void AddSkills();
    void AddPortraits();
    /// What stands in the yards of houses.
    void AddOrnaments();
    /// Pictures that screens ask for by names of their own.
    void AddNamed();
    void AddRunner();
    /// Takes the pictures that were added, by all processors.
    void Write(const std::string& output) const;

private:
    using Take = engine::Func<engine::Pixels()>;

    /// The picture's name; the same thing is taken once.
    std::string AddItem(const std::string& thing, const Variant& variant);
    void AddItemType(const engine::Json& rule, int type, int mostRarity);
    void AddMeal(int type);
    void AddOwnWeapon(int type, int rarity);
    std::string AddSkill(const std::string& thing, const std::string& element, const std::string& kind);
    engine::Pixels TakeSkill(const std::string& thing, const std::string& element, const std::string& disc) const;

    const engine::Json& FigureOf(int race) const;
    std::string ElementOf(int race) const;
    std::map<std::string, engine::Color> ElementColors(const std::string& element) const;

    engine::Ptr<const engine::Json> items, rules, figures, frames, models, heroes, skills, skillIndex, itemRows, ornaments;
    ItemTable things;
    ModelMaker modelMaker;

    std::map<std::string, Take> pictures;  // by file
    struct Row {
        int type, subType;
        std::string picture;
    };
    std::vector<Row> itemIcons, ornamentIcons, skillIcons, portraits, illustrations;
    std::map<std::string, std::string> named;  // files by name
};

}  // namespace content
