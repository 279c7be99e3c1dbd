#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/ScrollView.h"
#include "game/core/GameData.h"
#include "game/core/rows/ItemRows.h"

namespace {
// A list of the materials that the player holds, and how many of each. A layout puts it where it is of use; it counts anew whenever
// it comes into sight.
class MaterialPanel : public Component {
public:
    void OnShow() override;

private:
    std::vector<Ref<Object>> m_itemObjList;
};
}
COMPONENT(MaterialPanel, Component);

void MaterialPanel::OnShow() {
    Object* model = Owner().Get<ScrollView>()->Content()->ChildAt(0);
    model->SetActive(false);
    for (Object* before : m_itemObjList)
        if (before)
            before->Destroy();
    m_itemObjList.clear();
    if (auto none = Owner().Parent()->Find("none"))
        none->SetActive(GameData::Instance().bagDic.Empty());
    for (const auto& [id, count] : GameData::Instance().bagDic) {
        Object* material = model->Copy(model->Parent());
        material->At<Image>("icon").SetPicture(ItemRows::IconOf(id));
        material->At<Label>("dengji").SetText(ToText(count));
        material->SetActive(true);
        m_itemObjList.push_back(material);
    }
}
