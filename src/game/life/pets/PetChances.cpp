#include "engine/core/Object.h"
#include "game/core/EventManager.h"
#include "game/life/pets/PetFair.h"
#include "game/life/pets/PetLook.h"
#include "game/ui/ChanceRow.h"

namespace {
// What the next draw at the fair may bring, wherever its tickets are sold or spent
class PetChances : public Component {
public:
    void OnFirstFrame() override {
        EventManager::addEventListener(EventType::UPDATEPETPANEL, {this, &PetChances::Show});
        Show({});
    }

private:
    void Show(const EventData&) {
        std::vector<ChanceRow::Chance> row;
        for (const PetChance& chance : PetFair::Chances())
            row.push_back({PetLook::PictureOf(chance.prize), chance.part});
        Owner().Get<ChanceRow>()->Show(row);
    }
};
}
COMPONENT(PetChances, Component);
