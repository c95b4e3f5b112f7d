#pragma once

#include "account/modes/MiniGameScores.h"
#include "engine/model/Animator.h"
#include "engine/ui/UISprite.h"
#include "screens/minigame/MiniGameView.h"

namespace game {

/// One ingredient of Hot Kitchen, on the table or in the recipe.
class UICookingMaterialInfo : public Component {
    COMPONENT(UICookingMaterialInfo, Component)
public:
    /// A new one, neither taken nor done.
    void Show(CookingRecipeType type);
    CookingRecipeType Type() const { return _type; }
    bool IsOpen() const { return sprOnIcon->Object().ActiveSelf(); }  // it can be taken
    void OnSuccessAnim();                                             // it is in the pot
    void OnFailAnim();                                                // it wasn't its turn

private:
    Ref<UISprite> sprOnIcon;
    Ref<GameObject> objSelected;  // what is left when it has gone
    CookingRecipeType _type{};
};

/// Hot Kitchen: dish after dish, whose ingredients are taken from the table in the recipe's order.
class CookingRecipeView : public MiniGameView {
    COMPONENT(CookingRecipeView, MiniGameView)
public:
    GameObject* NextTouch() const override;

protected:
    Course CourseOf() const override { return {.endsWithAnswer = true, .timeOverLasts = 1.7f, .bonusLasts = 3, .bonusPerSecond = 0.5f}; }
    std::unique_ptr<MiniGameMode> NewMode() const override { return std::make_unique<MiniGameMode_CookingRecipe>(); }
    bool Prepare() override;
    Routine Open() override;
    void Play(float) override {}
    int32_t Score() const override { return _score.TotalScore(); }
    void AddTimeScore(float left) override { _score.CalculationTimeScore(left); }
    void TellServer() override;
    void ShowResult(bool isWon) override;

private:
    void ChangeFood(CookingRecipeType food);
    void Touch(UICookingMaterialInfo& material);
    Routine Serve();
    void RefreshRecipe(bool atOnce);
    void RefreshCombo();
    void Act(const char* state);

    List<Ref<UICookingMaterialInfo>> listMaterial, listRequireMaterial;
    Ref<UISprite> sprFoodIcon, sprCompleteFoodIcon;
    Ref<UILabel> labelFoodName, labelNextMaterial, labelSatisfactionPer, labelCurCombo;
    Ref<UITexture> texNextMaterial;  // large: what is asked for
    Ref<GameObject> objCombo, objComplete, rootCompleteEffect, rootFailEffects;

    CookingRecipeScoreManager _score;
    const CookingRecipeData* _cachedRecipeData = nullptr;
    List<CookingRecipeType> _remainedFoodTypes = Empty;  // the next one is the last
    List<CookingRecipeType> _requireMaterials = Empty;   // of the present dish
    size_t _taken = 0;                                   // so many of them are in the pot
    int32_t _successFoodCount = 0, _totalFoodCount = 0;
    Ref<Animator> _cook;
};

}  // namespace game
