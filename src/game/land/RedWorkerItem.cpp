/*
 * Keeps a helper on the board in step with his saved record, which holds his cell, the seconds he
 * has left and whether he is at work. updateItemSprite binds that record, and the other methods
 * rely on it. StartWorker takes the job's seconds off and then either hides him until workComplete
 * flies him home, or destroys him and leaves a cap.
 */
#include "game/land/RedWorkerItem.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemSprite.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/TimeUtil.h"
#include "game/land/GuideDlg.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/ui/DialogManager.h"

COMPONENT(RedWorkerItem, BaseItem, ClickRedPoint, DestroyPanel, StartWorker, workComplete, GoBackWork);

constexpr int kRedWorkerUsed = 17;  // of the weekly tasks

static GameData& Game() { return GameData::Instance(); }

static const bool s_class = ItemCreateManager::items.OfIds({ItemIds::redWorker}, Use<RedWorkerItem>);

void RedWorkerItem::OnCreate() {
    Object* look = Layouts::Create("redWorker", &Owner());
    m_slider = look->Find("budget/Slider");
}

void RedWorkerItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    BaseItem::updateItemSprite(tileInfo);
    m_worker = Owner().Get<ItemSprite>()->GetFigure();
    // Whatever clip ends, he falls back to standing. This is also what follows the clip that Land
    // plays once.
    m_worker->OnClipEnd(this, [this](const std::string&) { m_worker->Play(0, "stand", true); });
    BindRecord();
    // An untouched hour shows no bar. With 1800 seconds left it stands at 0.5.
    m_slider->SetActive(m_redWorkerInfo->leftTime != kHour);
    m_slider->Get<Slider>()->SetValue(float(m_redWorkerInfo->leftTime) / kHour);
}

// His record goes where he goes. One that the game was closed on while he worked is free again.
void RedWorkerItem::BindRecord() {
    // The lookup by cell happens once. After that the record is kept in the member, and a move
    // merely writes the new cell into it; searching again by the new cell could miss it. If the
    // cell has no record, a fresh one with a full hour is added.
    if (!m_redWorkerInfo) {
        m_redWorkerInfo = Game().playInfoCtl.GetRedWorkerByLocals(m_tileInfo->localPos);
        if (!m_redWorkerInfo) {
            m_redWorkerInfo = std::make_shared<RedWorkerInfo>(RedWorkerInfo{.leftTime = kHour});
            Game().playInfoCtl.AddRedWorkerId(m_redWorkerInfo);
            EventManager::dispatchEvent(EventType::WORKERSTATECAHNGE);
        }
        m_redWorkerInfo->inworking = false;
    }
    m_redWorkerInfo->localPos = m_tileInfo->localPos;
    // Mind the direction: 1 marks a tile with a limit, 0 one without.
    m_redWorkerInfo->isCanUse = m_tileInfo->limit ? 1 : 0;
    Game().playInfo.SaveSoon();
}

void RedWorkerItem::ClickPrefaItem() {
    ClickAni();
    Sounds::Play("object_tap");
    if (m_tileInfo->limit)
        return ShowLimitOpenTips();
    Object* panel = ItemPanel::Toggle("RedtimeUI", &Owner());
    if (!panel)
        return;
    panel->At<Label>("view/timeTf").SetText(TimeUtil::FormatTime(m_redWorkerInfo->leftTime));
    panel->At<Slider>("view/bar").SetValue(float(m_redWorkerInfo->leftTime) / kHour);
    GuideDlg::StepDone(GuideDlg::RedWorkers, 0);
}

void RedWorkerItem::ClickRedPoint() { DialogManager::Open("redworkerTip"); }

void RedWorkerItem::DestroyPanel() { ItemPanel::Close(&Owner()); }

// Work

// What he gives is gone and his new cell taken before anything moves.
void RedWorkerItem::StartWorker(Job job) {
    const auto& [cell, seconds] = job;
    DestroyPanel();
    m_redWorkerInfo->leftTime -= seconds;
    // With 3000 seconds left, a job of 600 leaves 2400 and he stays in service. A job that takes
    // all he has, or more, ends him here, before he is marked as working.
    if (m_redWorkerInfo->leftTime < 1) {
        Hooks::weeklyTask(kRedWorkerUsed, 1);
        return LeaveCap(Grid::Centre(Cell::Of(cell)));
    }
    m_redWorkerInfo->inworking = true;
    auto near = GlobalManager::mainMapCtl().GetNearTile(Cell::Of(cell), 1, m_tileInfo->localPos);
    // He keeps his cell during his own guide step, when no near tile is found, or when the nearest
    // is the one he has.
    bool stays = Game().guidId == GuideDlg::RedWorkers || near.empty() || near.front() == m_tileInfo;
    if (!stays)
        Owner().Get<BaseMoveCtl>()->moveToEmpty(near.front());
    Game().playInfo.Save();
    Owner().SetActive(false);
    EventManager::dispatchEvent(EventType::WORKERSTATECAHNGE);
}

void RedWorkerItem::LeaveCap(Vec3 from) {
    ItemCreateFactory& board = Board();
    // The cell is copied and the board fetched before he is destroyed, as both are reached through
    // him. The cap then starts at the job and goes to his old cell.
    std::string own = m_tileInfo->localPos;
    Owner().Send("DestroyItem");
    std::vector<std::string> cap{"2111"};
    board.CreateItemByList(cap, own, from);
}

void RedWorkerItem::workComplete(Vec3 place) {
    // A move begun in StartWorker may still be running and would pull him away from the job's
    // place.
    Tweens::KillId("board", &Owner());
    Owner().SetPosition(place);
    FlyToEndPos(m_tileInfo->Stand());
    // Landing goes by this half second and not by the end of the flight.
    After(&Owner(), 0.5f, [this] { Land(); });
}

// He is free again from here on. The sprite is updated before the clip is played, because that
// fetches the figure anew and sets what follows the clip.
void RedWorkerItem::Land() {
    m_redWorkerInfo->inworking = false;
    Game().playInfo.Save();
    updateItemSprite(m_tileInfo);
    m_worker->Play(0, "chuxian", false);
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
}

void RedWorkerItem::GoBackWork() {
    // The member is emptied first, so a second call finds nothing to remove.
    if (auto info = std::exchange(m_redWorkerInfo, nullptr))
        Game().playInfoCtl.RemoveRedWork(info);
}
