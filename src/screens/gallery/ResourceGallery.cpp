// What a thing looks like, whatever it is, and what else screens about things are put together from. Opened from the scene "Components".

#include "account/economy/GameResourceDataUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/Purses.h"
#include "data/RaceUtil.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/gallery/BuiltInRows.h"
#include "screens/parts/notifier/UINotifier.h"
#include "showcase/UIEffectTexture.h"
#include "ui/UIPopupBase.h"
#include "ui/UIProgressBarFiller.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {
namespace {

/// Badges that always count the same.
struct GalleryContext : NotifierContextBase {};
// Shares GalleryContext with the three counts registered below. The context has no fields and each
// count ignores it, so the badges show 0, 1 and 120 whatever the account holds.
class UIGalleryContextNotifier : public UINotifierEx<GalleryContext> {
    COMPONENT(UIGalleryContextNotifier, UINotifierEx<GalleryContext>)
};
MEMBERS(UIGalleryContextNotifier)
const Notifies<GalleryContext> nothing(NotifierType::MailOpened, [](const GalleryContext&) { return 0; });
const Notifies<GalleryContext> one(NotifierType::Friendship, [](const GalleryContext&) { return 1; });
const Notifies<GalleryContext> many(NotifierType::EquipNew, [](const GalleryContext&) { return 120; });

}  // namespace

class UIResourceGalleryPopup : public UIPopupBase {
    COMPONENT(UIResourceGalleryPopup, UIPopupBase)
public:
    // Each call moves the bar on by one step: from 20 to 160, then 300, then back to 20. The
    // return to 20 comes with level 4 against an old level of 3, so every third call shows a level
    // gained.
    void Fill() {
        _exp = _exp >= 300 ? 20 : _exp + 140;
        if (filler) filler->Fill({.maxExp = 400, .newExp = _exp, .newLevel = _exp == 20 ? 4 : 3, .oldLevel = 3, .maxLevel = 60});
        if (glow) glow->Spawn("rewardGlow");
    }

protected:
    void OnStart() override {
        // With the item rows already loaded the popup is filled at once. Otherwise they are loaded
        // first, and Show runs only if that reports success; after a failure the lists stay unset.
        if (BalanceManager::GetItemBalanceData()) return Show();
        GetWorld().Start(*this, LoadBuiltInRows(this, [this](bool isThere) {
            if (isThere) Show();
        }));
    }

private:
    static GameResources OneOfEach() {
        using enum GameResourceType;
        GameResources all = Empty;
        const auto add = [&all](GameResourceType type) {
            // Even places get 1284500 and odd ones 1, so long and short numbers stand side by
            // side.
            all.push_back(GameResourceDataUtil::MakePointReward(type, all.size() % 2 ? 1 : 1284500));
        };
        for (const Purse& purse : Purses) add(purse.type);
        for (const GameResourceType type : {GCoin, TeamExp, HeroExp}) add(type);
        for (const int32_t type : {50004, 27101, 60003, 100001, 30101, 200001}) {
            const auto thing = std::make_shared<GameResourceData>();
            thing->type = int32_t(Item);
            thing->op = int32_t(GameResourceOpType::Reward);
            thing->item = ItemSchemaUtil::CreateMaterial(type, int32_t(all.size()));
            all.push_back(thing);
        }
        for (int32_t rarity = 1; rarity <= 8; ++rarity) {
            const auto sword = std::make_shared<GameResourceData>();
            sword->type = int32_t(Item);
            sword->item = std::make_shared<ItemSchema>();
            // Rarities 1 to 5 give types 22 to 26, 6 gives 21, and 7 and 8 start again at 22 and
            // 23.
            sword->item->type = 21 + rarity % 6;
            sword->item->rarity = rarity;
            all.push_back(sword);
        }
        const auto hero = std::make_shared<GameResourceData>();
        hero->type = int32_t(Actor);
        hero->actor = std::make_shared<ActorSchema>();
        hero->actor->race = 3;
        hero->actor->grade = 4;
        all.push_back(hero);
        return all;
    }

    void Show() {
        const GameResources all = OneOfEach();
        if (listAll) listAll->SetSourceList(all).Renew();
        // OneOfEach adds 18 entries after the purses (3 points, 6 materials, 8 swords, 1 hero), so
        // place 18 exists as long as there is at least one purse. What stands there shifts with
        // the number of purses: with two it is the last sword, with nine the first. Changing the
        // order or number of entries there changes what both infos show.
        if (infoLarge) infoLarge->SetSource(all[18]);
        if (infoTile) infoTile->SetSource(all[18]);
        if (infoPrice) infoPrice->SetSource(GameResourceDataUtil::MakePointCost(GameResourceType::Gold, 500));
        Fill();
    }

    // Each Ref is tested before use, so one that is unset leaves the rest of the popup working.
    Ref<UIGameResourceList> listAll;
    Ref<UIGameResourceInfo> infoLarge, infoTile, infoPrice;
    Ref<UIProgressBarFiller> filler;
    Ref<UIEffectTexture> glow;
    int32_t _exp = 20;
};
MEMBERS(UIResourceGalleryPopup, listAll, infoLarge, infoTile, infoPrice, filler, glow)
METHODS(UIResourceGalleryPopup, Fill)

}  // namespace game
