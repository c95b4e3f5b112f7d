/*
 * Puts the table of items to two uses. The command builds things with ItemTable::Make, photographs
 * them and lays the pictures in a grid on one sheet. The checker builds the things only to see
 * whether Make throws, and also compares the names in pictures.json with the items and the money
 * sprites. A fault ends the command at once, while the checker collects faults as texts and goes
 * on where it can.
 */
#include <cstdio>
#include <cstring>
#include <stdexcept>

#include "data/Purses.h"
#include "text/GameResourceDescTool.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/photo/ItemTable.h"

using namespace engine;

namespace content {
namespace {

/// All things of the table on one sheet, to lay beside each other after a change.
int PhotographItems(Arguments arguments) {
    if (arguments.size() < 2) throw std::runtime_error("expected the table of items and a picture's name");
    const auto json = LoadJson(arguments[0]);
    const ItemTable table(*json);
    std::vector<std::pair<std::string, Variant>> wishes;
    if (arguments.size() < 3) {
        for (const Json& item : (*json)["items"]) wishes.push_back({std::string(item.Name()), {}});
    } else {  // one form in all series and rarities
        // Eight rarities meet the eight columns below, so each row of the sheet is one series.
        for (const Json& series : (*json)["series"])
            for (int rarity = 1; rarity <= 8; ++rarity) wishes.push_back({arguments[2], {std::string(series.Name()), rarity, {}, {}, {}}});
    }

    constexpr int Side = 100, Border = 4;
    // Rounds up, so that a last row that isn't full still gets its space: 31 things in 15 columns
    // give (31 + 14) / 15 = 3 rows.
    const int columns = arguments.size() < 3 ? 15 : 8, rows = (int(wishes.size()) + columns - 1) / columns;
    Pixels sheet(columns * (Side + Border), rows * (Side + Border));
    for (size_t i = 0; i < sheet.data.size(); i += 4) {
        const uint8_t ground[4] = {70, 74, 110, 255};
        std::memcpy(&sheet.data[i], ground, 4);
    }
    for (int i = 0; i < int(wishes.size()); ++i) {
        const ItemTable::Item item = table.Make(wishes[size_t(i)].first, wishes[size_t(i)].second);
        const Pixels picture = Photograph(item.mesh, item.pose, Side);
        for (int y = 0; y < Side; ++y)
            for (int x = 0; x < Side; ++x) {
                // The 2 is half of Border, which centres the picture in its cell. In 15 columns,
                // picture 16 is in column 1 and row 1 and starts at 104 + 2 = 106 both ways.
                uint8_t* to = sheet.At(i % columns * (Side + Border) + x + 2, i / columns * (Side + Border) + y + 2);
                const uint8_t* from = picture.At(x, y);
                // Mixes by the picture's alpha; 127 makes the division round to the nearest. 200
                // at alpha 128 over 70 gives (25600 + 8890 + 127) / 255 = 135. The sheet's own
                // alpha stays 255.
                for (int c = 0; c < 3; ++c) to[c] = uint8_t((from[c] * from[3] + to[c] * (255 - from[3]) + 127) / 255);
            }
    }
    if (!WritePng(sheet, arguments[1])) throw std::runtime_error("cannot write " + arguments[1]);
    return 0;
}

const Checker itemChecker("items", [](const std::string& source) {
    std::vector<std::string> faults;
    String error;
    const auto json = Json::Load(source + "/look/items.json", &error);
    // Nothing below can be checked without the table, so this error is returned alone.
    if (!json) return std::vector<std::string>{error};
    const ItemTable table(*json);
    for (const Json& item : (*json)["items"])
        for (const Json& series : (*json)["series"]) {
            const std::string name(item.Name());
            try {
                table.Make(name, {item["sockets"].IsObject() ? std::string(series.Name()) : "", 8, {}, {}, {}});
            } catch (const std::exception& fault) {
                faults.push_back("look/items.json: " + name + ": " + fault.what());
                // One fault for a thing is enough; the other series would mostly repeat it.
                break;
            }
        }
    const auto pictures = Json::Load(source + "/look/pictures.json", &error);
    if (!pictures) return std::vector<std::string>{error};
    const Json& sprites = (*pictures)["sprites"];
    for (const Json& sprite : sprites)
        if (!(*json)["items"].Has(sprite.Text()))
            faults.push_back("look/pictures.json: " + std::string(sprite.Name()) + " shows no thing of look/items.json");
    using Money = game::GameResourceDescTool;
    for (const game::Purse& purse : game::Purses)
        for (const String& name : {Money::BuildPointSprName(purse.type, 0), Money::BuildPointSmallSprName(purse.type)})
            if (!name.empty() && !sprites.Has(name.View()))
                faults.push_back("look/pictures.json: a money has no " + std::string(name.View()));
    return faults;
});

const Command photograph("items", "TABLE PICTURE [FORM]", "photographs all things, or one in every series and rarity", PhotographItems);

}  // namespace
}  // namespace content
