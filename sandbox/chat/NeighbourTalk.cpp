/*
 * Gives the chat something to hear from the other companies: a fixed table of lines in two
 * languages, with a nick and a piece of gear to go with them. `Next` picks words and speaker
 * separately, the words by a turn counter shared between calls, the speaker by `who` and the time.
 * It signs the line through `NickOf`; `GearOf` stands apart from both.
 */
#include "sandbox/chat/NeighbourTalk.h"

#include <atomic>

#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Whereabouts.h"

namespace game {
namespace {

struct Words {
    ChatLine::Kind kind;
    const char *english, *korean;  // at most 38 letters, as for everybody
};
using enum ChatLine::Kind;
// `Next` searches here until the kind fits, so a kind that is asked for needs at least one entry,
// and two if it is not to repeat itself.
constexpr Words all[] = {
    {AnyTime, "Soup's on. Bring your own spoon.", "수프 다 됐어요. 숟가락은 챙겨 오세요."},
    {AnyTime, "Who has left a boot in Glue Pond?", "아교 연못에 장화 두고 가신 분?"},
    {AnyTime, "It rains on Tin Harbour. You hear it.", "양철 항구에 비가 와요. 소리로 알아요."},
    {AnyTime, "Nine set out. I count nine. Good.", "아홉이 떠나서 아홉이 왔어요. 좋아요."},
    {AnyTime, "Our wagon sings. Has anybody got oil?", "마차가 노래를 해요. 기름 있으신 분?"},
    {AnyTime, "The mill is lit again. It wasn't us.", "방앗간에 또 불이 켜졌어요. 우린 아니에요."},
    {AnyTime, "Found: one glove. It waved.", "장갑 한 짝 주웠어요. 손을 흔들던데요."},
    {AnyTime, "Barro sold us a door. Just the door.", "바로가 문을 팔았어요. 문만요."},
    {AnyTime, "Who hums at Bramble Gate? Not us.", "가시덤불 문에서 누가 흥얼대죠? 우린 아닌데."},
    {AnyTime, "Orrela says rain. The sky says paper.", "오렐라는 비래요. 하늘은 종이라는데요."},
    {AnyTime, "The map has a soup stain. We go there.", "지도에 수프 얼룩이 있어요. 거기로 가요."},
    {AnyTime, "Lost: one herring. It knows the way.", "청어 한 마리 잃어버렸어요. 길은 알 거예요."},
    {AnyTime, "Ledga made us sign for the fog.", "레드가가 안개에도 서명하래요."},
    {AnyTime, "Somebody knocked. We have no door.", "누가 문을 두드렸어요. 우린 문이 없는데요."},
    {AnyTime, "We lit a moth by mistake. It's fine.", "실수로 나방을 켰어요. 나방은 괜찮대요."},
    {AnyTime, "Trade: one drum for one quiet night.", "북 하나 드려요. 조용한 밤 하나랑 바꿔요."},
    {AnyTime, "The thorns are polite today. Careful.", "가시들이 오늘따라 예의 바르네요. 조심하세요."},
    {AnyTime, "The Paper Fields have turned a page.", "종이 들판이 한 장 넘어갔어요."},
    {AnyTime, "Posset tasted our stew and went home.", "포셋이 우리 스튜 맛보고 집에 갔어요."},
    {AnyTime, "Three stars! The cat has one of them.", "별 세 개 땄어요! 하나는 고양이가 가졌고요."},
    {AnyTime, "Does anybody else's shadow limp?", "그림자가 절뚝거리는 분 또 계세요?"},
    {Answer, "There's room at our fire.", "저희 불가에 자리 있어요."},
    {Answer, "We heard that. Even the wagon did.", "들었어요. 마차도 들었대요."},
    {Answer, "Say it again? The kettle was loud.", "다시 말해 줄래요? 주전자가 시끄러워서요."},
    {Note, "Got your note. It smells of glue.", "쪽지 받았어요. 풀 냄새가 나네요."},
    {Note, "Come by. We've kept you a chair.", "들러요. 의자 하나 남겨 뒀어요."},
    {Note, "Can't write. Holding up the wagon.", "지금은 못 써요. 마차를 받치고 있어요."},
};

}  // namespace

ChatLine NeighbourTalk::Next(ChatLine::Kind kind, size_t who, int64_t now) {
    // Seeded on the first call only, then counted on for all kinds together; atomic, so that calls
    // from several threads may share it.
    static std::atomic<size_t> turn = size_t(NewSeed());  // each evening begins with other words
    // Steps over entries of other kinds and wraps at the end. With 27 entries and the turn at 5,
    // an `Answer` skips 5 to 20, takes 21 and leaves the turn at 22.
    const Words* words = nullptr;
    while (!words || words->kind != kind) words = &all[turn++ % std::size(all)];
    // `who` may be any number: with 5 companies, 7 starts at index 2 and moves on past those
    // without time. Somebody must have time at `now` for this to end.
    const auto& companies = Neighbours::All();
    while (!Whereabouts::HasTime(*companies[who % companies.size()], now)) ++who;  // whoever reads it may write to them
    const TeamSchema& team = *companies[who % companies.size()];
    return {team._id, NickOf(team), words->english, words->korean, Empty};
}
Ptr<ItemSchema> NeighbourTalk::GearOf(const TeamSchema& team) {
    const ActorSchema& hero = *team.actors[0];
    Neighbours::With(hero.race);
    // Stays null if he wears nothing. Among equals the first wins: rarities 2, 4, 4 give the
    // second piece.
    Ptr<ItemSchema> best;
    for (const Ptr<ItemSchema>& worn : hero.GetAllPresetEquips())
        if (!best || worn->rarity > best->rarity) best = worn;
    return best;
}
String NeighbourTalk::NickOf(const TeamSchema& team) { return Format("{0}#{1}", team.name, team.nameNo); }
}  // namespace game
