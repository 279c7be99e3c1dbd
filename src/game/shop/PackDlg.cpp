/*
 * Shows any pack that is for sale in one shared layout, filled from the Pack it is given. Open
 * stores the pack, InitUI draws it, and the dialog closes itself when the offer's time is up or
 * through the callback given to the pay button.
 */
#include "game/shop/PackDlg.h"

#include "engine/draw/Image.h"
#include "game/core/CommonUtils.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"

COMPONENT(PackDlg, BaseDialog);

Object* PackDlg::Open(const Pack& pack) {
    if (DialogManager::IsOpen(pack.name))
        return nullptr;
    auto* dialog = DialogManager::Open<PackDlg>("PackDlg");
    // The dialog takes the pack's name, which is what the check above looks for: one pack cannot
    // open twice, but different packs can.
    dialog->Owner().SetName(pack.name);
    // InitUI reads m_pack, so it has to run after this line.
    dialog->m_pack = pack;
    return &dialog->Owner();
}

void PackDlg::InitUI() {
    // A text number of zero means no text and clears the field.
    auto write = [this](const char* path, int text) { TextAt(path)->SetText(text ? CommonUtils::SetLanguageText(text) : ""); };
    write("view/caitiao/title", m_pack.title);
    write("view/tag/text", m_pack.praise);
    write("view/words", m_pack.words);
    Owner().Find("view/tag")->SetActive(m_pack.praise);
    At<Image>("view/icon").SetPicture(m_pack.picture);
    Rewards::Show(Owner().Find("view/goods"), m_pack.goods, 0.3f);
    Owner().Find("view/former")->SetActive(!m_pack.former.empty());
    TextAt("view/former/text")->SetText(m_pack.former);
    At<Countdown>("view/time").Until(m_pack.until, [this] { CloseAction(); });
    At<PayButton>("view/buyBtn").Sell(m_pack.price, m_pack.offer, [this] { CloseAction(); }, m_pack.data);
}
