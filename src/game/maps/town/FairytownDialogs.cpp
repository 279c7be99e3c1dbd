/*
 * Fills the town's dialogs from its rows and saved progress: the stage for a whole street, the
 * steps to a statue, the help pages on waking the town, and the window on one street. Both street
 * dialogs read their street id in InitUI, so it has to be set before that runs; Open does this for
 * the first and the registered `pass` for the second. Apart from the island shown in the help
 * pages, what they show comes from FairytownDataCtl and the item and season rows, and nothing here
 * changes the town.
 */
#include "game/maps/town/FairytownDialogs.h"

#include <algorithm>
#include <iterator>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/GrandStage.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/core/rows/FairytownLanguage.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/SeasonRows.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/life/people/RoleAni.h"
#include "game/maps/OpenIsland.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/maps/town/FairytownPartItem.h"
#include "game/maps/town/FairytownScene.h"
#include "game/ui/HelpPages.h"

COMPONENT(FairytownbuildComplete, BaseDialog);
COMPONENT(FairytownHelp, BaseDialog);

static FairytownDataCtl& Town() { return FairytownDataCtl::Instance(); }
static std::string TextOf(int id) { return Texts::Of(id); }
static std::string IconOf(const std::string& itemId) { return ItemRows::IconOf(itemId); }

// A whole street

Object* FairytownbuildComplete::Open(int areaId) {
    auto dialog = DialogManager::Open<FairytownbuildComplete>("FairytownbuildComplete", "quest_completed");
    dialog->m_areaId = areaId;
    return &dialog->Owner();
}

void FairytownbuildComplete::InitUI() {
    auto texts = SeasonRows::GetZuruvTownLanguage(m_areaId);
    At<RoleAni>("view/role").LoadAni(ToText(FairytownDataCtl::RoleOf(m_areaId)));
    auto& role = At<Figure>("view/role");
    role.ForgetListeners();  // everyday habits
    role.Play(0, "greet", false);
    At<Label>("view/plate/image/name").SetText(TextOf(texts->areaname));
    At<Label>("view/said/text").SetText(TextOf(texts->lan2));
    // The places must have their pictures before Celebrate hides them and brings them back one by
    // one.
    ShowStreet();
    Start(Celebrate());
}

// As large as its room allows, with its feet at its place, whatever empty borders the picture has.
static void Stand(Image& image, const std::string& name) {
    image.SetPicture(name);
    const Picture* picture = Pictures::Find(name);
    if (!picture)
        return;
    // The room is read before SetSize overwrites it, so a second call on the same image would
    // start from the size that the first one left.
    const Vec2 room = image.Owner().Size(), drawn = picture->drawn;
    const float scale = std::min(room.x / drawn.x, room.y / drawn.y);
    const Vec2 middle{picture->trimLeft + drawn.x / 2, picture->trimTop + drawn.y};
    // A picture of 200 by 200 with 100 by 150 drawn at 40, 30, in a room of 50 by 60, gets the
    // scale 0.4 and the size 80 by 80. The drawn part's bottom middle is at 90, 180, so the image
    // moves by 4, 32 to bring that point to the origin.
    image.Owner().SetSize(picture->size * scale);
    image.Owner().SetLocalPosition({(picture->size.x / 2 - middle.x) * scale, (middle.y - picture->size.y / 2) * scale});
}

// What stands in the town stands on the stage: the landmark on top, the houses below, and before them what came with the last one.
void FairytownbuildComplete::ShowStreet() {
    // Built just to read its pictures and figures. It has to live to the end of the method,
    // because `area` and `homes` point into it.
    const auto street = Layouts::Build("templates/street" + ToText(m_areaId));
    const FairytownPartItem& area = *street->Get<FairytownPartItem>();
    for (const std::string tier : {"view/tier1", "view/tier2", "view/tier3"}) {
        At<Image>(tier + "/floor").SetPicture("street/" + area.ground);
        At<Image>(tier + "/band").SetTint(Color::Hex(area.tone));
    }
    std::vector<const Object*> homes;
    for (const Object* thing : street->Children())
        if (thing->Find("open/house"))
            homes.push_back(thing);
    auto landmark = PartOf<Sprite>(street->Find("landmark/look"));
    // Without a landmark the last house takes its place, and leaves the list so that it isn't
    // shown twice. Such a street needs at least one house.
    if (!landmark) {
        landmark = homes.back()->Find("open/house")->Get<Sprite>();
        homes.pop_back();
    }
    Stand(At<Image>("view/landmark/house"), landmark->PictureName());
    for (size_t i = 0; i < homes.size(); ++i) {
        // Places count from 1, so homes[0] stands at view/home1. The layout needs a place for each
        // house in the list.
        const std::string place = "view/home" + ToText(int(i) + 1);
        Stand(At<Image>(place + "/house"), homes[i]->At<Sprite>("open/house").PictureName());
        auto tenant = PartOf<Figure>(homes[i]->Find("open/who"));
        // A house without a figure hides its place, or the layout's own one would stand there.
        At<Object>(place + "/who").SetActive(tenant);
        if (tenant)
            At<Figure>(place + "/who").SetData(tenant->DataName());
    }
    int small = 0;
    for (const Object* thing : street->Find("done")->Children())
        if (auto look = PartOf<Sprite>(thing->Find("look")))
            Stand(At<Image>("view/small" + ToText(++small) + "/look"), look->PictureName());
    // The crowd raises what nobody took for houses.
    const auto houses = SeasonRows::GetZuruvTownConfig(m_areaId);
    size_t raised = 0;
    for (const Object* one : At<Object>("view/crowd").Children())
        if (auto thing = PartOf<Image>(one->Find("wave")))
            thing->SetPicture(IconOf(ToText(houses[raised++ % houses.size()]->needid)));
}

Task FairytownbuildComplete::Celebrate() {
    constexpr float kPause = 0.16f, kHop = 0.34f;
    int whole = 0;
    for (int areaId = 1; areaId <= FairytownDataCtl::kAreas; ++areaId) {
        auto area = Town().fairytownData->GetZuruvTownArenInfo(areaId);
        // Adds 1 for each street that is whole, this one included if its record says so.
        whole += area && area->AllPartComplete();
    }
    const char* const kFromBelow[] = {"home3", "home4", "home1", "home2", "landmark"};
    for (const char* home : kFromBelow)
        At<Object>("view/" + std::string(home)).SetActive(false);
    for (const char* side : {"left", "right"}) {
        Object& bunting = At<Object>("view/" + std::string(side) + "/bunting");
        ScaleTo(&bunting, {0.9f, 1.7f, 1}, 1.2f).From().SetEase(Ease::OutBack);
    }
    // The time given is 5 * 0.16 + 0.34 = 1.14 seconds, as long as the five homes take to appear
    // with the last hop included.
    LightGrandStage(*m_baseView, whole, float(std::size(kFromBelow)) * kPause + kHop, FairytownDataCtl::kAreas);
    for (const char* name : kFromBelow) {
        Object& home = At<Object>("view/" + std::string(name));
        home.SetActive(true);
        ScaleTo(&home, 0, kHop).From().SetEase(Ease::OutBack);
        Sounds::Play("drift_click");
        co_await Seconds(kPause);
    }
    co_await Seconds(kHop);
    At<Figure>("view/role").Play(0, "cheer", true);
    Object& joke = At<Object>("view/joke" + ToText(m_areaId));
    joke.SetActive(true);
    // Transparent before the fade begins, so that it doesn't flash up at full strength.
    joke.SetAlpha(0);
    FadeTo(&joke, 1, 0.4f);
    auto acts = joke.Find("acts");
    ScaleTo(acts, 0, 0.4f).From().SetEase(Ease::OutBack);
    co_await Seconds(0.6f);
    Sounds::Play("door_knock");
    Sequence knocks = Sequence::On(acts);
    // Each knock turns for 0.08 seconds and back for 0.12, so the three take 0.6 seconds together.
    for (int i = 0; i < 3; ++i)
        knocks.Append(RotateTo(acts, 10, 0.08f)).Append(RotateTo(acts, 0, 0.12f));
}

// Dialogs that explain

Object* FairytownHelp::Open(const std::string& itemId) {
    // Used below without a check, so the id must be that of an existing item. The caller asks
    // StatueOf, which gives one for streets 1 and 2.
    Rec<ItemInfo> statue = ItemRows::GetItemInfoById(itemId);
    auto dialog = DialogManager::Open<FairytownHelp>("FairytownHelp", "popup_open");
    // Four of the last thing of its family make it.
    std::string last;
    // There is no break: the last match in the dictionary's order wins. An empty composeId marks
    // the end of a chain.
    for (const auto& [id, item] : ItemRows::itemDic())
        if (item->itemType == statue->itemType && item->composeId == "" && item->kindType == 0)
            last = id;
    dialog->At<Image>("view/step1/icon").SetPicture(IconOf(last));
    dialog->At<Image>("view/step2/icon").SetPicture(IconOf(itemId));
    dialog->At<Image>("view/step3/icon").SetPicture(IconOf(itemId == "490" ? "502" : "501"));
    dialog->At<Label>("view/name").SetText(TextOf(ToInt(statue->itemName)));
    return &dialog->Owner();
}

namespace {
// How the town wakes up, with the things that lead to the house that is looked for now.
class FairytownDesc : public HelpPages {
public:
    void InitUI() override {
        HelpPages::InitUI();
        // Stands before the return below, so that the island's page is right even when no house is
        // looked for.
        ShowIsland();
        auto house = Town().GetCurConfig();
        if (!house)
            return;
        for (const char* card : {"before", "after"})
            At<Image>(std::string("view/pages/list/content/page1/") + card + "/house").SetPicture("fairytown/" + ToText(house->needid));
        auto steps = Split(house->drops, ';');
        // The house itself ends the chain: three drops and the house fill icon1 to icon4. A step
        // for which the layout has no icon is passed over.
        steps.push_back(ToText(house->needid));
        for (size_t i = 0; i < steps.size(); ++i)
            if (auto icon = Owner().Find("view/pages/list/content/page1/chain/icon" + ToText(int(i) + 1)))
                icon->Get<Image>()->SetPicture(IconOf(steps[i]));
    }
    void ClickIsland() {
        CloseAction([] { DialogManager::Call("OpenJumpPanel"); });
    }

private:
    // Where one can play while the land works
    void ShowIsland() {
        OpenIsland open;
        OpenIsland::tell(open);
        Object& island = At<Object>("view/pages/list/content/page2/island");
        // A name of 0 means that no island is open; the cards then move to the origin, as they
        // have the page to themselves.
        island.SetActive(open.name != 0);
        if (!open.name)
            return At<Object>("view/pages/list/content/page2/cards").SetLocalPosition({});
        island.At<Image>("icon").SetPicture(open.picture);
        island.At<Label>("name").SetText(TextOf(open.name));
    }
};

// A street: what it is about, how far it has come, and the costume that its friend will get.
class FairytownPop : public BaseDialog {
public:
    void InitUI() override {
        constexpr int kWearIt = 1299, kTryIt = 368;
        auto texts = SeasonRows::GetZuruvTownLanguage(areaid);
        float done = Town().GetActivityProgerss(areaid);
        auto area = Town().fairytownData->GetZuruvTownArenInfo(areaid);
        // This asks for the statue too, while `done` counts houses alone. In streets 1 and 2 the
        // bar can therefore read 100% while the go button still shows.
        const bool isWhole = area && area->AllPartComplete();
        At<Label>("view/street/name").SetText(TextOf(texts->areaname));
        At<Label>("view/street/desc").SetText(TextOf(isWhole ? texts->lan2 : texts->lan1));  // the friend's wish, or their thanks
        // Cut off, not rounded: 2 of 3 houses read 66%.
        At<Label>("view/street/bar/text").SetText(ToText(int(done * 100)) + "%");
        At<Slider>("view/street/bar").SetValue(done);
        At<Object>("view/street/go").SetActive(!isWhole);
        int dress = FairytownDataCtl::DressOf(areaid);
        auto next = Town().fairytownData->GetZuruvTownArenInfo(areaid + 1);
        // Streets 1 and 2 have no costume and announce the next street instead, until that one is
        // open. With street 2 open, street 1 shows neither.
        const bool opensNext = !dress && !(next && next->mapisopen);
        At<Object>("view/dress").SetActive(dress != 0);
        At<Object>("view/next").SetActive(opensNext);
        if (!dress && !opensNext)  // it has the room to itself
            At<Object>("view/street").SetLocalPosition({});
        if (dress) {
            At<Figure>("view/dress/figure").SetData(Wardrobe::FigureOf(dress));
            At<Label>("view/dress/name").SetText(TextOf(Wardrobe::NameOf(dress)));
            At<Label>("view/dress/fdj/text").SetText(TextOf(GameData::Instance().playInfo->HasDressId(dress) ? kWearIt : kTryIt));
        }
    }
    void ClickWenHao() { DialogManager::Open("FairytwonDesc", "popup_open"); }
    void ClickFdjEvent() { DialogManager::Call("OpenYiGuiDlog", FairytownDataCtl::DressOf(areaid)); }
    // To the town; who is there already is led to what comes next in this street.
    void ClickGoBtnEvent() {
        // Takes a copy of the id instead of the dialog, which may be gone by the time this runs.
        CloseAction([areaid = areaid] {
            // Without a town scene to lead through, the scene is changed instead, and the street
            // id isn't passed on.
            if (auto* town = FairytownScene::Instance())
                town->Street(areaid)->GoOn();
            else
                ChangToScene(FairytownDataCtl::scene);
        });
    }

    int areaid = 1;
};
}
COMPONENT(FairytownDesc, HelpPages, ClickIsland);
COMPONENT(FairytownPop, BaseDialog, ClickWenHao, ClickFdjEvent, ClickGoBtnEvent);

// Opened by name from elsewhere, with the street id as its value; `pass` writes it into areaid,
// which would otherwise stay 1.
static const bool s_pop = DialogManager::Add("OpenFairytownPop", {
    .layout = "FairytownPop", .again = DialogManager::Again::Nothing, .sound = "popup_open",
    .pass = [](Object& dialog, const Value& areaId) { dialog.Get<FairytownPop>()->areaid = areaId.To<int>(); }});
