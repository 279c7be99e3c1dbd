#include "engine/core/Strings.h"
#include "game/core/GameData.h"
#include "game/ui/BaseDialog.h"

// The player can hold more stamina from now on. Whoever raises the limit opens it before, with the difference.
static const bool s_opener = DialogManager::Add("OpenAddStrengthLimit", {
    .layout = "AddStrengthUpperLimit", .sound = "popup_open", .pass = [](Object& dialog, const Value& more) {
        int limit = GameData::Instance().playInfo->GetLimitMaxTiLi();
        dialog.At<Label>("view/row/pretf").SetText(ToText(limit));
        dialog.At<Label>("view/row/afttf").SetText(ToText(limit + more.To<int>()));
    }});
