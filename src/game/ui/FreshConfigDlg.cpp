/*
 * Fills in the price and texts, and on confirmation closes the dialog before running the callback
 * it was given.
 */
#include "game/ui/FreshConfigDlg.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/Texts.h"

COMPONENT(FreshConfigDlg, BaseDialog, ClickFreshBtn);

constexpr int kCoins = 1;

void FreshConfigDlg::InitConfigUI(int money, int moneytype, int titleid, int descid, std::function<void()> callback) {
    m_callback = std::move(callback);
    At<Label>("view/caitiao/title").SetText(Texts::Of(titleid));
    At<Label>("view/desc").SetText(Texts::Of(descid));
    At<Label>("view/price/num").SetText(ToText(money));
    // Other kinds of money keep the picture that the layout has.
    if (moneytype == kCoins)
        At<Image>("view/price/icon").SetPicture("itemIcon/2015");
}

bool FreshConfigDlg::ComesSoon(int64_t when) {
    constexpr int kSoon = 600;
    // A time already past counts as soon, too; 600 ahead still does, 601 doesn't.
    return when - Clock::Now() <= kSoon;
}

void FreshConfigDlg::ClickFreshBtn() {
    if (!Lasts())
        return;
    CloseAction();
    if (m_callback)
        m_callback();
}
