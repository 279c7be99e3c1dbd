/*
 * Lets the player pick which coast the map draws on one stretch of the shore. Open raises the
 * preview for the type and hands that type to the dialog; InitUI then lists the plain sea and the
 * coasts acquired for it. A tap runs Choose, which stores the choice, redraws the map and has
 * ShowChoice move the mark. OnDestroy takes back the raise made in Open.
 */
#include "game/events/coast/SerboardDecorationDlg.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "game/core/Texts.h"
#include "game/events/coast/SeaboardEvent.h"
#include "game/events/coast/SeaboardPreview.h"

COMPONENT(SerboardDecorationDlg, BaseDialog);

static SeaboardEvent& Coast() { return SeaboardEvent::Instance(); }

void SerboardDecorationDlg::Open(int type) {
    SeaboardPreview::Raise(type, true);
    DialogManager::Open<SerboardDecorationDlg>("SeaboardDecorationDlg")->type = type;
}

// An id of 0 means no coast, so the name comes from the type: 2 gives 8128, other types 8125. A
// nonzero id must have a config row.
int SerboardDecorationDlg::NameOf(int type, int seaboardid) {
    constexpr int kOldShore = 8125, kOldHarbour = 8128;
    if (seaboardid)
        return SeaboardEvent::GetSeaboardConfig(seaboardid)->namestr;
    return type == 2 ? kOldHarbour : kOldShore;
}

void SerboardDecorationDlg::InitUI() {
    std::vector<int> coasts{0};
    for (const auto& owned : Coast().state->GetAcquireSeaboards(type))
        coasts.push_back(owned->seaboardid);
    FillRow(At<Object>("view/list/content"), coasts, [this](Object& row, int seaboardid) {
        const int shown = seaboardid ? seaboardid : Coast().BuildingOn(type);
        // The name holds the listed id, not the shown one. Row 0 may picture the coast being built
        // there, yet a tap on it must choose 0, and ShowChoice finds the row by this name.
        row.SetName(ToText(seaboardid));
        row.At<Image>("icon").SetPicture(shown ? "coast/" + ToText(shown) + "_8" : "land/sailboat");
        row.At<Label>("name").SetText(Texts::Of(NameOf(type, shown)));
        row.Get<Button>()->clicked.Listen(this, [this, seaboardid] { Choose(seaboardid); });
    });
    ShowChoice();
}

// Whatever ends it, the map takes taps again.
void SerboardDecorationDlg::OnDestroy() { SeaboardPreview::Raise(type, false); }

void SerboardDecorationDlg::Choose(int seaboardid) {
    Coast().Choose(type, seaboardid);
    SeaboardEvent::ShowCoast(type, Coast().CoastOn(type), 0, true);
    ShowChoice();
}

void SerboardDecorationDlg::ShowChoice() {
    for (Object* row : Owner().Find("view/list/content")->Children())
        row->Find("choose")->SetActive(row->Name() == ToText(Coast().Chosen(type)));
    At<Label>("view/name").SetText(Texts::Of(NameOf(type, Coast().CoastOn(type))));
}
