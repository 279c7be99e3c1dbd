/*
 * Asks whether the wildcard may go into a merge that makes `itemId` and passes the answer to one
 * of two callbacks. A no is also kept by item id in a static set, which IsRefused reads without a
 * dialog, until playerChanged empties it.
 */
#include "game/board/UseBaoshi.h"

#include <set>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"

COMPONENT(UseBaoshi, BaseDialog, ClickYesBtn, ClickNoBtn);

static std::set<std::string> s_refused;
static const bool s_forgets = Hooks::playerChanged.Add([] { s_refused.clear(); });

bool UseBaoshi::IsRefused(const std::string& itemId) { return s_refused.contains(itemId); }

void UseBaoshi::InitUI() {
    constexpr int kQuestion = 264;
    At<Label>("view/desc").SetText(Replace(Texts::Of(kQuestion), "|item|", Texts::Sprite(itemId)));
    Image& made = At<Image>("view/made");
    made.SetPicture(ItemRows::IconOf(itemId));
    made.Fit();
}

void UseBaoshi::ClickYesBtn() {
    if (Closing())
        return;
    CloseAction();
    Hooks::newbieTask(25, 1);
    closeCallBack();
}

void UseBaoshi::ClickNoBtn() {
    if (Closing())
        return;
    CloseAction();
    // Noted before the callback runs, so that code called from there already finds the item
    // refused.
    s_refused.insert(itemId);
    closeCallBack1();
}
