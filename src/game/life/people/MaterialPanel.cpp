#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/ScrollView.h"
#include "game/core/GameData.h"
#include "game/core/rows/ItemRows.h"

namespace {
// A list of the materials that the player holds, and how many of each. A layout puts it where it is of use; it counts anew whenever
// it comes into sight.
class MaterialPanel : public Component {
public:
    void OnShow() override;
};
}
COMPONENT(MaterialPanel, Component);

void MaterialPanel::OnShow() {
    const auto& bag = GameData::Instance().bagDic;
    if (auto none = Owner().Parent()->Find("none"))
        none->SetActive(bag.Empty());
    FillRow(*Owner().Get<ScrollView>()->Content(), bag, [](Object& material, const auto& held) {
        const auto& [id, count] = held;
        material.At<Image>("icon").SetPicture(ItemRows::IconOf(id));
        material.At<Label>("dengji").SetText(ToText(count));
    });
}
