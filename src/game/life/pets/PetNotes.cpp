// Small dialogs that open from elsewhere to say what something is.

#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/core/Texts.h"
#include "game/ui/BaseDialog.h"

namespace {
// Any text, with a star in it where it speaks of one
class PetScoreShowDesc : public BaseDialog {
public:
    void ShowPanel(int lanid) {
        At<Label>("view/desc").SetText(Replace(Texts::Of(lanid), "|param1|", CommonUtils::Sprite("skin/star_bit")));
    }
};
}
COMPONENT(PetScoreShowDesc, BaseDialog, ShowPanel);
