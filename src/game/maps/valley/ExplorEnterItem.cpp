// The valley's card on the travel panel

#include "engine/core/Object.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/maps/EnterSceneItem.h"
#include "game/maps/ZooJumpPanel.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/ui/Countdown.h"

static ExplorOpenCtl& Ctl() { return ExplorOpenCtl::Instance(); }

// Whoever is nearly there, or has to sleep on it only, reads about it; when it is over it is gone.
static bool CanBeSeen() {
    constexpr int kHeardOf = 9, kFunction = 18;
    const PlayInfo& player = *GameData::Instance().playInfo;
    return player.FunIsOpen(kFunction) ? Ctl().IsOpen() || Ctl().IsAwaited() : player.playerLevel >= kHeardOf;
}

static bool Calls() {
    return CommondInfo::NameScene != ExplorOpenCtl::scene && Ctl().IsOpen() && Ctl().TiLi().UntilFull() == 0;
}

static const bool s_card = ZooJumpPanel::Add({"explorEnter", 20, ZooJumpPanel::Exploration, CanBeSeen, Calls});

namespace {
class ExplorEnterItem : public EnterSceneItem {
public:
    void ShowByScene() override {
        EnterSceneItem::ShowByScene();
        Owner().Find("view/time")->SetActive(IsOpen());
        if (IsOpen())
            At<Countdown>("view/time").Until(Ctl().EndTime(), [this] { ShowByScene(); });
    }

protected:
    bool IsOpen() const override { return Ctl().IsOpen(); }
    bool StaminaIsFull() const override { return Ctl().TiLi().UntilFull() == 0; }
};
}
COMPONENT(ExplorEnterItem, EnterSceneItem);
