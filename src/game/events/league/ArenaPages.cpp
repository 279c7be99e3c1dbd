// The player's balloon on the map, and what explains the league.

#include <array>

#include "engine/anim/Figure.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/EventFigure.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/core/Texts.h"
#include "game/events/league/ArenaEvent.h"
#include "game/events/league/LeagueGuests.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/BaseDialog.h"

// Shows the player's standing in the league on the map and explains it in three dialogs. Aerodrome
// waits for news that the board is ready or that a season has begun, and then creates the
// balloon's layout. ArenaArea sets the height by the player's place and the picture by the league,
// and a touch opens a different dialog during a season than between seasons. The dialogs read the
// run or the stored level when they open and change nothing in the event.
static ArenaEvent& League() { return ArenaEvent::Instance(); }

namespace {
// Stands there between the seasons, too.
class ArenaArea : public EventFigure {
public:
    void OnFirstFrame() override;
    void ClickTips() override;

private:
    void Refresh() override { Rise(); }
    void Rise();
    void UpdateLevelEvent(const EventData&) { Rise(); }
};

class ArenDescDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickRuleEvent() { DialogManager::Open("RankDescDialog", "drift_click"); }
};

class ArenaGradeDescDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickRuleEvent() {
        CloseAction([] { DialogManager::Open("RankDescDialog", "drift_click"); });
    }
};

class RankDescDialog : public BaseDialog {
public:
    void InitUI() override;
};

// Brings the balloon as soon as the player may fly.
class Aerodrome : public Living {
public:
    Aerodrome() {
        for (EventType news : {EventType::INITMAINITEMCOMPLETE, EventType::OPENARENAEVENT})
            EventManager::addEventListener(news, {this, &Aerodrome::OnNews});
    }
    void OnNews(const EventData&);
};
}
COMPONENT(ArenaArea, EventFigure);
COMPONENT(ArenDescDlg, BaseDialog, ClickRuleEvent);
COMPONENT(ArenaGradeDescDlg, BaseDialog, ClickRuleEvent);
COMPONENT(RankDescDialog, BaseDialog);

// The listener is a local static, so it is created once, when the registered function first runs,
// and lives until the program ends.
static const bool s_aerodrome = Models::Register([] { static const Aerodrome aerodrome; });

// Runs for both kinds of news, so it checks everything anew: the board exists, the player's level
// reaches the plan's, and no balloon stands there yet, which keeps a second one from being
// created.
void Aerodrome::OnNews(const EventData&) {
    auto* board = ItemCreateManager::Instance();
    if (board && GameData::Instance().playInfo->playerLevel >= League().GetPlan().level && !board->Owner().Find("arenarolebg"))
        Layouts::Create("arenarolebg", &board->Owner());
}

void ArenaArea::OnFirstFrame() {
    EventFigure::OnFirstFrame();
    // A change of league alters the picture, and the end of a season takes the place away, so both
    // lead to Rise.
    EventManager::Hear(true, this, {{EventType::CHANGEARENALEVELEVENT, &ArenaArea::UpdateLevelEvent},
                                  {EventType::CLOSEARENAEVENT, &ArenaArea::UpdateLevelEvent}});
    Rise();
}

void ArenaArea::Rise() {
    constexpr float kGround = 95, kForPlace = 2.5f;
    constexpr int kTeam = 20;
    int place = League().IsOpen() ? League().run->curRank : 0;
    // Each place is worth 2.5 units above the ground at 95: place 1 hangs at 95 + 2.5 * 19 = 142.5
    // and place 20 at 95. Without a place, or beyond 20, it stays on the ground too.
    Owner().Find("air")->SetLocalPosition({0, kGround + (place ? kForPlace * float(std::max(0, kTeam - place)) : 0)});
    At<Image>("air/icon").SetPicture("UIIcon/arena_level_" + ToText(ArenaEvent::Level()));
}

void ArenaArea::ClickTips() {
    bool open = League().IsOpen();
    DialogManager::Open(open ? "RankDescDialog" : "ArenaGradeDialog", open ? "drift_click" : "popup_tabs");
}

void ArenDescDlg::InitUI() {
    constexpr int kFirst = 5017;
    static constexpr std::array kPictures{"league/hammer", "itemIcon/1740", "league/gift1", "itemIcon/2078"};
    if (!League().HasRun())
        return CloseAction();
    // Counts from 0, as the texts and pictures do: Stamina, 114, gives 3, so text 5020 and
    // itemIcon/2078.
    int league = League().run->actiyityId - ArenaEvent::Build;
    At<Label>("view/desc").SetText(Replace(Texts::Of(kFirst + league), "|icon|", Texts::Sprite("arenastar")));
    At<Image>("view/picture").SetPicture(kPictures.at(size_t(league)));
    // The hook may be unset, and calling an empty std::function throws. Without a builder the cock
    // is shown, otherwise the friend's figure in its place.
    const std::string builder = LeagueGuests::builder ? LeagueGuests::builder() : "";
    At<Object>("view/cock").SetActive(builder.empty());
    At<Object>("view/folk").SetActive(!builder.empty());
    if (!builder.empty()) {
        At<Figure>("view/folk").SetData(builder);
        At<Figure>("view/folk").Play(0, "lookabout", true);
    }
}

void ArenaGradeDescDlg::InitUI() {
    int level = ArenaEvent::Level();
    At<Label>("view/levelName").SetText(Texts::Of(ArenaEvent::LeagueOf(level)->levelName));
    At<Image>("view/levelIcon").SetPicture("UIIcon/arena_level_" + ToText(level));
}

void RankDescDialog::InitUI() {
    std::string mine = "view/leagues/" + ToText(ArenaEvent::Level());
    At<Object>(mine + "/guang").SetActive(true);
    At<Object>(mine + "/natf").SetActive(true);
}
