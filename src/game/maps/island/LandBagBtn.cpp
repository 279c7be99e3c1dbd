// The bag for what an island's people like. A tap shows what is in it; the next touch anywhere else puts it away.

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/FillRow.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/ui/SideButtons.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

static const bool s_button = SideButtons::Add({"landbag", 1, "LandBagBtn", [] {
    auto island = Data().Island();
    return island && island->typindex == LandActivityInfo::Wide;
}});

// The item ids stand in one text, parted by semicolons: "11;12" gives two fruits.
static std::vector<std::string> Fruits() {
    auto island = Data().Island();
    auto row = island ? IslandRows::GetLandActivityConfig(island->activityId) : nullptr;
    return Split(row ? row->guoshis : "", ';');
}

namespace {
class LandBagBtn : public Component {
public:
    // What the island's people like lands here.
    void OnCreate() override {
        // Each child carries its item id as its tag. They are made once, from the island that is
        // there when the button is created.
        for (const std::string& fruit : Fruits())
            Object::Create("fruit", &Owner())->tag = fruit;
    }
    void OnShow() override {
        // News is heard only while the button shows, so the numbers are read afresh here to catch
        // up with what changed while it was hidden.
        Hear(true);
        UpdateItemNums();
    }
    void OnHide() override { Hear(false); }
    void UpdateItemNums();
    void ClickBtnEvent();

private:
    void Hear(bool on) { EventManager::Hear(on, this, {{EventType::RECYCLETASKFRESH, &LandBagBtn::OnNews}}); }
    void OnNews(const EventData&) { UpdateItemNums(); }

    Ref<Object> bagtips;
};
}
COMPONENT(LandBagBtn, Component, UpdateItemNums, ClickBtnEvent);

// One tap opens the tips and the next destroys them. New tips are filled at once, as news may be
// long in coming.
void LandBagBtn::ClickBtnEvent() {
    if (bagtips)
        return bagtips->Destroy();
    bagtips = Layouts::Create("LandBagTips", &Owner());
    UpdateItemNums();
}

void LandBagBtn::UpdateItemNums() {
    auto island = Data().Island();
    if (!island)
        return;
    // This number covers the whole bag, while the cells below count only the fruits listed for the
    // island. A fruit that isn't in the bag shows 0.
    At<Label>("text").SetText(ToText(island->GetTotalBagNum()));
    if (!bagtips)
        return;
    FillRow(*bagtips->Find("content"), Fruits(), [&](Object& cell, const std::string& fruit) {
        cell.At<Image>("icon").SetPicture(ItemRows::IconOf(fruit));
        cell.At<Label>("num").SetText(ToText(island->GetBagItemNum(ToInt(fruit))));
    });
}
