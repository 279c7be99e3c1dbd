#include "game/player/gallery/Locks.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Slider.h"
#include "game/core/AssetBundleManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/LevelInfo.h"
#include "game/core/rows/PlayerRows.h"
#include "game/core/rows/TuJianInfo.h"
#include "game/net/AdManager.h"
#include "game/player/gallery/FindFaultDataCtl.h"

namespace {
// Back to the map, where what is lacking can be had.
class LockDialog : public BaseDialog {
public:
    void ClickGoBtn();
};

// A friend is still asleep: the chain of things that wakes them, as far as the player has come with it.
class UnlockedRole : public LockDialog {
public:
    void InitUI() override;

    std::string roleId;
};

class UnlockedLevel : public LockDialog {
public:
    void InitUI() override;

    int needlevel = 0;
};

class UnlockedWatchCd : public BaseDialog {
public:
    void ClickWatchCd();

    std::string cdlevel;
    std::function<void()> WatchCdBack;
};
}
COMPONENT(LockDialog, BaseDialog, ClickGoBtn);
COMPONENT(UnlockedRole, LockDialog);
COMPONENT(UnlockedLevel, LockDialog);
COMPONENT(UnlockedWatchCd, BaseDialog, ClickWatchCd);

static const char* kSound = "xiaoyouxi_weijiesuo";

static std::string FriendId(int friends) { return ToText(friends * 10); }

std::string Locks::FaceOf(int friends) {
    static constexpr int kFaces[] = {6, 3, 4, 7, 8};
    return "UIIcon/touxiang" + ToText(kFaces[std::clamp(friends, 1, 5) - 1]);
}

void LockDialog::ClickGoBtn() {
    CloseAction();
    for (const char* screen : {"FindFaultDlg", "FindFaultLevelPanel"})
        if (Object* open = Scene::Find(screen))
            open->Destroy();
}

template <class D>
static D* OpenLock(const char* layout) {
    return DialogManager::IsOpen(layout) ? nullptr : DialogManager::Open<D>(layout, kSound);
}

void Locks::OpenUnlockedRole(int friends) {
    if (auto* dialog = OpenLock<UnlockedRole>("UnlockedRole"))
        dialog->roleId = FriendId(friends);
}

void Locks::OpenUnlockedLevel(int playerLevel) {
    if (auto* dialog = OpenLock<UnlockedLevel>("UnlockedLevel"))
        dialog->needlevel = playerLevel;
}

void Locks::OpenUnlockedWatchCd(const std::string& key, std::function<void()> opened) {
    if (auto* dialog = OpenLock<UnlockedWatchCd>("UnlockedWatchCd")) {
        dialog->cdlevel = key;
        dialog->WatchCdBack = std::move(opened);
    }
}

void UnlockedRole::InitUI() {
    GameModelManager& tables = GameModelManager::Instance();
    auto role = tables.GetTuJIanInfoByItemId(roleId);
    if (!role)
        return;
    auto families = tables.GetTuJianTypeList(tables.GetTuJianBuyBigType(role->bigType));
    auto chain = First(families, [&](const auto& family) { return family.front()->type == role->type; });
    Object* model = At<Object>("view/scroll/content").ChildAt(0);
    for (const auto& step : chain) {
        Object* item = model->Copy(model->Parent());
        auto icon = item->Find("icon")->Get<Image>();
        AssetBundleManager::LoadImage(icon, step->itemId, {65, 65});
        auto found = GameData::Instance().GetTuJianRewardInfo(step->itemId);
        icon->SetLook(found && found->state != 0 ? Look::Normal : Look::Grey);
        item->Find("jiantou")->SetActive(step != chain.back());
    }
    model->Destroy();
}

void UnlockedLevel::InitUI() {
    const GameData& game = GameData::Instance();
    auto level = PlayerRows::GetLevelUpInfo(game.playInfo->playerLevel);
    int need = std::max(1, level ? level->needExp : 1);
    TextAt("view/text")->SetText(Replace(Texts::Of(9003), "|param1|", ToText(needlevel)));
    TextAt("view/level/num")->SetText(ToText(game.playInfo->playerLevel));
    TextAt("view/bar/text")->SetText(ToText(game.UIInfo.curExp) + "/" + ToText(need));
    At<Slider>("view/bar").SetValue(std::min(1.f, float(game.playInfo->curExp) / float(need)));
}

void UnlockedWatchCd::ClickWatchCd() {
    AdManager::playRewardAds([key = cdlevel, opened = WatchCdBack, self = Ref<UnlockedWatchCd>(this)] {
        auto& model = FindFaultDataCtl::Instance();
        bool isChapter = std::ranges::count(key, ',') == 1;
        FindFaultData& data = *model.findFaultData;
        AddOnce(isChapter ? data.unlockedCdChapter : data.unlockedCdLevel, key);
        model.SaveFindFaultData();
        AdManager::GameBuryingPoint(key.starts_with("1,") ? "30001" : "30002");
        if (!self || self->Closing())
            return;
        self->CloseAction();
        opened();
    }, {});
}
