#pragma once

#include "engine/base/Hook.h"
#include "ui/UIInfo.h"

namespace engine {
class UIProgressBar;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class UICountryInfo;
class UIGuildInfo;
class UIMedalList;
struct TeamSchema;

/// A company: the player's own, or another's.
class UITeamInfo : public UIInfo<TeamSchema> {
    COMPONENT(UITeamInfo, UIInfo<TeamSchema>)
    LAYOUT_ASKS((None = 0, Name = 100, Level, Desc, NameNumber, CurExp = 110, MaxExp, ExpRate, CurEnergy = 120, MaxEnergy, GuildName = 130,
                 GuildMemberPosition, GuildMemberAuthority, LastActiveTime = 140, HunterLv = 150, CurHunterExp, MaxHunterExp, HunterExpRate,
                 CookLv = 160, CurCookExp, MaxCookExp, CookExpRate, AlcLv = 170, CurAlcExp, MaxAlcExp, AlcExpRate, Gold = 200, Crystal,
                 PartableName = 210),
                (Always = 0, IsMaxTeamLevel = 10, IsNotMaxTeamLevel, IsMaxCookLevel = 20, IsNotMaxCookLevel, IsMaxAlcLevel = 30,
                 IsNotMaxAlcLevel, IsMaxHunterLevel = 40, IsNotMaxHunterLevel, IsInGuild = 50, IsNotInGuild))
public:
    int32_t levelOffset = 0;  // shows another level than the team has
    int32_t AdjustedLevel() const;

    /// For small cards with two lines: there one long word goes on in the second.
    static String BuildPartableName(const TeamSchema& team);
    /// "4 hours ago". A company may have been met since it was last asked about.
    static String BuildLastActiveTime(const TeamSchema& team);
    /// When this team was last met elsewhere; set by the arena. Its own record may be older.
    static inline Hook<int64_t(const String& teamId)> metTime{"UITeamInfo::metTime", "arena games"};

protected:
    void OnRefresh() override;

private:
    FormatValue LabelFormatterValueProvider(LabelFormatterValueType value) const;
    bool LabelFormatterConditionChecker(LabelFormatterConditionType condition) const;
    void ShowPortrait(const Ref<UITexture>& picture, const String& actorId) const;
    void ShowRepActorMedal() const;

    int32_t squadIdx = 0;
    Ref<UITexture> texLeaderPortrait, texRepActorPortrait;
    Ref<UISprite> sprRepActorMedal;  // by its place in that hero's ranking
    Ref<UIProgressBar> barExp, barHunterExp, barAlcExp, barCookExp;
    Ref<UICountryInfo> countryInfo;
    Ref<UIMedalList> listMedal;
    Ref<UIGuildInfo> guildInfo;
};

/// The player's own company, drawn anew whenever it changes.
class UITeamInfoAuto : public UITeamInfo {
    COMPONENT(UITeamInfoAuto, UITeamInfo)
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    /// What it was last drawn with; with views of the team's own texts, looked at each frame.
    template <class Text>
    struct Seen {
        Text name, nameNo, leader, representative, guild;
        int32_t level = -1, exp = -1, costume = -1;
    };
    static Seen<std::string_view> Now();
    bool setSessionTeamInfoOnStart = true;
    Seen<String> seen;
};

}  // namespace game
