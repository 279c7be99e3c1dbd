/*
 * Runs a timed event in which cakes in hand go onto a table, moves there bring points for a pass
 * track, and cakes of worth are cashed in singly or paid together at the end. Board() reaches its
 * lists through run, so a run has to exist before it is called.
 */
#include "game/events/cakes/MergeCakeEvent.h"

#include "engine/core/Clock.h"
#include "game/calendar/FromButton.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/ui/Rewards.h"

static Table<PassLevel> s_levels("mergeCakeLevelList", "acitivtyExcel");

static const bool s_model = Models::Add<MergeCakeEvent>();

MergeCakeEvent& MergeCakeEvent::Instance() {
    static MergeCakeEvent event;
    return event;
}

MergeCakeEvent::MergeCakeEvent()
    : PassEvent({.order = 65, .ids = {kId}, .length = 3 * Clock::kDay, .window = 2 * Clock::kDay, .level = 8, .duringIslandGuide = true,
                 .dialog = "OpenMergeCakeDlg", .popup = 78, .rest = "MergeCakeEndDlg", .button = "mergeCakeBtn", .place = 65},
                "mergecakedata", {110, "mergeCakeData"}) {
    run.onRead.Add([this] {
        if (run)
            Board().Mend();
    });
}

const std::vector<Rec<PassLevel>>& MergeCakeEvent::Levels() const { return s_levels.Rows(); }

// It smells of cake, and whoever wants to know why comes by its button.
void MergeCakeEvent::Prepare(const ActivityServerInfo&) {
    run->cakenum = 1;
    Board().LayOut();
    KeepQuiet();
}

void MergeCakeEvent::Begun() {
    constexpr int kItSmells = 92135;
    CallFromButton(*this, kItSmells);
}

int MergeCakeEvent::Bake(CakeBoard::Outcome& outcome) {
    // Every refusal comes before the table changes, so -1 costs no cake; a cake is used up only
    // once the board has taken it.
    if (!IsOpen() || !Board().HasRoom() || cakes.Held() < 1)
        return -1;
    int cell = Board().Bake(outcome);
    cakes.Use();
    return cell;
}

CakeBoard::Outcome MergeCakeEvent::PutDown(int from, int to) {
    CakeBoard::Outcome outcome = Board().PutDown(from, to);
    run.Save();
    // The move itself stands and is already saved; only its points drop to zero once the event is
    // over or the track is full, also in the outcome the caller gets.
    if (!IsOpen() || AllPassed())
        outcome.points = 0;
    AddPoints(outcome.points);
    return outcome;
}

CakeBoard::Outcome MergeCakeEvent::CashIn(int cell, ItemReawrdInfo& reward) {
    // The worth is read while the cake still lies there. A count of zero leaves the table as it
    // was.
    reward = Board().WorthOf(cell);
    if (!reward.itemNum)
        return {};
    CakeBoard::Outcome outcome = Board().TakeAway(cell);
    run.Save();
    return outcome;
}

void MergeCakeEvent::PayRest() {
    Rewards::Give(Board().WorthOfAll());
    PassEvent::PayRest();
}

std::vector<ItemReawrdInfo> MergeCakeEvent::Left() const {
    constexpr int kCake = 65001;
    return {{kCake, run ? run->cakenum : 0}};
}
