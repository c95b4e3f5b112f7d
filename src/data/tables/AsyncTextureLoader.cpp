/*
 * Answers picture requests at once when the picture is loaded, and otherwise queues them and
 * serves one per update. The three Add methods differ only in the table they ask; Add decides
 * between the two ways, and Load fetches the texture for both.
 */
#include "data/tables/AsyncTextureLoader.h"

#include "data/tables/TextureTables.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(AsyncTextureLoader)

namespace {

Ptr<TextureAsset> Load(const AsyncTextureLoader::Task& task) {
    switch (task.textureType) {
        case AsyncTextureLoader::TextureType::Portrait:
            return PortraitTable::Instance().GetTexture(task.raceType, task.costumeType);
        case AsyncTextureLoader::TextureType::ChessPortrait:
            return ChessPortraitTable::Instance().GetTexture(task.raceType, task.costumeType);
        case AsyncTextureLoader::TextureType::CountryFlag:
            return CountryFlagTable::Instance().GetTexture(task.code.View());
    }
    return nullptr;
}

}  // namespace

Ptr<AsyncTextureLoader::Task> AsyncTextureLoader::AddPortrait(GameObject& target, int32_t order, int32_t race, int32_t costume,
                                                              TaskCallback callback) {
    return Add({TextureType::Portrait, &target, race, costume, {}, order, std::move(callback), 0},
               PortraitTable::Instance().IsLoaded(race));
}
Ptr<AsyncTextureLoader::Task> AsyncTextureLoader::AddChessPortrait(GameObject& target, int32_t order, int32_t race, int32_t costume,
                                                                   TaskCallback callback) {
    return Add({TextureType::ChessPortrait, &target, race, costume, {}, order, std::move(callback), 0},
               ChessPortraitTable::Instance().IsLoaded(race));
}
Ptr<AsyncTextureLoader::Task> AsyncTextureLoader::AddCountryFlag(GameObject& target, int32_t order, const String& code,
                                                                 TaskCallback callback) {
    return Add({TextureType::CountryFlag, &target, 0, 0, code, order, std::move(callback), 0},
               CountryFlagTable::Instance().IsLoaded(code.View()));
}

Ptr<AsyncTextureLoader::Task> AsyncTextureLoader::Add(Task task, bool isLoaded) {
    if (isLoaded || task.order == -1) {
        // The callback runs before this returns, and the caller gets no task, since nothing is
        // left to cancel.
        task.callback(Load(task), nullptr, false);
        return nullptr;
    }
    task.frame = GetWorld().Clock().frame;
    _tasks.push_back(std::make_shared<Task>(std::move(task)));
    // Sorting waits for the next update, so a screen that asks for fifty pictures costs one sort.
    _shouldSort = true;
    return _tasks.back();
}

void AsyncTextureLoader::OnUpdate() {
    // Requests of frame 12 with orders 5 and 1 and one of frame 10 with order 0 are served as
    // 12/1, 12/5, 10/0.
    if (std::exchange(_shouldSort, false))
        Sort(_tasks,
             [](const Ptr<Task>& a, const Ptr<Task>& b) { return a->frame != b->frame ? a->frame > b->frame : a->order < b->order; });
    while (!_tasks.empty()) {
        // Held by its own pointer and taken off the list before the callback, which may add
        // requests and so change the list.
        const Ptr<Task> task = _tasks.front();
        _tasks.erase(_tasks.begin());
        // Skipped tasks don't use up the update's turn; the loop goes on until one picture was
        // loaded or the list is empty.
        if (task->canceled || !task->target) continue;
        task->callback(Load(*task), task, true);
        return;
    }
}

}  // namespace game
