/*
 * Plays a row of eight pictures, one each second. PlayAction shows the picture for m_index, moves
 * on and calls itself again through a timer, until the count or a lack of data ends it.
 */
#include "game/maps/island/LandAllTaskComplete.h"

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/GrandStage.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IsolaDataCtl.h"

COMPONENT(LandAllTaskComplete, BaseDialog, RePlayAction);

Object* LandAllTaskComplete::Open() { return DialogManager::Open("LandAllTaskComplete", "quest_completed"); }

constexpr int kThings = 8;

void LandAllTaskComplete::PlayAction() {
    auto island = IsolaDataCtl::Instance().Island();
    auto row = island ? IslandRows::GetLandActivityConfig(island->activityId) : nullptr;
    // The replay button is there only when the row is over, so a replay can't start a second chain
    // of timers beside a running one.
    bool over = m_index == kThings || !row || !row->maintaskitemId;
    At<Object>("view/replaybtn").SetActive(over);
    if (over)
        return;
    if (m_index == 0)
        LightGrandStage(*m_baseView, kThings, kThings);
    auto& icon = At<Image>("view/prize/icon");
    // The things have consecutive ids: from 5000 on, the pictures are those of 5000 to 5007.
    icon.SetPicture(ItemRows::IconOf(ToText(row->maintaskitemId + m_index++)));
    icon.Owner().SetLocalScale(0);
    ScaleTo(&icon.Owner(), 1.2f, 0.2f).SetDelay(0.1f).SetEase(Ease::OutBack);
    Sounds::Play("merge_hard_curr");
    After(&Owner(), 1, [this] { PlayAction(); });
}

void LandAllTaskComplete::RePlayAction() {
    m_index = 0;
    At<Object>("view/said").SetActive(false);
    PlayAction();
}
