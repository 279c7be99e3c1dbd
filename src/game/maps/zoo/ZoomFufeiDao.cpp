// Islands of the zoo, which are sold

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooMapUnLockInfo.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZoomMapCtl.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PaidTwice.h"
#include "game/ui/PayButton.h"
#include "game/ui/UITipsManager.h"

// Joins the dialog's Sell to the offer registered below; the map type goes along as text to say
// which island is meant.
constexpr const char* kGoods = "zooIsland";

static RoleData& Zoo() { return RoleData::Instance(); }
static PlayInfoCtl& Player() { return GameData::Instance().playInfoCtl; }

namespace {
// One island for sale: name and words are text numbers, contents names the list that OpenDescDlg
// opens, and price is both the sum asked and the measure for the gems of a second purchase.
struct Isle {
    int type, name, words, contents;
    const char *price, *point;
};

// The captain before it. He goes when it has been bought, here or on another device.
class ZoomFufeiDao : public Component {
public:
    void OnShow() override { Hear(true); }
    void OnFirstFrame() override;
    void OnHide() override { Hear(false); }
    void ClickIsle();

    int mapType = 0;

private:
    void Hear(bool on);
    void OnBought(const EventData& event);
    void OnBoardFull(const EventData& event);
    void OnLevel(const EventData&);
    void ShowState();
    bool MayBuy() const;
};

class ZooBuyLand : public BaseDialog {
public:
    void InitUI() override;
    void OpenDescDlg();

    int mapType = 0;
};
}
COMPONENT(ZoomFufeiDao, Component, ClickIsle);
SETTINGS(ZoomFufeiDao, mapType);
COMPONENT(ZooBuyLand, BaseDialog, OpenDescDlg);

static const Isle& IsleOf(int mapType) {
    static constexpr Isle kIsles[] = {{100, 1751, 1753, 9991, "9.99", "81"}, {101, 1752, 1754, 9992, "19.99", "82"}};
    // Any number but 101 yields the first island, so a caller that can't vouch for its number has
    // to compare type afterwards, as the offer does.
    return kIsles[mapType == kIsles[1].type];
}

static Rec<ZooMapUnLockInfo> RowOf(int mapType) { return GameModelManager::Instance().GetZooMapUnLockInfo(mapType); }

// It opens at once where the zoo is on the screen, else with the next visit.
static void Open(int mapType) {
    if (auto land = Scene::Find<ZoomMapCtl>())
        land->OpenMapByUnLockInfo(*RowOf(mapType));
    else
        Zoo().AddUnlockType(mapType);
}

static const bool s_goods = Purchases::AddOffer(kGoods, [](const std::string& data) {
    const Isle& isle = IsleOf(ToInt(data));
    // With data 105 IsleOf answers 100, the texts differ and the offer throws instead of opening
    // the wrong island.
    if (ToText(isle.type) != data)
        throw std::out_of_range("no such isle is sold: " + data);
    // Paying again for an open island brings gems for its price, and none of the steps below runs.
    if (Zoo().MapTypeIsOpen(isle.type))
        return GiveGemsFor(isle.price);
    AdManager::GameBuryingPoint(isle.point);
    // The purchase is noted with the player before the map opens, and OnFirstFrame can open the
    // map from that note if the zoo doesn't know of it yet. The event comes last and sends the
    // captain away.
    Player().AddBuyLandType(isle.type);
    Open(isle.type);
    EventManager::dispatchEvent(EventType::RESTORYBUYSATTE, int{isle.type});
});

// mapType is handed over through pass, because InitUI reads it to choose the island.
static const bool s_opener = DialogManager::Add("OpenZooBuyLand", {
    .layout = "ZooBuyLandPanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& mapType) { dialog.Get<ZooBuyLand>()->mapType = mapType.To<int>(); }});

// One list serves both directions, so what OnShow adds is what OnHide removes.
void ZoomFufeiDao::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::RESTORYBUYSATTE, &ZoomFufeiDao::OnBought},
        {EventType::FUFEIDAOGUID, &ZoomFufeiDao::OnBoardFull},
        {EventType::CHECKZOOUNLOCKEVENT, &ZoomFufeiDao::OnLevel},
    });
}

void ZoomFufeiDao::OnFirstFrame() {
    constexpr Vec3 kShore{0, -2.2f};
    Owner().SetPosition(ZoomMapCtl::MiddleOf(mapType) + kShore);
    // Done before the check below, so that an island already paid for is opened first and the
    // check can then send its captain away.
    if (Player().LandIsOpen(mapType) && !Zoo().MapTypeIsOpen(mapType))
        Open(mapType);
    // Past this point the row exists, which MayBuy and NeedsLevel count on.
    if (!RowOf(mapType) || Zoo().MapTypeIsOpen(mapType))
        return Owner().Destroy();
    At<Label>("panel/name").SetText(Texts::Of(IsleOf(mapType).name));
    ShowState();
}

// For a zooLevel of 5 a _level of 4 is enough, while NeedsLevel writes 5.
bool ZoomFufeiDao::MayBuy() const { return Zoo()._level >= RowOf(mapType)->zooLevel - 1; }

static std::string NeedsLevel(int mapType) {
    constexpr int kOpensAt = 180;
    return Replace(Texts::Of(kOpensAt), "|level|", ToText(RowOf(mapType)->zooLevel));
}

void ZoomFufeiDao::ShowState() {
    At<Label>("panel/price").SetText(MayBuy() ? PayButton::PriceOf(IsleOf(mapType).price) : NeedsLevel(mapType));
}

// One sees now what lies there.
void ZoomFufeiDao::OnLevel(const EventData&) {
    ShowState();
    if (auto land = Scene::Find<ZoomMapCtl>())
        land->Refresh(mapType);
}

void ZoomFufeiDao::ClickIsle() {
    if (MayBuy())
        DialogManager::Call("OpenZooBuyLand", mapType);
    else
        UITipsManager::ShowUiTips(NeedsLevel(mapType), Tone::Locked);
}

void ZoomFufeiDao::OnBought(const EventData& event) {
    // The event reaches the captains of the other islands too.
    if (event.data.To<int>() != mapType)
        return;
    Sounds::Play("fog_open");
    Owner().Find("panel")->SetActive(false);
    ScaleTo(&Owner(), 0, 0.9f).SetEase(Ease::InBack);
    // Waits a little longer than the 0.9 of the shrinking, so that it can be seen to its end.
    Owner().Destroy(1);
}

// More room is for sale here.
void ZoomFufeiDao::OnBoardFull(const EventData& event) {
    if (event.data.To<int>() != mapType)
        return;
    EventManager::dispatchEvent(EventType::MOVECAMERA, Owner().Position());
    Object* arrow = Layouts::Create("jianTou", &Owner());
    arrow->SetLocalScale(1);
    arrow->SetLocalPosition({56, 84});
    MoveLocalY(arrow, 70, 0.5f).Sway();
    arrow->Destroy(3);
}

void ZooBuyLand::InitUI() {
    const Isle& isle = IsleOf(mapType);
    At<Label>("view/nameTf").SetText(Texts::Of(isle.name));
    At<Label>("view/descTf").SetText(Texts::Of(isle.words));
    At<Image>("view/icon").SetPicture("zoo/isle" + ToText(mapType));
    // The map type travels as text to the offer, where it arrives as data.
    At<PayButton>("view/buyBtn").Sell(isle.price, kGoods, [this] { CloseAction(); }, ToText(mapType));
}

void ZooBuyLand::OpenDescDlg() { DialogManager::Call("OpenZooBoxListPanel", ToText(IsleOf(mapType).contents)); }

// The first time on a day that the zoo is full and there is an island to buy, the player is shown it.
static const bool s_full = [] {
    Hooks::showTip.Add([](int text) {
        if (text != Texts::boardIsFull || Scene::Name() != "ZoomScene")
            return;
        // 100 is tried before 101 and the return ends the search, so one tip points at one island.
        for (int mapType : {100, 101}) {
            if (Zoo().fufeidaoGuid != 0 || Zoo().MapTypeIsOpen(mapType) || Zoo()._level < RowOf(mapType)->zooLevel)
                continue;
            // Set and saved before the event, so the next full board that day goes on to
            // needsRoom.
            Zoo().fufeidaoGuid = 1;
            RoleData::SaveRoleData();
            return EventManager::dispatchEvent(EventType::FUFEIDAOGUID, mapType);
        }
        UITipsManager::needsRoom();
    });
    Hooks::newDay.Add([] {
        // Saves just when the flag was set, so a day without the hint writes nothing.
        if (std::exchange(Zoo().fufeidaoGuid, 0) != 0)
            RoleData::SaveRoleData();
    });
    return true;
}();
