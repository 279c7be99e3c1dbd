/*
 * Shows the oak and lets the player choose a pet, feed it, light a lantern for it or have it walk
 * about. ShowHollows builds the list of pets and ends in Choose, which sets m_pet; ShowChosen then
 * draws the figure and the panel from it. Clicks change the data through PetSystemCtl and redraw
 * what depends on it, while changes from elsewhere arrive as events heard since OnCreate. The
 * button that leads here, the sequel of the first story and the guide through the first visits are
 * registered here too.
 */
#include "game/life/pets/PetDlg.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/life/pets/PetConfig.h"
#include "game/life/pets/PetLook.h"
#include "game/life/pets/PetNews.h"
#include "game/life/pets/PetSceneSpine.h"
#include "game/story/Stories.h"
#include "game/ui/Countdown.h"
#include "game/ui/Guide.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"
#include "game/ui/UITipsManager.h"

namespace {
// Leads to the pets; a dot says that one of them can have a star.
class PetBtn : public Component {
public:
    void UpdateView();
    void OpenPets();
};

// Asks before a lantern is bought.
class BuyPetBuffGridPanel : public BaseDialog {
public:
    void UpdateConfirm(int landid, int costnum, std::function<void()> buycallback) {
        At<Label>("view/desc").SetText(Texts::Of(landid));
        At<PayButton>("view/buyBtn").SellFor({ItemIds::kGems, costnum}, [this, buycallback] {
            buycallback();
            CloseAction();
        });
    }
};
}
COMPONENT(PetDlg, BaseDialog, InitPetId, ClickChoujiangBtn, ClickBagBtn, ClickAddStarBtn, ClickActivityBtn, ClickUpLevelBtn,
          ClickShowBtn, ClickGetBtnEvent, ClickExpEvent);
COMPONENT(PetBtn, Component, UpdateView, OpenPets);
COMPONENT(BuyPetBuffGridPanel, BaseDialog);

constexpr int kFunction = 17, kFairOpens = 10, kAlbum = 1200;

static PetSystemCtl& Pets() { return PetSystemCtl::Instance(); }

static const bool s_button = SideButtons::Add({"btns", 5, "petBtn", [] { return GameData::Instance().playInfo->FunIsOpen(kFunction); }});

// Both red dots go by this. Below level 10 there is none, since InitUI hides the buttons, the
// bag's among them, until then.
static bool AnyCanHaveStar() {
    return Pets().data && GameData::Instance().playInfo->playerLevel >= kFairOpens &&
           std::ranges::any_of(Pets().data->petDatas, [](const auto& pet) { return pet->CanHaveStar(); });
}

void PetBtn::UpdateView() { Owner().Find("redPoint")->SetActive(AnyCanHaveStar()); }

// Whoever is quicker than the story of the first one hears it now. It ends at the tree.
void PetBtn::OpenPets() {
    const DlgInfo story{Stories::popup, PetSystemCtl::kFirstStory};
    // Either the story is in the list or passguide is set. Otherwise the story is asked for, and
    // its sequel below opens the oak.
    if (Holds(GameData::Instance().playInfo->storyList, story.data) || (Pets().data && Pets().data->passguide))
        return void(DialogManager::Call("OpenPetSystemDlg", "PetDlg"));
    PopupQueue::DropFromList(story);  // it has waited behind others
    PopupQueue::AskFor(story);
}

static const bool s_sequel = Stories::AddSequel(PetSystemCtl::kFirstStory, [] {
    DialogManager::Call("OpenPetSystemDlg", "PetDlg");
    if (Object* news = DialogManager::Call("OpenPetSystemDlg", "PetGetDlg"))
        news->Send("ShowPanelPetid", int{PetSystemCtl::kFirstPet});
});

// The first visits: each step is shown until it was followed, or heard, or the player had enough of it.
enum { Meet, Strawberries, Feed, Pears, Light, Lanterns, Walk, Leave };
static constexpr const char* kFace = "PetDlg/view/face";
// The steps stand in the order of the enum above, because Done is called with its names: Feed is 2
// and means the third step, at levelBtn. Steps that end with Told wait for Done from
// ClickUpLevelBtn, ClickActivityBtn or ClickShowBtn, so a step put in between needs its name in
// the enum at the same place.
static Guide s_guide(Guide::Kept("petLesson"), [] { return DialogManager::IsOpen("PetDlg"); }, {
    {.mark = 1, .target = "PetDlg/view/meet", .text = 27101, .ends = Guide::AnyTouch, .arrow = 0, .spares = kFace},
    {.mark = 2, .target = "PetDlg/view/fruit/exp", .text = 27102, .ends = Guide::AnyTouch, .spares = kFace},
    {.mark = 3, .target = "PetDlg/view/panel/unmax/levelBtn", .text = 27103, .ends = Guide::Told, .spares = kFace},
    {.mark = 4, .target = "PetDlg/view/fruit/pears", .text = 27104, .ends = Guide::AnyTouch, .spares = kFace},
    {.mark = 5, .target = "PetDlg/view/panel/help/lightBtn", .text = 27105, .ends = Guide::Told, .arrow = GuideBase::kAbove, .spares = kFace},
    {.mark = 6, .target = "PetDlg/view/oak/lanterns/0/lamp", .text = 27106, .ends = Guide::AnyTouch, .spares = kFace},
    {.mark = 7, .target = "PetDlg/view/panel/walks/showBtn", .text = 27107, .ends = Guide::Told, .arrow = GuideBase::kAbove, .spares = kFace},
    {.mark = 8, .target = "PetDlg/view/close", .hole = GuideBase::Circle}});

void PetDlg::OnCreate() {
    BaseDialog::OnCreate();
    EventManager::Hear(true, this, {{EventType::UPDATEPETPANEL, &PetDlg::UpdatePanel},
                                    {EventType::UPDATEPETRED, &PetDlg::UpdateBagRed},
                                    {EventType::REMOVEPETBUFFEVENT, &PetDlg::LanternOut}});
    At<Figure>("view/pet").OnClipEnd(this, [this](const std::string& clip) { Animate(clip); });
}

void PetDlg::InitUI() {
    Pets().OpenPetSystem();
    Pets().UpdatePetBuffLeftTime();
    // Ahead of ShowHollows, which asks whether the guide leads to know whom to choose.
    s_guide.Begin();
    ShowHollows();
    ShowFruit();
    ShowLanterns();
    OnResize();
    bool fair = GameData::Instance().playInfo->playerLevel >= kFairOpens;
    At<Object>("view/btns").SetActive(fair);
    UpdateBagRed({});
}

// The branch is as long as there is room between trunk and panel, and what a pet says stays beside the panel.
void PetDlg::OnResize() {
    constexpr float kTrunk = 310, kPanel = 428, kWidest = 180, kLantern = 100, kOverPet = -60, kHalfBubble = 172;
    auto row = Owner().Find("view/oak/lanterns");
    if (!row)
        return;
    // At a width of 1038 each lantern gets (1038 - 310 - 428) / 3 = 100, so they hang at 360, 460
    // and 560 in full size. At 978 it is 80, and they shrink to 0.8.
    float each = std::min(kWidest, (Owner().Size().x - kTrunk - kPanel) / 3);
    for (int i = 0; i < row->ChildCount(); ++i) {
        row->ChildAt(i)->SetLocalPosition({kTrunk + each * (float(i) + 0.5f), row->ChildAt(i)->LocalPosition().y});
        row->ChildAt(i)->SetLocalScale(std::min(1.f, each / kLantern));
    }
    Object& said = At<Object>("view/said");
    // At a width of 1038 the bubble goes to 519 - 428 - 172 = -81; from 1080 on it stays at -60.
    said.SetLocalPosition({std::min(kOverPet, Owner().Size().x / 2 - kPanel - kHalfBubble), said.LocalPosition().y});
}

// Who lives here

void PetDlg::ShowHollows() {
    Object* content = At<ScrollView>("view/oak/pets").Content();
    // Child 0 is the model for the copies and stays. The loop ends only because Destroy takes
    // child 1 off the list at once.
    while (content->ChildCount() > 1)
        content->ChildAt(1)->Destroy();
    Object* model = content->ChildAt(0);
    model->SetActive(false);
    m_hollows.clear();
    std::vector<Rec<PetData>> pets;
    if (Rec<PetData> guest = Pets().GetActvityOpenPetId())
        pets.push_back(guest);
    // ShowHollow and ShowChosen read the pet's row without asking, so a pet without one is left
    // out here.
    for (const auto& pet : Pets().data->petDatas)
        if (pet->star > 0 && PetConfig::Of(pet->petid))
            pets.push_back(pet);
    for (const auto& pet : pets) {
        Object* entry = model->Copy(content);
        entry->SetActive(true);
        constexpr float kAside = 64;
        auto hollow = entry->Find("hollow");
        // The size before push_back is this one's place: 0 and 2 go to the left by 64, 1 and 3 to
        // the right.
        hollow->SetLocalPosition({m_hollows.size() % 2 ? kAside : -kAside, 0});
        hollow->Get<Button>()->clicked.Listen(this, [this, pet] {
            if (pet != m_pet)
                Choose(pet);
        });
        m_hollows.push_back({pet, entry});
    }
    int first = s_guide.Leads() ? int{PetSystemCtl::kFirstPet} : m_first;  // of whom it speaks
    // When the list is built anew the chosen pet stays chosen. The first time it is the guide's
    // pet or the one from InitPetId, and if the wanted one isn't in the list, whoever comes first.
    int chosen = m_pet ? m_pet->petid : first;
    auto wanted = std::ranges::find_if(m_hollows, [=](const Hollow& one) { return one.pet->petid == chosen; });
    if (!m_hollows.empty())
        Choose(wanted == m_hollows.end() ? m_hollows.front().pet : wanted->pet);
}

// Whoever sits in front has left an empty room, and who isn't there yet is a shadow.
void PetDlg::ShowHollow(const Hollow& hollow) {
    Rec<PetConfig> row = PetConfig::Of(hollow.pet->petid);
    auto place = hollow.entry->Find("hollow");
    bool guest = hollow.pet->limitflag, chosen = hollow.pet == m_pet;
    place->Get<Image>()->SetPicture(guest ? "pets/hollow_dark" : "pets/hollow");
    place->Find("select")->SetActive(chosen);
    Image& icon = place->At<Image>("icon");
    icon.SetPicture("UIIcon/" + row->iconurl);
    icon.SetFlat(Color::Hex("#1C100A"), guest ? 1 : 0);
    icon.Owner().SetActive(!chosen || guest);
    place->Find("limititem")->SetActive(guest);
    place->Find("level")->SetActive(!guest);
    // Levels count from 0 and are shown from 1.
    place->At<Label>("level/text").SetText(ToText(hollow.pet->level + 1));
}

void PetDlg::Choose(const Rec<PetData>& pet) {
    // Set first, since ShowHollow compares with m_pet to see who is chosen.
    m_pet = pet;
    for (const Hollow& hollow : m_hollows)
        ShowHollow(hollow);
    At<Object>("view/said").SetActive(false);
    ShowChosen();
}

// One whose lantern is out, if there is one; a guest needs none here.
void PetDlg::ChooseOwn() {
    // False sorts before true, so the least pair is an own pet without a lantern (false, false),
    // then an own one with a lantern (false, true), and a guest comes last.
    Choose(std::ranges::min_element(m_hollows, {}, [](const Hollow& one) {
        return std::pair(bool(one.pet->limitflag), bool(Pets().GetPetGridById(one.pet->petid)));
    })->pet);
}

// The chosen one

void PetDlg::ShowChosen() {
    Rec<PetConfig> row = PetConfig::Of(m_pet->petid);
    At<Label>("view/panel/name/title").SetText(row->Name());
    At<Label>("view/panel/desc").SetText(Texts::Of(row->descid));
    PetLook::ShowStars(At<Object>("view/stars"), m_pet->star);
    auto& figure = At<Figure>("view/pet");
    // The shadow promises what it will be one day.
    std::string look = m_pet->limitflag ? "UIIcon/" + row->iconurl : row->Figure(m_pet->star);
    // This also runs when only the level or the lantern has changed; the figure is loaded anew
    // just for another pet or another star.
    if (figure.DataName() != look) {
        figure.SetData(look);
        figure.OnClipEnd(this, [this](const std::string& clip) { Animate(clip); });
    }
    figure.SetFlat(Color::Hex("#2E2856"), m_pet->limitflag ? 1 : 0);
    m_stands = 0;
    Animate("");
    ShowLevels(*row);
    ShowHelp();
}

void PetDlg::ShowLevels(const PetConfig& row) {
    bool highest = m_pet->level >= m_pet->maxlevel;
    At<Object>("view/panel/maxlevel").SetActive(highest);
    At<Object>("view/panel/unmax").SetActive(!highest);
    if (highest)
        return PetLook::ShowLevel(At<Object>("view/panel/maxlevel/now"), row, m_pet->level);
    PetLook::ShowLevel(At<Object>("view/panel/unmax/now"), row, m_pet->level);
    PetLook::ShowLevel(At<Object>("view/panel/unmax/next"), row, m_pet->level + 1);
    int has = Pets().data->uplevelnum, need = m_pet->FruitForLevel();
    At<Slider>("view/panel/unmax/bar").SetValue(std::min(1.f, float(has) / float(need)));
    At<Label>("view/panel/unmax/bar/text").SetText(ToText(has) + "/" + ToText(need));
    // Grey is only a look: the button still answers, and ClickUpLevelBtn then opens the window
    // about the fruit if LevelUp refuses.
    At<Image>("view/panel/unmax/levelBtn").SetLook(has < need ? Look::Grey : Look::Normal);
}

void PetDlg::ShowHelp() {
    constexpr int kLight = 8200, kForHours = 8201, kKeepLit = 8227, kHoursMore = 8228;
    bool guest = m_pet->limitflag, lit = bool(Pets().GetPetGridById(m_pet->petid));
    At<Object>("view/panel/help").SetActive(!guest);
    At<Object>("view/panel/walks").SetActive(!guest);
    At<Object>("view/panel/guest").SetActive(guest);
    if (guest) {
        // When the time is over the hollows are built anew, as the guest may have gone.
        if (const TimedEvent* album = TimedEvent::Of(kAlbum))
            At<Countdown>("view/panel/guest/time").Until(Clock::Now() + album->LeftTime(), [this] { ShowHollows(); });
        return;
    }
    At<Label>("view/panel/help/text").SetText(Texts::Of(lit ? kKeepLit : kLight));
    At<Label>("view/panel/help/hours").SetText(Replace(Texts::Of(lit ? kHoursMore : kForHours), "|param1|",
                                                      ToText(PetBuffGridData::Hours(m_pet->star))));
    At<Image>("view/panel/help/lamp").SetPicture(lit ? "pets/lantern" : "pets/lantern_out");
    // Quietly, because a click runs ClickShowBtn, which turns isshow round.
    At<Toggle>("view/panel/walks/showBtn").SetQuietly(m_pet->isshow);
}

// While its lantern burns it does something now and then; otherwise it rests.
void PetDlg::Animate(const std::string& ended) {
    auto& figure = At<Figure>("view/pet");
    // Resting is a loop, so the end of one round needs no new Play. A pet that was doing something
    // else when its lantern went out is put to rest here.
    if (m_pet->limitflag || !Pets().GetPetGridById(m_pet->petid))
        return figure.Playing() == "z-jie" && ended == "z-jie" ? void() : figure.Play(0, "z-jie", true);
    // Range leaves out its upper end, so m_stands starts as 1, 2 or 3. With 2 it stands, counts
    // down to 1, stands again, reaches 0 and does a trick. The end of the trick isn't z-stand1, so
    // a new number is drawn.
    if (ended == "z-stand1" && --m_stands < 1)
        return figure.Play(0, PetSceneSpine::AnyTrick(), false);
    if (ended != "z-stand1")
        m_stands = Random::Range(1, 4);
    figure.Play(0, "z-stand1", false);
}

void PetDlg::Say(int text) {
    constexpr float kLong = 4;
    Object* said = &At<Object>("view/said");
    said->SetActive(true);
    said->At<Label>("text").SetText(Texts::Of(text));
    // The sequence of the words before would otherwise still run and hide the new ones too early.
    Tweens::Kill(said);
    said->SetLocalScale(0.6f);
    Sequence::On(said).Append(ScaleTo(said, 1, 0.25f).SetEase(Ease::OutBack)).Wait(kLong).Call([said] { said->SetActive(false); });
}

void PetDlg::ClickUpLevelBtn() {
    if (Closing() || m_pet->limitflag)
        return;
    if (!Pets().LevelUp(*m_pet))
        return ClickExpEvent(0);
    if (auto news = PartOf<PetLevelUpDlg>(DialogManager::Call("OpenPetSystemDlg", "PetUpLevelDlg")))
        news->UpdateLevel(m_pet->level, m_pet->petid);
    s_guide.Done(Feed);
    // Choose rather than ShowChosen, as the number at the hollow has to change as well.
    Choose(m_pet);
    ShowFruit();
}

void PetDlg::ClickShowBtn() {
    Pets().Show(*m_pet, !m_pet->isshow);
    PetSceneSpine::Follow(*m_pet);
    s_guide.Done(Walk);
}

void PetDlg::ClickGetBtnEvent() {
    if (TimedEvent* album = TimedEvent::Of(kAlbum); album && album->Open())
        CloseAction();
}

// Lanterns

void PetDlg::ClickActivityBtn() {
    constexpr int kAllBurn = 8203;
    if (Closing() || m_pet->limitflag)
        return;
    if (Pets().data->buffactivitynum < 1)
        return ClickExpEvent(1);
    // No grid coming back is told to the player as all lanterns burning; nothing is redrawn then.
    Rec<PetBuffGridData> grid = Pets().ActivityPetBuff(*m_pet);
    if (!grid)
        return void(UITipsManager::ShowTextTips(Texts::Of(kAllBurn), 2.5f, Tone::No));
    ShowFruit();
    ShowLanterns();
    ShowChosen();
    // After ShowChosen, whose Animate would replace this clip by standing. When it ends, Animate
    // sees a clip other than z-stand1 and goes on with standing.
    At<Figure>("view/pet").Play(0, "z-kaixin", false);
    Say(PetLook::LineOf(m_pet->petid, PetLook::Lit));
    Object* lantern = Owner().Find("view/oak/lanterns")->ChildAt(grid->index);
    Sequence::On(lantern->Find("lamp")).Append(ScaleTo(lantern->Find("lamp"), 1.2f, 0.15f)).Append(ScaleTo(lantern->Find("lamp"), 1, 0.25f));
    s_guide.Done(Light);
}

void PetDlg::ShowLanterns() {
    auto row = Owner().Find("view/oak/lanterns");
    for (const auto& grid : Pets().data->petBuffGridDatas)
        if (grid->index < row->ChildCount())
            ShowLantern(*row->ChildAt(grid->index), grid);
}

void PetDlg::ShowLantern(Object& lantern, const Rec<PetBuffGridData>& grid) {
    // No row means that nobody sits in it: it hangs unlit, with a plus if it is open and with a
    // lock and a price if not.
    Rec<PetConfig> row = PetConfig::Of(grid->petid);
    lantern.Find("glow")->SetActive(bool(row));
    lantern.At<Image>("lamp").SetPicture(row ? "pets/lantern" : "pets/lantern_out");
    lantern.At<Image>("lamp/pet").SetPicture(row ? "UIIcon/" + row->iconurl : "");
    lantern.Find("lamp/plus")->SetActive(!row && grid->isopen);
    lantern.Find("lamp/locknode")->SetActive(!grid->isopen);
    lantern.At<Label>("lamp/locknode/price/num").SetText(ToText(grid->Price()));
    lantern.Find("lamp/free")->SetActive(!row && grid->isopen);
    lantern.Find("lamp/lefttime")->SetActive(bool(row));
    if (row) {
        Countdown& time = lantern.At<Countdown>("lamp/lefttime/text");
        time.format = TimeUtil::FormaTimeToEntrance;
        time.Until(Clock::Now() + grid->GetLeftTime(), [] { Pets().UpdatePetBuffLeftTime(); });
    }
    Button& button = lantern.At<Button>("lamp");
    // ShowLantern runs again and again for the same lantern; without this, one touch would be
    // answered once for every time it was shown.
    button.clicked.Forget(this);
    button.clicked.Listen(this, [this, grid] { ClickLantern(grid); });
}

// A locked lantern is offered for sale, and a burning one tells what its pet helps with. An empty
// one is lit for the chosen pet, unless that pet has a lantern already and says so, or is a guest,
// in which case an own pet is chosen first and the next touch lights it.
void PetDlg::ClickLantern(const Rec<PetBuffGridData>& grid) {
    if (!grid->isopen)
        return OpenBuyGrid(grid);
    Rec<PetConfig> row = PetConfig::Of(grid->petid);
    if (!row && Pets().GetPetGridById(m_pet->petid))
        return Say(PetLook::LineOf(m_pet->petid, PetLook::Lit));  // this one is for somebody else
    if (!row && m_pet->limitflag)
        return ChooseOwn();
    if (!row)
        return ClickActivityBtn();
    UITipsManager::ShowTextTips(row->Help(Pets().data->GetPetDataById(grid->petid)->level), 3);
}

void PetDlg::OpenBuyGrid(const Rec<PetBuffGridData>& grid) {
    constexpr int kOneMore = 8196, kNobodyForIt = 8197;
    auto ask = PartOf<BuyPetBuffGridPanel>(DialogManager::Call("OpenPetSystemDlg", "BuyGridConfirm"));
    if (!ask)
        return;
    // With 2 open lanterns and 2 pets, a third would hang empty (3 > 2). That changes only the
    // question; it can still be bought.
    bool tooMany = Pets().data->GetOpenSkillNum() + 1 > Pets().CountPets();
    // The lantern is opened and saved even if the oak has been closed by then; the Ref only
    // decides whether there is something to redraw.
    ask->UpdateConfirm(tooMany ? kNobodyForIt : kOneMore, grid->Price(), [grid, dialog = Ref<PetDlg>(this)] {
        grid->isopen = true;
        Pets().data.Save();
        if (dialog)
            dialog->ShowLanterns();
    });
}

void PetDlg::LanternOut(const EventData& event) {
    ShowLanterns();
    // The event carries the id of the pet whose lantern went out. Events are heard from OnCreate
    // on, but m_pet is null until InitUI has chosen one.
    if (m_pet && m_pet->petid == event.data.To<int>()) {
        ShowChosen();
        Say(PetLook::LineOf(m_pet->petid, PetLook::Out));
    }
}

// All else

void PetDlg::ShowFruit() {
    At<Label>("view/fruit/exp/num").SetText(ToText(Pets().data->uplevelnum));
    At<Label>("view/fruit/pears/num").SetText(ToText(Pets().data->buffactivitynum));
}

// 1 stands for the pears, anything else for the strawberries.
void PetDlg::ClickExpEvent(int index) {
    DialogManager::Call("OpenPetSystemDlg", index == 1 ? "PetTalentFruitDesc" : "PetExpFruitDesc");
}

void PetDlg::ClickChoujiangBtn() { DialogManager::Call("OpenPetSystemDlg", "PetGetChipPanel"); }

void PetDlg::ClickBagBtn() { DialogManager::Call("OpenPetSystemDlg", "PetBagPanel"); }

void PetDlg::ClickAddStarBtn() {
    if (Object* stars = DialogManager::Call("OpenPetSystemDlg", "PetAddStarPanel"))
        stars->Send("ShowPet", m_pet->petid);
}

void PetDlg::UpdatePanel(const EventData&) {
    if (!m_pet)
        return;
    // The whole list, since a draw at the fair sends this event too and may have brought a new
    // pet.
    ShowHollows();
    ShowFruit();
}

void PetDlg::UpdateBagRed(const EventData&) { At<Object>("view/btns/bag/redPoint").SetActive(AnyCanHaveStar()); }
