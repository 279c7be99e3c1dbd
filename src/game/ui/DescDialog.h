#pragma once

#include "game/ui/BaseDialog.h"

// Explains something in a few lines, with pictures of items in them.
class DescDialog : public BaseDialog {
public:
    // The description is a language text's number. Long ones read better from the left;
    // its "|param1|" is the picture of the item given.
    void UpdateDesc(const std::string& desc, bool isleft, int title, const std::string& itemId = "");
    // Below the description, such as how many the player has
    void Add(const std::string& text);
    void ClickOkBtn();

    std::function<void()> callBack;
};
