/*
 * Carries out changes to the team's name, country, representative hero and pet, and to Rozo's
 * costume and pet. Renaming is a flow of its own, with a check of the price, a check of the name
 * and the request itself, each reporting true or false. The other changes are single decisions: a
 * value that is already set is turned down before anything is sent, and after success the sent
 * value is written into Team(). Callers hear the outcome through their callback, where false can
 * also mean that nothing had to change.
 */
#include "screens/team/TeamSequences.h"

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/CostumeManager.h"
#include "account/team/RozoAndPetUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamDeals.h"
#include "content/CdnConfig.h"
#include "content/CdnConfigManager.h"
#include "content/CdnSetting.h"
#include "data/BalanceManager.h"
#include "data/NamePolicyUtil.h"
#include "data/RaceUtil.h"
#include "data/TeamRecords.h"
#include "screens/parts/flow/Decision.h"
#include "server/AskServer.h"
#include "server/requests/InnRequests.h"
#include "server/requests/TeamRequests.h"
#include "text/TextValidator.h"
#include "ui/UIAlert.h"

namespace game {
namespace {

// Shows the reason and also answers false, so that a caller waiting on its callback is not left
// hanging.
void Refuse(const TeamCallback& callback, const char* key) {
    UIAlert::Refuse(key);
    callback(false);
}

// Race and costume are packed into one number first, because CostumeManager asks for them in that
// form.
bool IsWearable(int32_t raceType, int32_t costumeType) {
    return CostumeManager::IsWearable(Team(), RaceTypeUtil::BuildRaceAndCostumeType(raceType, costumeType), true);
}

}  // namespace

// ---- the name ----

void ChangeTeamNameSequence::Run(const String& name, ResultCallback callback) {
    StartFlow<ChangeTeamNameSequence>(std::move(callback), name);
}

Tuple2 ChangeTeamNameSequence::LengthRange() {
    // The region is looked up only when the CDN is in use. Without it, or with no region selected,
    // the narrow policy decides the range.
    const CdnRegionConfig* region = CdnSetting::UseCdn() ? CdnConfigManager::Instance().SelectedRegionConfig() : nullptr;
    return TeamRows().GetTeamNameLengthRange(region ? NamePolicyUtil::Parse(region->name_policy) : NamePolicy::Narrow);
}

// Local tests only, in a fixed order, so the first fault found is the one reported. AlreadyUsed
// and ServerError never come from here; PostCheck derives them from the server's answer.
ChangeTeamNameSequence::InvalidReasonType ChangeTeamNameSequence::InvalidNameReason(const String& name) {
    if (name.empty()) return InvalidReasonType::Empty;
    if (!TextValidator::Instance().IsValidName(name)) return InvalidReasonType::InvalidChar;
    const Tuple2 range = LengthRange();
    // Counts UTF-16 units, not bytes: an accented letter such as é in one code point counts as 1,
    // while most emoji count as 2 or more. Both ends of the range are allowed, so with 2 to 8 a
    // length of 8 passes and 9 does not.
    const auto length = int32_t(name.Length16());
    return length < range.x || length > range.y ? InvalidReasonType::Length : InvalidReasonType::Ok;
}

String ChangeTeamNameSequence::Words(InvalidReasonType reason) {
    switch (reason) {
        case InvalidReasonType::Ok:
            // Ok has nothing to say and falls out to the empty string at the end.
            break;
        case InvalidReasonType::Empty:
        case InvalidReasonType::Length:
            // An empty name is just one that is too short, so both cases name the allowed range.
            return Format(Localizer::LT("code.uicreateteampopup.4"), LengthRange().x, LengthRange().y);
        case InvalidReasonType::InvalidChar:
            return Localizer::LT("code.uicreateteampopup.1");
        case InvalidReasonType::AlreadyUsed:
            return Localizer::LT("code.uicreateteampopup.2");
        case InvalidReasonType::ServerError:
            return Localizer::LT("code.uicreateteampopup.3");
    }
    return {};
}

void ChangeTeamNameSequence::PreCheck(ResultCallback report) {
    // The first change costs nothing, so the crystals are not looked at; from the second on the
    // full price must be at hand.
    if (Team().nameChangeCnt == 0) return report(true);
    CheckResources(report, {GameResourceDataUtil::MakePointCost(GameResourceType::Crystal, TeamRows().teamNameChangeCrystalCost)});
}

void ChangeTeamNameSequence::PostCheck(ResultCallback report) {
    // Takes its own copy of report, because the server answers after PostCheck has returned. Each
    // verdict goes through here, so a refusal is shown and reported together.
    const auto tell = [report](InvalidReasonType reason) {
        if (reason != InvalidReasonType::Ok) UIAlert::Show(Words(reason));
        report(reason == InvalidReasonType::Ok);
    };
    // The local tests come first, so a name that fails them costs no request.
    if (const InvalidReasonType reason = InvalidNameReason(name); reason != InvalidReasonType::Ok) return tell(reason);
    // An answer that is none of the three known words counts as ServerError, so an unexpected
    // reply never lets a name through. If the request itself fails, the last function reports
    // false without an alert from here.
    AskServer<GameRequest::VerifyTeamName>({name}, [tell](const auto& answer) {
        tell(answer.result == "ok"        ? InvalidReasonType::Ok
             : answer.result == "used"    ? InvalidReasonType::AlreadyUsed
             : answer.result == "invalid" ? InvalidReasonType::InvalidChar
                                          : InvalidReasonType::ServerError);
    }, [report] { report(false); });
}

// The first function books the new name and the answer's nameNo on the team through TeamDeals; the
// second tells the player and reports true.
void ChangeTeamNameSequence::Execute(ResultCallback report) {
    Send<GameRequest::ChangeTeamName>(report, {name}, [this](const auto& answer, int64_t) {
        return TeamDeals::ChangeName(Team(), name, answer.nameNo);
    }, [report](const auto&, const auto&) {
        UIAlert::Tell("code.uichangeteamnamepopup.2");
        report(true);
    });
}

// ---- the rest ----

void ChangeTeamCountrySequence::Run(const String& country, TeamCallback callback) {
    if (country == Team().country) return Refuse(callback, "code.uichangeteamcountrypopup.2");
    // Team() takes the country from the sent request, and only inside this function, so it is not
    // changed ahead of the decision.
    Decision<GameRequest::ChangeTeamCountry>::Run({country}, [](const auto& sent) { Team().country = sent.country; }, callback,
                                                  "code.uichangeteamcountrypopup.3");
}

void ChangeTeamRepActorSequence::Run(const String& actorId, TeamCallback callback) {
    // The same hero again is no mistake worth an alert: the callback just hears false. The pet and
    // the rank detail below do likewise.
    if (actorId == Team().repActorId) return callback(false);
    Decision<GameRequest::ChangeTeamRepActor>::Run({actorId}, [](const auto& sent) { Team().repActorId = sent.actorId; }, callback);
}

void ChangeTeamRepPetSequence::Run(const String& itemId, TeamCallback callback) {
    if (itemId == Team().repPetId) return callback(false);
    Decision<GameRequest::ChangeTeamRepPet>::Run({itemId}, [](const auto& sent) { Team().repPetId = sent.itemId; }, callback);
}

void ChangeTeamHideActorRankDetailSequence::Run(bool hide, TeamCallback callback) {
    if (hide == Team().hideActorRankDetail) return callback(false);
    Decision<GameRequest::ChangeTeamHideActorRankDetail>::Run(
        {hide}, [](const auto& sent) { Team().hideActorRankDetail = sent.hideActorRankDetail; }, callback);
}

void ChangeRozoCostumeSequence::Run(int32_t costumeType, TeamCallback callback) {
    // Tested before wearability, so a tap on the costume already worn gets the words for that.
    if (costumeType == Team().curRozoCos) return Refuse(callback, "code.heroviewcontextcostume.1");
    if (!IsWearable(RozoAndPetUtil::RozoRaceType, costumeType)) return Refuse(callback, "code.heroviewcontextcostume.2");
    Decision<GameRequest::ChangeRozoCostume>::Run({costumeType}, [](const auto& sent) { Team().curRozoCos = sent.costumeType; }, callback,
                                                  "code.uiactorchangecostumepopup.4");
}

void ChangeRozoPetSequence::Run(int32_t raceType, int32_t costumeType, TeamCallback callback) {
    const Ptr<ActorSchema> now = RozoAndPetUtil::CreatePetActorSchema();
    // Compared by race and costume rather than with curRozoPet, since that field holds 0 for the
    // default pet instead of a packed number.
    if (now->race == raceType && now->costume == costumeType) return Refuse(callback, "code.teamviewcontextpet.1");
    if (!IsWearable(raceType, costumeType)) return Refuse(callback, "code.teamviewcontextpet.2");
    // The default pet is sent as 0, any other as race and costume packed together. The same number
    // is stored in curRozoPet afterwards, so its readers must take 0 as the default pet.
    const int32_t both =
        RozoAndPetUtil::IsDefaultPet(raceType, costumeType) ? 0 : RaceTypeUtil::BuildRaceAndCostumeType(raceType, costumeType);
    Decision<GameRequest::ChangeRozoPet>::Run({both}, [](const auto& sent) { Team().curRozoPet = sent.raceAndCostumeType; }, callback,
                                              "code.teamviewcontextpet.3");
}

}  // namespace game
