#pragma once

#include "battle/rules/fort/GuildFortressUnit.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

/// Whoever can stand in a fort. Without a context it is the way to more of them.
struct UIGuildFortressUnitInfoSource {
    Ptr<GuildFortressUnitContext> Context;
    int32_t AreaId = -1;       // the room in which he stands; below 0: in none
    int32_t BattlePower = -1;  // with what he wears against other companies

    UIGuildFortressUnitInfoSource() = default;
    explicit UIGuildFortressUnitInfoSource(Ptr<GuildFortressUnitContext> context);
    bool IsPlaced() const { return AreaId >= 0; }
    static int32_t PowerOf(const ActorSchema& body);
    String Id() const { return Context ? Context->id : String(Empty); }
};

class UIGuildFortressUnitInfo : public UIInfo<UIGuildFortressUnitInfoSource> {
    COMPONENT(UIGuildFortressUnitInfo, UIInfo<UIGuildFortressUnitInfoSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelBattlePower, labelArea, labelSize;
    Ref<UITexture> texPortrait;
    Ref<UISprite> sprGradeBg;
    List<Ref<GameObject>> objStars;
    Ptr<UISwitcherByBool> switcherByIsPlaced, switcherByIsHero, switcherByIsNull;
};

class UIGuildFortressUnitListElem : public UIGuildFortressUnitInfo {
    COMPONENT(UIGuildFortressUnitListElem, UIGuildFortressUnitInfo)
};
class UIGuildFortressUnitList : public UIList<UIGuildFortressUnitListElem, UIGuildFortressUnitInfoSource> {
    COMPONENT(UIGuildFortressUnitList, UIList<UIGuildFortressUnitListElem, UIGuildFortressUnitInfoSource>)
};

/// Whoever is in hand, and what can be done with him. Only towers can be turned.
class UIGuildFortressUnitEditMenu : public UIGuildFortressUnitInfo {
    COMPONENT(UIGuildFortressUnitEditMenu, UIGuildFortressUnitInfo)
protected:
    void OnRefresh() override;

private:
    Ref<GameObject> rotate, remove;
};

/// A room, by its number: how many of each kind stand there, and how many may.
class UIGuildFortressAreaInfo : public UIInfo<int32_t> {
    COMPONENT(UIGuildFortressAreaInfo, UIInfo<int32_t>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName;
    List<Ref<UILabel>> labelPopulations;  // heroes, towers, hired hands
};

}  // namespace game
