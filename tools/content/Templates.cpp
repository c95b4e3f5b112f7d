/*
 * Registers the maker of the game's templates. It collects JSON texts by their paths, first from
 * the functions that make them in code and then from the compiled layouts, writes each to a file
 * of its own, and copies the hand-made ones over the result. The order decides who wins when two
 * have the same path. Beside its sources the maker is given DeclaredClasses, which describes the
 * program's own types as text, since templates depend on these as well.
 */
#include <filesystem>
#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/object/Members.h"
#include "tools/content/Command.h"
#include "tools/content/WriteFile.h"
#include "tools/content/layout/Builder.h"
#include "tools/content/made/BattleTemplates.h"
#include "tools/content/made/DuelTemplates.h"
#include "tools/content/made/EffectTemplates.h"
#include "tools/content/made/Scenes.h"
#include "tools/content/made/StageTemplates.h"
#include "tools/content/play/PlayTemplates.h"
#include "ui/Screen.h"

namespace content {
namespace {

namespace fs = std::filesystem;

/// Layouts ask for a value by its name: the names are those of the enumerations in a member's records.
std::string NamesAskedBy(const engine::Member& member) {
    // Stays empty unless the member is a list of records. Then each of their enumerations adds its
    // names: one with the names A and B gives "A|B|". A list of enumeration values counts like a
    // single value.
    std::string text;
    const engine::RecordType* record = member.type->kind == engine::Kind::List ? member.type->element->record : nullptr;
    if (!record) return text;
    for (const engine::Member& own : record->members) {
        const engine::Type& value = own.type->kind == engine::Kind::List ? *own.type->element : *own.type;
        if (!value.enumeration) continue;
        for (const auto& name : value.enumeration()->names) text += std::string(name.name) + "|";
    }
    return text;
}

/// Everything that the classes declare: whoever changes a member gets new templates.
std::string DeclaredClasses() {
    // A class Door with the base Part, a member `side` of kind 3 and a method Open becomes
    // "Door:Part{side 3,Open()}". Renaming, adding or removing one of these changes the text, and
    // so does another kind or base.
    std::string text;
    for (const engine::ComponentType* type : engine::ComponentType::All()) {
        text += std::string(type->name) + ":" + (type->base ? type->base->name : "") + "{";
        for (const engine::Member& member : type->members)
            text += std::string(member.name) + " " + std::to_string(int(member.type->kind)) + NamesAskedBy(member) + ",";
        for (const engine::Method& method : type->methods) text += std::string(method.name) + "()";
        text += "}";
    }
    for (const auto& [number, screen] : game::Screens::Declared())  // buttons say their titles
        if (const game::ScreenTitle* title = screen.title.Always(); title && title->key)
            text += std::string(game::NameOf(game::ViewType(number))) + "=" + title->key + ";";
    return text;
}

/// Hand-made templates and scenes are taken as they are, others are made from layouts.
const Maker templates("template",
                      {"template", "layout", "text", "look/theme.json", "look/effects.json", "look/places.json", "look/props.json",
                       "actiondata", "play", "look/figures.json", "look/poses.json", "data", "sound/music.json"},
                      [](const std::string& source, const std::string& output) {
                          MadeTemplates made;
                          MakeScenes(source, made);
                          MakeEffectTemplates(source, made);
                          MakeStageTemplates(source, made);
                          MakeDuelTemplates(source, made);
                          MakeBattleTemplates(source, made);
                          MakePlayTemplates(source, made);
                          const CompiledLayouts layouts = CompileLayouts(source);
                          // A fault in a layout is only logged: the templates that did come out
                          // are still written.
                          for (const std::string& fault : layouts.faults) engine::LogWarning(fault);
                          // A layout replaces what was made in code for the same path.
                          for (const auto& [path, json] : layouts.templates) made[path] = json;
                          for (const auto& [path, json] : made) {
                              // Paths may contain folders, which have to exist before the file can
                              // be opened.
                              const fs::path file = output + "/" + path + ".json";
                              fs::create_directories(file.parent_path());
                              WriteFile(file.string(), json);
                          }
                          // Comes last so that hand-made files replace made ones of the same name.
                          // Without `overwrite_existing` the copy would throw at the first such
                          // file.
                          fs::copy(source + "/template", output, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
                      }, nullptr, DeclaredClasses);

}  // namespace
}  // namespace content
