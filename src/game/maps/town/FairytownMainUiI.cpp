// The display over the town, and the town's card on the travel panel.

#include <cmath>

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/FillRow.h"
#include "engine/world/Grid.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/FairytownLanguage.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/SeasonRows.h"
#include "game/maps/EnterSceneItem.h"
#include "game/maps/ZooJumpPanel.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/maps/town/FairytownPartItem.h"
#include "game/maps/town/FairytownScene.h"
#include "game/player/display/BaseMainUI.h"
#include "game/ui/BaseDialog.h"

// Drives the display over the town and the two entries that lead into it from elsewhere. The
// display looks four times a second for the open street nearest the middle of the view and for the
// number of houses built, and redraws its row of houses when either has changed. FairytownDataCtl
// answers what is open, built or buildable each time, so the display keeps only the street and the
// count it saw last. The entry card and the travel panel ask the same controller whether the town
// is open and whether something can be built there.
static FairytownDataCtl& Town() { return FairytownDataCtl::Instance(); }

namespace {
// It names the street in sight and shows its houses: those that are home, the next one, and those that nobody knows yet.
class FairytownMainUiI : public BaseMainUI {
public:
    void OnShow() override {
        UpdateCounters();
        Start(Watch());
        BaseMainUI::OnShow();
    }
    void ClickMainBtn() { BaseDialog::ChangToScene("MainScene"); }
    void ClickEnterBtn() { DialogManager::Call("OpenJumpPanel"); }
    void OnClickedSetBtn() { DialogManager::Open("SettingDlg"); }
    void ClickStreet() { DialogManager::Call("OpenFairytownPop", m_areaId); }
    // ShowHouse puts the partId in each cell's button. The statue's id works here too, because
    // PlaceOf looks it up through FairytownPartItem::Thing.
    void ClickHouse(int partId) {
        if (auto street = FairytownScene::Instance()->Street(m_areaId))
            EventManager::dispatchEvent(EventType::MOVECAMERA, street->PlaceOf(partId));
    }

protected:
    void UpdateCounters() override {
        level->SetText(ToText(GameData::Instance().playInfo->playerLevel));
        ShowStreet();
    }

private:
    Task Watch() {
        // The wait is the loop's step, so the first look comes before any waiting.
        for (;; co_await Seconds(0.25f)) {
            // The new values are stored before ShowStreet runs, since it reads m_areaId. m_built
            // starts at -1, which no count equals, so the first pass draws the row.
            int before = std::exchange(m_areaId, InSight());
            int built = std::exchange(m_built, Town().GetBuildCount());
            if (before != m_areaId || built != m_built)
                ShowStreet();
        }
    }

    // The open street in which the middle of the screen lies, or the nearest one. Streets are diamonds, as cells are.
    static int InSight() {
        auto* town = FairytownScene::Instance();
        Vec3 middle = View::Main()->Owner().Position();
        int nearest = 1;
        float least = 1e6f;
        // Without a town the loop doesn't run, and street 1 is the answer.
        for (int areaId = 1; town && areaId <= FairytownDataCtl::kAreas; ++areaId) {
            auto street = town->Street(areaId);
            const Vec3 way = street->Owner().Position() - middle;
            // Being off by a whole Grid::width sideways scores 1, as does a whole Grid::height up
            // or down, or half of both. Points of equal score therefore form a diamond with the
            // proportions of a cell.
            const float away = std::abs(way.x) / Grid::width + std::abs(way.y) / Grid::height;
            // Streets that InitArea has left inactive don't count. On a tie the lower areaId
            // stays.
            if (street->Owner().Active() && away < least) {
                least = away;
                nearest = areaId;
            }
        }
        return nearest;
    }

    void ShowStreet() {
        // A street may have no record yet; it then counts as having nothing built.
        auto area = Town().fairytownData->GetZuruvTownArenInfo(m_areaId);
        At<Label>("street/name").SetText(Texts::Of(SeasonRows::GetZuruvTownLanguage(m_areaId)->areaname));
        struct House { std::string itemId; int partId; bool built; };
        std::vector<House> houses;
        for (const auto& house : SeasonRows::GetZuruvTownConfig(m_areaId))
            houses.push_back({ToText(house->needid), house->partid, area && area->PartIsOpen(house->partid)});
        // The statue comes last, and only in streets that have one.
        if (std::string statue = FairytownAreaInfo::StatueOf(m_areaId); !statue.empty())
            houses.push_back({statue, FairytownAreaInfo::kStatue, area && area->statuebuild});
        // The statue's flag adds one to the number of parts. Three parts and a finished statue
        // make 4, so with five configured houses the label reads 4/6.
        const int built = area ? int(area->activityparts.size()) + area->statuebuild : 0;
        At<Label>("street/built").SetText(ToText(built) + "/" + ToText(int(houses.size())));
        auto row = Owner().Find("houses/row");
        FillRow(*row, houses, [this](Object& cell, const House& house) {
            ShowHouse(cell, house.itemId, house.partId, house.built);
        });
        constexpr float kBesideDress = -46;
        int dress = FairytownDataCtl::DressOf(m_areaId);
        // The row moves 46 to the left when a dress is shown beside it; a dress id of 0 means that
        // the street has none.
        row->SetLocalPosition({dress ? kBesideDress : 0, 0});
        Owner().Find("houses/dress")->SetActive(dress != 0);
        Owner().Find("houses/dress/tick")->SetActive(GameData::Instance().playInfo->HasDressId(dress));
    }

    void ShowHouse(Object& cell, const std::string& itemId, int partId, bool built) const {
        cell.Get<Button>()->argument = ToText(partId);
        Image& icon = cell.At<Image>("icon");
        icon.SetPicture(ItemRows::IconOf(itemId));
        bool ready = Town().CanBuild(m_areaId, partId);
        // Items are compared as text, because a statue's id is a string while the houses' ids are
        // converted to one. The statue is recognisable from the start.
        bool known = built || ready || itemId == ToText(Town().GetCurActivityItem()) || partId == FairytownAreaInfo::kStatue;
        // An unknown house is a flat brown shape at a quarter of its opacity.
        icon.SetFlat(Color(0x6B, 0x3F, 0x1D), known ? 0.f : 1.f);
        icon.SetTint(Color(255, 255, 255).WithAlpha(known ? 1 : 0.25f));
        cell.Find("tick")->SetActive(built);
        cell.Find("ready")->SetActive(ready);
    }

    int m_areaId = 1, m_built = -1;
    Ref<Label> level = Child("mainbtn/levelTf");
};

// Whoever can build something there is called.
class FairytownEnter : public EnterSceneItem {
public:
    void ShowByScene() override {
        EnterSceneItem::ShowByScene();
        // The red point shows only from elsewhere; inside the town the marks on the houses do this
        // work.
        bool calls = !IsHere() && Town().HasCanActivityPart();
        Owner().Find("redPoint")->SetActive(calls);
        if (calls)
            Owner().SetSiblingIndex(1);
        At<Label>("view/built").SetText(ToText(Town().GetBuildCount()) + "/" + ToText(FairytownDataCtl::CountHouses()));
    }

protected:
    bool IsOpen() const override { return Town().FairytownIsOpen(); }
};
}
COMPONENT(FairytownMainUiI, BaseMainUI, ClickMainBtn, ClickEnterBtn, OnClickedSetBtn, ClickStreet, ClickHouse);
COMPONENT(FairytownEnter, EnterSceneItem);

// This registers at start-up, so both conditions are functions to be asked later, not values taken
// now. The second is false while the player is in the town itself.
static const bool s_card = ZooJumpPanel::Add({"fairytownEnter", 30, ZooJumpPanel::Fairytown,
    [] { return Town().FairytownIsOpen(); },
    [] { return CommondInfo::NameScene != FairytownDataCtl::scene && Town().HasCanActivityPart(); }});
