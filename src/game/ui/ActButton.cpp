/*
 * Paints a button's plate, text, icon and count in one call.
 */
#include "game/ui/ActButton.h"

#include "engine/core/Strings.h"
#include "engine/data/Dict.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/Texts.h"

COMPONENT(ActButton, Component);

void ActButton::Show(int text, const std::string& icon, int count) {
    constexpr int kMost = 99;
    // The text Texts::find keeps the button blue whatever the count.
    Owner().Get<Image>()->SetPicture(count > 0 && text != Texts::find ? "skin/act_green" : "skin/act_blue");
    At<Label>("text").SetText(Texts::Of(text));
    At<Image>("icon").SetPicture(icon);
    Owner().Find("count")->SetActive(count > 0);
    // 99 shows as x99 and 100 as x99+. At 0 the text is still written, but its parent is hidden.
    At<Label>("count/num").SetText("x" + (count > kMost ? ToText(kMost) + "+" : ToText(count)));
}
