// What a tap does with a rocket

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/ItemPanel.h"
#include "game/fireworks/FireworksEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/HelpPages.h"

namespace {
// It hisses, goes off, and leaves something on its cell.
class Rocket : public Component {
public:
    void OnCreate() override { Start(Launch()); }

private:
    Task Launch() {
        ScaleTo(&Owner(), 1.2f, 0.2f).Sway();
        // The effect hangs on the rocket's parent, so it does not grow or sway with the rocket.
        Layouts::Create("yanhua", Owner().Parent())->SetPosition(Owner().Position() + Vec3(0, 2));
        Sounds::Play("firefly_tap");
        co_await Seconds(1);
        Burst();
    }
    void Burst();
};

class FireworksUI : public Component {
public:
    void ClickLaunch() {
        Object* item = Owner().Parent();
        ItemPanel::Close(item);
        // The component itself is the sign that the rocket is lit: a second click during the hiss
        // finds it and launches nothing.
        if (!item->Get<Rocket>())
            item->Add<Rocket>();
    }
    void ClickHelp() {
        auto* help = DialogManager::Open<HelpPages>("FireworksShowDlg");
        help->only = Owner().Parent()->Get<BaseItem>()->Info()->itemId == FireworksEvent::kBest ? 1 : -1;
    }
};
}
COMPONENT(Rocket, Component);
COMPONENT(FireworksUI, Component, ClickLaunch, ClickHelp);

// All of it counts in the same step.
void Rocket::Burst() {
    constexpr int kPoints = 100;
    auto& item = *Owner().Get<BaseItem>();
    ItemCreateFactory& board = item.Board();
    // Cell, drop and place are read while the item still stands, as they are needed after it has
    // been told to go.
    std::string cell = item.Tile()->localPos, drop = FireworksEvent::GetFireworksYuandiDrop(FireworksEvent::kId);
    Vec3 place = Owner().Position();
    Sounds::Play("drop_object");
    item.PlayEffect("ItemBursts");
    Owner().Send("DestroyItem");
    // The drop takes the rocket's own cell, so it is created after DestroyItem has been sent. With
    // an empty id nothing is left there.
    if (!drop.empty())
        board.CreateItemByIdLocal(drop, cell);
    FireworksEvent::Instance().AddPoints(kPoints);
    Hooks::rewardFlies("fireworks", place, kPoints);
}

static bool ShowPanel(BaseItem& item) {
    // Without a panel there is nothing to set up, but the tap still counts as handled. The button
    // is for kBest alone.
    if (Object* panel = ItemPanel::Toggle("FireworksUI", &item.Owner()))
        panel->Find("view/collbtn")->SetActive(item.Info()->itemId == FireworksEvent::kBest);
    return true;
}

static const bool s_tap = ItemCreateManager::taps.OfFamily(FireworksEvent::kRockets, ShowPanel);
