// A dialog for each prize of an island: how much is still missing, and the prize itself when nothing is.

#include "engine/anim/Figure.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/PrizeDlg.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/SpeakerInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/land/AoxianDecorate.h"
#include "game/maps/island/IslandBook.h"
#include "game/maps/island/IslandPrize.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/net/AdManager.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"
#include "game/ui/UITipsManager.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }
// Null when the current island has no row, so callers check it before use.
static Rec<LandActivityConfig> Config() { return IslandRows::GetLandActivityConfig(Data().IslandId()); }

namespace {
// The frame shared by the prize dialogs: InitUI fills the view with what the subclass names, and
// ClickGoBtn hands the prize over before it calls Celebrate. Subclasses only choose picture, texts
// and what follows the claim.
class IslandPrizeDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickGoBtn();
    void ClickFindBtn();

protected:
    virtual std::string Picture() const = 0;
    virtual int Title() const = 0;
    virtual int Desc(bool isComplete) const = 0;
    virtual void Celebrate() = 0;  // it is the player's
    bool IsComplete() const { return m_isComplete; }
    // Valid only after InitUI has found a row; without one the dialog closes itself.
    const LandActivityConfig& Row() const { return *m_landConfig; }

private:
    Rec<LandActivityConfig> m_landConfig;
    // True from InitUI until the prize is claimed, then false, so that one dialog claims once.
    bool m_isComplete = false;
};

// Serves both avatars and frames: a head that is a number is a frame, anything else names an
// avatar's picture. The texts and the panel opened afterwards follow from that.
class LandHeadPanel : public IslandPrizeDlg {
public:
    void ClickCloseEvent();

protected:
    std::string Picture() const override { return IslandPrize::PictureOfHead(IslandPrize::HeadOf(Row())); }
    int Title() const override { return IsFrame() ? 373 : 633; }
    int Desc(bool) const override { return IsFrame() ? 871 : 634; }
    void Celebrate() override;

private:
    bool IsFrame() const { return IsInt(IslandPrize::HeadOf(Row())); }
};

// With boxes for the zoo
class LandHeadRewards : public LandHeadPanel {
public:
    void InitUI() override;

protected:
    void Celebrate() override;
};

// Keeps the claiming and the head panel of its base, but shows a friend wearing the dress in place
// of the icon.
class LandDressPanel : public LandHeadPanel {
public:
    void InitUI() override;
    void ClickFdj();

protected:
    int Title() const override { return 5107; }
    int Desc(bool isComplete) const override { return isComplete ? 7024 : 7023; }
};

// Picture and title come from the royal box's own item row. Celebrate is replaced because no head
// was won that could be shown.
class LandBoxPanel : public LandHeadPanel {
protected:
    std::string Picture() const override { return ItemRows::IconOf(ItemIds::royalBox); }
    int Title() const override { return ToInt(ItemRows::GetItemInfoById(ItemIds::royalBox)->itemName); }
    int Desc(bool) const override { return 150250; }
    void Celebrate() override { PrizeDlg::Show("IslandBox", 0, {{ItemIds::kRoyalBox, 1}}); }
};

class IsolaDecorate : public IslandPrizeDlg {
public:
    void ClickFdj();

protected:
    std::string Picture() const override { return "UIIcon/" + Row().rewardTypeA; }
    int Title() const override;
    int Desc(bool) const override;
    void Celebrate() override;
};

// Asks whether to go there now.
class ToDecorate : public BaseDialog {
public:
    void ClickYesBtn();
};
}
COMPONENT(IslandPrizeDlg, BaseDialog, ClickGoBtn, ClickFindBtn);
COMPONENT(LandHeadPanel, IslandPrizeDlg, ClickCloseEvent);
COMPONENT(LandHeadRewards, LandHeadPanel);
COMPONENT(LandDressPanel, LandHeadPanel, ClickFdj);
COMPONENT(LandBoxPanel, LandHeadPanel);
COMPONENT(IsolaDecorate, IslandPrizeDlg, ClickFdj);
COMPONENT(ToDecorate, BaseDialog, ClickYesBtn);

static bool IsOnMainMap() { return Scene::Name() == "MainScene"; }

void IslandPrizeDlg::InitUI() {
    constexpr int kClaimed = 630;
    auto island = Data().Island();
    m_landConfig = Config();
    if (!m_landConfig)
        return CloseAction();
    const IslandPrize prize(island->activityId);
    // Has to be set before the texts, since Desc depends on it.
    m_isComplete = prize.IsWon();
    At<Label>("view/caitiao/title").SetText(Texts::Of(Title()));
    At<Label>("view/desc").SetText(Texts::Of(Desc(m_isComplete)));
    At<Image>("view/icon").SetPicture(Picture());
    if (!m_landConfig->rewardTypeA.empty())
        At<Image>("view/icon").Fit();
    // The slider runs from 0 to 1: 77 percent sets it to 0.77, while the label shows "77%".
    At<Slider>("view/bar").SetValue(float(prize.Percent()) / 100);
    At<Label>("view/bar/text").SetText(ToText(prize.Percent()) + "%");
    // An island with a gameTime of 0 has no end to show, so the clock is hidden.
    At<Object>("view/time").SetActive(island->gameTime > 0);
    At<Countdown>("view/time").Until(island->openTime + island->gameTime);
    // The order matters: a won prize is claimed, an owned one is only reported. Otherwise the
    // button leads to the island from the main map, and elsewhere just closes.
    int next = m_isComplete ? Texts::claim : prize.isOwned ? kClaimed : IsOnMainMap() ? Texts::go : Texts::gotIt;
    At<Label>("view/goBtn/row/text").SetText(Texts::Of(next));
    At<Object>("view/rays").SetActive(m_isComplete);
    // Island 3 looks for speaker 31; without such a row the role is hidden.
    auto speaker = StoryRows::GetSpeaker(island->activityId * 10 + 1);
    At<Object>("view/role").SetActive(bool(speaker));
    if (speaker)
        At<Figure>("view/role").SetData(speaker->figure);
}

void IslandPrizeDlg::ClickGoBtn() {
    if (Closing())
        return;
    auto island = Data().Island();
    // The exchange clears the flag before anything is given, so a repeated click can't give twice.
    // The prize is handed over first, so that the side buttons and the celebration already find it
    // owned.
    if (island && std::exchange(m_isComplete, false)) {
        IslandPrize::Give(island->activityId);
        SideButtons::Update();
        Celebrate();
    } else if (island && IsOnMainMap() && !IslandPrize(island->activityId).isOwned) {
        // Changing the scene takes the place of closing the dialog, hence the return.
        return ChangToScene(IsolaDataCtl::SceneOf(*island));
    }
    CloseAction();
}

void IslandPrizeDlg::ClickFindBtn() { IsolaAtlasPanel::Open(Data().Island()->activityId); }

// Whoever closes it takes the prize along.
void LandHeadPanel::ClickCloseEvent() { IsComplete() ? ClickGoBtn() : CloseAction(); }

void LandHeadPanel::Celebrate() {
    std::string head = IslandPrize::HeadOf(Row());
    // The panel is used only if it could be opened; the head's form picks which OpenPanel runs.
    if (auto panel = DialogManager::Open<GetHeadPanel>("IslandFrame"))
        IsInt(head) ? panel->OpenPanel(ToInt(head)) : panel->OpenPanel(head);
}

void LandHeadRewards::InitUI() {
    LandHeadPanel::InitUI();
    // The base closes the dialog when there is no row but still returns here, so the row is
    // checked again.
    if (Config())
        At<RewardCell>("view/box").Show(IslandPrize::BoxesOf(*Config()));
}

void LandDressPanel::InitUI() {
    LandHeadPanel::InitUI();
    // Config is asked first because Row may not be used without one.
    int dress = Config() ? Row().GetDressId() : 0;
    if (dress == 0)
        return;
    At<Object>("view/icon").SetActive(false);
    // The figure needs its data before the looping animation can be started on it.
    auto& wearer = At<Figure>("view/friend");
    wearer.SetData(Wardrobe::FigureOf(dress));
    wearer.Play(0, "lookabout", true);
    At<Label>("view/name").SetText(Texts::Of(Wardrobe::NameOf(dress)));
}

// Whoever hasn't met its wearer yet learns which friend that will be.
void LandDressPanel::ClickFdj() {
    constexpr int kFriendNumber = 5108;
    if (!Config())
        return;
    int wearer = Wardrobe::WearerOf(Config()->GetDressId());
    // The tip comes on top of the wardrobe, which opens in either case. A wearer whose role level
    // is 4 is announced as friend 5.
    if (!GameData::Instance().GetTuJianRewardInfo(ToText(wearer)))
        UITipsManager::ShowUiTips(Replace(Texts::Of(kFriendNumber), "|param1|", ToText(GameData::GetRoleLevel(wearer) + 1)));
    DialogManager::Call("OpenYiGuiDlog", Config()->GetDressId());
}

void LandHeadRewards::Celebrate() {
    // Give has already granted the boxes; the flight starts here while the dialog, and so the
    // box's position, still exists.
    Rewards::Fly({}, At<Object>("view/box").Position());
    LandHeadPanel::Celebrate();
}

int IsolaDecorate::Title() const {
    constexpr int kSpecial = 7019;
    auto row = AoxianDecorate::GetAoxianInfoByImg(Row().rewardTypeA);
    // A look without a row of its own gets the general title.
    return row ? ToInt(row->name) : kSpecial;
}

void IsolaDecorate::Celebrate() {
    AdManager::GameBuryingPoint("211");
    // The prize is the player's by now; this second dialog leaves the trip to see it up to them.
    DialogManager::Open("ToDecorate");
}

// Until it is won, what it takes to win it; then what is told of it.
int IsolaDecorate::Desc(bool isComplete) const {
    constexpr int kFillTheBook = 7003;
    auto row = AoxianDecorate::GetAoxianInfoByImg(Row().rewardTypeA);
    // Needs both the row and the win, so a look without a row keeps the general text even when
    // won.
    return row && isComplete ? ToInt(row->des) : kFillTheBook;
}

constexpr int kSoon = 2;  // in seconds: in its first moment the map still dresses

// The main map shows itself with the look, or the choice of looks once the player has it.
static void GoAndSee(BaseDialog& dialog, EventType event) {
    int sight = IslandPrize::SightOf(Config() ? Config()->rewardTypeA : "");
    // On the main map the event waits until the dialog has closed. The sight is copied into the
    // callback because the dialog may be gone by then.
    if (IsOnMainMap())
        return dialog.CloseAction([=] { EventManager::dispatchEvent(event, sight); });
    // Nothing can be sent across the change of scene, so a countdown is left for the hook below,
    // which works out the sight again on arrival.
    GameData::Instance().isMoveToAoxian = kSoon;
    BaseDialog::ChangToScene("MainScene");
}

// Nobody leaves an island without wanting to.
void IsolaDecorate::ClickFdj() {
    // Elsewhere the player is asked first, since seeing the look means leaving for the main map.
    if (IsOnMainMap())
        GoAndSee(*this, EventType::MOVETOAOXIAN);
    else
        DialogManager::Open("ToSeeIt");
}
void ToDecorate::ClickYesBtn() { GoAndSee(*this, EventType::CLICKAOXIANBTN); }

// Whoever has come for a look
static const bool s_arrived = Hooks::eachSecond.Add([] {
    int& seconds = GameData::Instance().isMoveToAoxian;
    // The countdown runs only on the main map, so a slow change of scene doesn't use it up. From
    // 2, the first second leaves 1 and stops here; the next reaches 0 and goes on, once.
    if (!IsOnMainMap() || seconds == 0 || --seconds > 0 || !Config())
        return;
    const std::string& look = Config()->rewardTypeA;
    // An owned look opens the choice of looks; one still to be won is only shown.
    EventManager::dispatchEvent(GameData::Instance().playInfoCtl.GetAoxianIsGet(look) == 1 ? EventType::CLICKAOXIANBTN : EventType::MOVETOAOXIAN, IslandPrize::SightOf(look));
});
