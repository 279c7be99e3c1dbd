/*
 * Drives the rankings dialog: tabs, a recycled list of the best players and the player's own row.
 * A tab change sets type, which decides what the other methods fetch and draw. The lists stay in
 * RankingListDataCtl, so the dialog either draws one that is there through UpdatePanel or requests
 * it through Ask. Answers are matched against type before they touch the view. s_closed outlives
 * the dialog and governs the side button.
 */
#include "game/player/rankings/RankingListDlg.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/player/avatars/HeadModel.h"
#include "game/player/settings/SettingDlg.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

COMPONENT(RankingListDlg, BaseDialog, OnValueChanged, ClickRetry, ClickHelp);

static const bool s_opener = DialogManager::Add("OpenRankingListDlg", {
    .layout = "RankingListDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

// The server may say that there are no rankings now.
static bool s_closed = false;

static const bool s_button = SideButtons::Add({"btns", 7, "rankingList", [] {
    constexpr int kFunction = 13;
    return !s_closed && GameData::Instance().playInfo->FunIsOpen(kFunction);
}});

// Nobody compares what nobody can have yet.
static bool IsBuilt(int type) {
    constexpr int kPetCard = 12016;
    switch (type) {
        case RankingListDataCtl::ZooLevel:
        case RankingListDataCtl::Habitats: return Layouts::SceneExists("ZoomScene");
        case RankingListDataCtl::TownHouses: return Layouts::SceneExists("FairytownScene");
        case RankingListDataCtl::Pets: return Rewards::IsCounted(kPetCard);
        default: return true;
    }
}

// PictureBook and Stars fall to the default and get no tab. The level bounds are strict: at level
// 9 ZooLevel can open, but Pets not before 10.
static bool IsOpen(int type) {
    if (!IsBuilt(type))
        return false;
    int level = GameData::Instance().playInfo->playerLevel;
    switch (type) {
        case RankingListDataCtl::Level:
        case RankingListDataCtl::Friends:
        case RankingListDataCtl::Avatars: return true;
        case RankingListDataCtl::ZooLevel:
        case RankingListDataCtl::Habitats:
        case RankingListDataCtl::TownHouses: return level > 8;
        case RankingListDataCtl::Frames:
        case RankingListDataCtl::Dresses:
        case RankingListDataCtl::Pets: return level > 9;
        default: return false;
    }
}

// Each tab's name is its ranking.
void RankingListDlg::AwakeUI() {
    for (Object* tab : m_tabs->Children())
        tab->SetActive(IsOpen(ToInt(tab->Name())));
    // The list is looked up at each fill, not captured, so cells follow type. It may be missing or
    // shorter than the index asks for, hence the check.
    m_list->fill = [this](int index, Object& cell) {
        Rec<RankingListServerInfo> info = RankingListDataCtl::Instance().GetRankingListInfo(type);
        if (info && index < int(info->total_rank_list.size()))
            cell.Get<RankingListItem>()->UpdateRankInfo(info->total_rank_list[size_t(index)], type);
    };
}

// The other lists are there when their tabs are tapped.
void RankingListDlg::InitUI() {
    // Has to come before the requests below, or it could drop their answers.
    RankingListDataCtl::Instance().ForgetLists();
    SettingDlg::NamePlayer();
    for (int other = 1; other < RankingListDataCtl::kTypes; ++other)
        if (IsOpen(other))
            RankingListDataCtl::Instance().GetRankingList(other);
    m_tabs->ChildAt(0)->Get<Toggle>()->SetOn(true);
}

void RankingListDlg::PanelInit() {
    float delay = 0;
    // Hidden tabs take no share of the delay: the visible ones start at 0, 0.05, 0.1 seconds and
    // so on, without gaps.
    for (Object* tab : m_tabs->Children())
        if (tab->Active()) {
            ScaleTo(tab, 0.6f, 0.2f).From().SetEase(Ease::OutBack).SetDelay(delay);
            delay += 0.05f;
        }
}

void RankingListDlg::OnValueChanged(int value) {
    Sounds::Play("window_qieye");
    type = value;
    Rec<RankingListServerInfo> info = RankingListDataCtl::Instance().GetRankingListInfo(type);
    // An empty list counts as none and is asked for again whenever its tab is chosen.
    if (info && !info->total_rank_list.empty())
        UpdatePanel();
    else
        Ask();
}

void RankingListDlg::Ask() {
    constexpr int kNoRankings = 5008, kWaits = 67;
    m_list->SetCount(0);
    userItem->UpdateRankInfo(Own(), type);
    ShowNote(kWaits);
    // The answer may come after the dialog or the tab has changed: with Friends tapped and then
    // Pets, the answer for Friends finds asked 1 against type 10 and leaves the view alone.
    RankingListDataCtl::Instance().GetRankingList(type, [self = Ref<RankingListDlg>(this), asked = type](int reason) {
        // Done before the check of self, since the side button has to change even when the dialog
        // is gone.
        if (bool closed = reason == kNoRankings; closed != s_closed) {
            s_closed = closed;
            SideButtons::Update();
        }
        if (!self || self->type != asked)
            return;
        if (reason == 0)
            self->UpdatePanel();
        else
            self->ShowNote(Texts::serverIsAway);
    });
}

void RankingListDlg::ClickRetry() { Ask(); }

// In place of a list
void RankingListDlg::ShowNote(int text) {
    m_note->SetActive(text != 0);
    m_note->Find("retry")->SetActive(text == Texts::serverIsAway);
    if (text != 0)
        At<Label>("view/note/text").SetText(Texts::Of(text));
}

// Needs the list to be there: OnValueChanged checks for it, and Ask comes here only after reason
// 0.
void RankingListDlg::UpdatePanel() {
    constexpr int kNobody = 92810;
    Rec<RankingListServerInfo> info = RankingListDataCtl::Instance().GetRankingListInfo(type);
    ShowNote(info->total_rank_list.empty() ? kNobody : 0);
    m_list->SetCount(int(info->total_rank_list.size()));
    m_list->Refresh();
    userItem->UpdateRankInfo(Own(), type);
}

// What the player has now; the server's rows may be some minutes old.
Rec<RankingListServerRankInfo> RankingListDlg::Own() const {
    auto& controller = RankingListDataCtl::Instance();
    Rec<RankingListServerInfo> info = controller.GetRankingListInfo(type);
    auto row = std::make_shared<RankingListServerRankInfo>();
    row->userid = CommondInfo::loginInfo ? CommondInfo::loginInfo->userid : 0;
    row->ranking = info ? info->current_user_total_ranking : 0;
    // ValueOf gives a reference, so this writes into the fresh row; the server's rows stay
    // untouched.
    RankingListItem::ValueOf(*row, type) = controller.ValueOf(type);
    RankingListItem::TakeOwnLook(*row);
    return row;
}

void RankingListDlg::ClickHelp() {
    m_tips->SetActive(true);
    // A second tap drops the countdown of the first: tapped at 0 and at 1.5 seconds, the tips go
    // at 3.5, not at 2.
    Tweens::Kill(m_tips);
    After(m_tips, 2, [tips = m_tips] { tips->SetActive(false); });
}
