#include "engine/core/Strings.h"
#include "game/events/petcards/PetCardItem.h"
#include "game/ui/HelpPages.h"

namespace {
// Three pages about the album. The sample is its last card, the pet itself.
class PetDescDlg : public HelpPages {
public:
    void InitUI() override {
        HelpPages::InitUI();
        Rec<PetActivityConfig> album = PetAlbum::Instance().GetActivityConfig();
        if (!album)
            return;
        for (Image* pet : Owner().AllDown<Image>(true))
            if (pet->Owner().Name() == "petimg")
                pet->SetPicture("UIIcon/pet_" + ToText(album->petid));
        Owner().GetDown<PetCardItem>(true)->Show({9, 5, 3});
    }
};
}
COMPONENT(PetDescDlg, HelpPages);
