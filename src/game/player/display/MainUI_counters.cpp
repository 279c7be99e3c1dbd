/*
 * Writes the player's numbers to the labels of the main map and answers taps on the counters.
 * UpdateCounters is the common refresh: energy, money, workers and stamina, then the check for a
 * new level. UIInfo holds the amounts on show, which may lag behind those in playInfo; energy and
 * stamina are cut down to the real amount before they are written. The click methods go by level,
 * open functions or free workers to choose between a dialog and a tip.
 */
#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ShownMoney.h"
#include "game/core/Texts.h"
#include "game/land/LandPrice.h"
#include "game/life/tasks/Ways.h"
#include "game/player/display/MainUI.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Purse.h"
#include "game/ui/UITipsManager.h"

// The land from which red workers come
constexpr int kTheirLand = 9;
constexpr int kMagicShop = 14;  // a function

// Both conditions can change on their own, so this runs with the counters as well as when
// functions open.
static void ShowMagicShop(const Object& display) {
    const bool sells = GameData::Instance().playInfo->FunIsOpen(kMagicShop) && LandPrice::IsEnergyOfUse();
    display.Find("powBox/add")->SetActive(sells);
}

void MainUI::UpdateCounters() {
    GameData& game = GameData::Instance();
    // Land may be paid for while some of it still flies to the counter.
    game.UIInfo.nengLiang = std::min(game.UIInfo.nengLiang, game.playInfo->nengLiang);
    nengLiang->SetText(ToText(game.UIInfo.nengLiang));
    ShowMagicShop(Owner());
    gold->SetText(Grouped(ShownMoney::Coins()));
    zuanShi->SetText(Grouped(ShownMoney::Gems()));
    ShowWorkers();
    ShowTiLi();
    OpenLevelUp();
}

// More than the limit, from rewards, is green.
void MainUI::ShowTiLi() {
    GameData& game = GameData::Instance();
    const PlayInfo& player = *game.playInfo;
    int limit = player.GetLimitMaxTiLi();
    // It is lowered here but not raised: with 40 on show and 55 owned it stays 40, with 40 on show
    // and 25 owned it drops to 25.
    game.UIInfo.tiLi = std::min(game.UIInfo.tiLi, player.tiLi);
    std::string number = ToText(game.UIInfo.tiLi);
    // The colour goes by what is owned, not by what is on show: with a limit of 100, 120 owned and
    // 95 on show, the 95 is green.
    if (player.tiLi > limit)
        number = "<color=#3A8A1B>" + number + "</color>";
    Owner().Find("tilibox/add")->SetActive(player.infiniteTiliTime <= 0);
    tili->SetText(player.infiniteTiliTime > 0 ? "∞" : number + "/" + ToText(limit));
}

void MainUI::ShowWorkers() {
    GameData& game = GameData::Instance();
    workers->SetText(ToText(game.playInfoCtl.GetFreeWorkNum()) + "/" + ToText(int(game.playInfo->workers.size())));
}

void MainUI::UpdateOpenFun() {
    const PlayInfo& player = *GameData::Instance().playInfo;
    const auto& lands = player.openMapTypeList;
    // Makes up for a player who has the land but not its function; once that is open, the test
    // keeps it from being added again.
    if (std::count(lands.begin(), lands.end(), kTheirLand) && !player.FunIsOpen(PlayInfo::RedWorkers))
        GameData::Instance().playInfoCtl.AddOpenFun(PlayInfo::RedWorkers);
    workBox->SetActive(player.FunIsOpen(PlayInfo::WorkerBox));
    ShowWorkers();
    ShowMagicShop(Owner());
    At<Image>("tilibox/add").SetLook(player.FunIsOpen(PlayInfo::TiLiShop) ? Look::Normal : Look::Grey);
}

// A newcomers' gift may have more for less.
void MainUI::OpenTiliShowEvent(const EventData&) {
    Sounds::Play("gold_shortage");
    // The plain shop is what remains when the call for the gift comes back false.
    if (!DialogManager::Call("OpenTiLiGift"))
        OpenStrengthShop();
}

void MainUI::ClickAddTiLi() {
    constexpr int kOpensLater = 360;
    if (GameData::Instance().playInfo->FunIsOpen(PlayInfo::TiLiShop))
        OpenStrengthShop();
    else
        UITipsManager::ShowUiTips(Texts::Of(kOpensLater), Tone::Locked);
}

// Beginners know only one way to use it.
void MainUI::OpenNengliangShow() {
    constexpr int kWhatEnergyDoes = 90278, kBeginnersLevel = 3;
    if (GameData::Instance().playInfo->playerLevel > kBeginnersLevel)
        DialogManager::Open("NengliangShow");
    else
        UITipsManager::ShowUiTips(Texts::WithSprites(kWhatEnergyDoes));
}

void MainUI::ClickAddNengliang() { DialogManager::Open("NengliangShop"); }

// To what waits for them
void MainUI::ClickWorkers() {
    constexpr int kWhatTheyDo = 90279;
    if (GameData::Instance().playInfoCtl.GetFreeWorkNum() == 0)
        return Hooks::showTip(Texts::workersAreBusy);
    Hooks::showTip(kWhatTheyDo);
    // With neither a building site nor work to lead to, the tip is all that happens.
    if (const Ways work{Way::Unbuilt(), Way::Work()}; work.Exist())
        work.Lead();
}

// Beginners are lent one now and then; later on, one can be hired.
void MainUI::ClickAddWorker() {
    constexpr int kBeginnersLevel = 7, kWorkerDay = 17;
    // Above 7 is the same as the "from 8" in UpdateWorkerBox, which shows the add button. The two
    // limits must change together, or the button may show and do nothing.
    if (GameData::Instance().playInfo->playerLevel > kBeginnersLevel)
        DialogManager::Call("OpenExtraWorkerDlg");
    else if (GameData::Instance().isOpenExtraWorker)
        TimedEvent::Of(kWorkerDay)->Open();
}
