#include "game/maps/town/FairytownDialogs.h"

#include <cmath>

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommonUtils.h"
#include "game/core/CommondInfo.h"
#include "game/core/rows/FairytownLanguage.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/SeasonRows.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/life/people/RoleAni.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/ui/HelpPages.h"

COMPONENT(FairytownbuildComplete, BaseDialog);
COMPONENT(FairytownHelp, BaseDialog);

static FairytownDataCtl& Town() { return FairytownDataCtl::Instance(); }
static std::string TextOf(int id) { return CommonUtils::SetLanguageText(id); }
static std::string IconOf(const std::string& itemId) { return ItemRows::IconOf(itemId); }

Object* FairytownbuildComplete::Open(int areaId) {
    auto texts = SeasonRows::GetZuruvTownLanguage(areaId);
    auto* dialog = DialogManager::Open<FairytownbuildComplete>("FairytownbuildComplete", "quest_completed");
    dialog->At<RoleAni>("view/role").LoadAni(ToText(FairytownDataCtl::RoleOf(areaId)));
    dialog->TextAt("view/name")->SetText(TextOf(texts->areaname));
    dialog->TextAt("view/desc")->SetText(TextOf(texts->lan2));
    return &dialog->Owner();
}

void FairytownHelp::Open(const std::string& itemId) {
    Rec<ItemInfo> statue = ItemRows::GetItemInfoById(itemId);
    auto* dialog = DialogManager::Open<FairytownHelp>("FairytownHelp", "popup_open");
    if (!dialog)
        return;
    // Four of the last thing of its family make it.
    std::string last;
    for (const auto& [id, item] : ItemRows::itemDic())
        if (item->itemType == statue->itemType && item->composeId == "" && item->kindType == 0)
            last = id;
    dialog->At<Image>("view/step1/icon").SetPicture(IconOf(last));
    dialog->At<Image>("view/step2/icon").SetPicture(IconOf(itemId));
    dialog->At<Image>("view/step3/icon").SetPicture(IconOf(itemId == "490" ? "502" : "501"));
    dialog->TextAt("view/name")->SetText(TextOf(ToInt(statue->itemName)));
}

namespace {
// How the town wakes up, with the things that lead to the house that is looked for now.
class FairytownDesc : public HelpPages {
public:
    void InitUI() override {
        HelpPages::InitUI();
        auto house = Town().GetCurConfig();
        if (!house)
            return;
        auto steps = Split(house->drops, ';');
        steps.push_back(ToText(house->needid));
        for (size_t i = 0; i < steps.size(); ++i)
            if (Object* icon = Owner().Find("view/pages/list/content/page1/chain/icon" + ToText(int(i) + 1)))
                icon->Get<Image>()->SetPicture(IconOf(steps[i]));
    }
};

// A street: what it is about, how far it has come, and the costume that its friend will get.
class FairytownPop : public BaseDialog {
public:
    void InitUI() override {
        auto texts = SeasonRows::GetZuruvTownLanguage(areaid);
        float done = Town().GetActivityProgerss(areaid);
        TextAt("view/name")->SetText(TextOf(texts->areaname));
        TextAt("view/desc")->SetText(TextOf(texts->lan1));
        TextAt("view/bar/text")->SetText(ToText(int(done * 100)) + "%");
        At<Slider>("view/bar").SetValue(done);
        int dress = FairytownDataCtl::DressOf(areaid);
        At<Object>("view/dress").SetActive(dress != 0);
        At<Object>("view/next").SetActive(dress == 0);
        if (dress) {
            At<Figure>("view/dress/figure").SetData(Wardrobe::FigureOf(dress));
            TextAt("view/dress/name")->SetText(TextOf(Wardrobe::NameOf(dress)));
        }
    }
    void ClickWenHao() { DialogManager::Open("FairytwonDesc", "popup_open"); }
    void ClickFdjEvent() { DialogManager::Call("OpenYiGuiDlog", FairytownDataCtl::DressOf(areaid)); }
    void ClickGoBtnEvent() {
        CloseAction([] {
            if (CommondInfo::NameScene != FairytownDataCtl::scene)
                ChangToScene(FairytownDataCtl::scene);
        });
    }

    int areaid = 1;
};
}
COMPONENT(FairytownDesc, HelpPages);
COMPONENT(FairytownPop, BaseDialog, ClickWenHao, ClickFdjEvent, ClickGoBtnEvent);

static const bool s_pop = DialogManager::Add("OpenFairytownPop", {
    .layout = "FairytownPop", .again = DialogManager::Again::Nothing, .sound = "popup_open",
    .pass = [](Object& dialog, const Value& areaId) { dialog.Get<FairytownPop>()->areaid = areaId.To<int>(); }});
