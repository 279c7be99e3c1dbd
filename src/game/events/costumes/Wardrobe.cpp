/*
 * Keeps what the friends can wear and shows it. Wardrobe's functions look costumes up, add a won
 * one to the player's collection and put one on; the hooks set up at start let figures, heads and
 * rewards follow the same data. A won costume runs from its reward through Add and the popup queue
 * to DressGetComplete, whose closing opens DressYiGuidDlg with that costume first. There
 * ShowFriend loads a friend's costumes, ShowCard shows one of them, and ClickUseBtn ends in PutOn.
 * The dressId used here is the number that the costume party stores as dressInfoId.
 */
#include "game/events/costumes/Wardrobe.h"

#include <algorithm>

#include "engine/anim/Clips.h"
#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/ScrollView.h"
#include "game/core/CommonUtils.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/core/rows/DressListInfo.h"
#include "game/core/rows/PlayerRows.h"
#include "game/life/people/RoleAni.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"

static Table<DressListInfo> s_dresses("dressListInfos", "acitivtyExcel");
static Rec<DressListInfo> RowOf(int dressId) {
    // Gives nothing for an unknown number. The lookups below turn that into an empty text or 0,
    // while PutOn needs a number that exists.
    return s_dresses.First([=](const DressListInfo& row) { return row.dressId == dressId; });
}
static std::string FigureOf(const DressListInfo& dress) {
    // A row without a figure of its own falls back to the friend's usual one.
    return dress.spineurl.empty() ? CommonUtils::LoadRoleSpineAni(ToText(dress.roleId)) : dress.spineurl;
}
// Type 0 is everyday wear, which belongs to the player without being in the collection.
static bool IsOwned(const DressListInfo& dress) { return dress.type == 0 || GameData::Instance().playInfo->HasDressId(dress.dressId); }
// What a friend has on; none for one who has never changed.
static Rec<DressListInfo> WornBy(int roleId) {
    Rec<RoleDressInfo> worn = GameData::Instance().playInfo->GetRoleDressInfo(roleId);
    return worn ? RowOf(worn->dressId) : nullptr;
}

static const bool s_worn = [] {
    RoleAni::costume.Add([](const std::string& roleId) {
        Rec<DressListInfo> dress = WornBy(ToInt(roleId));
        return dress ? dress->spineurl : "";
    });
    PlayerView::Now().dressHead = [](const std::string& roleId) {
        Rec<DressListInfo> dress = WornBy(ToInt(roleId));
        // Everyday wear gives no head of its own here, just as for a friend who has never changed.
        return dress && dress->type ? dress->headIcon : "";
    };
    constexpr int kFirst = 1310, kLast = 1990;  // as many as there may ever be
    // Each number gets its own reward entry, 69 in all, and the number is captured by value. A
    // costume outside this range or between the tens has no entry here that would add it.
    for (int dress = kFirst; dress <= kLast; dress += 10)
        Rewards::AddCurrency(Wardrobe::kCostumes + dress, [=](int) { Wardrobe::Add(dress); });
    return true;
}();
static const bool s_popup = PopupQueue::AddOpener(Wardrobe::popup, [](const DlgInfo& info) { return DialogManager::Call("OpenGetDressComplete", info.data); });

void Wardrobe::Add(int dressId) {
    auto& player = GameData::Instance().playInfo;
    player->AddDressId(dressId);
    // Saved and added before addAvatars runs, because the party's avatar hook asks the collection
    // which costumes are won.
    player.Save();
    Hooks::addAvatars();
    PopupQueue::AskFor({popup, dressId}, PopupQueue::kStays);  // so it also comes after the next start,
    PopupQueue::AskFor({popup, dressId});                     // but best at once
}

void Wardrobe::PutOn(int dressId) {
    Rec<DressListInfo> dress = RowOf(dressId);
    GameData& game = GameData::Instance();
    // Ownership is left to the caller: ShowCard offers the button only for a costume that is owned
    // and not worn.
    game.AddRoleDress(dressId, dress->roleId);
    game.playInfo.Save();
    EventManager::dispatchEvent(EventType::ADDROLEDRESSEVENT, ToText(dress->roleId));
}

std::string Wardrobe::FigureOf(int dressId) {
    Rec<DressListInfo> dress = RowOf(dressId);
    // The leading :: is needed, as a plain FigureOf in here would find the member, which takes a
    // number, and hide the function for rows.
    return dress ? ::FigureOf(*dress) : "";
}

std::string Wardrobe::HeadOf(int dressId) {
    Rec<DressListInfo> dress = RowOf(dressId);
    return dress ? dress->headIcon : "";
}

int Wardrobe::NameOf(int dressId) {
    Rec<DressListInfo> dress = RowOf(dressId);
    return dress ? dress->dressname : 0;
}

int Wardrobe::WearerOf(int dressId) {
    Rec<DressListInfo> dress = RowOf(dressId);
    return dress ? dress->roleId : 0;
}

// A costume is won

namespace {
class DressGetComplete : public BaseDialog {
public:
    void InitUI() override;
    void ClickCloseEvent();

    Rec<DressListInfo> dress;
};

// What a friend can wear, one beside the other. They change behind the curtain of a small stage.
class DressYiGuidDlg : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override;
    void ClickUseBtn();
    void ClickCard(int card) { ShowCard(m_dresses[size_t(card)]); }
    void DoClickEvent(int way);
    void ClickFaDaJing() { DialogManager::Call("TryCostumeOn", m_shown->dressId); }

    int role = 0, first = 0;  // whose it is, and what is shown first

private:
    void ShowFace(Object& face, const Rec<DressListInfo>& everyday, int number);
    void ShowFriend();
    void ShowCard(const Rec<DressListInfo>& dress);
    void ShowRoleSpine();
    void DrawCurtain(bool closed, float seconds);
    Task Change();

    std::vector<Rec<DressListInfo>> m_dresses;
    TaskRef m_change;
    Ref<Object> m_friends = Child("view/friends/content");
    Rec<DressListInfo> m_shown;
};
}
COMPONENT(DressGetComplete, BaseDialog, ClickCloseEvent);
COMPONENT(DressYiGuidDlg, BaseDialog, ClickUseBtn, ClickCard, DoClickEvent, ClickFaDaJing);

// The friend may have it on by now.
static const bool s_won = DialogManager::Add("OpenGetDressComplete", {
    .layout = "DressGetComplete", .again = DialogManager::Again::Nothing, .sound = "role_jihuo",
    .choose = [](const Value& dressId) {
        const Rec<DressListInfo> dress = RowOf(dressId.To<int>());
        // Add asks for the popup twice, so the second request may come when the costume is already
        // on; no layout is named then. Both sides come from RowOf, so they are compared as rows of
        // one table.
        return dress && dress != WornBy(dress->roleId) ? "DressGetComplete" : "";
    },
    .pass = [](Object& dialog, const Value& dressId) { dialog.Get<DressGetComplete>()->dress = RowOf(dressId.To<int>()); }});

// Takes a friend's number, or that of a costume, which is shown first then.
static const bool s_wardrobe = DialogManager::Add("OpenYiGuiDlog", {
    .layout = "DressYiGuiDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& data) {
        auto& wardrobe = *dialog.Get<DressYiGuidDlg>();
        // The number is tried as a costume first, so a friend's number must not equal any
        // costume's. For a friend, first stays 0 and ShowFriend starts from what is worn.
        if (Rec<DressListInfo> dress = RowOf(data.To<int>())) {
            wardrobe.role = dress->roleId;
            wardrobe.first = dress->dressId;
        } else {
            wardrobe.role = data.To<int>();
        }
    }});

void DressGetComplete::InitUI() {
    if (!dress)
        return CloseAction();
    auto& figure = At<Figure>("view/rolespine");
    figure.SetData(FigureOf(*dress));
    figure.Play(0, "lookabout", true);
    At<Label>("view/nametf").SetText(Texts::Of(dress->dressname));
    Spin(Owner().Find("view/rays"), 24);
    // From() turns the tween around: the figure grows out of nothing to its set size.
    ScaleTo(&figure.Owner(), 0, 0.4f).From().SetEase(Ease::OutBack);
}

void DressGetComplete::ClickCloseEvent() {
    // The number is copied into the callback, which then doesn't depend on the dialog's own
    // fields. Closing() keeps a second tap from starting it again.
    if (!Closing())
        CloseAction([dressId = dress->dressId] { DialogManager::Call("OpenYiGuiDlog", dressId); });
}

// The wardrobe

void DressYiGuidDlg::InitUI() {
    constexpr int kSelf = 10;
    if (PlayerRows::GetDressListInfoByRoleId(role).empty())  // only another version has something for this friend
        role = kSelf;
    if (PlayerRows::GetDressListInfoByRoleId(role).empty())
        return CloseAction();
    auto everyday = s_dresses.All([](const DressListInfo& row) { return row.type == 0; });
    // Faces come from the everyday rows, and the place in that list, counted from 1, is also the
    // level at which ShowFace unlocks the friend. Reordering those rows would change who is
    // locked.
    FillRow(*m_friends, everyday, [this](Object& face, const auto& dress, int i) { ShowFace(face, dress, i + 1); });
    ShowFriend();
}

// The curtain rises, and the row of friends begins with whoever is shown. What has just been won waits to be put on.
void DressYiGuidDlg::PanelInit() {
    DrawCurtain(false, 0.6f);
    auto& friends = At<ScrollView>("view/friends");
    if (auto face = m_friends->Find(ToText(role)))
        friends.GlideTo(friends.Within(friends.OffsetOf(*face)), 0.4f);
    // The pointer appears only if a costume was asked for and the button is visible, which means
    // it is owned but not yet worn.
    if (Object& use = At<Object>("view/useBtn"); first && use.Active())
        PointAtButton(&use);
}

// Those who haven't come yet can't try anything on.
void DressYiGuidDlg::ShowFace(Object& face, const Rec<DressListInfo>& everyday, int number) {
    constexpr int kMeetFirst = 680;
    Rec<DressListInfo> worn = WornBy(everyday->roleId);
    // The fourth face needs a roleLevel of at least 4; below that a tap gives the tip with the
    // number 4 instead of changing the friend.
    bool isHere = GameData::Instance().playInfo->roleLevel >= number;
    face.SetName(ToText(everyday->roleId));
    face.At<Image>("icon").SetPicture("UIIcon/" + (worn ? worn : everyday)->headIcon);
    face.Find("lock")->SetActive(!isHere);
    face.Get<Button>()->clicked.Listen(this, [this, isHere, number, id = everyday->roleId] {
        if (!isHere)
            return UITipsManager::ShowUiTips(Replace(Texts::Of(kMeetFirst), "|Num|", ToText(number)), Tone::Locked);
        role = id;
        // Cleared so that the costume asked for at opening no longer decides the order or the
        // choice for another friend.
        first = 0;
        ShowFriend();
    });
}

void DressYiGuidDlg::ShowFriend() {
    m_dresses = PlayerRows::GetDressListInfoByRoleId(role);
    Rec<DressListInfo> worn = WornBy(role);
    // First the one that is asked for, then those that are theirs
    std::ranges::stable_sort(m_dresses, {}, [&](const Rec<DressListInfo>& dress) {
        // False sorts before true: the requested costume has (false, ...) and leads, owned ones
        // follow with (true, false), the others end with (true, true). The stable sort keeps the
        // given order within each group.
        return std::pair(dress->dressId != first, !IsOwned(*dress));
    });
    FillRow(At<Object>("view/cards"), m_dresses, [](Object& card, const Rec<DressListInfo>& dress, int i) {
        // The argument is the index that ClickCard uses in m_dresses, so the list must not be
        // reordered without filling the cards again.
        card.Get<Button>()->argument = ToText(i);
        card.At<Image>("icon").SetPicture("UIIcon/" + dress->headIcon);
    });
    for (Object* face : m_friends->Children())
        face->Find("chosen")->SetActive(face->Name() == ToText(role));
    At<Object>("view/nozb").SetActive(m_dresses.size() == 1);
    // Looks for the requested costume, else the worn one. A friend who has never changed gives 0,
    // and if nothing matches, the front of the sorted list is shown.
    auto shown = std::ranges::find_if(m_dresses, [&](const auto& dress) { return dress->dressId == (first ? first : worn ? worn->dressId : 0); });
    ShowCard(shown == m_dresses.end() ? m_dresses.front() : *shown);
}

void DressYiGuidDlg::ShowCard(const Rec<DressListInfo>& dress) {
    constexpr int kNotYours = 7026, kWorn = 7027, kEveryday = 5110;
    // The first costume appears directly, as PanelInit draws the curtain open itself. Later ones
    // change behind it, and choosing the one already shown starts no change.
    if (!m_shown) {
        m_shown = dress;
        ShowRoleSpine();
    } else if (std::exchange(m_shown, dress) != dress) {
        m_change = Start(Change());
    }
    At<Object>("view/stage/fdjBtn").SetActive(CommondInfo::NameScene == "MainScene");
    At<Object>("view/stage/leftBtn").SetActive(dress != m_dresses.front());
    At<Object>("view/stage/rightBtn").SetActive(dress != m_dresses.back());
    Object& cards = At<Object>("view/cards");
    for (size_t i = 0; i < m_dresses.size(); ++i)
        cards.ChildAt(int(i))->Find("chosen")->SetActive(m_dresses[i] == dress);
    Rec<DressListInfo> worn = WornBy(role);
    // With no record of a change, the friend is taken to wear the everyday costume.
    bool everyday = dress->type == 0, wears = worn ? worn->dressId == dress->dressId : everyday;
    bool owns = IsOwned(*dress);
    At<Label>("view/selecttf").SetText(Texts::Of(everyday ? kEveryday : dress->dressname));
    At<Label>("view/limittf").SetText(Texts::Of(owns ? kWorn : kNotYours));
    // Exactly one of this label and the button below is visible. The label says either that the
    // costume is worn or that it isn't owned; the button needs it owned and not worn.
    At<Object>("view/limittf").SetActive(wears || !owns);
    At<Object>("view/useBtn").SetActive(owns && !wears);
}

// The costume before it, or the one after it
void DressYiGuidDlg::DoClickEvent(int way) {
    // The step is added to the current index. With three costumes and the last one shown, 2 + 1
    // gives 3, which is out of range and does nothing.
    auto next = std::ranges::find(m_dresses, m_shown) - m_dresses.begin() + way;
    if (next >= 0 && next < std::ssize(m_dresses))
        ShowCard(m_dresses[size_t(next)]);
}

void DressYiGuidDlg::ShowRoleSpine() {
    const std::string looks = FigureOf(*m_shown);
    // An unknown figure is logged, and the stage keeps the one it had.
    if (!Clips::Knows(looks))
        return LogWarn("加载装扮spine失败：%s", looks.c_str());
    auto& figure = At<Figure>("view/stage/rolespine");
    figure.SetData(looks);
    figure.Play(0, "lookabout", true);
}

void DressYiGuidDlg::DrawCurtain(bool closed, float seconds) {
    constexpr float kGathered = 0.2f;
    for (const char* half : {"view/stage/left", "view/stage/right"}) {
        Object& cloth = At<Object>(half);
        // A running move of this half is stopped first, or two tweens would pull at the same scale
        // when costumes change quickly.
        Tweens::Kill(&cloth);
        ScaleTo(&cloth, {closed ? 1 : kGathered, 1, 1}, seconds).SetEase(Ease::InOutSine);
    }
}

Task DressYiGuidDlg::Change() {
    constexpr float kHalf = 0.28f;
    Sounds::Play("window_qieye");
    DrawCurtain(true, kHalf);
    // Waits 0.33 seconds for a curtain that needs 0.28, so it is fully closed when the figure is
    // swapped. ShowRoleSpine reads m_shown only then, and so shows the costume chosen last.
    co_await Seconds(kHalf + 0.05f);
    ShowRoleSpine();
    DrawCurtain(false, kHalf);
}

void DressYiGuidDlg::ClickUseBtn() {
    if (Closing())
        return;
    Wardrobe::PutOn(m_shown->dressId);
    Sounds::Play("gnome_build");
    CloseAction();
}
