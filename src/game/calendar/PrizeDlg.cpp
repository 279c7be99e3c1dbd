/*
 * Pays a prize before its dialog opens, or shows one already paid; the flight on closing is only
 * for show.
 */
#include "game/calendar/PrizeDlg.h"

#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "game/calendar/GrandStage.h"
#include "game/ui/Rewards.h"

COMPONENT(PrizeDlg, BaseDialog, ClickClose);

Object* PrizeDlg::Win(const std::string& layout, int level, const std::vector<ItemReawrdInfo>& prize, std::function<void()> then) {
    Rewards::Grant(prize);
    return Show(layout, level, prize, std::move(then));
}

Object* PrizeDlg::Show(const std::string& layout, int level, const std::vector<ItemReawrdInfo>& prize, std::function<void()> then) {
    auto dialog = DialogManager::Open<PrizeDlg>(layout, "popup_open");
    // InitUI reads the level and the prize, so both must be set before it runs.
    dialog->m_level = level;
    dialog->m_prize = prize;
    dialog->m_then = std::move(then);
    return &dialog->Owner();
}

void PrizeDlg::InitUI() {
    Label& title = At<Label>("view/caitiao/title");
    title.SetText(Replace(title.GetText(), "|param1|", ToText(m_level)));
    ShowGrandPrize(*m_baseView, m_prize);
}

void PrizeDlg::OnDestroy() { Rewards::Fly(m_prize, View::ShownNow().Centre()); }

void PrizeDlg::ClickClose() {
    // m_then is moved out here, so the Closing test keeps a second click from closing again with
    // an emptied one.
    if (!Closing())
        CloseAction(std::move(m_then));
}
