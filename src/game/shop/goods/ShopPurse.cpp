#include "engine/core/Object.h"
#include "engine/draw/Label.h"
#include "game/core/EventManager.h"
#include "game/core/ShownMoney.h"
#include "game/ui/Purse.h"

namespace {
// What the player has, in the template "purse": shops that fill the screen cover the map's own counters.
class ShopPurse : public Component {
public:
    void OnShow() override {
        Hear(true);
        Update({});
    }
    void OnHide() override { Hear(false); }

private:
    void Hear(bool on) { EventManager::Hear(on, this, {{EventType::UPDATEPLAYLEVELEXP, &ShopPurse::Update}}); }
    void Update(const EventData&) {
        m_coins->SetText(Grouped(ShownMoney::Coins()));
        m_gems->SetText(Grouped(ShownMoney::Gems()));
    }

    Ref<Label> m_coins = Child("coins/num"), m_gems = Child("gems/num");
};
}
COMPONENT(ShopPurse, Component);
