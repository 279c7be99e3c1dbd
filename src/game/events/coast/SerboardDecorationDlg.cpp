#include "game/events/coast/SerboardDecorationDlg.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/Texts.h"
#include "game/events/coast/SeaboardEvent.h"
#include "game/events/coast/SeaboardPreview.h"

COMPONENT(SerboardDecorationDlg, BaseDialog);

static SeaboardEvent& Coast() { return SeaboardEvent::Instance(); }

void SerboardDecorationDlg::Open(int type) {
    SeaboardPreview::Raise(type, true);
    DialogManager::Open<SerboardDecorationDlg>("SeaboardDecorationDlg")->type = type;
}

int SerboardDecorationDlg::NameOf(int type, int seaboardid) {
    constexpr int kOldShore = 8125, kOldHarbour = 8128;
    if (seaboardid)
        return SeaboardEvent::GetSeaboardConfig(seaboardid)->namestr;
    return type == 2 ? kOldHarbour : kOldShore;
}

void SerboardDecorationDlg::InitUI() {
    AddRow(0);
    for (const auto& owned : Coast().state->GetAcquireSeaboards(type))
        AddRow(owned->seaboardid);
    ShowChoice();
}

// Whatever ends it, the map takes taps again.
void SerboardDecorationDlg::OnDestroy() { SeaboardPreview::Raise(type, false); }

void SerboardDecorationDlg::AddRow(int seaboardid) {
    auto rows = Owner().Find("view/list/content");
    Object* row = rows->ChildAt(0)->Copy(rows);
    row->SetActive(true);
    row->SetName(ToText(seaboardid));
    const int shown = seaboardid ? seaboardid : Coast().BuildingOn(type);
    row->At<Image>("icon").SetPicture(shown ? "coast/" + ToText(shown) + "_8" : "land/sailboat");
    row->At<Label>("name").SetText(Texts::Of(NameOf(type, shown)));
    row->Get<Button>()->clicked.Listen(this, [this, seaboardid] { Choose(seaboardid); });
}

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
