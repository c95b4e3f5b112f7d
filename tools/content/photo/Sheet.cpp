/*
 * Decodes the named pictures, lays them row by row into cells as large as the widest and the
 * highest of them, and writes the result as a PNG. Smaller pictures sit in the upper left corner
 * of their cell.
 */
#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "engine/base/Pixels.h"
#include "tools/content/Command.h"

using namespace engine;

namespace content {
namespace {

/// Finished pictures side by side on one ground, to see at a glance what the tool has made.
int LaySheet(Arguments arguments) {
    if (arguments.size() < 3) throw std::runtime_error("expected a picture's name, how many stand in a row, and pictures");
    std::vector<Pixels> pictures;
    int width = 1, height = 1;
    for (const std::string& name : arguments.subspan(2)) {
        std::ifstream file(name, std::ios::binary);
        const std::string bytes{std::istreambuf_iterator<char>(file), {}};
        pictures.push_back(DecodePicture(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()));
        if (pictures.back().data.empty()) throw std::runtime_error(name + " is no picture");
        width = std::max(width, pictures.back().width);
        height = std::max(height, pictures.back().height);
    }
    // Text that is no number counts as 0 and gives one column. Rows are rounded up: 7 pictures in
    // 3 columns need (7 + 2) / 3 = 3.
    const int columns = std::max(std::atoi(arguments[1].c_str()), 1), rows = (int(pictures.size()) + columns - 1) / columns;
    Pixels sheet(columns * width, rows * height);
    for (size_t i = 0; i < sheet.data.size(); i += 4) {
        constexpr uint8_t Ground[4] = {58, 62, 96, 255};
        std::memcpy(&sheet.data[i], Ground, 4);
    }
    for (int i = 0; i < int(pictures.size()); ++i)
        for (int y = 0; y < pictures[size_t(i)].height; ++y)
            for (int x = 0; x < pictures[size_t(i)].width; ++x) {
                const uint8_t* from = pictures[size_t(i)].At(x, y);
                uint8_t* to = sheet.At(i % columns * width + x, i / columns * height + y);
                // Blends by the picture's alpha; 127 rounds to the nearest. 200 at alpha 128 over
                // 58 gives (25600 + 7366 + 127) / 255 = 129. The sheet's own alpha stays 255.
                for (int c = 0; c < 3; ++c) to[c] = uint8_t((from[c] * from[3] + to[c] * (255 - from[3]) + 127) / 255);
            }
    if (!WritePng(sheet, arguments[0])) throw std::runtime_error("cannot write " + arguments[0]);
    return 0;
}

const Command sheet("sheet", "PICTURE COLUMNS PICTURES...", "lays finished pictures side by side", LaySheet);

}  // namespace
}  // namespace content
