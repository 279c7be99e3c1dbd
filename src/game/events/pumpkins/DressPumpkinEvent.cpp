/*
 * Keeps a pumpkin run going from spent stamina to the last costume. Stamina gathers in costTili;
 * when it covers NextPatch, RipePatch names the patch and PayPatch books it. Parts made on the
 * board go into dressList, and the last one of a costume makes Look open the dialog. PutOn then
 * raises curLine, and once the story is over ChangeParts turns leftovers on the map into parts for
 * the new line. BoardStands catches up on a patch that is due and on a change that was missed.
 */
#include "game/events/pumpkins/DressPumpkinEvent.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/FromButton.h"
#include "game/calendar/SetOff.h"
#include "game/core/Calendar.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

constexpr const char *kFirstPart = "10921", *kSweets = "10954";

static Table<PassLevel> s_levels("dressPumpkinLevelList", "acitivtyExcel");
static Table<DressPumpkinDropKInfo> s_patches("dressPumpkinKuangList", "acitivtyExcel");

static const bool s_model = Models::Add<DressPumpkinEvent>();
DressPumpkinEvent& DressPumpkinEvent::Instance() {
    static DressPumpkinEvent event;
    return event;
}

static bool UnwrapSweets(BaseItem& item) {
    constexpr int kOneMore = 150213;
    SetOff::Offer(item, {.title = kOneMore, .act = Texts::claim, .surprises = DressPumpkinEvent::kId, .burst = [](BaseItem& sweets) {
        constexpr int kPoints = 5;
        EventItems::ShowPoints(sweets, "dressPumpkinIcon", kPoints);
        DressPumpkinEvent::Instance().AddPoints(kPoints);
    }});
    return true;
}

DressPumpkinEvent::DressPumpkinEvent()
    : PassEvent({.order = 47, .ids = {kId}, .level = 8, .duringIslandGuide = true, .dialog = "ClickOpenDressPumpkinDlg",
               .popup = 45, .farewell = true, .button = "dressPumpkinbtn", .place = 47, .removed = {kPatches},
               .changed = {"212", "213", "214", "215"}, .begins = EventType::OPENDRESSPUMPKINEVENT,
               .ends = EventType::CLOSEDRESSPUMPKINEVENT},
              "dresspumpkininfo", {69, "dressPumpkinInfo"}) {
    // Saved values serve as index and factor, so they are brought into range on reading; NextPatch
    // would throw past the last row. curLine may be 3, which means that all costumes are worn.
    run.onRead.Add([this] {
        if (!run)
            return;
        run->tiliLevel = std::clamp(run->tiliLevel, 0, int(s_patches.Rows().size()) - 1);
        run->curLine = std::clamp(run->curLine, 0, kLines);
        run->openDays = std::clamp(run->openDays, 0, 30);
    });
    constexpr Some<MapKind> kMaps{MapKind::Main, MapKind::Island};
    Hooks::tiLiSpent.Add(kMaps, [this](int stamina) {
        if (run && !run->isCloseSumTili)
            AddDressPumpkinTili(stamina);
    });
    EventItems::StaminaRises(47, "dressPumpkinTili", kMaps, [this] { return IsOpen() && !run->isCloseSumTili; });
    // What is spent on islands counts, too.
    SideButtons::Add({"landbtn", 20, "dressPumpkinbtn", [this] { return IsOpen(); }});
    ItemCreateManager::taps.OfIds({kSweets}, UnwrapSweets, Texts::tapToCollect);
    EventItems::Explain({"215"}, "DressPumpkinShowDlg", 2);
    KanFaItem::looks.Add([this](const KanFaItem& item, std::string& picture) {
        if (item.Info()->itemType == kPatches && run && run->curLine > 0)
            picture = "10911_" + ToText(std::min(run->curLine + 1, kLines));
    });
    PlayerView::Now().pumpkinLine = [this] { return run ? run->curLine : 0; };
}

int64_t DressPumpkinEvent::Length() const { return run ? run->openDays * Clock::kDay : 0; }

// Who can't take part for two days doesn't begin.
int64_t DressPumpkinEvent::WindowOf(int id) const {
    // An activity_param of 7 gives a window of 5 days, while a run once begun lasts the full 7 by
    // openDays.
    Rec<ActivityServerInfo> entry = Calendar::Find(id);
    return entry ? (ToInt(entry->activity_param) - 2) * Clock::kDay : 0;
}

// Her lanterns are seen from afar: nothing pops up.
void DressPumpkinEvent::Prepare(const ActivityServerInfo& entry) {
    run->openDays = ToInt(entry.activity_param);
    // Asked at the start, because Frame goes by it for the whole run and a frame won meanwhile
    // must not look like an old one.
    run->headkIsGet = HeadModel::Instance().IsHasKuang(kFrame);
    KeepQuiet();
}

const std::vector<Rec<PassLevel>>& DressPumpkinEvent::Levels() const { return s_levels.Rows(); }

// Patches

const DressPumpkinDropKInfo& DressPumpkinEvent::NextPatch() const { return *s_patches.Rows().at(size_t(run->tiliLevel)); }

std::pair<int, int> DressPumpkinEvent::Goal() const { return run ? std::pair(run->costTili, NextPatch().needTili) : std::pair(0, 0); }

// Zero is a useful amount: BoardStands passes it so that patches.Call looks again at what is
// already gathered.
void DressPumpkinEvent::AddDressPumpkinTili(int num) {
    if (!IsOpen())
        return;
    run->costTili += num;
    SaveTrack();
    patches.Call();
}

std::string DressPumpkinEvent::RipePatch() const {
    return run->costTili < NextPatch().needTili ? "" : NextPatch().rewardKuang;
}

void DressPumpkinEvent::PayPatch() {
    // Held from before tiliLevel rises, so price and id are those of the patch that came. The
    // surplus counts for the next one: 130 spent on 100 leaves 30. On the last row the level
    // stays, and that patch repeats.
    const DressPumpkinDropKInfo& patch = NextPatch();
    run->costTili -= patch.needTili;
    run->tiliLevel = std::min(run->tiliLevel + 1, int(s_patches.Rows().size()) - 1);
    run->kuangId = patch.rewardKuang;
    run->kuangStartTime = Clock::Now();
    SaveTrack();
}

// Costumes

std::vector<std::string> DressPumpkinEvent::PartsOf(int line) {
    static constexpr int kParts[] = {5, 6, 7};
    std::vector<std::string> parts;
    for (int i = 0; line < kLines && i < kParts[line]; ++i)
        parts.push_back(ToText(ToInt(kFirstPart) + 10 * line + i));
    return parts;
}

static bool HasLastPart(const DressPumpkinInfo& run) {
    return run.curLine < DressPumpkinEvent::kLines && Holds(run.dressList, DressPumpkinEvent::PartsOf(run.curLine).back());
}

// It is put on where its parts lie.
bool DressPumpkinEvent::IsCostumeDone() const { return ItemCreateManager::Instance() && run && HasLastPart(*run); }

// With the last part of a costume the dialog comes, to put it on.
void DressPumpkinEvent::Look() {
    if (IsCostumeDone())
        After(ItemCreateManager::Instance()->Owner().Parent(), 1.5f, [this] { ShowNow(); });
}

bool DressPumpkinEvent::PutOn() {
    if (!IsCostumeDone())
        return false;
    // The finished part leaves the map. It is found by the old curLine, so this comes before the
    // line is raised.
    if (Object* worn = ItemCreateManager::Instance()->GetBuildCompleteObj(PartsOf(run->curLine).back()))
        worn->Send("DestroyItem");
    ++run->curLine;
    // Keeps BoardStands from changing the parts before the story's sequel does.
    m_speaks = true;
    SaveTrack();
    return true;
}

bool DressPumpkinEvent::TakePalace() {
    // Set and saved before the caller hands anything over, so a second call, from the dialog or
    // from Ending, gives false.
    if (!run || std::exchange(run->isGetLastPumpkin, true))
        return false;
    run.Save();
    return true;
}

// She may still be waiting for her last costume.
void DressPumpkinEvent::Ending() {
    PassEvent::Ending();
    // Asks HasLastPart and not IsCostumeDone, which would need a board. If she wears the last
    // costume already, curLine is 3 and this is false.
    if (HasLastPart(*run) && run->curLine + 1 == kLines && TakePalace())
        Rewards::Give({kPalace});
}

// As long as she wears none of it, a part stays what it is.
static std::string InNextCostume(const std::string& part, int line) {
    for (int worn = 0; worn < line; ++worn)
        if (Holds(DressPumpkinEvent::PartsOf(worn), part))
            return InNextCostume(std::min(ToText(ToInt(part) + 10), std::string(kSweets)), line);
    return part;
}

void DressPumpkinEvent::ChangeParts() {
    auto* board = ItemCreateManager::Instance();
    // Cleared before the test: if there is no board now, BoardStands is free to make the change
    // later.
    m_speaks = false;
    if (!board || !IsOpen())
        return;
    // Drops noted in a patch are converted too, or it would go on yielding parts of a worn
    // costume. Its sprite is renewed because its picture depends on curLine.
    for (Object* patch : board->GetItemListByItemType(kPatches)) {
        auto& work = *patch->Get<KanFaItem>();
        for (std::string& part : *work.Work().drops)
            part = InNextCostume(part, run->curLine);
        work.Work().save();
        work.updateItemSprite(work.Tile());
    }
    // A converted id belongs to no worn costume, so a repeated call finds nothing left to change.
    for (int line = 0; line < run->curLine; ++line)
        for (const std::string& part : PartsOf(line))
            for (Object* item : board->GetItemListById(part))
                board->ChangeItem(item, InNextCostume(part, run->curLine));
}

// The player may have left while she spoke.
void DressPumpkinEvent::BoardStands() {
    AddDressPumpkinTili(0);
    if (!m_speaks)
        ChangeParts();
}

void DressPumpkinEvent::Begun() {
    constexpr int kWhoTonight = 92185;
    CallFromButton(*this, kWhoTonight, 10);
}
