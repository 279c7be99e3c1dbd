/*
 * Lets the player pick a material and trade it in through SuperOrder. InitPanel rebuilds the slots
 * from the bag and settles chosedId, which ShowChosen turns into the picture, the count and the
 * marked slot. ClickZhizuoBtn delivers, shows the flight and builds the panel again, so the next
 * delivery can follow with the same material.
 */
#include "game/life/people/SuperOrderDlg.h"

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "game/core/BezierUtils.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/people/Orders.h"
#include "game/life/people/SuperOrder.h"
#include "game/ui/Countdown.h"
#include "game/ui/UITipsManager.h"

COMPONENT(SuperOrderDlg, BaseDialog, ChoseOne, ClickZhizuoBtn);

static const bool s_opener = DialogManager::Add("OpenSuperOrderDlg", {
    .layout = "SuperOrder", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

constexpr const char* kGrain = "860";
constexpr int kTooFew = 8331;

void SuperOrderDlg::InitUI() {
    SuperOrder& event = SuperOrder::Instance();
    Owner().Find("view/countdown")->SetActive(bool(event.run));
    if (event.run)
        At<Countdown>("view/countdown").Until(event.run->openTime + event.GetPlan().length);
    At<Label>("view/reward1/num").SetText("+" + ToText(SuperOrder::kEnergy));
    At<Label>("view/reward2/num").SetText("+" + ToText(SuperOrder::kStars));
    // Asked again each second, because the stars may start or stop counting while the window is
    // open.
    auto showStars = [this] { At<Object>("view/reward2").SetActive(Orders::GivesStars()); };
    showStars();
    Hooks::eachSecond.Add(this, showStars);
    InitPanel();
}

// A slot for each material; the one of which there is most is chosen, when nothing else is.
void SuperOrderDlg::InitPanel() {
    const auto& bag = GameData::Instance().bagDic;
    int most = 0;
    // A choice outlives a delivery as long as some of it is left in the bag.
    bool keeps = bag.Has(chosedId);
    FillRow(At<Object>("view/items/content"), bag, [&](Object& item, const auto& held) {
        const auto& [id, count] = held;
        item.SetName(id);
        // The button hands this id to ChoseOne; the object's name is what ShowChosen and FlyItems
        // look for.
        item.Get<Button>()->argument = id;
        item.At<Image>("icon").SetPicture(ItemRows::IconOf(id));
        item.At<Label>("num").SetText("x" + ToText(count));
        // Of equal counts the first one wins: with 120, 300 and 300 the second slot is chosen.
        if (!keeps && count > most) {
            most = count;
            chosedId = id;
        }
    });
    // No slot can be chosen then, but the pot still needs a picture; it shows 0/200.
    if (bag.Empty())
        chosedId = kGrain;
    ShowChosen();
}

void SuperOrderDlg::ChoseOne(const std::string& id) {
    Sounds::Play("object_tap");
    chosedId = id;
    ShowChosen();
}

void SuperOrderDlg::ShowChosen() {
    int held = GameData::Instance().bagDic.Get(chosedId);
    At<Image>("view/pot/uesImage").SetPicture(ItemRows::IconOf(chosedId));
    At<Label>("view/pot/useTf").SetText(ToText(held) + "/" + ToText(SuperOrder::kPieces));
    At<Label>("view/pot/useTf").SetColor(held >= SuperOrder::kPieces ? Color::Hex("#FFEA00") : Color::Hex("#FFB3A6"));
    for (Object* item : Owner().Find("view/items/content")->Children())
        item->Get<Image>()->SetPicture(item->Name() == chosedId ? "skin/slot_done" : "skin/slot");
}

void SuperOrderDlg::ClickZhizuoBtn() {
    constexpr float kOnItsWay = 1.5f;
    SuperOrder& event = SuperOrder::Instance();
    // The trade is complete once this returns true, and what follows only shows it. When it
    // returns false, the player is told and may be offered the pack.
    if (!event.Deliver(chosedId, Owner().Find("view/reward2")->Position())) {
        UITipsManager::ShowUiTips(Texts::Of(kTooFew), Tone::No);
        return event.OfferPack();
    }
    Button& deliver = At<Button>("view/btn");
    // Blocks a second delivery until the pieces have landed. The last one starts after 0.48
    // seconds and flies for 0.5, well within the 1.5.
    deliver.SetInteractive(false);
    After(&Owner(), kOnItsWay, [&deliver] { deliver.SetInteractive(true); });
    Sounds::Play("buy_market");
    Hooks::rewardFlies(ItemIds::energy, Owner().Find("view/reward1")->Position(), SuperOrder::kEnergy);
    // Has to come before InitPanel, which may remove the slot the pieces start from and choose
    // another material.
    FlyItems();
    InitPanel();
}

// Into the king's pot
void SuperOrderDlg::FlyItems() {
    auto from = Owner().Find("view/items/content/" + chosedId);
    auto pot = Owner().Find("view/pot/uesImage");
    // Without a slot to start from, nothing flies.
    for (int i = 0; from && i < 5; ++i) {
        // A copy of the pot's picture already shows the chosen material.
        Object* piece = pot->Copy(Owner().Find("view"));
        piece->SetName("yuanliao");
        piece->SetPosition(from->Position());
        Vec3 bend = CommonUtils::CalcControlPosUp(piece->Position(), pot->Position(), 1.5f, {0, 1});
        Sequence flight = Sequence::On(piece);
        flight.Wait(0.12f * float(i));
        flight.Append(PathTo(piece, BezierUtils::GetBeizerPointList(piece->Position(), bend, pot->Position(), 8), 0.5f, false));
        // Shrinks during the flight, not after it, and each piece removes itself at the end.
        flight.Join(ScaleTo(piece, 0.4f, 0.5f)).OnEnd([piece = Ref<Object>(piece)] { piece->Destroy(); });
    }
}
