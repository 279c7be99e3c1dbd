/*
 * Shows a coast on the map under a dialog, with its stretch raised, and puts the map back when the
 * dialog goes.
 */
#include "game/events/coast/SeaboardPreview.h"

#include "engine/core/Scene.h"
#include "game/core/Texts.h"
#include "game/core/CommondInfo.h"
#include "game/land/ItemCreateManager.h"

COMPONENT(SeaboardPreview, BaseDialog);

// Registered at program start, so a finished shore opens its dialog by itself, without any sights
// yet.
static const bool s_finished = SeaboardEvent::finished.Add([](int seaboardid) { SeaboardPreview::Open("SeaboardBasisGetDlg", seaboardid, 0); });

Object* SeaboardPreview::Open(const std::string& layout, int seaboardid, int decorations) {
    auto dialog = DialogManager::Open<SeaboardPreview>(layout);
    dialog->seaboardid = seaboardid;  // without it nobody would lower the board again
    const int type = SeaboardEvent::GetSeaboardConfig(seaboardid)->type;
    SeaboardEvent::ShowCoast(type, seaboardid, decorations, true);
    Raise(type, true);
    return &dialog->Owner();
}

// The map may be ending itself.
void SeaboardPreview::Raise(int type, bool raised) {
    auto* board = ItemCreateManager::Instance();
    if (board && !board->Owner().Dying() && !Scene::Loading())
        board->SeaboardPreView(raised ? 1 : 0, type);
    else
        CommondInfo::forbidclick = false;
}

void SeaboardPreview::InitUI() {
    At<Label>("name/caitiao/title").SetText(Texts::Of(SeaboardEvent::GetSeaboardConfig(seaboardid)->lantitle));
}

void SeaboardPreview::OnDestroy() {
    const int type = SeaboardEvent::GetSeaboardConfig(seaboardid)->type;
    Raise(type, false);
    SeaboardEvent::ShowCoast(type, SeaboardEvent::Instance().CoastOn(type));
    // Last, so that it finds the stretch lowered and the chosen coast back in place.
    if (then && !Scene::Loading())
        then();
}
