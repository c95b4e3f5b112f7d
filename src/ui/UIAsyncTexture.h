#pragma once

#include "data/tables/AsyncTextureLoader.h"

namespace engine {
class UITexture;
}

namespace game {

/// Shows a picture that may have to be loaded first: hidden until it comes, then faded in. A panel that shows somebody else meanwhile
/// never gets the old picture.
class UIAsyncTexture : public Component {
    COMPONENT(UIAsyncTexture, Component)
public:
    using Targets = List<Ref<UITexture>>;

    /// Lower orders come first; -1 asks for the picture at once.
    void LoadPortrait(int32_t refreshOrder, const Targets& targets, int32_t race, int32_t costume);
    void LoadChessPortrait(int32_t refreshOrder, const Targets& targets, int32_t race, int32_t costume);
    void LoadCountryFlag(int32_t refreshOrder, const Targets& targets, const String& code);

private:
    template <class Ask>
    void Load(const Targets& targets, int32_t portraitRace, Ask&& ask);
    void Show(const Targets& targets, const Ptr<TextureAsset>& texture, int32_t portraitRace, bool fades);

    float PortraitFadeInTime = 0.5f;
    uint32_t _changeId = 0;  // of the last request; older fades end
    Ptr<AsyncTextureLoader::Task> _task;
};

}  // namespace game
