/*
 * Opens the dialogs that tell why a chapter or picture is shut: a sleeping friend, too low a
 * player level, or a video to watch. Each opener fills in the dialog's fields after it has been
 * created, and InitUI or the button's handler reads them later. The first two lead back to the map
 * by closing the gallery's lists; the video writes the key into the saved data and then calls
 * back.
 */
#include "game/player/gallery/Locks.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "engine/widgets/Slider.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LevelInfo.h"
#include "game/core/rows/PlayerRows.h"
#include "game/core/rows/TuJianInfo.h"
#include "game/life/people/OpenRoleDialog.h"
#include "game/life/people/RoleAni.h"
#include "game/net/AdManager.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/player/gallery/Painting.h"

namespace {
// Back to the map, where what is lacking can be had.
class LockDialog : public BaseDialog {
public:
    void ClickGoBtn();
};

// A friend is still asleep: the chapter's picture without them, and the chain of things that wakes them, as far as the player
// has come with it.
class UnlockedRole : public LockDialog {
public:
    void InitUI() override;
    void ClickGoBtn();

    // Set by OpenUnlockedRole once the dialog exists, so InitUI has to run after that.
    std::string roleId;
    int type = 0, chapter = 0;

private:
    void ShowSleeper();
    void CutOut(const std::string& figure);
    void ShowWay(const std::vector<Rec<TuJianInfo>>& things);
};

class UnlockedLevel : public LockDialog {
public:
    void InitUI() override;

    int needlevel = 0;
};

class UnlockedWatchCd : public BaseDialog {
public:
    void ClickWatchCd();

    // Two numbers stand for a chapter, three for a single picture.
    std::string cdlevel;
    // Called only if the dialog is still open when the video is over.
    std::function<void()> WatchCdBack;
};
}
COMPONENT(LockDialog, BaseDialog, ClickGoBtn);
COMPONENT(UnlockedRole, LockDialog, ClickGoBtn);
COMPONENT(UnlockedLevel, LockDialog);
COMPONENT(UnlockedWatchCd, BaseDialog, ClickWatchCd);

static const char* kSound = "xiaoyouxi_weijiesuo";

// The third friend has the id "30".
static std::string FriendId(int friends) { return ToText(friends * 10); }

// Numbers outside 1 to 5 take the nearest face: 0 gives the first, 9 the fifth. The third friend's
// picture ends in 4.
std::string Locks::FaceOf(int friends) {
    static constexpr int kFaces[] = {6, 3, 4, 7, 8};
    return "UIIcon/touxiang" + ToText(kFaces[std::clamp(friends, 1, 5) - 1]);
}

// Both lists would lie between the player and the map. Either may be missing, as a lock can be met
// in only one of them.
void LockDialog::ClickGoBtn() {
    CloseAction();
    for (const char* screen : {"FindFaultDlg", "FindFaultLevelPanel"})
        if (auto open = Scene::Find(screen))
            open->Destroy();
}

// Null when the layout is open already. The callers then skip their assignments, so a second tap
// can't change the dialog that is there.
template <class D>
static Sought<D> OpenLock(const char* layout) {
    return DialogManager::IsOpen(layout) ? nullptr : DialogManager::Open<D>(layout, kSound);
}

void Locks::OpenUnlockedRole(int friends, int type, int chapter) {
    if (auto dialog = OpenLock<UnlockedRole>("UnlockedRole")) {
        dialog->roleId = FriendId(friends);
        dialog->type = type;
        dialog->chapter = chapter;
    }
}

void Locks::OpenUnlockedLevel(int playerLevel) {
    if (auto dialog = OpenLock<UnlockedLevel>("UnlockedLevel"))
        dialog->needlevel = playerLevel;
}

void Locks::OpenUnlockedWatchCd(const std::string& key, std::function<void()> opened) {
    if (auto dialog = OpenLock<UnlockedWatchCd>("UnlockedWatchCd")) {
        dialog->cdlevel = key;
        dialog->WatchCdBack = std::move(opened);
    }
}

void UnlockedRole::InitUI() {
    GameModelManager& tables = GameModelManager::Instance();
    auto role = tables.GetTuJIanInfoByItemId(roleId);
    if (!role)
        return;
    // With all of the chapter's stars passed in, the share is 1 and the picture appears fully
    // coloured, whatever the player has reached.
    At<PaintedImage>("view/story/canvas").ShowChapter(type, chapter, float(FindFaultDataCtl::Instance().GetAllStarNumByChapter(type, chapter)));
    ShowSleeper();
    auto families = tables.GetTuJianTypeList(tables.GetTuJianBuyBigType(role->bigType));
    // The friend's chain is the family whose first entry has the same type, so a family must not
    // be empty.
    auto chain = First(families, [&](const auto& family) { return family.front()->type == role->type; });
    // The friend is what the chain leads to, not a step on it.
    std::erase_if(chain, [&](const auto& step) { return step->itemId == roleId; });
    ShowWay(chain);
}

// Even walks in the sleep
void UnlockedRole::ShowSleeper() {
    At<RoleAni>("view/who/role").LoadAni(roleId);
    auto& sleeper = At<Figure>("view/who/role");
    sleeper.ForgetListeners();
    sleeper.Play(0, "sleepwalk", true);
    if (Rec<ItemInfo> role = ItemRows::GetItemInfoById(roleId))
        At<Label>("view/who/name/text").SetText(Texts::Of(ToInt(role->itemName)));
    At<Image>("view/quilt").SetPicture("friend/quilt" + ToText(OpenRoleDialog::QuiltOf(roleId)));
    CutOut(sleeper.DataName());
}

// Where the friend belongs, the picture is still paper.
void UnlockedRole::CutOut(const std::string& figure) {
    constexpr float kEdge = 3;
    Object& paper = At<Object>("view/story/hole/role");
    auto cut = [&](Object& piece, Color color) {
        auto& shape = *piece.Get<Figure>();
        shape.SetData(figure);
        shape.SetFlat(color, 1);
        shape.Play(0, "wave", true);
    };
    for (Vec3 off : {Vec3{-kEdge, 0}, {kEdge, 0}, {0, -kEdge}, {0, kEdge}}) {
        // Copied before the paper itself is cut, and each copy gets its own figure data and
        // colour.
        Object* edge = paper.Copy(paper.Parent());
        edge->SetLocalPosition(paper.LocalPosition() + off);
        edge->SetFirst();
        cut(*edge, Color(0xC9, 0x8A, 0x4B));
    }
    cut(paper, Color(0xFF, 0xFC, 0xF2));
}

// The stone carries it, so it needs nothing else to stand on.
static std::string BareIconOf(const std::string& itemId) {
    const std::string icon = ItemRows::IconOf(itemId);
    return Pictures::Find(icon + "_bare") ? icon + "_bare" : icon;
}

// What was found is lit, the next one glows, the rest is still pale.
void UnlockedRole::ShowWay(const std::vector<Rec<TuJianInfo>>& things) {
    constexpr float kWide = 620, kRises = 62, kBends = 20, kTurn = 6.2832f;
    constexpr Vec2 kFirst{-595, -313};
    auto isFound = [](const Rec<TuJianInfo>& thing) {
        auto found = GameData::Instance().GetTuJianRewardInfo(thing->itemId);
        return found && found->state != 0;
    };
    auto placeOf = [&](float part) { return kFirst + Vec2{part * kWide, part * kRises - kBends * std::sin(part * kTurn)}; };
    const int count = int(things.size()), found = int(std::ranges::count_if(things, isFound));
    Object& model = At<Object>("view/way/step");
    Object& dot = At<Object>("view/way/dot");
    for (int i = 0; i < count; ++i) {
        // The lower limit of 1 keeps a single thing from dividing 0 by 0; it stands at the start.
        const float part = float(i) / float(std::max(1, count - 1));
        // Three pebbles lie around the middle between two steps, and none follow the last one.
        for (float between : {0.38f, 0.5f, 0.62f})
            if (i + 1 < count) {
                Object* pebble = dot.Copy(dot.Parent());
                pebble->SetLocalPosition(placeOf((float(i) + between) / float(count - 1)));
                pebble->SetActive(true);
            }
        Object* step = model.Copy(model.Parent());
        step->SetLocalPosition(placeOf(part));
        step->SetLocalScale(0.92f + 0.14f * part);
        // The next is the one whose index equals the number found: with the first two found, that
        // is index 2, the third thing.
        const bool has = isFound(things[size_t(i)]), next = !has && i == found;
        step->At<Image>("stone").SetPicture(has ? "first/found" : next ? "first/next" : "first/later");
        step->Find("glow")->SetActive(next);
        step->Find("check")->SetActive(has);
        Image& icon = step->At<Image>("icon");
        icon.SetPicture(BareIconOf(things[size_t(i)]->itemId));
        icon.SetLook(has || next ? Look::Normal : Look::Grey);
        icon.Owner().SetAlpha(has || next ? 1 : 0.6f);
    }
    // Only its copies are shown. It goes last because each step is copied from it, and it goes too
    // when the chain is empty.
    model.Destroy();
}

// The one in the picture knows that somebody is coming.
void UnlockedRole::ClickGoBtn() {
    FadeTo(&At<Object>("view/story/hole"), 0.2f, 0.12f).SetLoops(2, Loop::BackAndForth);
    LockDialog::ClickGoBtn();
}

void UnlockedLevel::InitUI() {
    const GameData& game = GameData::Instance();
    auto level = PlayerRows::GetLevelUpInfo(game.playInfo->playerLevel);
    // At least 1, also when the level has no row, because the bar divides by it.
    int need = std::max(1, level ? level->needExp : 1);
    At<Label>("view/text").SetText(Replace(Texts::Of(9003), "|param1|", ToText(needlevel)));
    At<Label>("view/level/num").SetText(ToText(game.playInfo->playerLevel));
    At<Label>("view/bar/text").SetText(ToText(game.UIInfo.curExp) + "/" + ToText(need));
    // Experience beyond the need still fills the bar only to its end.
    At<Slider>("view/bar").SetValue(std::min(1.f, float(game.playInfo->curExp) / float(need)));
}

void UnlockedWatchCd::ClickWatchCd() {
    // The callback owns copies of the key and the function, so the unlocking works even when the
    // dialog has gone before the video ends.
    AdManager::playRewardAds([key = cdlevel, opened = WatchCdBack, self = Ref<UnlockedWatchCd>(this)] {
        auto& model = FindFaultDataCtl::Instance();
        // "1,101" has one comma and opens a chapter, "1,101,3" has two and opens a picture.
        bool isChapter = std::ranges::count(key, ',') == 1;
        FindFaultData& data = *model.findFaultData;
        AddOnce(isChapter ? data.unlockedCdChapter : data.unlockedCdLevel, key);
        // Saved before the dialog is looked at, so what was watched for is kept in either case.
        model.SaveFindFaultData();
        AdManager::GameBuryingPoint(key.starts_with("1,") ? "30001" : "30002");
        if (!self || self->Closing())
            return;
        self->CloseAction();
        opened();
    }, {});
}
