/*
 * Builds the scenes as trees of nodes and stores their JSON in a map under "scene/NAME". Most come
 * from a fixed table; nights are added from the files in template/night and from entries of
 * look/places.json. Each goes through Made, which puts down the place, then a bare stage where one
 * is asked for, then the interface. Order matters: the table comes first, nights with files
 * replace what has their name, and nights known by their look alone take names that are still
 * free.
 */
#include "tools/content/made/Scenes.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <stdexcept>

#include "core/VantorHelper.h"
#include "engine/json/Json.h"
#include "engine/scene/SceneCamera.h"
#include "tools/content/LoadJson.h"

namespace content {
namespace {

constexpr Area Screen{0, 0, 1280, 720};
constexpr int PopupCameraOrder = 10;

// The pointers are borrowed: rows of the table point to literals, nights to local strings that
// must live until Made returns. A null `place` leaves out the stage, its camera and figures; where
// there is a place, `usage` and `figures` have to be set as well, because AddPlace compares and
// passes them without a test. `name` serves as the key in the table's loop, and Made doesn't read
// it.
struct Scene {
    const char *name, *mainView;
    const char *place = nullptr, *usage = nullptr;  // of its camera
    const char* figures = nullptr;                  // the template of who stands there
    const char* preloaded = nullptr;                // a view that is there at once
    const char* tools = nullptr;
    bool isStage = false;  // though nobody fights: scenes of the story have fighters who play
};
// Rows with a place are filled by position, so a new field belongs at the end of the struct. Rows
// may share figures: Arena_Lamps and Arena_Lamps_Red differ in name and place, and both have
// battle/Arena_Lamps standing in them.
const Scene Scenes[] = {
    {"Login_Season3", "LoginView", "login", "Login", "login/Travellers", "LoginView"},
    {"Camp", "CampView", "camp", "Camp", "camp/Spots"},
    {"Battle_Yard", "BattleView", "battle-yard", "Battle", "battle/Yard"},
    {"Battle_Wood", "BattleView", "battle-wood", "Battle", "battle/Wood"},
    {"Battle_Pond", "BattleView", "battle-pond", "Battle", "battle/Pond"},
    {"Battle_Mill", "BattleView", "battle-mill", "Battle", "battle/Mill"},
    {"Battle_Fields", "BattleView", "battle-fields", "Battle", "battle/Fields"},
    {"Battle_Harbour", "BattleView", "battle-harbour", "Battle", "battle/Harbour"},
    {"Battle_Gate", "BattleView", "battle-gate", "Battle", "battle/Gate"},
    {"Battle_Stage", "BattleView", "battle-stage", "Battle", "battle/Stage"},
    {"Raid_Lobby", "PlazaView", "plaza", "Battle", "battle/Raid_Lobby"},
    {"GuildSquare_desert_LV01", "GuildSquareView", "square-desert-1", "Battle", "battle/GuildSquare_desert_LV01"},
    {"GuildSquare_desert_LV02", "GuildSquareView", "square-desert-2", "Battle", "battle/GuildSquare_desert_LV02"},
    {"GuildSquare_desert_LV03", "GuildSquareView", "square-desert-3", "Battle", "battle/GuildSquare_desert_LV03"},
    {"GuildSquare_mountain_LV01", "GuildSquareView", "square-mountain-1", "Battle", "battle/GuildSquare_mountain_LV01"},
    {"GuildSquare_mountain_LV02", "GuildSquareView", "square-mountain-2", "Battle", "battle/GuildSquare_mountain_LV02"},
    {"GuildSquare_mountain_LV03", "GuildSquareView", "square-mountain-3", "Battle", "battle/GuildSquare_mountain_LV03"},
    {"GuildSquare_forest_LV01", "GuildSquareView", "square-forest-1", "Battle", "battle/GuildSquare_forest_LV01"},
    {"GuildSquare_forest_LV02", "GuildSquareView", "square-forest-2", "Battle", "battle/GuildSquare_forest_LV02"},
    {"GuildSquare_forest_LV03", "GuildSquareView", "square-forest-3", "Battle", "battle/GuildSquare_forest_LV03"},
    {"GuildSquare_castle_LV01", "GuildSquareView", "square-castle-1", "Battle", "battle/GuildSquare_castle_LV01"},
    {"GuildSquare_castle_LV02", "GuildSquareView", "square-castle-2", "Battle", "battle/GuildSquare_castle_LV02"},
    {"GuildSquare_aqua_LV01", "GuildSquareView", "square-aqua", "Battle", "battle/GuildSquare_aqua_LV01"},
    {"GuildSquare_tree_LV01", "GuildSquareView", "square-tree", "Battle", "battle/GuildSquare_tree_LV01"},
    {"Arena_Bell", "BattleView", "arena-bell", "Battle", "battle/Arena_Bell"},
    {"Arena_Garden", "BattleView", "arena-garden", "Battle", "battle/Arena_Garden"},
    {"Arena_Lamps", "BattleView", "arena-lamps", "Battle", "battle/Arena_Lamps"},
    {"Arena_Lamps_Red", "BattleView", "arena-lamps-exchanged", "Battle", "battle/Arena_Lamps"},  // as side 1 sees it
    {"FlagPvp", "BattleView", "great-stage", "Battle", "battle/FlagPvp"},
    {"Kelmar_Stronghold", "BattleView", "shut-doors", "Battle", "battle/Kelmar_Stronghold"},
    {"Manor_Yard", "BattleView", "manor-yard", "Battle", "battle/Manor_Yard"},
    {"Manor_Wood", "BattleView", "manor-wood", "Battle", "battle/Manor_Wood"},
    {"Manor_Mill", "BattleView", "manor-mill", "Battle", "battle/Manor_Mill"},
    {"House_Fort", "BattleView", "house-fort", "Battle", "battle/House_Fort"},
    {"Shan", "BattleView", "battle-shan", "Battle", "battle/Shan"},
    {"MiniGame_CookingRecipe", "CookingRecipeView", "game-kitchen", "Game", "minigame/Kitchen"},
    {"MiniGame_KnifeHit", "KnifeHitView", "game-harbour", "Game", "minigame/Harbour"},
    {"MiniGame_EllaDefense", "EllaDefenseView", "game-square", "Game", "minigame/Square"},
    {"MiniGame_MobDivision", "MobDivisionView", "game-forest", "Game", "minigame/Forest"},
    {"Chess", "ChessBattleView", "chess-table", "Chess", "chess/Table"},
    {"Adventure_01", "AdventureView", "Adventure_01", "Battle", "field/Adventure_01"},
    {"Adventure_02", "AdventureView", "Adventure_02", "Battle", "field/Adventure_02"},
    {"Adventure_03", "AdventureView", "Adventure_03", "Battle", "field/Adventure_03"},
    {"Adventure_04", "AdventureView", "Adventure_04", "Battle", "field/Adventure_04"},
    {"Adventure_05", "AdventureView", "Adventure_05", "Battle", "field/Adventure_05"},
    {"Adventure_06", "AdventureView", "Adventure_06", "Battle", "field/Adventure_06"},
    {"Adventure_201", "AdventureView", "Adventure_201", "Battle", "field/Adventure_201"},
    {.name = "Cutscene", .mainView = "BattleView", .tools = "battle/Scenes", .isStage = true},
    {.name = "Showcase", .mainView = "NullView", .tools = "showcase/Tester"},
    {.name = "Void", .mainView = "NoView"},
};

/// Cameras, popup layer, alert, pool and view root.
void AddInterface(std::deque<Node>& roots, const Scene& scene) {
    // The roots are in a deque because appending to it doesn't move the earlier ones; references
    // like this one would dangle in a vector that grows.
    Node& root = roots.emplace_back("UIRoot", Screen, game::LayerUi);
    root.With("UIRoot");
    // A mask has one bit for each layer, so layer 5 would give 1 << 5 = 32. The two cameras have
    // one bit each, which keeps popups and views apart.
    root.Add("UICamera", Screen).With("UICamera").Set("mask", 1 << game::LayerUi);
    Node& popups = root.Add("PopupCamera", Screen);
    popups.layer = game::LayerPopup;
    popups.With("UICamera").Set("mask", 1 << game::LayerPopup).Set("order", PopupCameraOrder);
    popups.Add("PopupLayer", Screen).With("PopupLayer");
    popups.AddTemplate("UIAlert", Screen, "ui/prefab/UIAlert");
    popups.AddTemplate("UIAchievementAlert", Screen, "ui/prefab/UIAchievementAlert");
    popups.AddTemplate("UIRewardAlert", Screen, "ui/prefab/UIRewardAlert");

    Node& views = root.Add("ViewRoot", Screen);
    views.With("UISpawnPool");
    Node::Component& viewRoot = views.With("ViewRoot").Set("mainViewType", scene.mainView);
    // The node has to be added before its path can be asked for. "LoginView" becomes the template
    // ui/prefab/LoginView below ViewRoot, and its path goes into a list of one. The quotes are put
    // on by hand without escaping, so the path must not contain any.
    if (scene.preloaded) {
        const Node& view = views.AddTemplate(scene.preloaded, Screen, std::string("ui/prefab/") + scene.preloaded);
        viewRoot.SetJson("preloadedViews", "[\"" + view.Path() + "\"]");
    }
    if (scene.tools) root.AddTemplate("Tools", Screen, scene.tools);
}

void AddPlace(std::deque<Node>& roots, const Scene& scene) {
    Node& stage = roots.emplace_back("Stage", Screen);
    Node& camera = stage.Add("Camera", Screen);
    camera.With("SceneCamera").Set("usage", scene.usage);
    // The usage picks what steers the camera: "Battle" and "Chess" have a controller each, others
    // such as "Login" or "Game" get none. "Battle" also brings in the template battle/Scenes
    // below.
    if (std::string_view(scene.usage) == "Battle") camera.With("CameraController");
    if (std::string_view(scene.usage) == "Chess") camera.With("ChessCameraController");
    stage.With("PlaceView").Set("place", scene.place).Set("camera", camera);
    stage.AddTemplate("Figures", Screen, scene.figures);
    if (std::string_view(scene.usage) == "Battle") stage.AddTemplate("Scenes", Screen, "battle/Scenes");
}

// A row with both a place and `isStage` would get two roots called "Stage", so `isStage` is for
// rows without a place, such as Cutscene. With neither, as for Void, the interface is the only
// root.
std::string Made(const Scene& scene) {
    std::deque<Node> roots;
    if (scene.place) AddPlace(roots, scene);
    if (scene.isStage) roots.emplace_back("Stage", Screen).With("Stage");
    AddInterface(roots, scene);
    return SceneJson(roots);
}

// The letter is taken as unsigned char because std::tolower is undefined for negative values,
// which a plain char may hold.
std::string InSmallLetters(std::string word) {
    std::ranges::transform(word, word.begin(), [](unsigned char letter) { return char(std::tolower(letter)); });
    return word;
}

// Only the first letter changes: "mill" gives "Mill". An empty word stays empty, since name[0] is
// then the terminating null, which toupper returns as it is.
std::string WithCapital(std::string_view word) {
    std::string name(word);
    name[0] = char(std::toupper(static_cast<unsigned char>(name[0])));
    return name;
}

/// Nights of which only the look is their own: places that lie on a battle's ground.
void MakeNightsByLook(const engine::Json& places, MadeTemplates& made) {
    constexpr std::string_view Night = "night-", Ground = "battle-";
    for (const engine::Json& look : places) {
        const std::string place(look.Name()), ground(look["on"].Text());
        // Both beginnings are needed. "night-frost" on "battle-wood" passes and gives
        // scene/Battle_FrostNight with the figures of battle/Wood; a night on other ground, or a
        // place that is no night, is left alone.
        if (!place.starts_with(Night) || !ground.starts_with(Ground)) continue;
        const std::string name = WithCapital(place.substr(Night.size())), scene = "scene/Battle_" + name + "Night";
        const std::string figures = "battle/" + WithCapital(ground.substr(Ground.size()));
        // A night that has its own file was made before this and keeps its own figures.
        if (!made.contains(scene))
            made[scene] = Made(
                {.name = name.c_str(), .mainView = "BattleView", .place = place.c_str(), .usage = "Battle", .figures = figures.c_str()});
    }
}

/// A night looks like the place "night-NAME" where there is one, else like its ground.
void MakeNights(const std::string& source, MadeTemplates& made) {
    namespace fs = std::filesystem;
    // This is the beginning of a template's path, with a slash; places have a hyphen instead, as
    // in "battle-wood".
    constexpr std::string_view Ground = "battle/";
    const fs::path nights = source + "/template/night";
    // Without the directory nothing more happens, not even for nights by their look, as those are
    // made at the end of this function.
    if (!fs::exists(nights)) return;
    // This may be null, so both uses below test it first.
    const engine::Ptr<const engine::Json> places = engine::Json::Load(source + "/look/places.json");
    for (const auto& entry : fs::directory_iterator(nights)) {
        const engine::Ptr<const engine::Json> night = LoadJson(entry.path().string());
        const std::string ground((*night)["template"].Text()), name = entry.path().stem().string(), figures = "night/" + name;
        if (!ground.starts_with(Ground)) throw std::runtime_error(entry.path().string() + ": its template is no battle's ground");
        std::string place = "night-" + InSmallLetters(name);
        // First.json with the template "battle/Wood" asks for the place "night-first" and, where
        // that is missing, takes "battle-wood". The figures are "night/First" either way, and the
        // scene is scene/Battle_FirstNight.
        if (!places || !places->Has(place)) place = "battle-" + InSmallLetters(ground.substr(Ground.size()));
        made["scene/Battle_" + name + "Night"] =
            Made({.name = name.c_str(), .mainView = "BattleView", .place = place.c_str(), .usage = "Battle", .figures = figures.c_str()});
    }
    // This has to follow the loop, since it skips the names that the loop has filled.
    if (places) MakeNightsByLook(*places, made);
}

}  // namespace

void MakeScenes(const std::string& source, MadeTemplates& made) {
    for (const Scene& scene : Scenes) made[std::string("scene/") + scene.name] = Made(scene);
    MakeNights(source, made);
}

}  // namespace content
