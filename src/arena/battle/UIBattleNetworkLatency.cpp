/*
 * Shows the delay of one network service as text, lit antennas and opacity. Init picks the
 * service, OnUpdate reads its latency every sixth call, and only a changed number leads to a
 * redraw. A missing service counts as latency -1, which the text, the antennas and the opacity
 * each treat as a case of its own.
 */
#include "arena/net/NetworkService.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "engine/app/Application.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIWidget.h"
#include "ui/OptionalParts.h"

namespace game {

/// How well a live server is heard. `BattleSubUi::form` says which: one of ArenaNet::Servers. While all is well it stays in the background.
/// After some seconds without a word it says what that means: nobody else moves, and nothing is lost.
class UIBattleNetworkLatency : public UIBattleSubUi {
    COMPONENT(UIBattleNetworkLatency, UIBattleSubUi)
public:
    void Init(const BattleSubUi& about) override { server = about.form; }

protected:
    void OnUpdate() override {
        constexpr int EachFrames = 6;
        // The counter is raised after the test, so calls 0, 6, 12 and so on get through, and the
        // very first one draws at once.
        if (frame++ % EachFrames != 0) return;
        using namespace ArenaNet;
        // Any value other than AtLobby or AtGuild ends up at the arena service.
        const NetworkService* service = NetworkServiceManager::FindByType(server == AtLobby   ? NS_Lobby::TypeName
                                                                          : server == AtGuild ? NS_Guild::TypeName
                                                                                              : NS_Arena::TypeName);
        const int32_t latency = service ? service->Latency() : -1;
        if (std::exchange(shown, latency) == latency) return;
        // Only a standing connection can be quiet. Once it is lost, the label has to speak
        // instead, so the text is emptied just for the quiet state.
        const bool isQuiet = service && service->IsConnected() && latency >= Dead;
        game::Show(stateQuiet, isQuiet);
        ShowStrength(latency);
        Write(labelNetworkType, isQuiet ? String(Empty) : Text(service, latency));
        constexpr float Quiet = 0.7f;
        // From 0 to 199 ms the widget is at 0.7; slower, or with no service, it is fully opaque.
        Object().GetOrAdd<UIWidget>().SetAlpha(latency >= 0 && latency < Slow ? Quiet : 1);
    }

private:
    static constexpr int32_t Slow = 200;   // from here on a player feels it
    static constexpr int32_t Dead = 3000;  // ms without an answer

    static String Text(const NetworkService* service, int32_t latency) {
        constexpr int32_t Disconnected = 9999;
        // Solo comes first, so its number is not shown, whatever it is.
        if (service && service->IsSolo()) return "SOLO";
        return latency < 0 ? "OFFLINE" : latency == Disconnected ? "DISCONNECTED" : Format("{0} ms", latency);
    }
    void ShowStrength(int32_t latency) {
        const size_t all = antennas.size();
        // How many antennas go out, counted from the end. With four of them, 75 ms gives 1 and
        // leaves three lit, 250 ms gives 2, and -1 gives 3, so a single one stays lit. For an
        // empty list `all - 1` wraps around, but then the loop has no turns.
        const size_t dark = latency < 0 ? all - 1 : latency < 60 ? 0 : latency < Slow ? 1 : latency < 500 ? 2 : 3;
        const Color color = latency < 0 || latency >= Slow ? Color{1, 0, 0, 1}
                            : latency < 60                 ? Color{0, 1, 0, 1}
                                                           : Color{1, 235 / 255.0f, 4 / 255.0f, 1};
        for (size_t i = 0; i < all; ++i) {
            if (!antennas[i]) continue;
            // Adding `dark` instead of subtracting it from `all` keeps the unsigned sum from
            // wrapping when there are fewer antennas than should go out.
            antennas[i]->Object().SetActive(i + dark < all);
            antennas[i]->SetColor(color);
        }
    }

    Ref<UILabel> labelNetworkType;
    Ref<GameObject> stateQuiet;
    List<Ref<UIWidget>> antennas = Empty;
    // `shown` starts at -2, apart from the -1 of a missing service, so that this state too is
    // drawn the first time.
    int32_t server = 0, shown = -2;
    int frame = 0;
};
MEMBERS(UIBattleNetworkLatency, labelNetworkType, stateQuiet, antennas)
MAY_LACK(UIBattleNetworkLatency, labelNetworkType, stateQuiet, antennas)

}  // namespace game
