/*
 * Shows what gems will buy and, on a tap, closes and hands the price to the Wallet together with
 * what is given for it. Ask goes on to Show only when the gems suffice; Show ties the tap to the
 * payment, and Gift and GoldenPass prepare the Ware on display.
 */
#include "game/ui/CostDiamond.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/BoxContents.h"
#include "game/ui/Wallet.h"

COMPONENT(CostDiamond, BaseDialog, ClickBuyBtn);

CostDiamond::Ware CostDiamond::GoldenPass(const std::string& picture) {
    constexpr int kName = 4027;
    return {picture, "", Texts::Of(kName)};
}

CostDiamond::Ware CostDiamond::Gift(const std::vector<ItemReawrdInfo>& gifts) {
    std::vector<Ware> wares;
    std::string closed;
    for (const ItemReawrdInfo& gift : gifts) {
        const std::string id = ToText(gift.itemId);
        wares.push_back({ItemRows::IconOf(id), "x" + ToText(gift.itemNum)});
        // With several closed gifts the last one's reason stays, as the dialog has a single line
        // for it.
        if (const std::string why = WhyClosed(id); !why.empty())
            closed = Texts::Sprite(id) + " " + why;
    }
    // The list must hold at least one gift, or at() throws. Three gifts become one Ware with two
    // beside it.
    Ware first = wares.at(0);
    first.name = closed;
    first.beside.assign(wares.begin() + 1, wares.end());
    return first;
}

CostDiamond* CostDiamond::Ask(const Ware& ware, int gems, const Component* asks, std::function<void()> give) {
    return GameData::Instance().playInfo->MoneyIsEngough(gems) ? Show(ware, gems, asks, std::move(give)) : nullptr;
}

CostDiamond* CostDiamond::Show(const Ware& ware, int gems, const Component* asks, std::function<void()> give) {
    auto dialog = DialogManager::Open<CostDiamond>("CostDiamond");
    dialog->UpdateView(ware, gems);
    dialog->LastsWhile([asks = Ref<const Component>(asks)] { return Wallet::StillAsks(asks); });
    // Only a Ref to the asker is kept, as it may go while the question is open.
    dialog->callSure = [gems, asks = Ref<const Component>(asks), give = std::move(give)] {
        Wallet::Pay({ItemIds::kGems, gems}, asks, give);
    };
    return dialog;
}

void CostDiamond::UpdateView(const Ware& ware, int gems) {
    m_gems = gems;
    // The ware and those beside it become equal cells; what lies beside those in turn isn't shown.
    std::vector<Ware> wares{ware};
    wares.insert(wares.end(), ware.beside.begin(), ware.beside.end());
    FillRow(At<Object>("view/wares"), wares, [](Object& cell, const Ware& one) {
        cell.At<Image>("img").SetPicture(one.picture);
        cell.At<Label>("num").SetText(one.num);
    });
    At<Label>("view/name").SetText(ware.name);
    At<Label>("view/goldbtn/row/text").SetText(ToText(gems));
}

void CostDiamond::ClickBuyBtn() {
    // Gems may have been spent since the dialog opened, so they are checked again.
    if (!Lasts() || !GameData::Instance().playInfo->MoneyIsEngough(m_gems))
        return;
    CloseAction();
    if (callSure)
        callSure();
}
