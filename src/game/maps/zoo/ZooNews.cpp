// What the zoo tells before rays of light: a new level, a new family, a house that somebody has moved into. All of it is the
// player's by then.

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/ui/Rewards.h"

namespace {
// Announces good news in dialogs that share one way of telling it: a sound, a text and, if there
// are some, rewards. The pass functions put a family's type or an animal's id into the panel, and
// InitUI reads it, so it has to be set before InitUI runs. InitUI finds the table row, sets the
// pictures or the level and ends in Tell; the two unlock panels close themselves when they find no
// row.
class ZooNews : public BasePanel {
public:
    void DoMoveView() override {}

protected:
    void Tell(const char* sound, const std::string& text, const std::vector<ItemReawrdInfo>& rewards = {}) {
        Sounds::Play(sound);
        At<Label>("view/text").SetText(text);
        if (rewards.empty())
            At<Object>("view/rewards").SetActive(false);
        else
            Rewards::Show(&At<Object>("view/rewards"), rewards);
    }
};

class ZooLevelUpPanel : public ZooNews {
public:
    void InitUI() override {
        // _level is the subscript as it stands and must lie within the table; the number on the
        // label comes from ShownLevel() instead.
        const auto& level = GameModelManager::Instance().ZooLevelInfo()[size_t(RoleData::Instance()._level)];
        At<Label>("view/icon/level").SetText(ToText(RoleData::Instance().ShownLevel()));
        Tell("popup_new_level", Texts::Of(1625), Rewards::Of(level->rewardIdList, level->rewardNumList));
    }
    void OnDestroy() override {
        // The exchange empties paidLevel as it hands the rewards over, so they can't fly a second
        // time.
        Rewards::Fly(std::exchange(RoleData::Instance().paidLevel, {}), Owner().Position());
        ZooNews::OnDestroy();
    }
};

class ZooUnLockPanel : public ZooNews {
public:
    void InitUI() override {
        auto young = GameModelManager::Instance().ZooZooInfo().Get(0);
        // Looks for the highest level within the type. Only a higher level replaces the row, so of
        // levels 1, 3, 3 the second row stays. If there is no row 0 to start from, the first row
        // of the type is taken whatever its level.
        for (const auto& row : GameModelManager::Instance().GetZooInfoList())
            if (row->type == type && (!young || row->level > young->level))
                young = row;
        if (!young)
            return CloseAction();
        At<Image>("view/icon").SetPicture(GameModelManager::Instance().IconOf(ToText(young->itemId)));
        Tell("popup_new_recipe", Texts::Of(young->AnimalId));
    }
    int type = 0;
};

class ZooRoomUnLockPanel : public ZooNews {
public:
    void InitUI() override {
        auto& tables = GameModelManager::Instance();
        auto house = tables.GetZooRoomConfig(animal);
        if (!house)
            return CloseAction();
        At<Image>("view/icon").SetPicture(tables.IconOf(house->itemId));
        At<Image>("view/animal").SetPicture(tables.IconOf(animal));
        // itemName holds the id of a text, written as a string.
        Tell("popup_new_recipe", Texts::Of(ToInt(tables.GetItemInfoById(house->itemId)->itemName)));
    }
    std::string animal;
};
}
COMPONENT(ZooNews, BasePanel);
COMPONENT(ZooLevelUpPanel, ZooNews);
COMPONENT(ZooUnLockPanel, ZooNews);
COMPONENT(ZooRoomUnLockPanel, ZooNews);

// The chain stops at the first Add that returns false, and the dialogs after it would stay
// unregistered.
static const bool s_openers =
    DialogManager::Add("ZooLevelUp", {.layout = "ZooLevelUp"}) &&
    DialogManager::Add("ZooAnimalUnLock", {
        .layout = "ZooAnimalUnLock",
        .pass = [](Object& dialog, const Value& type) { dialog.Get<ZooUnLockPanel>()->type = type.To<int>(); }}) &&
    DialogManager::Add("ZooRoomUnLockPanel", {
        .layout = "ZooRoomUnLockPanel",
        .pass = [](Object& dialog, const Value& animal) { dialog.Get<ZooRoomUnLockPanel>()->animal = animal.To<std::string>(); }});
