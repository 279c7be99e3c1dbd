/*
 * Turns a Pack into a dialog. Open names the dialog after the pack and hands it a copy; InitUI
 * reads that copy, so the pack must be assigned before InitUI runs. Closing goes through
 * CloseAction, whether the time runs out or the pay button calls back.
 */
#include "game/shop/goods/PackDlg.h"

#include "engine/anim/Figure.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/Texts.h"
#include "game/ui/BoxContents.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"

COMPONENT(PackDlg, BaseDialog);

Object* PackDlg::Open(const Pack& pack) {
    // The name asked for here is the one the new dialog gets below, so a second pack of the same
    // name yields nullptr.
    if (DialogManager::IsOpen(pack.name))
        return nullptr;
    auto dialog = DialogManager::Open<PackDlg>("PackDlg");
    dialog->Owner().SetName(pack.name);
    dialog->pack = pack;
    return &dialog->Owner();
}

void PackDlg::InitUI() {
    constexpr int kAllOfIt = 98300;
    auto write = [this](const char* path, int text) { At<Label>(path).SetText(text ? Texts::Of(text) : ""); };
    write("view/caitiao/title", pack.title);
    write("view/tag/text", pack.praise);
    write("view/words", pack.words ? pack.words : kAllOfIt);
    Label& words = At<Label>("view/words");
    // A hint wins over the line written above; otherwise param1 takes the place of |param1| in it.
    words.SetText(pack.hint.empty() ? Replace(words.GetText(), "|param1|", pack.param1) : pack.hint);
    Owner().Find("view/tag")->SetActive(pack.praise);
    At<Image>("view/scene").SetPicture(pack.scene);
    At<Image>("view/icon").SetPicture(pack.picture);
    Owner().Find("view/who")->SetActive(!pack.figure.empty());
    At<Figure>("view/who").SetData(pack.figure);
    Rewards::Show(Owner().Find("view/goods"), pack.goods, 0.3f);
    // Comes after Rewards::Show, which fills view/goods, and after the hint: what LockClosed
    // reports replaces either text.
    if (const auto closed = LockClosed(At<Object>("view/goods")); !closed.empty())
        words.SetText(Join(closed, "   "));
    PayButton::ShowFormer(At<Object>("view/former"), pack.price, pack.former);
    Owner().Find("view/time")->SetActive(pack.until);
    if (pack.until)
        At<Countdown>("view/time").Until(pack.until, [this] { CloseAction(); });
    At<PayButton>("view/buyBtn").Sell(pack.price, pack.offer, [this] { CloseAction(); }, pack.data);
}
