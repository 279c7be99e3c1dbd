// The parts of the fairyland can be dreamt differently.

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Toggle.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/fairyland/Fairyland.h"
#include "game/maps/fairyland/ZuruvLand.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/UITipsManager.h"
#include "game/ui/WhenItLeaves.h"

// The saved record itself and not a copy, so whatever Buy and Wear change is seen at the next
// redraw.
static FairylandInfo& Dream() { return *Fairyland::Instance().fairylandInfo; }

namespace {
// A tab for each part, and what it can wear. What the player doesn't have yet can be tried on.
class ZuruvDecorationPanel : public BaseDialog {
public:
    void InitUI() override;
    void OnValueChanged(int partsId);
    void ClickItemEvent(int decorationId);
    void ClickFaDaJingEvent(int decorationId);
    void ClickAddBtnEvent() { DialogManager::Open("ZuruvLandDescPanel2"); }
    void ClickCloseEvent();
    void InitDecorationItem();
    // Also when it is open on another one.
    void ShowPart(int part) { At<Toggle>("view/tabs/" + ToText(part)).SetOn(true); }

private:
    // Only the map and the panel are seen.
    static void ShowDisplay(float scale) {
        // Scaled and not switched off; when there is no such display, nothing happens.
        if (auto display = Scene::Find("PrefabmainPanel"))
            display->SetLocalScale(scale);
    }

    // The part whose tab is on, from 1 to 5. It picks the looks that are listed and tells which
    // part to put back after trying on.
    int curparttype = 1;
};

// Asks before points are spent.
class ZuruvLandBuyConfig : public BaseDialog {
public:
    void InitUI() override {
        // The id has to be set by then, which the opener's pass does. An id without a row has no
        // price to show, so the question closes at once.
        const auto decoration = FairylandRows::DecorationOf(decorationId);
        if (!decoration)
            return CloseAction();
        At<Label>("view/cost/num").SetText(ToText(decoration->needscore));
    }
    void ClickBuyConfig() {
        constexpr int kNotEnough = 8042;
        // Buy refuses a look that is already owned, so another tap while the dialog leaves would
        // wrongly tell of missing points.
        if (Closing())
            return;
        // This checks and pays in one step; the dialog does no sum of its own.
        if (!Fairyland::Instance().Buy(decorationId))
            return UITipsManager::ShowUiTips(Texts::Of(kNotEnough), Tone::No);
        Sounds::Play("buy_soft_curr");
        CloseAction();
        // The panel still shows the old points and the price. The new look is owned now but not
        // worn: that takes another tap on it.
        if (auto panel = Scene::Find<ZuruvDecorationPanel>())
            panel->InitDecorationItem();
    }

    int decorationId = 0;
};
}
COMPONENT(ZuruvDecorationPanel, BaseDialog, OnValueChanged, ClickItemEvent, ClickFaDaJingEvent, ClickAddBtnEvent, ClickCloseEvent);
COMPONENT(ZuruvLandBuyConfig, BaseDialog, ClickBuyConfig);

static const bool s_opener = DialogManager::Add("OpenZuruvDecoration", {
    .layout = "ZuruvLandDecoration", .again = DialogManager::Again::Same, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& part) { dialog.Get<ZuruvDecorationPanel>()->ShowPart(part.To<int>()); }});

static const bool s_question = DialogManager::Add("ZuruvLandOpenBuyDecoration", {
    .layout = "FiaryLandBuyDecoration", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& id) { dialog.Get<ZuruvLandBuyConfig>()->decorationId = id.To<int>(); }});

void ZuruvDecorationPanel::InitUI() {
    ShowDisplay(0);
    // Closing the panel doesn't bring the display back by itself; it counts on this.
    WhenItLeaves(*this, [] { ShowDisplay(1); });
    // The tabs keep the default look's picture, whatever the part wears.
    for (int part = 1; part <= FairylandInfo::kParts; ++part)
        At<Image>("view/tabs/" + ToText(part) + "/icon")
            .SetPicture(ItemRows::IconOf(ToText(FairylandRows::DefaultDecoration(part))));
}

// The order matters. Going from part 2 to part 4, part 2 first gets back what it wears while
// curparttype still names it; then the camera and the list turn to part 4. The land is asked for
// each time, as there may be none.
void ZuruvDecorationPanel::OnValueChanged(int partsId) {
    if (auto* land = ZuruvLand::Instance())
        land->SetPartsNormal(curparttype);  // what was only tried on
    curparttype = partsId;
    if (auto* land = ZuruvLand::Instance())
        land->LookAtPart(partsId);
    Sounds::Play("window_qieye");
    InitDecorationItem();
}

// Builds the whole list anew from the record. It is called after a change of tab, a purchase and a
// change of look, so none of them has to mend single items.
void ZuruvDecorationPanel::InitDecorationItem() {
    At<Label>("view/score/num").SetText(ToText(Dream().score));
    FillRow(At<Object>("view/looks"), FairylandRows::DecorationsOf(curparttype), [&](Object& item, const auto& look) {
        std::string id = ToText(look->decorationId);
        bool owned = Dream().IsHadDecoration(look->decorationId);
        bool worn = Dream().decorations[size_t(curparttype - 1)] == look->decorationId;
        // Both buttons carry the look's id, since that is all the click handlers are given.
        item.Get<Button>()->argument = item.At<Button>("fdjbtn").argument = id;
        Image& icon = item.At<Image>("icon");
        icon.SetPicture(ItemRows::IconOf(id));
        // A look that isn't owned is grey and shows its price and the button for trying it on. An
        // owned one shows neither.
        icon.SetLook(owned ? Look::Normal : Look::Grey);
        item.At<Label>("name").SetText(Texts::Of(ToInt(ItemRows::GetItemInfoById(id)->itemName)));
        item.Find("gou")->SetActive(worn);
        item.Find("selectbg")->SetActive(worn);
        item.Find("price")->SetActive(!owned);
        item.At<Label>("price/num").SetText(ToText(look->needscore));
        item.Find("fdjbtn")->SetActive(!owned);
    });
}

// A tap on a look that isn't owned only asks whether to buy it, and the list is redrawn from there
// if it is bought.
void ZuruvDecorationPanel::ClickItemEvent(int decorationId) {
    if (!Dream().IsHadDecoration(decorationId)) {
        DialogManager::Call("ZuruvLandOpenBuyDecoration", decorationId);
        return;
    }
    // Must come before the land is refreshed: SetPartsNormal reads from the record what the part
    // wears.
    Fairyland::Instance().Wear(decorationId);
    if (auto* land = ZuruvLand::Instance())
        land->SetPartsNormal(curparttype);
    Sounds::Play("gnome_build");
    InitDecorationItem();
}

// Nothing is written to the record, which is why SetPartsNormal can take the look off again.
void ZuruvDecorationPanel::ClickFaDaJingEvent(int decorationId) {
    if (auto* land = ZuruvLand::Instance())
        land->PreViewPartDecoration(curparttype, decorationId);
}

void ZuruvDecorationPanel::ClickCloseEvent() {
    // A look that was only tried on must not stay on the land after the panel has gone.
    if (auto* land = ZuruvLand::Instance())
        land->SetPartsNormal(curparttype);
    CloseAction();
}
