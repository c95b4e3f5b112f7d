// Where the story joins the rest of the game.

#include "adventure/AdventureCoreData.h"
#include "data/BalanceDataLoader.h"

namespace game {
namespace {

const struct Reader {
    Reader() {
        BalanceDataLoader::adventureReader = [](const List<uint8_t>& bytes) {
            return std::static_pointer_cast<void>(AdventureTool::FileHandler::LoadFromServerData(bytes));
        };
    }
} reader;

}  // namespace
}  // namespace game
