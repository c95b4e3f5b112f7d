#pragma once

#include "core/Singleton.h"
#include "engine/base/List.h"
#include "engine/object/Routine.h"

namespace engine {
struct TextureAsset;
}

namespace game {

/// Loads pictures of heroes and flags one a frame, so that a screen full of them doesn't stand still: the newest requests first, and among
/// those of one frame the lowest order.
class AsyncTextureLoader : public Component, public Singleton<AsyncTextureLoader> {
    COMPONENT(AsyncTextureLoader, Component)
public:
    static constexpr const char* ObjectName = "~AsyncTextureLoader";
    enum class TextureType : int32_t { Portrait, CountryFlag, ChessPortrait };
    struct Task;
    /// `task` is null and `delayed` false when the answer comes at once.
    using TaskCallback = Func<void(const Ptr<TextureAsset>& texture, const Ptr<Task>& task, bool delayed)>;
    struct Task {
        TextureType textureType;
        Ref<GameObject> target;  // who wants it; without him nobody does
        int32_t raceType, costumeType;
        String code;  // of a country
        int32_t order;
        TaskCallback callback;
        uint64_t frame;
        bool canceled = false;
    };

    /// Answers at once, and with null, when the picture is there already or `order` is -1.
    Ptr<Task> AddPortrait(GameObject& target, int32_t order, int32_t raceType, int32_t costumeType, TaskCallback callback);
    Ptr<Task> AddChessPortrait(GameObject& target, int32_t order, int32_t raceType, int32_t costumeType, TaskCallback callback);
    Ptr<Task> AddCountryFlag(GameObject& target, int32_t order, const String& code, TaskCallback callback);
    const List<Ptr<Task>>& Tasks() const { return _tasks; }

protected:
    void OnUpdate() override;

private:
    Ptr<Task> Add(Task task, bool isLoaded);

    List<Ptr<Task>> _tasks;
    bool _shouldSort = false;
};

}  // namespace game
