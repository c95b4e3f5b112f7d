#pragma once

#include "data/TeamRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UILabel;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class UIAsyncTexture;

/// A medal by its number (MedalUtil): what it was won in, or a coin of its grade with the face of who has won it.
class UIMedalInfo : public UIInfo<int32_t> {
    COMPONENT(UIMedalInfo, UIInfo<int32_t>)
protected:
    void OnRefresh() override;

private:
    Ref<UISprite> sprIcon, sprCoin;
    Ref<UITexture> texPortrait;
    Ref<UILabel> labelName;
};
class UIMedalListElem : public UIMedalInfo {
    COMPONENT(UIMedalListElem, UIMedalInfo)
};
class UIMedalList : public UIList<UIMedalListElem, int32_t> {
    COMPONENT(UIMedalList, UIList<UIMedalListElem, int32_t>)
};

/// A country: its name and, once it can be seen, its flag.
class UICountryInfo : public UIInfo<const CountryData> {
    COMPONENT(UICountryInfo, UIInfo<const CountryData>)
public:
    static String NameOf(const CountryData& country);

protected:
    void OnRefresh() override;

private:
    Ref<UITexture> texFlag;
    Ref<UILabel> labelName;
};
class UICountryListElem : public UICountryInfo {
    COMPONENT(UICountryListElem, UICountryInfo)
};
class UICountryList : public UIList<UICountryListElem, const CountryData> {
    COMPONENT(UICountryList, UIList<UICountryListElem, const CountryData>)
};

/// One line of what a company has done.
struct UITeamRecordInfoSource {
    String name, value, sign;
};
class UITeamRecordListElem : public UIInfo<UITeamRecordInfoSource> {
    COMPONENT(UITeamRecordListElem, UIInfo<UITeamRecordInfoSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelValue;
    Ref<UISprite> sprSign;
};
class UITeamRecordList : public UIList<UITeamRecordListElem, UITeamRecordInfoSource> {
    COMPONENT(UITeamRecordList, UIList<UITeamRecordListElem, UITeamRecordInfoSource>)
};

}  // namespace game
