// Small dialogs that open from elsewhere to say what something is.

#include <numeric>

#include "engine/core/Strings.h"
#include "game/core/Texts.h"
#include "game/life/pets/CardPack.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/ChanceRow.h"

namespace {
// Any text. One about a pack of cards also tells what is in it, and how likely.
class PetScoreShowDesc : public BaseDialog {
public:
    void ShowPanel(int lanid);

private:
    void ShowPack(int text, const CardPack& pack);
};
}
COMPONENT(PetScoreShowDesc, BaseDialog, ShowPanel);

void PetScoreShowDesc::ShowPanel(int lanid) {
    constexpr int kFirstPack = 8221;
    // Texts and packs run in step: 8221 gives FirstPack, 8223 gives FirstPack + 2. A text outside
    // that run is shown as it is, without chances.
    const int pack = lanid - kFirstPack + PetSystemCtl::FirstPack;
    const bool isPack = pack >= PetSystemCtl::FirstPack && pack <= PetSystemCtl::LastPack;
    At<Object>("view/words/others").SetActive(isPack);
    if (isPack)
        ShowPack(lanid, CardPack::Of(pack));
    else
        At<Label>("view/words/desc").SetText(Texts::Of(lanid));
}

void PetScoreShowDesc::ShowPack(int text, const CardPack& pack) {
    const std::string sure = ToText(pack.Grade()) + Texts::Sprite("landstar");
    At<Label>("view/words/desc").SetText(Replace(Replace(Texts::Of(text), "|param1|", sure), "|param2|", ToText(1 + pack.ByChance())));
    const std::vector<int> weights = pack.Weights();
    // The weights need not add up to 100: each is divided by their sum, so 1 and 3 become 0.25 and
    // 0.75.
    const int all = std::accumulate(weights.begin(), weights.end(), 0);
    std::vector<ChanceRow::Chance> row;
    // The size is read before the new entry is in, so the label is the place counted from 1: the
    // first weight is for one star, the second for two.
    for (int weight : weights)
        row.push_back({"itemIcon/landstar", float(weight) / float(all), ToText(int(row.size()) + 1)});
    At<ChanceRow>("view/words/others/chances").Show(row);
}
