// The animal theatre: a half-grown red animal on each of three days. The last one stays in its place.

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/board/RipeningItem.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/land/LimitItemModel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooPrefabItem.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"
#include "game/ui/UITipsManager.h"

static LimitItemModel& Model() { return LimitItemModel::Instance(); }

// Of the families that the zoo's levels have brought so far
static std::string DrawAnimal() {
    constexpr int kRed = 3, kHalfGrown = 3;
    auto& tables = GameModelManager::Instance();
    std::vector<std::string> animals;
    for (int level = 0; level <= RoleData::Instance()._level; ++level)
        if (auto animal = tables.GetZooZooInfoByType(tables.ZooLevelInfo()[size_t(level)]->unlock, kHalfGrown, kRed))
            animals.push_back(ToText(animal->itemId));
    if (animals.empty())
        animals = {"4813", "4823"};
    return animals[size_t(Random::Range(0, int(animals.size())))];
}

namespace {
class ZooTheatreItem : public RipeningItem<ZooPrefabItem> {
public:
    void ClickPrefaItem() override {
        constexpr int kLast = 2;
        if (Remembers() && _limitItemInfo->changTimes >= kLast && !Ripe().empty())
            Become(_limitItemInfo->changeId);
        else
            RipeningItem::ClickPrefaItem();
    }

protected:
    void Remember() override {
        if (!_limitItemInfo)
            _limitItemInfo = Model().GetLimitInfo(m_tileInfo->localPos, ToInt(m_tileInfo->itemId));
        if (_limitItemInfo->localpos == m_tileInfo->localPos)
            return;
        _limitItemInfo->localpos = m_tileInfo->localPos;
        Model().limitItemInfos.Save();
    }
    bool Remembers() const override { return bool(_limitItemInfo); }
    void Forget() override { Model().RemoveLimitInfo(std::exchange(_limitItemInfo, nullptr)); }

    std::vector<std::string> Ripe() const override {
        if (_limitItemInfo->changeId.empty() && _limitItemInfo->GetLeftTime() < 1) {
            _limitItemInfo->changeId = DrawAnimal();
            Model().limitItemInfos.Save();
        }
        return _limitItemInfo->changeId.empty() ? std::vector<std::string>() : std::vector{_limitItemInfo->changeId};
    }
    void Taken(std::vector<std::string>) override {
        _limitItemInfo->ResetLimitInfo();
        Model().limitItemInfos.Save();
    }
    void TappedAtRest() override { UITipsManager::ShowUiTips(TimeUtil::FormatTime(int(_limitItemInfo->GetLeftTime()))); }

private:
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
