/*
 * Changes the costume of one of the company's heroes from the words of a script and, if a fourth
 * word is given, puts a newly made weapon into his hand. Wrong input ends the step with an
 * exception that says what was expected.
 */
#include <cstdlib>
#include <stdexcept>

#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "data/Global.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "engine/app/Driver.h"

// "dress 3 5 101" in a script: the company's hero of race 3 wears costume 5 and holds a weapon of type 101, until the next sign-in.

namespace game {
namespace {

const DriverStep dress("dress", [](const std::vector<std::string>& words) {
    if (words.size() < 3) throw std::runtime_error("expected a hero's race and a costume, and a weapon's type if it shall be another");
    TeamSchema& company = Team();
    const Ptr<ActorSchema> hero = company.FindActorByRaceType(std::atoi(words[1].c_str()));
    if (!hero) throw std::runtime_error("the company has no hero of race " + words[1]);
    // Words are read with atoi, so one that is no number counts as 0.
    hero->costume = std::atoi(words[2].c_str());
    if (words.size() < 4) return true;
    const auto weapon = std::make_shared<ItemSchema>();
    weapon->_id = Global::CreateObjectId();
    weapon->type = std::atoi(words[3].c_str());
    weapon->rarity = 4;
    weapon->level = 1;
    // Asked before anything is replaced, so a weapon that doesn't fit never reaches the hero's
    // slot.
    if (!ItemSchemaUtil::CanEquip(*weapon, *hero)) throw std::runtime_error("that hero can't wear an item of type " + words[3]);
    return ActorSchemaUtil::ReplaceEquipItemOfActor(*hero, int32_t(EquipSlotType::NormalWeapon), weapon, company, 0);
});

}  // namespace
}  // namespace game
