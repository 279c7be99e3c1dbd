/*
 * Keeps a figure and a price sign on an area that is still to be bought, and takes them away once
 * it is the player's. The first frame reads the row for mapType, and nothing stays if there is
 * none or the land is open already. A purchase is noticed in two ways: by asking the player's data
 * at the first frame and at later showings, or by the event RESTORYBUYSATTE. Both end in OpenMap,
 * which passes the row on to GridManager by OPENMAPTYPE and plays the farewell clip, whose end
 * destroys the object.
 */
#include "game/land/FuFeiDaoYu.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/core/rows/LandRows.h"
#include "game/land/BuyLandDiaLog.h"
#include "game/land/GridManager.h"
#include "game/land/MapLockItem.h"
#include "game/net/AdManager.h"
#include "game/story/Stories.h"
#include "game/ui/UITipsManager.h"

COMPONENT(FuFeiDaoYu, Component, OnMouseClickEvent);
SETTINGS(FuFeiDaoYu, mapType);

constexpr int kIslandStory = 2590;

static PlayInfoCtl& Player() { return GameData::Instance().playInfoCtl; }

void FuFeiDaoYu::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::RESTORYBUYSATTE, &FuFeiDaoYu::RestoryEvent},
        {EventType::FUFEIDAOGUID, &FuFeiDaoYu::ShowJiantou},
        {EventType::UPDATELEVELUP, &FuFeiDaoYu::LevelChanged},
    });
}

// While he was hidden it may have been bought, too.
void FuFeiDaoYu::OnShow() {
    Hear(true);
    // Before the first frame there is no row yet, so such a showing just registers the events, and
    // OnFirstFrame asks later.
    if (m_lockInfo)
        AskWhetherItIsBought();
}

void FuFeiDaoYu::OnFirstFrame() {
    m_lockInfo = LandRows::GetMainUnLock(mapType);
    if (!m_lockInfo || GridManager::IsOpen(mapType))
        return Owner().Destroy();
    Owner().SetPosition(GridManager::MiddleOf(mapType));
    ShowSign();
    // Clips are played without looping, so the end of one chooses the next: a draw of 40 or more
    // gives stand1, 39 or less stand4. Once m_openAni is set no idle clip is started, or it would
    // replace stand3 and the object would not be destroyed.
    m_roleAni->OnClipEnd(this, [this](const std::string& ended) {
        if (ended == "stand3")
            Owner().Destroy();
        else if (!m_openAni)
            m_roleAni->Play(0, Random::Range(0, 100) > 39 ? "stand1" : "stand4", false);
    });
    m_roleAni->Play(0, "stand1", false);
    AskWhetherItIsBought();
}

void FuFeiDaoYu::AskWhetherItIsBought() { Player().LandIsOpen(mapType) ? OpenMap() : ThinClouds(); }

void FuFeiDaoYu::ShowSign() {
    m_panel->At<Label>("name").SetText(Texts::Of(BuyLandDiaLog::NameOf(mapType)));
    // A gem price above 0 goes before a money price. The icon belongs to gems alone, as PriceOf
    // writes the money price out.
    bool forGems = m_lockInfo->needGem > 0;
    m_panel->Find("price/icon")->SetActive(forGems);
    m_panel->At<Label>("price/text").SetText(
        forGems ? ToText(m_lockInfo->needGem) : PayButton::PriceOf(ToText(m_lockInfo->needMoney)));
}

// No half sign looks out from under the display's buttons.
void FuFeiDaoYu::OnUpdate() {
    Rect seen = View::ShownNow();
    // This runs each frame, but the rest is needed only when the view has moved or changed its
    // size.
    if (seen == m_seen)
        return;
    m_seen = seen;
    Rect clear = MapLockItem::ClearOf(seen);  // below it is but the line about items, which comes and goes
    // The top edge stays and the bottom goes down to that of the view. With seen.y = -5 and a
    // clear area from -3 to 4, the new height is -3 + 7 + 5 = 9, so it reaches from -5 to 4.
    clear = {clear.x, seen.y, clear.w, clear.y + clear.h - seen.y};
    Vec2 half = m_panel->Size() * (View::unit / 2), place = m_panel->Position().XY();
    // Two opposite corners inside mean that the whole panel is inside.
    bool isClear = clear.Holds(place - half) && clear.Holds(place + half);
    // The new state is stored and compared with the old one in one go, so a fade starts only on a
    // change and not at each step of the camera.
    if (std::exchange(m_signIsClear, isClear) != isClear)
        FadeTo(m_panel, isClear ? 1 : 0, 0.2f);
}

// Whoever may buy it sees what waits there.
void FuFeiDaoYu::ThinClouds() {
    // A level-up can be heard before the first frame has read the row. Reaching needLevel exactly
    // is enough.
    if (m_lockInfo && GameData::Instance().playInfo->playerLevel >= m_lockInfo->needLevel)
        EventManager::dispatchEvent(EventType::OPENWAITTILEEVENT, mapType);
}

void FuFeiDaoYu::OnMouseClickEvent() {
    if (m_openAni)
        return;
    if (GameData::Instance().playInfo->playerLevel < m_lockInfo->needLevel)
        return LevelNotEngouh();
    DialogManager::Open<BuyLandDiaLog>("BuyLandDialog", "popup_open")->OpenUpDateDlg(m_lockInfo);
}

void FuFeiDaoYu::LevelNotEngouh() {
    constexpr int kNeedsLevel = 1060;
    // A pulse left from an earlier tap ends first, or two would scale the panel at once. Each of
    // the three beats takes 0.5 + 0.4 seconds, 2.7 in all.
    Tweens::Kill(m_panel, true);
    Sequence pulse = Sequence::On(m_panel);
    for (int i = 0; i < 3; ++i)
        pulse.Append(ScaleTo(m_panel, 1.08f, 0.5f)).Append(ScaleTo(m_panel, 1, 0.4f));
    UITipsManager::ShowUiTips(Replace(Texts::Of(kNeedsLevel), "|Num|", ToText(m_lockInfo->needLevel)), Tone::Locked);
}

void FuFeiDaoYu::OpenMap() {
    // The player's data and the event may both report the same purchase. The first call sets the
    // flag and later ones return, so the land is announced once.
    if (std::exchange(m_openAni, true))
        return;
    AdManager::GameBuryingPoint(mapType == 25 ? "921" : mapType == 26 ? "922" : "923");
    Sounds::Play("fog_open");
    EventManager::dispatchEvent(EventType::OPENMAPTYPE, m_lockInfo);
    Owner().Find("yun")->SetActive(false);
    m_panel->SetActive(false);
    m_roleAni->Play(0, "stand3", false);
    Stories::Play(kIslandStory);
}

// Bought, by whatever way. The clouds wait until one sees them.
void FuFeiDaoYu::RestoryEvent(const EventData& event) {
    // The event carries the number of the area bought, and keepers of other areas hear it too.
    if (event.data.To<int>() == mapType)
        Start(OpenWhenSeen());
}

Task FuFeiDaoYu::OpenWhenSeen() {
    co_await Until([] { return !DialogManager::IsOpen("BuyLandDialog"); });
    OpenMap();
}

void FuFeiDaoYu::ShowJiantou(const EventData& event) {
    if (event.data.To<int>() != mapType)
        return;
    // The camera goes to the keeper first, so that the arrow is seen. It starts at a height of 84
    // and sways towards 70.
    EventManager::dispatchEvent(EventType::MOVECAMERA, Owner().Position());
    Object* arrow = Layouts::Create("jianTou", &Owner());
    arrow->SetLocalScale(1);
    arrow->SetLocalPosition({48, 84});
    MoveLocalY(arrow, 70, 0.5f).Sway();
    arrow->Destroy(3);
}
