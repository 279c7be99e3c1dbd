#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Host.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/Texts.h"
#include "game/events/tavern/BeerGameEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/ActButton.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/UITipsManager.h"

static BeerGameEvent& Inn() { return BeerGameEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenBeerGameDlg", {
    .layout = "BeerGameDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// What guests say when they come, over their last mug, and when they pay; nothing when the inn has closed
enum Line { Comes, LastMug, Pays };

// The bar with a guest before it, and what each mug brings
class BeerGameDlg : public TrackDlg {
public:
    void InitUI() override;
    void OnDestroy() override;
    void ClickServe();

protected:
    void Refresh() override;

private:
    void ShowOrder();
    void Say(int guest, Line line) {
        constexpr int kFirstLine = 92275, kLines = 3;
        if (Inn().IsOpen())
            At<Host>("view/guest/host").Say(Texts::Of(kFirstLine + kLines * (guest - 1) + line));
    }
    void Pour(Object& place);
    void FlareUp();
    void SeeOff(int guest);
    void CallNext();

    Ref<ActButton> m_serve = Child("view/act");
    bool m_leaving = false;  // a guest who has paid is still there
    bool m_helps = false;    // the first one has, and everybody lends a hand
    std::function<void()> m_leads;  // to a full mug on the land, when there is none here, or to a tree that fills some
};

// Whoever is thirsty sits before the little round door.
class BeerGameNpc : public EventFigure {
protected:
    void Refresh() override;
};
}
COMPONENT(BeerGameDlg, TrackDlg, ClickServe);
COMPONENT(BeerGameNpc, EventFigure);

static void ShowMug(Object& place, const ItemReawrdInfo& tip, bool served) {
    place.At<Image>("mug").SetPicture(served ? "tavern/empty" : "tavern/wanted");
    place.At<RewardCell>("tip").Show(tip, served ? RewardCell::Taken : RewardCell::Waiting);
}

static std::string PictureOf(int guest) { return "tavern/guest" + ToText(guest); }

void BeerGameDlg::InitUI() {
    At<Host>("view/ring/host").hasNothing = !Inn().CanServe();
    TrackDlg::InitUI();
    if (Inn().HasGuest())
        After(&Owner(), 1.6f, [this] {
            if (Inn().HasGuest())
                Say(Inn().run->roleId, Comes);
        }).SetId("speaks", &Owner());
}

void BeerGameDlg::Refresh() {
    constexpr int kServe = 4105, kLandBrews = 4106, kServeAll = 4107;
    TrackDlg::Refresh();
    if (!Inn().HasRun())
        return;
    bool guest = Inn().HasGuest();
    At<Object>("view/knock").SetActive(!guest);
    At<Object>("view/guest").SetActive(guest);
    At<Object>("view/order").SetActive(guest);
    for (const char* part : {"mugs", "tells"})
        At<Object>(std::string("view/order/") + part).SetActive(Inn().IsOpen());
    At<Label>("view/order/tells/text").SetText(Texts::Of(Inn().CanServe() ? kServeAll : kLandBrews));
    for (int waits = 1; waits <= BeerGameEvent::kGuests && !m_leaving; ++waits)  // the others are seen through the window
        At<Object>("view/queue/" + ToText(waits)).SetActive(waits != Inn().run->roleId);
    m_serve->Owner().SetActive(guest && Inn().IsOpen());
    m_serve->Show(kServe, "tavern/mug", Inn().run->beerNum);
    At<ChainRow>("view/order/chain").Show(Inn().inn);
    if (guest && !m_leaving)
        ShowOrder();
    if (guest)
        return;
    auto [spent, needed] = Inn().Goal();
    At<Slider>("view/knock/bar").SetValue(float(spent) / float(needed));
    At<Label>("view/knock/bar/text").SetText(ToText(spent) + "/" + ToText(needed));
}

void BeerGameDlg::ShowOrder() {
    At<Image>("view/guest/host/picture/who").SetPicture(PictureOf(Inn().run->roleId));
    FillRow(At<Object>("view/order/mugs"), Inn().Tips(), [](Object& place, const ItemReawrdInfo& tip, int mug) {
        ShowMug(place, tip, mug < Inn().run->completeTime);
    });
}

void BeerGameDlg::ClickServe() {
    constexpr int kNoMug = 4114, kDragon = 1;
    if (Closing() || !Inn().IsOpen())
        return;
    if (m_leaving)
        return CallNext();
    if (!Inn().CanServe()) {
        if (Ref<Object> mug = EventFigure::Nearest(Inn(), BeerGameEvent::kMug)) {
            m_leads = [mug] {
                if (mug)
                    EventItems::LeadTo(mug);
            };
        } else {
            UITipsManager::ShowUiTips(Texts::Of(kNoMug), Tone::No);
            if (EventItems::Work())
                m_leads = EventItems::LeadToWork;
        }
        return m_leads ? CloseAction() : void();
    }
    int guest = Inn().run->roleId, mug = Inn().run->completeTime, last = int(Inn().Tips().size()) - 1;
    m_leaving = mug == last;
    m_helps = m_helps || (m_leaving && !Inn().run->buffStartTime);
    Tweens::KillId("speaks", &Owner());
    Object& place = *At<Object>("view/order/mugs").ChildAt(mug);
    ItemReawrdInfo tip = Inn().Serve();
    ShowMug(place, tip, true);
    Pour(place);
    Give(tip, place.Position());
    if (mug + 1 == last) {
        Say(guest, LastMug);
        if (guest == kDragon)
            FlareUp();
    }
    if (m_leaving)
        SeeOff(guest);
}

// A barrel that a guest has left is shown to whoever goes back to the map.
static void LeadToBarrel() {
    constexpr const char* kBarrels = "251";
    auto* board = ItemCreateManager::Instance();
    if (!board || !Inn().IsOpen())
        return;
    if (auto barrels = board->GetItemListByItemType(kBarrels); !barrels.empty())
        EventItems::LeadBackTo(barrels.front());
}

// The note about the hour leads to the trees: the barrel, which doesn't stay for long, comes after it.
void BeerGameDlg::OnDestroy() {
    const auto lead = m_leads ? m_leads : LeadToBarrel;
    if (!m_helps)
        return lead();
    PopupQueue::OpenDiaogByName("BeerGameHelp", 0, [] {
        return Inn().IsOpen() ? DialogManager::Open("BeerGameHelp", "drift_click") : nullptr;
    });
    PopupQueue::OpenDiaogByName("beerBarrel", 1, [lead] {
        lead();
        return nullptr;
    });
}

// It slides along the bar.
void BeerGameDlg::Pour(Object& place) {
    Object* mug = FlyingReward::Create(BeerGameEvent::kMug, 0, m_baseView, m_serve->Owner().Position());
    MoveTo(mug, place.Find("mug")->Position(), 0.35f).SetEase(Ease::OutQuad).OnEnd([mug] { mug->Destroy(); });
    PunchScale(&place, 0.15f, 0.5f);
}

// It was the lamp. The moth has seen it coming.
void BeerGameDlg::FlareUp() {
    constexpr float kBurns = 0.7f;
    for (const char* lamp : {"view/queue/lamp1", "view/queue/lamp2"}) {
        auto& light = At<Image>(lamp);
        light.SetTint(Color::Hex("#7CFF6A"));
        PunchScale(&light.Owner(), 0.3f, kBurns);
        After(&light.Owner(), kBurns, [&light] { light.SetTint(Color::Hex("#C98BFF")); });
        After(&light.Owner(), 2 * kBurns, [&light] { light.SetTint(Color::Hex("#FFFFFF")); });
    }
    After(&Owner(), 2 * kBurns, [this] { At<Object>("view/queue/moth").SetActive(true); });
}

// Whoever taps on calls the next one at once, and reads about everybody's help when their hand rests.
void BeerGameDlg::SeeOff(int guest) {
    constexpr float kGoodbye = 2.2f;
    Say(guest, Pays);
    After(&Owner(), kGoodbye, [this] { m_helps ? CloseAction() : CallNext(); }).SetId("speaks", &Owner());
}

void BeerGameDlg::CallNext() {
    Tweens::KillId("speaks", &Owner());
    m_leaving = false;
    if (!Inn().HasRun())
        return;
    Refresh();
    Say(Inn().run->roleId, Comes);
}

void BeerGameNpc::Refresh() {
    bool guest = Inn().HasGuest();
    Owner().Find("guest")->SetActive(guest);
    Owner().Find("tips")->SetActive(guest);
    if (!guest)
        return;
    At<Image>("guest").SetPicture(PictureOf(Inn().run->roleId));
    ShowWish(BeerGameEvent::kMug, Inn().run->beerNum, int(Inn().Tips().size()) - Inn().run->completeTime);
}
