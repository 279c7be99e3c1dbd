#include "game/land/ItemCreateManager.h"

#include <algorithm>
#include <unordered_set>

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "game/board/ItemSprite.h"
#include "game/core/BuildModel.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Stories.h"
#include "game/land/DragCtl.h"
#include "game/land/FeiJIItem.h"
#include "game/land/ItemPrefaScript.h"
#include "game/land/KanFaItem.h"
#include "game/land/Parachute.h"
#include "game/land/RedWorkerItem.h"

COMPONENT(ItemCreateManager, Component, ShowJianTou);

constexpr int kBatch = 100;
constexpr int kFirstFriendTask = 1080;

static GameMapInfoManager& Map() { return GlobalManager::mainMapCtl(); }

void ItemCreateManager::OnCreate() {
    s_instance = this;
    Parachute::Begin();
}

Object* ItemCreateManager::CreateSceneItem(const Rec<ItemInfo>& info, const Rec<MapTileInfo>& tileInfo, Vec3 place) {
    Object* item = Object::Create("item" + info->itemId, &Owner());
    item->SetPosition(place);
    item->Add<ItemSprite>();
    // The finger finds the cell's diamond and what stands above it.
    item->Add<Collider>().SetPolygons({{{-0.6f, -0.2f}, {-0.45f, 0.5f}, {0.45f, 0.5f}, {0.6f, -0.2f}, {0, -0.5f}}});
    if (auto id = ids.find(info->itemId); id != ids.end())
        id->second(*item);
    else if (auto kind = kinds.find(info->kindType); kind != kinds.end())
        kind->second(*item);
    else if (info->IsFriend())
        item->Add<BaseItem>();
    else if (info->kindType == ItemInfo::RichTree || info->kindType == ItemInfo::Felling)
        item->Add<KanFaItem>();
    else if (info->itemId == ItemIds::redWorker)
        item->Add<RedWorkerItem>();
    else
        item->Add<ItemPrefaScript>();
    item->Add<DragCtl>().SetItem(tileInfo);
    AddItemToItemList(item);
    if (info->kindType == ItemInfo::RichTree)
        Hooks::newbieTask(22, 1);
    Arrived(*tileInfo, place);
    appeared(*info, item);
    return item;
}

void ItemCreateManager::ShowWaitingItem(const Rec<MapTileInfo>& tileInfo, Object* parent, Vec3 place) {
    Object* item = Object::Create("waiting", parent);
    item->SetPosition(place);
    item->Add<ItemSprite>();
    auto& look = item->Add<BaseItem>();
    look.updateItemSprite(tileInfo);
    look.UpdateSortOrder(0);
}

Task ItemCreateManager::initItems() {
    std::vector<Rec<MapTileInfo>> cells;
    for (const auto& [key, tile] : Map().m_openDic)
        cells.push_back(tile);
    // Something may be dropped meanwhile.
    std::unordered_set<const MapTileInfo*> taken;
    auto lookAround = [&] {
        for (const auto& item : listobj)
            taken.insert(item->Tile().get());
    };
    for (size_t i = 0; i < cells.size(); ++i) {
        const auto& tile = cells[i];
        Rec<ItemInfo> info = GameModelManager::Instance().GetItemInfoById(tile->itemId);
        if (info && !taken.contains(tile.get()))
            CreateSceneItem(info, tile, tile->Stand());
        if (i % kBatch == kBatch - 1) {
            co_await NextFrame();
            lookAround();
        }
    }
    FeiJIItem::CreateFeiJi();
    EventManager::dispatchEvent(EventType::INITMAINITEMCOMPLETE);
}

// A cell is no longer locked: what stands on it is the player's.
void ItemCreateManager::UpdateOpenTile(const EventData& event) {
    auto* tile = event.data.If<Rec<MapTileInfo>>();
    if (Object* item = tile ? GetItemByLocal((*tile)->localPos) : nullptr) {
        item->Get<BaseMoveCtl>()->SetItem(*tile);
        Arrived(**tile, item->Position());
    }
}

// What is new to the player goes into the picture book. Sites are in it when they are built.
void ItemCreateManager::Arrived(const MapTileInfo& tile, Vec3 place) {
    if (tile.limit)
        return;
    if (GameModelManager::Instance().GetItemInfoById(tile.itemId)->kindType == ItemInfo::Chest)
        Hooks::newbieTask(7, 1);
    if (!BuildModel::Instance().GetBuildinfoByLocalPos(tile.localPos))
        GameData::Instance().updateTuJianReward(tile.itemId, 1, place);
}

// Making

void ItemCreateManager::CreateComposeEvent(const Rec<ItemInfo>& oldInfo, const Rec<ItemInfo>& newInfo,
                                           const std::vector<std::string>& positions, int composeNum, int leftNum) {
    Vec3 centre = Grid::Stand(Cell::Of(positions.front()));
    for (int i = 0; i < std::min(composeNum + leftNum, int(positions.size())); ++i) {
        bool isResult = i < composeNum;
        Object* item = CreateItemFun(isResult ? newInfo : oldInfo, positions[size_t(i)], isResult);
        item->Get<BaseMoveCtl>()->ComeOutOf(centre, isResult);
        if (i == 0 && newInfo->needTime > 0)
            item->Send("DelayShowCdUI");
    }
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
}

Object* ItemCreateManager::CreateItemFun(const Rec<ItemInfo>& info, const std::string& localPos, bool isResult) {
    Rec<MapTileInfo> tile = Map().GetMapTileInfoByLocal(localPos);
    tile->itemId = info->itemId;
    Map().UpdateOpenMapDic(tile);
    if (isResult && info->needTime > 0)
        BuildModel::Instance().CreateBuildInfo(*info, localPos);
    Object* item = CreateSceneItem(info, tile, tile->Stand());
    if (isResult)
        composed(info, item);
    CountTasks(*info);
    if (isResult && info->needTime == 0) {
        item->Get<BaseItem>()->PlayAddItem();
        Pay(*info, item->Position());
    }
    Stories::ItemMade(info->itemId);
    return item;
}

// What stays counts like what is made.
void ItemCreateManager::CountTasks(const ItemInfo& info) {
    constexpr const char* kFirstFriend = "10";
    if (info.IsFriend() && info.itemId != kFirstFriend)
        Hooks::mainTask(2, info.itemId);
    else if (info.needTime == 0)
        Hooks::mainTask(1, info.itemId);
    Hooks::mainTask(32, info.itemId);
    Hooks::mainTask(13, info.itemId);
    if (info.itemId == kFirstFriend)
        After(&Owner(), 0.6f, [] { EventManager::dispatchEvent(EventType::COMPLETETASK, kFirstFriendTask); });
}

// The profile has it before the icons fly.
void ItemCreateManager::Pay(const ItemInfo& info, Vec3 from) {
    auto& profile = GameData::Instance().playInfo;
    int exp = BaseItem::ExpOf(info);
    profile->curExp += exp;
    profile->gold += info.addCoin;
    profile.Save();
    if (exp > 0)
        Hooks::rewardFlies(ItemIds::experience, from, exp);
    if (info.addCoin > 0)
        Hooks::rewardFlies(ItemIds::coins, from, info.addCoin);
}

void ItemCreateManager::ShowFiveToTwo(Vec3 place) {
    Object* badge = Object::Create("FiveToTwo", &Owner());
    badge->SetPosition({place.x, place.y + 0.5f, -5});
    badge->SetSize({220, 60});
    Canvas& canvas = badge->Add<Canvas>();
    canvas.onScreen = false;
    canvas.SetOrder(1);  // over the rewards that fly
    Label& text = badge->Add<Label>();
    text.SetText("5 → 2!");
    text.SetFontSize(44);
    text.SetColor(Color::Hex("#FFE36E"));
    text.SetOutline(Color::Hex("#6B3F1D"), 4);
    badge->SetLocalScale(0);
    Sequence rise = Sequence::On(badge);
    rise.Append(MoveY(badge, place.y + 2.3f, 0.5f).SetEase(Ease::OutSine)).Join(ScaleTo(badge, View::unit, 0.5f).SetEase(Ease::OutBack));
    rise.Wait(0.5f).Append(ScaleTo(badge, View::unit * 0.2f, 0.2f).SetEase(Ease::OutSine));
    rise.OnEnd([badge = Ref<Object>(badge)] { badge->Destroy(); });
}
