/*
 * Shows the piece of a statue that lies on one plot of the island, and takes two taps to see it
 * off. At first the piece stands in the world under the camera while the dialog's own view is
 * hidden. The first tap flies it to the middle of the screen and uncovers the view, the second
 * closes the panel and sends the picture on to the statue. m_isNear tells the two apart, for the
 * taps as well as for DoMoveView.
 */
#include "game/maps/island/LandPlotPanel.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandPopups.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaMapCreateCtl.h"
#include "game/maps/island/LandStatueItem.h"
#include "game/ui/PopupQueue.h"

COMPONENT(LandPlotPanel, BaseDialog, ClickClose);

static std::string PictureOf() {
    auto island = IsolaDataCtl::Instance().Island();
    auto row = island ? IslandRows::GetLandActivityConfig(island->activityId) : nullptr;
    return ItemRows::IconOf(row ? ToText(row->needId) : "");
}

void LandPlotPanel::Show(int plot) {
    PopupQueue::OpenDiaogByName("LandPlotPanel" + ToText(plot), IslandPopups::Story, [=]() -> Object* {
        auto panel = DialogManager::Open<LandPlotPanel>("LandPlotPanel");
        panel->plot = plot;
        return &panel->Owner();
    });
}

// Until the piece was taken up one sees the island.
void LandPlotPanel::DoMoveView() {
    // BringNear calls this again once m_isNear is set, and that is when the view appears.
    m_baseView->SetActive(m_isNear);
    if (m_isNear)
        BaseDialog::DoMoveView();
    else
        m_bgBtn->Owner().SetAlpha(0);
}

void LandPlotPanel::InitUI() {
    constexpr float kLook = 0.6f;
    static constexpr int kNames[] = {111407, 112407, 113407, 114407, 115407, 116407, 117407, 118407};
    // Plot 1 gives 111407 and plot 8 gives 118407; a number outside 1 to 8 takes the nearer end
    // instead of reading past the table.
    At<Label>("view/name").SetText(Texts::Of(kNames[std::clamp(plot, 1, 8) - 1]));
    At<Image>("view/item").SetPicture(PictureOf());
    ShowPiece();
    After(&Owner(), kLook, [this] { m_bgBtn->SetInteractive(true); });
}

void LandPlotPanel::ShowPiece() {
    Vec3 place = IsolaMapCreateCtl::MiddleOf(plot);
    EventManager::dispatchEvent(EventType::MOVECAMERA, place);
    m_piece = Object::Create("plot_" + ToText(plot), Scene::Find("itemParent"));
    m_piece->SetPosition(place);
    auto& look = m_piece->Add<Sprite>();
    look.SetPicture(PictureOf());
    look.SetHeight(110);
    look.SetLayer(Layer::feiji);
    Object* light = Layouts::Create("ItemStars", m_piece);
    light->SetLocalScale(View::unit);
    light->Get<SortingGroup>()->SetLayer(Layer::feiji);
    ScaleTo(m_piece, 1.15f, 1).Sway();
}

void LandPlotPanel::OnDestroy() {
    // The piece hangs under itemParent, not under the dialog, so it has to be removed separately.
    if (m_piece)
        m_piece->Destroy();
}

void LandPlotPanel::BringNear() {
    constexpr float kFlight = 0.5f;
    m_isNear = true;
    m_bgBtn->SetInteractive(false);
    MoveTo(m_piece, Vec3(View::Main()->Owner().Position().XY()), kFlight).OnEnd([this] {
        m_piece->Destroy();
        DoMoveView();
    });
}

void LandPlotPanel::ClickClose() {
    if (Closing())
        return;
    if (!m_isNear)
        return BringNear();
    // This is only the flight; the count of pieces isn't changed here.
    LandStatueItem::Fly(PictureOf(), At<Object>("view/item").Position());
    CloseAction();
}
