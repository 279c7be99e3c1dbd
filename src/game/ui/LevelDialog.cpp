/*
 * Shows the coming level with its rewards and carries out the rise when the button is pressed.
 * InitUI reads the row for the level the player still has, and ClickBtnEvent later takes the cost
 * and the rewards from that same row. The profile is changed and saved before the events go out,
 * so listeners find the new level in it.
 */
#include "game/ui/LevelDialog.h"

#include <map>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/HeadModel.h"
#include "game/core/Hooks.h"

COMPONENT(LevelDialog, BaseDialog, ClickBtnEvent);

// Functions of the main screen that come with a level.
static const std::multimap<int, int> kFunctions{{2, 15}, {5, 3},  {5, 8},  {6, 4},   {6, 10},  {7, 13},
                                                {8, 16}, {8, 17}, {8, 14}, {10, 11}, {10, 18}};
static const std::map<int, int> kPreviews{{6, 1}, {8, 3}, {9, 5}};

void LevelDialog::InitUI() {
    auto& game = GameData::Instance();
    m_levelInfo = GameModelManager::Instance().GetLevelUpInfo(game.playInfo->playerLevel);
    Owner().Find("view/star/level")->Get<Label>()->SetText(ToText(game.playInfo->playerLevel + 1));
    Object* row = Owner().Find("view/rewards");
    // The first child serves as the pattern for the cells; it is hidden after the loop, once it
    // has been copied.
    Object* model = row->ChildAt(0);
    for (size_t i = 0; m_levelInfo && i < m_levelInfo->rewardList.size(); ++i) {
        Object* cell = model->Copy(row);
        cell->Find("icon")->Get<Image>()->SetPicture("itemIcon/" + GameModelManager::Instance().GetPicByItemId(m_levelInfo->rewardList[i]));
        cell->Find("num")->Get<Label>()->SetText("+" + m_levelInfo->rewardNumList[i]);
        cell->SetLocalScale(0);
        // The cells pop up one after another: the first after 0.35 s, the second after 0.47, the
        // third after 0.59.
        ScaleTo(cell, 1, 0.3f).SetEase(Ease::OutBack).SetDelay(0.35f + 0.12f * float(i));
    }
    model->SetActive(false);
}

// It doesn't slide: the star pops up amid turning rays.
void LevelDialog::DoMoveView() {
    Object* star = Owner().Find("view/star");
    star->SetLocalScale(0);
    ScaleTo(star, 1, 0.55f).SetEase(Ease::OutElastic);
    RotateTo(Owner().Find("view/rays"), 360, 24).SetEase(Ease::Linear).SetLoops(-1);
    Sounds::Play("popup_new_level");
}

// Needs m_levelInfo, which ClickBtnEvent has checked, and a count in rewardNumList for each id in
// rewardList. Ids other than the three below change nothing here and just go to the hook.
void LevelDialog::PayRewards() {
    auto& game = GameData::Instance();
    auto& profile = game.playInfo;
    Vec3 from = Owner().Find("view/rewards")->Position();
    for (size_t i = 0; i < m_levelInfo->rewardList.size(); ++i) {
        const std::string& id = m_levelInfo->rewardList[i];
        int count = ToInt(m_levelInfo->rewardNumList[i]);
        if (id == "2015")
            profile->gold += count;
        else if (id == "2075")
            game.playInfoCtl.AddPlayInfoDiamond(count);
        else if (id == "2078")
            profile->tiLi += count;
        Hooks::rewardFlies(id, from, count);
    }
}

void LevelDialog::ClickBtnEvent() {
    // The flag is set before anything is paid, so a second tap while the dialog closes can't raise
    // the level twice.
    if (std::exchange(m_paid, true) || !m_levelInfo)
        return;
    auto& game = GameData::Instance();
    auto& profile = game.playInfo;
    int level = ++profile->playerLevel;
    profile->curExp -= m_levelInfo->needExp;
    game.playInfoCtl.AddExp(-m_levelInfo->needExp);
    HeadModel::Instance().UpdateInfoState();
    PayRewards();
    profile.Save();
    EventManager::dispatchEvent(EventType::UPDATELEVELUP);
    EventManager::dispatchEvent(EventType::ONUPDATEFINDFAULTRED);
    // Goes by the level just reached: 6 adds functions 4 and 10, and below sets previewNum to 1.
    for (auto [at, end] = kFunctions.equal_range(level); at != end; ++at)
        game.playInfoCtl.AddOpenFun(at->second);
    if (auto preview = kPreviews.find(level); preview != kPreviews.end())
        profile->previewNum = preview->second;
    if (level == 9)
        EventManager::dispatchEvent(EventType::PLAYSTORY, 2310);
    EventManager::dispatchEvent(EventType::UPDATEGROWTHFUNDRED);
    // The first save came before previewNum was set, so this one takes it in.
    profile.Save();
    CloseAction([] {
        EventManager::dispatchEvent(EventType::CLOSELEVELDIALOG);
        EventManager::dispatchEvent(EventType::ONOPENFINDFAULTLEVEL);
        Hooks::rankingChanged(0);
    });
}
