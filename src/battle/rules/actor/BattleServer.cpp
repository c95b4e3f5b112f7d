/*
 * Keeps one server for each world: a BattleServer takes the seat in the application's world when
 * built and Of reads it from there.
 */
#include "battle/rules/actor/BattleServer.h"

#include "battle/rules/actor/IActor.h"
#include "engine/app/Application.h"
#include "engine/object/World.h"

namespace game {
namespace {

struct Seat {
    explicit Seat(World&) {}
    BattleServer* server = nullptr;
};

}  // namespace

BattleServer::BattleServer() {
    if (Application* app = Application::Instance()) app->GetWorld().Service<Seat>().server = this;
}
BattleServer::~BattleServer() {
    Application* app = Application::Instance();
    // By now a later server may hold the seat, and clearing it would unseat that one.
    if (app && Of(app->GetWorld()) == this) app->GetWorld().Service<Seat>().server = nullptr;
}
BattleServer* BattleServer::Of(World& world) { return world.Service<Seat>().server; }
BattleServer* BattleServer::Of(const IActor& actor) { return actor.NetId != 0 ? Of(actor.GetWorld()) : nullptr; }

}  // namespace game
