/*
 * Makes a board item of the zoo out of an ordinary one: it shapes and sizes large things, answers
 * taps and opens chests. A tap may end in a small panel, whose buttons come back to the Click
 * methods; those close the panel first, then send the item into a button of the screen or open the
 * storage. OpenChest and ChooseAnimals run the same checks before their dialog, one for chests
 * with drawn contents, the other for a box whose animal the player picks. RoleData holds what the
 * whole zoo shares.
 */
#include "game/maps/zoo/ZooPrefabItem.h"

#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/input/Collider.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemSprite.h"
#include "game/board/ItemTaps.h"
#include "game/board/Likes.h"
#include "game/core/CommonUtils.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameModelManager.h"
#include "game/core/MyEnum.h"
#include "game/core/Texts.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ZooBoxInfo.h"
#include "game/core/rows/ZooDropInfo.h"
#include "game/core/rows/ZooRows.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooAnimalItem.h"
#include "game/maps/zoo/ZooDropButton.h"
#include "game/maps/zoo/ZooSidePanel.h"
#include "game/shop/offers/Magnet.h"
#include "game/ui/OpenBoxDlgNew.h"
#include "game/ui/UITipsManager.h"

COMPONENT(ZooPrefabItem, OrdinaryItem, ClickSendBtn, ClickDrecSendBtn, ClickChangBtn, GatherLikes);

static RoleData& Zoo() { return RoleData::Instance(); }

static bool IsAnimal(const ItemInfo& info) { return GameModelManager::Instance().ZooZooInfo().Has(ToInt(info.itemId)); }
static bool IsDecoration(const ItemInfo& info) { return GameModelManager::Instance().ZooDecorateList().Has(ToInt(info.itemId)); }

void ZooPrefabItem::OnCreate() {
    OrdinaryItem::OnCreate();
    // ShowLook and ClickPrefaItem use this component without asking whether it is there.
    Owner().Add<ZooAnimalItem>();
}

void ZooPrefabItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    // A large decoration gets a flat diamond, any other large thing a shape that narrows from 2.5
    // to 0.9 at the top. Small items keep the collider they have.
    OrdinaryItem::updateItemSprite(tileInfo);
    // A finger finds a large thing on each of its cells, and a house at its roof. Who stands behind it, or behind a flowerbed, can be
    // reached.
    if (auto collider = Owner().Get<Collider>(); collider && IsLarge())
        collider->SetPolygons({IsDecoration(*m_itemInfo)
                                   ? std::vector<Vec2>{{-1.25f, -0.5f}, {0, 0.2f}, {1.25f, -0.5f}, {0, -1.2f}}
                                   : std::vector<Vec2>{{-1.25f, -0.5f}, {-0.7f, -0.1f}, {-0.45f, 0.9f}, {0.45f, 0.9f}, {0.7f, -0.1f},
                                                        {1.25f, -0.5f}, {0, -1.2f}}});
}

void ZooPrefabItem::ShowLook() {
    constexpr float kStands = 150, kFourCells = 200;  // canvas units
    constexpr const char* kKeepsakes = "916";
    OrdinaryItem::ShowLook();
    if (auto sprite = Owner().Get<ItemSprite>(); sprite && IsLarge()) {
        // Large things lie flat at height 200, except for type 916, which stands at 150.
        sprite->flat = m_itemInfo->itemType != kKeepsakes;
        sprite->SetHeight(sprite->flat ? kFourCells : kStands);
    }
    if (m_itemInfo)
        Owner().Get<ZooAnimalItem>()->SetItem(*m_itemInfo, m_tileInfo->IsOpen());
}

void ZooPrefabItem::UpdateSortOrder(int index) {
    Cell cell = Cell::Of(m_tileInfo->localPos);
    // Only picture 0 of a large item is placed by its own rule. At (4,5) it gets -8 and at (5,5)
    // -9, so the nearer one covers the farther.
    if (index != 0 || !IsLarge())
        return OrdinaryItem::UpdateSortOrder(index);
    Owner().Get<ItemSprite>()->PlaceAt(Layer::Default, 1 - (cell.x + cell.y));
}

// Taps

bool ZooPrefabItem::IsBusy() { return CommondInfo::zoousemagent || ZooSidePanel::IsShown(); }

void ZooPrefabItem::ClickPrefaItem() {
    ClickAni();
    // While this flag is set a tap asks for likes and does nothing else.
    if (CommondInfo::zoousemagent)
        return Likes::Ask(*this);
    // Comes before the check of the side panel, so the animal reacts even while that is open.
    Owner().Get<ZooAnimalItem>()->LookUp();
    if (ZooSidePanel::IsShown())
        return;
    // A tap that is taken here opens no panel.
    if (Board().Taps().Tap(*this))
        return;
    // Animals can be sent from LUCKBAGLEVEL on, and decorations once the first house has its info.
    // Before that the tap ends here without a panel.
    if (IsAnimal(*m_itemInfo) && Zoo().ShownLevel() >= MyEnum::LUCKBAGLEVEL)
        ItemPanel::Toggle("zoosend", &Owner());
    else if (IsDecoration(*m_itemInfo) && Zoo().GetZooRoomInfo(RoleData::firstHouse))
        ItemPanel::Toggle(IsLarge() ? "zoolargedecoration" : "zoodecoration", &Owner());
}

std::vector<std::string> ZooPrefabItem::Inside() const {
    return CommonUtils::AddCreateItemToList(GameModelManager::Instance().GetZooDropListById(m_itemInfo->dropId));
}

// It holds young animals, and may hold any of their colour.
static bool IsMixed(const std::string& chest) {
    auto box = GameModelManager::Instance().ZooBoxInfo().Get(ToInt(chest));
    return box && box->type == 1;
}

// So many of each colour that lives here, or else the very things
static std::vector<OpenBoxDlgNew::Guess> GuessesOf(const ItemInfo& chest) {
    GameModelManager& tables = GameModelManager::Instance();
    std::vector<OpenBoxDlgNew::Guess> guesses;
    if (IsMixed(chest.itemId)) {
        auto box = tables.ZooBoxInfo().Get(ToInt(chest.itemId));
        int quality = 0;
        // quality goes up before the count is looked at, so an empty count still uses up its
        // number: red stays 3 even if blue has none. A colour for which young stays empty gives no
        // guess.
        for (const std::string& count : {box->greenNum, box->blueNum, box->redNum})
            if (Dict<std::string, int> young; ++quality, !count.empty()) {
                DropRows::AddColorDrop("1,1", quality, young);
                if (!young.Empty())
                    guesses.push_back({"zoo/young" + ToText(quality), count});
            }
        return guesses;
    }
    auto drop = ZooRows::GetZooDropInfo(chest.dropId);
    if (!drop)
        return guesses;
    // "a,2;b,1" becomes two guesses. An entry that isn't exactly two parts is passed over.
    for (const std::string& entry : Split(drop->fixedDrop, ';'))
        if (auto parts = Split(entry, ','); parts.size() == 2)
            guesses.push_back({tables.IconOf(parts[0]), parts[1]});
    // Shows the icon of the first part, and a count of "2,4" as "2-4".
    if (auto parts = Split(drop->randomDrop, ','); parts.size() == 2)
        guesses.push_back({tables.IconOf(parts[0]), Replace(drop->randomDropNum, ",", "-")});
    return guesses;
}

void ZooPrefabItem::OpenChest() {
    if (IsOpenChest())
        return ClickBoxEvent();
    // A reason that isn't empty is told to the player, and no dialog opens.
    if (const std::string why = WhyClosed(); !why.empty())
        return UITipsManager::ShowUiTips(why, Tone::Locked);
    auto dialog = DialogManager::Open<OpenBoxDlgNew>("OpenBoxDlgNew", "popup_open");
    dialog->Expect(m_itemInfo->itemId, GuessesOf(*m_itemInfo));
    if (IsMixed(m_itemInfo->itemId))
        dialog->Explain([chest = m_itemInfo->itemId] { DialogManager::Call("OpenZooBoxListPanel", chest); });
    // The contents go in as a function; what Expect showed before comes from the tables alone and
    // draws nothing from Inside.
    OpensOn(*dialog, [this] { return Inside(); });
}

// Mostly seven or eight
static int AnimalsInAWishBox() {
    const int chance = Random::Range(0, 100);
    // The limits are running sums: 25 in a hundred for 7, 35 for 8, 20 for 9, 10 for 10, and the
    // rest for 11. A chance of 40 gives 8.
    return chance < 25 ? 7 : chance < 60 ? 8 : chance < 80 ? 9 : chance < 90 ? 10 : 11;
}

void ZooPrefabItem::ChooseAnimals() {
    if (IsOpenChest())
        return ClickBoxEvent();
    if (const std::string why = WhyClosed(); !why.empty())
        return UITipsManager::ShowUiTips(why, Tone::Locked);
    auto animals = Zoo().GetColorBoxList(ToInt(m_itemInfo->itemId));
    auto dialog = DialogManager::Open<OpenBoxDlgNew>("OpenBoxDlgNew", "popup_open");
    // The count is drawn once for all offers, so the choice of animal doesn't change how many
    // come.
    for (int count = AnimalsInAWishBox(); auto& offer : animals)
        offer.dropNum = count;
    // This range has to agree with what AnimalsInAWishBox can return.
    dialog->Offer(m_itemInfo->itemId, animals, "7-11");
    dialog->Explain([box = m_itemInfo->itemId] { DialogManager::Call("OpenZooColorBoxDesc", box); });
    // The item may be gone by the time the player chooses, so the callback holds a Ref and asks it
    // first.
    dialog->ClickCallBack = [self = Ref<ZooPrefabItem>(this)](int itemId, int count) {
        if (self)
            self->OpenColorBoxCallBack(itemId, count);
    };
}

void ZooPrefabItem::ClickSendBtn() {
    DestroyPanel();
    // With a full bag the item stays on the board and a panel opens instead.
    if (!Zoo().BagHasRoom())
        return void(BasePanel::Open("ZooBagPlacePanel"));
    GoInto(Scene::Find<ZooBagButton>().Get());
}

void ZooPrefabItem::ClickDrecSendBtn() {
    DestroyPanel();
    GoInto(Scene::Find<ZooDecorateButton>().Get());
}

void ZooPrefabItem::GoInto(ZooDropButton* button) {
    auto self = Owner().Get<BaseMoveCtl>();
    // Without a button on the scene, or if it refuses the item, nothing moves.
    if (button && button->TakesIn(*self))
        button->TakeIn(*self);
}

void ZooPrefabItem::ClickChangBtn() {
    DestroyPanel();
    if (!ZooSidePanel::IsShown())
        BasePanel::Open("ZooStoragePanel", std::pair(Ref<ZooPrefabItem>(this), m_itemInfo->itemId));
}

// Changes the look alone. The tile keeps its item, so the old id brings the old look back;
// ChangeTo is what writes the tile.
void ZooPrefabItem::ChangeIcon(const std::string& itemId) {
    m_itemInfo = GameModelManager::Instance().GetItemInfoById(itemId);
    ShowLook();
}

void ZooPrefabItem::ChangeTo(const std::string& itemId) {
    GameMapInfoManager& map = Board().Map();
    m_tileInfo->itemId = itemId;
    // The cells under a large item carry its id as well, and would go on naming the old one.
    if (IsLarge())
        for (Cell cell : BaseMoveCtl::Square(Cell::Of(m_tileInfo->localPos)))
            map.GetMapTileInfoByLocal(cell.Key())->flagItemId = itemId;
    map.UpdateOpenMapDic(m_tileInfo);
    // Comes last, when the tile already holds the new item.
    Owner().Get<BaseMoveCtl>()->SetItem(m_tileInfo);
}

void ZooPrefabItem::GatherLikes() {
    Likes::Gather(*this);
    // There may be no magnet; then the likes are gathered and nothing is used up.
    if (auto& magnet = Zoo().magnetInfo)
        magnet->UseMagnet();
}

// There is a lot to sort now.
void ZooPrefabItem::ChestEmptied() {
    if (auto& magnet = Zoo().magnetInfo; magnet && magnet->AutoPopBuyPanel())
        Magnet::Offer();
}
