/*
 * Keeps one mine at a fixed place on the main map and works it through KanFaItem's steps. Create
 * builds the object and hands it a tile record of its own, made there and not taken from the map.
 * The second hook then refreshes the event sign and the worker's time, and an opened land
 * refreshes the drawing order. After the last step YuanDifun destroys the object and calls Create
 * again, so a finished mine is replaced, not reset.
 */
#include "game/land/MaxMineraItem.h"

#include <set>

#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/input/Collider.h"
#include "engine/widgets/ProgressBar.h"
#include "game/board/ItemPanel.h"
#include "game/core/CommondInfo.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/GridManager.h"
#include "game/land/ItemCreateManager.h"

COMPONENT(MaxMineraItem, KanFaItem);

constexpr Vec3 kPlace{-0.92f, -5.44f};
constexpr float kPeak = 2.5f, kBeside = 2.85f;
constexpr int kLands[] = {4, 6};  // around it
constexpr int kAboveClouds = GridManager::aboveClouds + 60;
constexpr const char* kItem = "12101";  // whose steps it follows

void MaxMineraItem::Create() {
    Object* mine = Layouts::Create("MaxmineraItem", &ItemCreateManager::Instance()->Owner());
    mine->SetPosition(kPlace);
    mine->Add<Collider>().SetPolygons({{{-1.25f, 0}, {-0.7f, 1}, {-0.2f, 2.2f}, {0.2f, 2.2f}, {0.7f, 1}, {1.25f, 0}}});
    auto tile = std::make_shared<MapTileInfo>();
    tile->localPos = Grid::Write(kPlace);
    tile->itemId = kItem;
    mine->Get<MaxMineraItem>()->updateItemSprite(tile);
    mine->Get<MaxMineraItem>()->UpdateSortOrder(0);
}

void MaxMineraItem::OnShow() {
    // ShowTimeCount does nothing for this mine, so the time left is copied to the worker here,
    // once a second.
    Hooks::eachSecond.Add(this, [this] {
        ShowMagicTime();
        if (m_worker)  // no clock tells him
            m_worker->leftTime = Work().Left();
    });
    EventManager::addEventListener(EventType::OPENYUNEVENT, {this, &MaxMineraItem::OnLandOpen});
    // Without this call the sign would keep its old state until the next second.
    ShowMagicTime();
}

void MaxMineraItem::OnHide() { EventManager::removeEventListener(EventType::OPENYUNEVENT, {this, &MaxMineraItem::OnLandOpen}); }

void MaxMineraItem::ShowMagicTime() {
    int64_t left = magicLeft();
    m_time->SetActive(left > 0);
    if (left > 0)
        m_time->At<Label>("text").SetText(TimeUtil::FormaTimeToKuang(int(left)));
}

void MaxMineraItem::OnClick(const Touch&) {
    if (CommondInfo::forbidclick)
        return;
    ClickPrefaItem();
    ItemPanel::MoveOn(&Owner(), {kBeside, kPeak / 2});
}

// It rises out of the clouds around it as long as there are any.
void MaxMineraItem::UpdateSortOrder(int index) {
    // A greater x + y gives a lower order: a cell at (3, 5) gives -8, to which kAboveClouds is
    // added while at least one of the two lands is closed. Any index but 0 moves all parts to the
    // other layer, with the index itself as their order.
    Cell cell = Grid::At(kPlace);
    bool inClouds = !GridManager::IsOpen(kLands[0]) || !GridManager::IsOpen(kLands[1]);
    for (Sprite* part : Owner().AllDown<Sprite>(true)) {
        part->SetLayer(index == 0 ? Layer::Default : Layer::feiji);
        part->SetOrder(index == 0 ? -(cell.x + cell.y) + (inClouds ? kAboveClouds : 0) : index);
    }
    KanFaItem::UpdateSortOrder(index);
}

// Between the steps one sees how much is left, unless the panel tells how far it is.
void MaxMineraItem::ShowProgress() {
    if (!Work().cell || !m_progress)
        return;
    // After two steps with nobody at work it shows; at step 0, during work or with the panel open
    // it hides.
    bool waits = *Work().step > 0 && *Work().state == Progress::Idle && !Owner().Find("CaiJiTips");
    // OnChildren calls this too, so the state is set only when it really changes.
    if (m_progress->Active() != waits)
        m_progress->SetActive(waits);
}

// What has been found lies before it.
void MaxMineraItem::ShowState() {
    KanFaItem::ShowState();
    int step = *Work().step;
    ShowProgress();
    // The bar takes the total first and then what is done: two of five steps give "5,2".
    if (m_progress->Active())
        m_progress->ChildAt(0)->Get<ProgressBar>()->updatePressBar(ToText(int(Steps().size())) + "," + ToText(step));
    for (int i = 0; i < m_crystals->ChildCount(); ++i)
        m_crystals->ChildAt(i)->SetActive(i < step);
    ShowGoods(*Work().drops);
    if (auto bubble = Owner().Find("ItemSceneTips"))
        bubble->SetLocalPosition({0, kPeak});
}

void MaxMineraItem::ShowGoods(const std::vector<std::string>& itemIds) {
    m_ready->SetActive(!itemIds.empty());
    size_t shown = 0;
    // The goods go round when there are more parts than items: two items on three parts show
    // first, second, first. The check for an empty list also keeps the remainder from dividing by
    // zero.
    for (Object* part : m_ready->Children())
        if (part->Name() == "good" && !itemIds.empty())
            part->Get<Sprite>()->SetPicture(ItemRows::IconOf(itemIds[shown++ % itemIds.size()]));
}

// Nobody can use the magic event's things when it is over.
static void WithoutMagic(std::vector<std::string>& itemIds) {
    static const std::set<std::string> kMagic{"264", "266"};
    if (MaxMineraItem::magicLeft() <= 0)
        std::erase_if(itemIds, [](const std::string& id) {
            Rec<ItemInfo> info = ItemRows::GetItemInfoById(id);
            return info && kMagic.contains(info->itemType);
        });
}

// The list of what may come and the drops in Rolled pass the same filter, so both leave the
// event's things out once its time is up.
std::vector<std::string> MaxMineraItem::MayGive(const Step& step) const {
    auto itemIds = KanFaItem::MayGive(step);
    WithoutMagic(itemIds);
    return itemIds;
}

void MaxMineraItem::Begun(const Step& step) {
    KanFaItem::Begun(step);
    PlayEffect("ItemPops");
}

void MaxMineraItem::Rolled(std::vector<std::string>& drops) {
    KanFaItem::Rolled(drops);
    WithoutMagic(drops);
}

// Create is static and needs nothing of this object, so it can run after Destroy. The string that
// UsedUp returns is ignored.
void MaxMineraItem::YuanDifun() {
    UsedUp(Next());
    GoBackWork();
    PlayEffect("ItemBursts");
    Owner().Destroy();
    Create();
}
