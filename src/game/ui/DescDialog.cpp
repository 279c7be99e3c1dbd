/*
 * Fills a dialog with an explanation and runs callBack, while still open, before its button closes
 * it. UpdateDesc has to come before Add, as it replaces the whole text while Add appends a line to
 * it.
 */
#include "game/ui/DescDialog.h"

#include "engine/core/Strings.h"
#include "game/core/Texts.h"

COMPONENT(DescDialog, BaseDialog, ClickOkBtn);

void DescDialog::UpdateDesc(const std::string& desc, bool isleft, int title, const std::string& itemId) {
    Label& text = At<Label>("view/desc");
    text.SetText(Texts::WithSprites(ToInt(desc), itemId));
    if (isleft)
        text.SetAlign(Label::Across::Left, Label::Along::Middle);
    At<Label>("view/caitiao/title").SetText(Texts::Of(title));
    At<Label>("view/okBtn/row/text").SetText(Texts::Of(title == Texts::goodToKnow ? Texts::go : Texts::gotIt));
}

void DescDialog::Add(const std::string& text) {
    Label& desc = At<Label>("view/desc");
    desc.SetText(desc.GetText() + "\n" + text);
}

void DescDialog::ClickOkBtn() {
    if (Closing())
        return;
    if (callBack)
        callBack();
    CloseAction();
}
