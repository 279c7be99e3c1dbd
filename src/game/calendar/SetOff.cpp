/*
 * Offers a panel over an item on the board, and when the player agrees lets the item burn for a
 * second, burst and leave a surprise drawn by weight. Offer fills SetOffUI; its button closes the
 * panel and adds a Fuse, whose task does the rest. The SetOff with its callbacks is handed on by
 * value, since the panel closes before they are used.
 */
#include "game/calendar/SetOff.h"

#include "engine/anim/Tween.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ItemPanel.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/core/Weighted.h"
#include "game/ui/Moment.h"

namespace {
struct FireworksDropInfo {
    std::string itemId;  // one, or one for each stage of the season
    int weight = 0;
    int type = 0;  // whose surprises they are: the event's, or those of one of its items
    RECORD(FireworksDropInfo, itemId, weight, type);
};
}
static Table<FireworksDropInfo> s_drops("fireworksDropList", "acitivtyExcel");

std::string SetOff::DrawSurprise(int type) {
    auto rows = s_drops.All([=](const FireworksDropInfo& row) { return row.type == type && row.weight > 0; });
    std::vector<int> weights;
    for (const auto& row : rows)
        weights.push_back(row->weight);
    // The weights stand in the order of the rows, so the place picked fits both. Without a row
    // there is none to pick.
    return rows.empty() ? "" : GiftTrack::ForSeason(Split(rows[size_t(Weighted::PickPlace(weights))]->itemId, ','));
}

namespace {
class Fuse : public Component {
public:
    void Light(SetOff what) { Start(Burn(std::move(what))); }

private:
    // Nothing comes by itself before the surprise has been seen.
    Task Burn(SetOff what) {
        constexpr float kBurns = 1, kLooks = 1.5f;
        static constexpr const char* kFireworks[] = {"yanhua", "yanhuaRing", "yanhuaWillow", "yanhuaHearts"};
        // Covers the second of burning and 1.5 more to look at what came.
        LookOn(kBurns + kLooks);
        ScaleTo(&Owner(), 1.2f, 0.2f).Sway();
        Owner().Get<BaseItem>()->PlayEffect(kFireworks[Random::Range(0, int(std::size(kFireworks)))]);
        Sounds::Play("firework");
        // `what` is a copy in the task's own frame, so it outlives the wait.
        co_await Seconds(kBurns);
        Burst(what);
    }
    // All of it counts in the same step.
    void Burst(const SetOff& what) {
        auto& item = *Owner().Get<BaseItem>();
        ItemCreateFactory& board = item.Board();
        // The cell is noted while the item is there, for the surprise goes to it after
        // DestroyItem.
        std::string cell = item.Tile()->localPos, surprise = SetOff::DrawSurprise(what.surprises);
        item.PlayEffect("ItemBursts");
        what.burst(item);
        Owner().Send("DestroyItem");
        if (!surprise.empty())
            board.CreateItemByIdLocal(surprise, cell);
    }
};

class SetOffUI : public Component {
public:
    void Show(const SetOff& what) {
        m_what = what;
        At<Label>("view/title").SetText(Texts::Of(what.title));
        Owner().Find("view/collbtn")->GetDown<Label>()->SetText(Texts::Of(what.act));
        // Without `help` the button is hidden, for calling an empty function would throw.
        Owner().Find("view/help")->SetActive(what.help != nullptr);
    }
    void ClickSetOff() {
        Object* item = Owner().Parent();
        // Copied before the panel closes, as m_what belongs to it.
        SetOff what = m_what;
        ItemPanel::Close(item);
        // One that burns already isn't lit again.
        if (!item->Get<Fuse>())
            item->Add<Fuse>().Light(std::move(what));
    }
    void ClickHelp() { m_what.help(); }

private:
    SetOff m_what;
};
}
COMPONENT(Fuse, Component);
COMPONENT(SetOffUI, Component, ClickSetOff, ClickHelp);

void SetOff::Offer(BaseItem& item, SetOff what) {
    if (Object* panel = ItemPanel::Toggle("SetOffUI", &item.Owner()))
        panel->Get<SetOffUI>()->Show(what);
}
