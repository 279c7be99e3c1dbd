#include <utility>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Host.h"
#include "game/calendar/TrackDlg.h"
#include "game/events/fireworks/FireworksEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/ActButton.h"
#include "game/ui/ProgressPicture.h"

static FireworksEvent& Night() { return FireworksEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenFireworksDlg", {
    .layout = "FireworksDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

// Those that can be lit
static ItemCreateFactory::Items Rockets() {
    auto* board = ItemCreateManager::Instance();
    return board ? board->GetItemListByItemId(FireworksEvent::kBest) : ItemCreateFactory::Items();
}

namespace {
// The sky over the castle, which every gift that is reached makes brighter
class FireworksDlg : public TrackDlg {
public:
    void InitUI() override {
        At<Host>("view/friend/host").hasNothing = Rockets().empty();
        m_gifts->dress = [](int, Object& pot) {
            const bool ready = pot.Find("free")->Get<RewardCell>()->GetState() == RewardCell::Ready;
            pot.Find("now")->Get<Image>()->SetPicture(ready ? "firedragon/pot_ready" : "firedragon/pot_next");
            pot.Find("mark")->SetActive(true);
        };
        TrackDlg::InitUI();
    }
    void ClickAct();

protected:
    void Refresh() override;

private:
    void ShowDragon();
    void Fly();

    int m_pieces = -1;
};
}
COMPONENT(FireworksDlg, TrackDlg, ClickAct);

void FireworksDlg::Refresh() {
    constexpr int kLight = 306, kFind = 800;
    TrackDlg::Refresh();
    if (!Night().HasRun())
        return;
    int rockets = int(Rockets().size());
    At<ActButton>("view/act").Show(rockets ? kLight : kFind, "night/rocket", rockets);
    At<Object>("view/act").SetActive(Night().IsOpen());
    ShowDragon();
}

// He grows piece by piece, lights the castle, and bites the moon. When his tail is on he lets go of it.
void FireworksDlg::ShowDragon() {
    constexpr float kBrightest = 0.62f;
    constexpr int kBites = 3;
    const int pieces = Track().Reached(), all = int(Track().Gifts().size());
    if (std::exchange(m_pieces, pieces) == pieces)
        return;
    At<ProgressPicture>("view/sky/dragon/fires").Show(float(pieces));
    At<Object>("view/gifts/list/content/bar/knob").SetActive(pieces < all);  // the fuse has burnt down
    FadeTo(&At<Object>("view/shore/lit"), kBrightest * float(pieces) / float(all), 1);
    const int bites = pieces == all ? 0 : (pieces * kBites + all - 1) / all;
    At<Image>("view/sky/moon").SetPicture("firedragon/moon_" + ToText(bites));
    if (pieces == all)
        Fly();
}

// Once round the castle
void FireworksDlg::Fly() {
    constexpr float kWaits = 1.2f, kAway = 1500, kSeconds = 2.6f;
    Object* dragon = &At<Object>("view/sky/dragon");
    const float home = dragon->LocalPosition().x;
    Sequence::On(dragon)
        .Wait(kWaits)
        .Append(MoveLocalX(dragon, home + kAway, kSeconds).SetEase(Ease::InSine))
        .Call([dragon, home] { dragon->SetLocalPosition({home - kAway, dragon->LocalPosition().y}); })
        .Append(MoveLocalX(dragon, home, kSeconds).SetEase(Ease::OutSine));
}

// To a rocket that is ready, or to the stand that has more
void FireworksDlg::ClickAct() {
    if (Closing())
        return;
    CloseAction();
    if (auto rockets = Rockets(); !rockets.empty())
        EventItems::LeadTo(rockets.front());
    else if (Night().IsOpen())
        Night().FindStand();
}
