/*
 * Shows the level that the player is about to reach, with its rewards and the land it promises,
 * and carries the level out when the button is tapped. InitUI reads the row of the present level
 * into m_levelInfo, and the other methods work from it. The profile stays as it is until
 * ClickBtnEvent, which raises the level, grants the rewards, opens what comes with the new level
 * and then saves.
 */
#include "game/player/display/LevelUpDialog.h"

#include <map>

#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/PlayerRows.h"
#include "game/land/MapOpen.h"
#include "game/net/AdManager.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/Rewards.h"

COMPONENT(LevelUpDialog, BaseDialog, ClickBtnEvent);

// Functions of the main screen that come with a level.
static const std::multimap<int, int> kFunctions{{2, 15}, {5, 3},  {5, 8},  {6, 4},   {6, 10},  {7, 13},
                                                {8, 16}, {8, 17}, {8, 14}, {10, 11}, {10, 18}};
// From the level reached to the previewNum it sets: reaching 8 sets 3. Levels that aren't listed
// leave the number alone.
static const std::map<int, int> kPreviews{{6, 1}, {8, 3}, {9, 5}};
constexpr int kLevelNineStory = 2310;

static std::vector<ItemReawrdInfo> RewardsOf(const LevelInfo& level) {
    return Rewards::Of(level.rewardList, level.rewardNumList);
}

void LevelUpDialog::InitUI() {
    int level = GameData::Instance().playInfo->playerLevel;
    // The row belongs to the level being left, while the star shows the next one: at level 5 it
    // reads 6. Without a row there are no rewards, and the button does nothing.
    m_levelInfo = PlayerRows::GetLevelUpInfo(level);
    At<Label>("view/star/level").SetText(ToText(level + 1));
    if (m_levelInfo)
        Rewards::Show(&At<Object>("view/rewards"), RewardsOf(*m_levelInfo), 0.5f);
    ShowLand();
}

void LevelUpDialog::ShowLand() {
    constexpr int kThisOneFirst = 150550;
    const Rec<MapUnLockInfo> land = m_levelInfo ? MapOpen::PromisedBy(m_levelInfo->level + 1) : nullptr;
    // Set before the return below, so the part is hidden when no land is promised.
    Owner().Find("view/land")->SetActive(bool(land));
    const Rec<LandPlace> place = land ? LandRows::PlaceOf(land->mapType) : nullptr;
    if (!place)
        return;
    At<Image>("view/land/place").SetPicture(place->picture);
    At<Image>("view/land/beside").SetPicture(place->beside);
    // This land was already within reach at the level being left. Going from 5 to 6, a land that
    // needs 5 gets this text, and one that needs 6 keeps the layout's own.
    if (land->needLevel <= m_levelInfo->level)
        At<Label>("view/land/text").SetText(Texts::Of(kThisOneFirst));
}

// It doesn't slide: the star falls into its ribbon, and its light breaks out.
void LevelUpDialog::DoMoveView() {
    Object *shade = &At<Object>("bg"), *star = &At<Object>("view/star"), *ribbon = &At<Object>("view/caitiao");
    Object *rays = &At<Object>("view/rays"), *glow = &At<Object>("view/glow"), *button = &At<Object>("view/okBtn");
    Object* land = &At<Object>("view/land");
    shade->SetAlpha(0);
    FadeTo(shade, 1, 0.25f);
    star->SetLocalScale(2.6f);
    star->SetAlpha(0);
    FadeTo(star, 1, 0.12f);
    // The star lands after 0.26 seconds. The light below waits just as long, so it breaks out at
    // the moment of the blow.
    ScaleTo(star, 1, 0.26f).SetEase(Ease::InCubic).OnEnd([this, star, ribbon] {
        PunchScale(star, 0.16f, 0.45f);
        PunchScale(ribbon, 0.08f, 0.3f);
        Owner().Find("view/stars")->SetActive(true);
    });
    for (Object* part : {rays, glow, land}) {
        // The layout's own alpha is the goal, not 1: a glow set to 0.6 fades in to 0.6.
        float alpha = part->Alpha();
        part->SetAlpha(0);
        FadeTo(part, alpha, 0.3f).SetDelay(0.26f);
    }
    Spin(rays, 24);
    ribbon->SetLocalScale({0, 1, 1});
    ScaleTo(ribbon, 1, 0.3f).SetEase(Ease::OutBack);
    button->SetLocalScale(0);
    // The button comes last: it starts at 0.9 seconds and has its full size at 1.2.
    ScaleTo(button, 1, 0.3f).SetEase(Ease::OutBack).SetDelay(0.9f);
    Sounds::Play("popup_new_level");
}

// Needs m_levelInfo, which ClickBtnEvent has checked. The experience is reduced by what the level
// cost instead of being set to 0, so a surplus isn't thrown away.
void LevelUpDialog::TakeLevel() {
    auto& game = GameData::Instance();
    ++game.playInfo->playerLevel;
    game.playInfo->curExp -= m_levelInfo->needExp;
    game.playInfoCtl.AddExp(-m_levelInfo->needExp);
    Rec<LevelInfo> next = PlayerRows::GetLevelUpInfo(game.playInfo->playerLevel);
    // A level without a row has nothing further to reach, which is written as 0.
    game.playInfo->levelNeed = next ? next->needExp : 0;
    // Comes after the level has gone up, because avatars of type 5 unlock by playerLevel.
    HeadModel::Instance().UpdateInfoState();
}

void LevelUpDialog::OpenFunctions(int level) {
    auto& game = GameData::Instance();
    // A level may bring several functions, hence the multimap: level 8 opens 16, 17 and 14, and
    // level 3 opens none.
    for (auto [at, end] = kFunctions.equal_range(level); at != end; ++at)
        game.playInfoCtl.AddOpenFun(at->second);
    if (auto preview = kPreviews.find(level); preview != kPreviews.end())
        game.playInfo->previewNum = preview->second;
    if (level == 4)
        ShowFirstFriend();
    if (level == 9)
        EventManager::dispatchEvent(EventType::PLAYSTORY, kLevelNineStory);
    // Reaching level 15 sends this only to players whose isBuyGrowthFund is still 0.
    if (level == 15 && Store::Int("isBuyGrowthFund") == 0)
        EventManager::dispatchEvent(EventType::CLOSEGROWTHFUNDEVENT);
    EventManager::dispatchEvent(EventType::UPDATEGROWTHFUNDRED);
}

// Whoever has no energy yet is led to the friend whose orders bring some.
void LevelUpDialog::ShowFirstFriend() {
    auto& game = GameData::Instance();
    const auto& orders = game.orderInfoList;
    auto friendly = Scene::Find("item10");
    // The empty list is tested first, as orders[0] exists only when there is an order.
    bool waits = orders.empty() || orders[0]->state == OrderInfo::materialEnough;
    if (!friendly || !waits || game.playInfo->nengLiang != 0)
        return;
    friendly->Send("ShowJianTou", 6.f);
    EventManager::dispatchEvent(EventType::MOVECAMERA, friendly->Position());
}

void LevelUpDialog::ClickBtnEvent() {
    // Closing() keeps a second tap from taking another level while the dialog goes away.
    if (Closing() || !m_levelInfo)
        return;
    // These three wait for CloseAction to run them; the level and rewards below don't.
    CloseAction([] {
        EventManager::dispatchEvent(EventType::CLOSELEVELDIALOG);
        EventManager::dispatchEvent(EventType::ONOPENFINDFAULTLEVEL);
        Hooks::rankingChanged(0);
    });
    auto& game = GameData::Instance();
    auto rewards = RewardsOf(*m_levelInfo);
    // The level goes up before the events are sent, so whoever hears them reads the new one.
    TakeLevel();
    Rewards::Grant(rewards);
    Rewards::Fly(rewards, Owner().Find("view/rewards")->Position());
    EventManager::dispatchEvent(EventType::UPDATELEVELUP);
    EventManager::dispatchEvent(EventType::ONUPDATEFINDFAULTRED);
    int level = game.playInfo->playerLevel;
    // Reports the new level plus 100: level 7 is sent as "107".
    AdManager::GameBuryingPoint(ToText(level + 100));
    OpenFunctions(level);
    // Saved at the end, so that previewNum and whatever else OpenFunctions changed in the profile
    // is kept too.
    game.playInfo.Save();
}
