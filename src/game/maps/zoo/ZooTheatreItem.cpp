// The animal theatre: a half-grown red animal on each of three days. The last one stays in its place.

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/widgets/ScrollView.h"
#include "game/board/ItemSprite.h"
#include "game/board/RipeningItem.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/land/LimitItemModel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooPrefabItem.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/Rewards.h"

static LimitItemModel& Model() { return LimitItemModel::Instance(); }

// Of the families that the zoo's levels have brought so far
static std::vector<std::string> Players() {
    constexpr int kRed = 3, kHalfGrown = 3;
    auto& tables = GameModelManager::Instance();
    std::vector<std::string> animals;
    // Includes the current level: at _level 2 the rows 0, 1 and 2 are asked. A family without such
    // an animal adds nothing.
    for (int level = 0; level <= RoleData::Instance()._level; ++level)
        if (auto animal = tables.GetZooZooInfoByType(tables.ZooLevelInfo()[size_t(level)]->unlock, kHalfGrown, kRed))
            animals.push_back(ToText(animal->itemId));
    // Keeps the list from being empty, which DrawAnimal() relies on when it picks an index.
    if (animals.empty())
        animals = {"4813", "4823"};
    return animals;
}

static std::string DrawAnimal() {
    auto animals = Players();
    return animals[size_t(Random::Range(0, int(animals.size())))];
}

namespace {
// Who may come out of it, and when. Without a record it tells of a theatre that the player doesn't have yet.
class ZooHourRewardPanel : public BaseDialog {
public:
    void InitUI() override;

    Rec<LimitItemInfo> info;
};
}
COMPONENT(ZooHourRewardPanel, BaseDialog);

static const bool s_opener =
    DialogManager::Add("OpenZooHourReward", {.layout = "ZooHourRewardPanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

void ZooHourRewardPanel::InitUI() {
    constexpr int kAbout = 8324, kEvenings = 3;
    // With changTimes at 1, two of three are left and the label ends in "2/3".
    At<Label>("view/proTf").SetText(info ? Texts::Of(Texts::giftsLeft) + ToText(kEvenings - info->changTimes) + "/" + ToText(kEvenings)
                                       : Texts::Of(kAbout));
    At<Object>("view/time").SetActive(bool(info));
    // Time that has already run out counts as 0, so the countdown never aims at a moment in the
    // past.
    if (info)
        At<Countdown>("view/time").Until(Clock::Now() + std::max<int64_t>(0, info->GetLeftTime()), [this] { CloseAction(); });
    std::vector<ItemReawrdInfo> players;
    for (const std::string& animal : Players())
        players.push_back({ToInt(animal), 1});
    Rewards::Show(At<ScrollView>("view/list").Content(), players);
}

namespace {
// Supplies RipeningItem with its state, which is kept in one LimitItemInfo. An empty changeId
// means that no animal has been drawn yet, and changTimes tells how many rounds are over. In the
// rounds with 0 and 1 a tap is left to RipeningItem; at 2 the theatre itself turns into the
// animal. Remembers() has to be asked before Ripe(), which uses the record unchecked.
class ZooTheatreItem : public RipeningItem<ZooPrefabItem> {
public:
    void ClickPrefaItem() override {
        constexpr int kLast = 2;
        if (IsBusy())
            ZooPrefabItem::ClickPrefaItem();
        else if (Remembers() && _limitItemInfo->changTimes >= kLast && !Ripe().empty())
            Become(_limitItemInfo->changeId);
        else
            RipeningItem::ClickPrefaItem();
    }

protected:
    void Remember() override {
        if (!_limitItemInfo)
            _limitItemInfo = Model().GetLimitInfo(m_tileInfo->localPos, ToInt(m_tileInfo->itemId));
        // The record is looked up by cell and item. Once the theatre has been moved, the new cell
        // must be saved with it, or a later lookup there would miss it.
        if (_limitItemInfo->localpos == m_tileInfo->localPos)
            return;
        _limitItemInfo->localpos = m_tileInfo->localPos;
        Model().limitItemInfos.Save();
    }
    bool Remembers() const override { return bool(_limitItemInfo); }
    // The member is emptied before the record is handed over, so Remembers() is already false
    // while it is being removed.
    void Forget() override { Model().RemoveLimitInfo(std::exchange(_limitItemInfo, nullptr)); }

    std::vector<std::string> Ripe() const override {
        // Draws at the first question after the time is up, although the method is const. The
        // result is saved at once, so asking again gives the same animal instead of a new draw.
        if (_limitItemInfo->changeId.empty() && _limitItemInfo->GetLeftTime() < 1) {
            _limitItemInfo->changeId = DrawAnimal();
            Model().limitItemInfos.Save();
        }
        return _limitItemInfo->changeId.empty() ? std::vector<std::string>() : std::vector{_limitItemInfo->changeId};
    }
    // The list of what was taken isn't needed, since Ripe() offers one animal at most.
    void Taken(std::vector<std::string>) override {
        _limitItemInfo->ResetLimitInfo();
        Model().limitItemInfos.Save();
    }
    void ShowRipe() override {
        ShowLook();
        PlayComoseEffect();
    }
    void ShowRest() override { Owner().Get<ItemSprite>()->SetPicture("itemIcon/3244_rest"); }
    void TappedAtRest() override {
        // The record is set only after Call() has returned. InitUI() must therefore run later than
        // that, or it would describe a theatre that the player doesn't have.
        if (Object* panel = DialogManager::Call("OpenZooHourReward"))
            panel->Get<ZooHourRewardPanel>()->info = _limitItemInfo;
    }

private:
    // The animal is passed by value, and board and cell are copied first, so nothing is read from
    // this item or its record after DestroyItem. The old item goes first because the new one takes
    // the same cell.
    void Become(const std::string animal) {
        ItemCreateFactory& board = Board();
        const std::string cell = m_tileInfo->localPos;
        Owner().Send("DestroyItem");
        board.CreateItemByIdLocal(animal, cell);
    }

    Rec<LimitItemInfo> _limitItemInfo;
};
COMPONENT(ZooTheatreItem, ZooPrefabItem);
}

static const bool s_class = ZoomItemCreateCtl::items.OfIds({"3244"}, Use<ZooTheatreItem>);
