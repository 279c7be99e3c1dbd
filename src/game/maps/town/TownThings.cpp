// The houses as they lie on the player's land, where nobody takes them for houses.

#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/SeasonRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemInfoBar.h"
#include "game/life/tasks/TaskDialog.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/ButtonFlights.h"
#include "game/ui/SideButtons.h"

void FairytownDataCtl::OnBoard(const EventData&) {
    if (ItemCreateManager::Instance())  // an island tells it, too
        CheckRoleSkinHasGet();
}

// Hooks the town into the land's taps, marks, info bar, arrivals and task dialog. Every handler
// asks for the current item when it is called, so nothing needs registering again when the sought
// house changes. They capture this, so the controller must outlive those lists.
void FairytownDataCtl::JoinBoard() {
    EventManager::addEventListener(EventType::INITMAINITEMCOMPLETE, {this, &FairytownDataCtl::OnBoard});
    std::vector<std::string> houses;
    for (int areaId = 1; areaId <= kAreas; ++areaId)
        for (const auto& house : SeasonRows::GetZuruvTownConfig(areaId))
            houses.push_back(ToText(house->needid));
    ItemCreateManager::taps.OfIds(houses, [this](BaseItem& item) { return SendHome(item); });
    BaseItem::marks.Add(MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (ToInt(item.Info()->itemId) == GetCurActivityItem())
            pictures.push_back("fairytown/wanted");
    });
    ItemInfoBar::wanted.Add(MapKind::Main, [this](const BaseItem& item) {
        constexpr int kSendHome = 94449;
        // The offer to send it home stays blank while the item's tile has a limit, even for the
        // right house.
        return ToInt(item.Info()->itemId) == GetCurActivityItem() && !item.Tile()->limit ? Texts::Of(kSendHome) : "";
    });
    constexpr Some<Came> kSeenFirst{Came::Opened, Came::Freed, Came::Dropped, Came::Made, Came::Built};
    ItemCreateManager::arrived.Add(kSeenFirst, [this](const ItemInfo& info, Object* item) {
        constexpr float kLooks = 10;
        // An arrival may come without an object, so item is tested before it is used.
        if (item && ToInt(info.itemId) == GetCurActivityItem())
            item->Get<BaseItem>()->ShowJianTou(kLooks);
    });
    ItemCreateManager::arrived.Add(kAnyWay, [this](const ItemInfo& info, Object*) {
        if (info.itemId == FairytownAreaInfo::StatueOf(2))
            CheckAreaTwoOpen();
    });
    // Names a house only while one is still sought: nothing once a part is ready to be built, nor
    // when the current item is 0.
    TaskDialog::townWants = [this] { return HasCanActivityPart() || !GetCurActivityItem() ? "" : ToText(GetCurActivityItem()); };
    TaskDialog::townBuilds = [this] {
        auto house = FairytownIsOpen() ? NextToBuild() : nullptr;
        return house ? ToText(house->needid) : "";
    };
}

// It is home, and saved, before its picture flies there.
bool FairytownDataCtl::SendHome(BaseItem& item) {
    // Id and place are read before DestroyItem, since the item can't be asked afterwards. A house
    // other than the sought one leaves here with nothing changed.
    int itemId = ToInt(item.Info()->itemId);
    if (itemId != GetCurActivityItem())
        return false;
    Vec3 place = item.Owner().Position();
    item.Owner().Send("DestroyItem");
    PickUpItemPart(itemId);
    Sounds::Play("get_soft_cur");
    ButtonFlights::FlyAway(ToText(itemId), place);
    constexpr float kPoints = 7;  // until one has seen where it flew
    // Once something has been built the player knows the way, and the arrow is left out.
    if (GetBuildCount() == 0)     // or has been there
        PointAtButton(SideButtons::Of("fudao"), kPoints);
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    return true;
}
