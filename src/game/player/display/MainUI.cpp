#include "game/player/display/MainUI.h"

#include "engine/anim/Tween.h"
#include "engine/app/App.h"
#include "engine/core/Object.h"
#include "engine/data/Store.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/land/GuideDlg.h"
#include "game/land/IdleHint.h"
#include "game/net/NetManager.h"
#include "game/player/avatars/HeadModel.h"
#include "game/player/gallery/FirstFriendStory.h"
#include "game/player/start/PlayerAccount.h"
#include "game/ui/DialogManager.h"
#include "game/ui/SideButtons.h"

COMPONENT(MainUI, BaseMainUI, ClickSettingBtn, ClickAddTiLi, OpenNengliangShow, ClickAddNengliang, ClickWorkers, ClickAddWorker,
          ShowJianTou);

static bool HasSettings() { return GameData::Instance().playInfo->playerLevel > 4; }

// Where somebody has left an account, they find the way back before that. The first lesson has a button of its own for it.
static bool MayComeBack() {
    return !HasSettings() && Store::Has(PlayerAccount::kPlayedBefore) && PlayerAccount::HasStory() && CommondInfo::GetLoginState() != 2;
}

static const bool s_settings[] = {
    SideButtons::Add({"btns", 1, "SetBtn", HasSettings}),
    SideButtons::Add({"btns", 1, "playedBeforeBtn", MayComeBack}),
    NetManager::signedIn.Add(SideButtons::Update),
};

void MainUI::OnCreate() {
    m_popups = &Owner().Add<PopupQueue>();
    App::resumed.Listen(this, [this] {
        RefreshLeftTime();
        UpdateCounters();
    });
    HeadModel::Instance().initInfoList();
    if (GameData::Instance().isChristmas == 0)  // feasts have a tune of their own
        Sounds::PlayMusic("bgm");
    IdleHint::nothingInSight.Add(this, [this] { ShowWhatLeadsOn(); });
    After(&Owner(), 0.5f, &GuideDlg::Open);
}

// Everything slides in from the edge that it belongs to.
void MainUI::OnFirstFrame() {
    constexpr float kTopRow = 250, kAway = 320;
    for (Object* part : Owner().Children()) {
        Vec3 place = part->LocalPosition();
        Vec3 away = place.y > kTopRow ? Vec3(0, kAway / 2) : Vec3(place.x < 0 ? -kAway : kAway, 0);
        part->SetLocalPosition(place + away);
        MoveLocal(part, place, 0.5f).SetEase(Ease::OutBack).SetDelay(0.2f);
    }
    ShowMergryJuqing();
}

void MainUI::OnShow() {
    Hear(true);
    RefreshLeftTime();
    GameData::Instance().UIInfo.tiLi = GameData::Instance().playInfo->tiLi;  // also what was given and never flew to it
    UpdateCounters();
    UpdateOpenFun();
    BaseMainUI::OnShow();  // what the first second brings comes before all that has waited
    m_popups->Welcome();
    ResumeStories();
}

void MainUI::OnHide() {
    Hear(false);
    BaseMainUI::OnHide();
    auto& player = GameData::Instance().playInfo;
    player->sunNengliangTime = App::LastSeen();
    player.Save();
}

void MainUI::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::PLAYSTORY, &MainUI::PlayStoryEvent},
        {EventType::OPENFUNEVENT, &MainUI::OnUpdateOpenFun},
        {EventType::OPENTILISHOP, &MainUI::OpenTiliShowEvent},
        {EventType::OPENYUNEVENT, &MainUI::OnUpdateOpenFun},
        {EventType::CLOSELEVELDIALOG, &MainUI::OnCloseLevelUpEvent},
        {EventType::SHOWTILITIPS, &MainUI::ShowTiliTips},
        {EventType::INITMAINITEMCOMPLETE, &MainUI::ResetWorkState},
    });
}

void MainUI::ClickSettingBtn() { DialogManager::Open("SettingDlg"); }
