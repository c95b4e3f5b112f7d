/*
 * Runs a cooking game in which the player takes a dish's ingredients from a table in the recipe's
 * order. Prepare fills and shuffles a list of dishes, Open lays out the one at its back, and each
 * press on the table goes to Touch. Touch either counts a failure or moves `_taken` along the
 * recipe. When the recipe is complete, Serve scores the dish, removes it from the list and, after
 * a short wait, has ChangeFood lay out the next. `_taken` and `_requireMaterials` are shared by
 * these steps and by the hint in NextTouch, so they have to change together.
 */
#include "screens/minigame/CookingRecipeView.h"

#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/tables/IconTables.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "server/requests/MinigameRequests.h"
#include "text/Localizer.h"
#include "ui/Screen.h"

namespace game {

MEMBERS(UICookingMaterialInfo, sprOnIcon, objSelected)
MEMBERS(CookingRecipeView, listMaterial, listRequireMaterial, sprFoodIcon, sprCompleteFoodIcon, labelFoodName, labelNextMaterial,
        labelSatisfactionPer, labelCurCombo, texNextMaterial, objCombo, objComplete, rootCompleteEffect, rootFailEffects)

namespace {

const Screen<CookingRecipeView> screen({.needsParam = true,
                                        .music = SoundCategory::MiniGame_MobDivision,
                                        .scene = "MiniGame_CookingRecipe",
                                        .bar = Bar::None,
                                        .isQuiet = true});

const String& PictureOf(CookingRecipeType type) { return CookingRecipeIconTable::Instance().GetSpriteName(int32_t(type)); }
String NameOf(CookingRecipeType material) {
    // Counted from one: Material_Start itself becomes 1 and, with two digits, asks for the text
    // CookingRecipeType_Material_01.
    const int32_t number = int32_t(material) - int32_t(CookingRecipeType::Material_Start) + 1;
    return Localizer::LT(Format("CookingRecipeType_Material_{0:00}", number).View());
}

/// Grows out of nothing, a little too far, and back.
void Pop(const Ref<GameObject>& object, float seconds) {
    if (!object) return;
    object->SetActive(true);
    object->SetLocalScale(0);
    // Pop can be called again while the object is still growing. The older tween has to go first,
    // or two of them would set the scale.
    object->GetWorld().GetTweens().CancelAllOf(object.Get());
    object->GetWorld().GetTweens().Scale(*object, {1, 1, 1}, {.seconds = seconds, .ease = Ease::OutBack});
}

}  // namespace

// ---- an ingredient ----

void UICookingMaterialInfo::Show(CookingRecipeType type) {
    _type = type;
    GetWorld().GetTweens().CancelAllOf(sprOnIcon.Get());
    sprOnIcon->SetSprite(PictureOf(type));
    // IsOpen reads whether the icon is active, so this is also what lets the ingredient be taken
    // again.
    sprOnIcon->Object().SetActive(true);
    sprOnIcon->Object().SetLocalAngles({});
    if (objSelected) objSelected->SetActive(false);
}
void UICookingMaterialInfo::OnSuccessAnim() {
    // Hiding the icon closes the ingredient: IsOpen turns false and Touch ignores it until the
    // next Show.
    sprOnIcon->Object().SetActive(false);
    if (objSelected) objSelected->SetActive(true);
}
void UICookingMaterialInfo::OnFailAnim() {
    GameObject& icon = sprOnIcon->Object();
    GetWorld().GetTweens().CancelAllOf(&icon);
    // `share` runs from 0 to 1 while the sine makes three full swings and the tilt fades out. At a
    // share of 1/12 the icon leans by 16 * 11/12, about 14.7 degrees. At 1 it is upright again.
    GetWorld().GetTweens().Run(&icon, 0, 1, {.seconds = 0.4f}, [icon = Ref<GameObject>(&icon)](float share) {
        constexpr float Tilt = 16, Swings = 3;
        icon->SetLocalAngles({0, 0, Tilt * (1 - share) * std::sin(share * Swings * 2 * Pi)});
    });
}

// ---- a play ----

bool CookingRecipeView::Prepare() {
    const MiniGameBalanceData* games = BalanceManager::GetMiniGameBalanceData();
    _cachedRecipeData = games ? games->cookingRecipe.get() : nullptr;
    if (!_cachedRecipeData || _cachedRecipeData->recipeDatas.empty()) return false;
    // A new score for each play, so that points and combos from the one before don't carry over.
    _score = CookingRecipeScoreManager(_cachedRecipeData);

    // Each recipe adds its food `maxNum` times: recipes with 2 and 3 make a list of five dishes. A
    // negative number adds nothing.
    _remainedFoodTypes = Empty;
    for (const auto& recipe : _cachedRecipeData->recipeDatas)
        _remainedFoodTypes.insert(_remainedFoodTypes.end(), size_t(std::max(0, recipe->maxNum)), recipe->foodType);
    Shuffle(MersenneTwister::Instance(), _remainedFoodTypes);
    _successFoodCount = 0;
    // Taken while the list is still full. Serve shortens it later, and RefreshCombo needs the
    // whole number to work out the percentage.
    _totalFoodCount = int32_t(_remainedFoodTypes.size());

    for (const Ref<UICookingMaterialInfo>& material : listMaterial)
        if (UICollider* area = material ? material->Object().Get<UICollider>() : nullptr) {
            area->Pressed.RemoveAllOf(this);  // the screen is kept from play to play
            area->Pressed.Add(this, [this, material](bool down) {
                if (down) Touch(*material);
            });
        }
    GameObject* cook = GetWorld().FindObject("Posset");
    _cook = cook ? cook->Get<Animator>() : nullptr;
    if (objComplete) objComplete->SetActive(false);
    ChangeFood(_cachedRecipeData->recipeDatas[0]->foodType);  // the guide always shows the same one
    RefreshCombo();
    return true;
}

// Finds the first open ingredient on the table that is of the kind asked for. Null when the recipe
// is complete or no such ingredient is open.
GameObject* CookingRecipeView::NextTouch() const {
    for (const Ref<UICookingMaterialInfo>& material : listMaterial)
        if (_taken < _requireMaterials.size() && material->IsOpen() && material->Type() == _requireMaterials[_taken])
            return &material->Object();
    return nullptr;
}

Routine CookingRecipeView::Open() {
    // Replaces the dish of the guide with the first real one. It stays in the list until Serve
    // takes it out.
    ChangeFood(_remainedFoodTypes.back());
    co_return;
}

// Lays out one dish from the start: its name and picture, the row of the recipe, and a freshly
// mixed table.
void CookingRecipeView::ChangeFood(CookingRecipeType food) {
    if (sprFoodIcon) sprFoodIcon->SetSprite(PictureOf(food));
    if (labelFoodName) labelFoodName->SetText(Localizer::LT(Format("FoodName_{0}", int32_t(food)).View()));
    _taken = 0;
    // Emptied first, so a food without a recipe leaves nothing asked for instead of the
    // ingredients of the dish before.
    _requireMaterials = Empty;
    for (const auto& recipe : _cachedRecipeData->recipeDatas)
        if (recipe->foodType == food) {
            _requireMaterials = recipe->materialTypes;
            break;
        }
    for (size_t i = 0; i < listRequireMaterial.size(); ++i) {
        const bool isNeeded = i < _requireMaterials.size();
        // The row has a fixed number of places. A recipe of three uses the first three and hides
        // the others.
        listRequireMaterial[i]->Object().SetActive(isNeeded);
        if (isNeeded) listRequireMaterial[i]->Show(_requireMaterials[i]);
    }

    MersenneTwister& random = MersenneTwister::Instance();
    // The table starts as a copy of the recipe, so what is needed is there before chance fills the
    // other places. With four needed and nine places, five are drawn at random.
    List<CookingRecipeType> table = _requireMaterials;
    while (table.size() < listMaterial.size()) {  // the first and the last one have two names, and come twice as often
        constexpr int32_t First = int32_t(CookingRecipeType::Material_Start), Last = int32_t(CookingRecipeType::Material_End);
        table.push_back(CookingRecipeType(std::clamp(random.Next(First - 1, Last + 1), First, Last)));
    }
    Shuffle(random, table);
    for (size_t i = 0; i < listMaterial.size(); ++i) listMaterial[i]->Show(table[i]);
    // At once, because the row still stands where the last dish left it and shouldn't slide back.
    RefreshRecipe(true);
}

/// The recipe moves on: what is asked for stands in the middle, large, what is done to the left of it.
void CookingRecipeView::RefreshRecipe(bool atOnce) {
    constexpr float FromMiddle = 157, Between = 74, Seconds = 0.16f;
    for (size_t i = 0; i < _requireMaterials.size() && i < listRequireMaterial.size(); ++i) {
        // Distance from the ingredient asked for: 0 is the middle, negative is done, positive is
        // still to come. One step is 157 from the middle and two are 157 + 74 = 231, to the left
        // or right by sign.
        const int steps = int(i) - int(_taken);
        const float x = steps == 0 ? 0 : (steps < 0 ? -1.0f : 1.0f) * (FromMiddle + Between * float(std::abs(steps) - 1));
        GameObject& each = listRequireMaterial[i]->Object();
        // The next touch may come before the last move has ended. Without this, two moves would
        // pull at the same ingredient.
        GetWorld().GetTweens().CancelAllOf(&each);
        each.SetLocalScale(steps == 0 || std::abs(steps) > 2 ? 0.0f : 1.0f);  // the large one covers it; there is room for two on each side
        if (atOnce) each.SetLocalPosition({x, 0, 0});
        else GetWorld().GetTweens().Move(each, {x, 0, 0}, {.seconds = Seconds, .ease = Ease::OutCubic});
    }
    // False once the last ingredient is in. The large picture is hidden and its name emptied until
    // ChangeFood asks for something new.
    const bool isAsked = _taken < _requireMaterials.size();
    if (texNextMaterial) {
        texNextMaterial->Object().SetActive(isAsked);
        if (isAsked) texNextMaterial->SetPicture("picture/cooking/" + PictureOf(_requireMaterials[_taken]) + ".png");
        if (isAsked && !atOnce) {
            texNextMaterial->Object().SetLocalScale(0.6f);
            GetWorld().GetTweens().Scale(texNextMaterial->Object(), {1, 1, 1}, {.seconds = Seconds, .ease = Ease::OutBack});
        }
    }
    if (labelNextMaterial) labelNextMaterial->SetText(isAsked ? NameOf(_requireMaterials[_taken]) : Empty);
}

void CookingRecipeView::Touch(UICookingMaterialInfo& material) {
    if (!_mode || !_mode->IsRunning() || IsOver() || !material.IsOpen()) return;
    // The length is compared first, because between two dishes `_taken` equals it and there is no
    // entry to read.
    if (_taken >= _requireMaterials.size() || material.Type() != _requireMaterials[_taken]) {
        _score.Fail();
        material.OnFailAnim();
        Act("damage1");
        Splash("OnFail", &material.Object());
        UISoundTable::PlaySound(UISoundType::MiniGame_CookingRecipe_Negative);
        return RefreshCombo();
    }
    _score.MaterialSuccess();
    // Only the touched one leaves the table, but the recipe may move on by several. With A, A, B a
    // touch of A takes `_taken` from 0 to 2. The row needs a place for each ingredient of the
    // recipe, as the loop uses the same index for both.
    material.OnSuccessAnim();
    // One of a kind is enough for those of that kind that follow.
    while (_taken < _requireMaterials.size() && _requireMaterials[_taken] == material.Type())
        listRequireMaterial[_taken++]->OnSuccessAnim();
    if (_taken == _requireMaterials.size()) GetWorld().Start(*this, Serve());
    RefreshRecipe(false);
    RefreshCombo();
    RefreshScore();
    UISoundTable::PlaySound(UISoundType::MiniGame_CookingRecipe_Positive);
}

/// The dish is shown for a moment, then the next one is asked for.
Routine CookingRecipeView::Serve() {
    constexpr float Seconds = 0.4f;
    _score.FoodSuccess(int32_t(_requireMaterials.size()));
    ++_successFoodCount;
    // The dish being served is still the last in the list, so its picture has to be read before it
    // is removed.
    if (sprCompleteFoodIcon) sprCompleteFoodIcon->SetSprite(PictureOf(_remainedFoodTypes.back()));
    _remainedFoodTypes.pop_back();
    Pop(objComplete, Seconds);
    Splash("OnComplete", rootCompleteEffect);
    UISoundTable::PlaySound(UISoundType::MiniGame_CookingRecipe_Complete);
    Act("victory1");
    // After the last dish the play is won at once; only the picture of the dish waits for the
    // pause below.
    if (_remainedFoodTypes.empty()) Finish(true);
    // Real seconds, so a changed time scale doesn't stretch the pause.
    co_await UnscaledSeconds(Seconds);
    if (objComplete) objComplete->SetActive(false);
    // The play may have ended during the pause, and then no new dish is laid out.
    if (!IsOver()) ChangeFood(_remainedFoodTypes.back());
}

void CookingRecipeView::RefreshCombo() {
    if (labelSatisfactionPer) {
        // Share of the dishes served, with halves going to the even number: 1 of 8 is 12.5 and
        // shows 12, 3 of 8 is 37.5 and shows 38. Without dishes it is 0.
        const int32_t fed = _totalFoodCount > 0 ? RoundHalfToEven(100.0 * _successFoodCount / _totalFoodCount) : 0;
        labelSatisfactionPer->SetText(Format("{0}%", fed));
    }
    const int32_t combo = _score.ComboCount();
    if (!objCombo || !labelCurCombo) return;
    // A single success is no combo yet, so the counter appears from 2 on.
    if (combo < 2) return objCombo->SetActive(false);
    labelCurCombo->SetText(Format("{0}", combo));
    Pop(objCombo, 0.2f);
}

void CookingRecipeView::Act(const char* state) {
    if (_cook) _cook->CrossFade(state);
}

void CookingRecipeView::TellServer() { SendEnd<GameRequest::EndMiniGameCookingRecipe>({}); }

void CookingRecipeView::ShowResult(bool isWon) {
    if (labelResultSpeech) labelResultSpeech->SetText(Localizer::LT(isWon ? "code.cookingrecipeview.1" : "code.cookingrecipeview.2"));
    if (labelMaxComboByResult) labelMaxComboByResult->SetText(Format("{0}", _score.MaxComboCount()));
    Act(isWon ? "victory1" : "stay1");
}

}  // namespace game
