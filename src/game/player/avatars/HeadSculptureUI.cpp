/*
 * Lets the player pick the avatar and frame to wear, and carries the guide to a first frame from
 * the map into this dialog. AwakeUI brings the avatar list up to date, sorts it and fills both
 * panels. A tap on something already won writes usedId or usedHKId in the stored state, refreshes
 * the preview through ShowUsed and sends USEHEADIMAGEEVENT. The guide's step is shared through
 * HeadModel's headGuid: kFrameIsNew becomes 1 on the map, 3 when the dialog opens under the mask,
 * and 4 when the frames' panel is shown.
 */
#include "game/player/avatars/HeadSculptureUI.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Toggle.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/net/AdManager.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/PopupQueue.h"

COMPONENT(HeadSculptureUI, BaseDialog, ChosePanel, choseHeadImg, ChoseHeadKuang, ClickCloseBtn);

constexpr int kFirstAvatar = 10;
constexpr int kWearAvatarTask = 18030;

// Steps of the guide to a first frame
constexpr int kFrameIsNew = HeadModel::kFrameIsNew, kGuideToFace = 1, kGuideToTab = 3;

constexpr int kPopup = 82;

// Takes the popup off the queue as well, so that a guide which is over isn't opened from there
// later.
static void EndGuide() {
    HeadModel::Instance().EndFrameGuide();
    PopupQueue::DropFromList(kPopup);
}

// Whoever has won their first frame is led to it: from the map's display to here, to its tab, then to the frame.
static Object* ShowHeadGuid(const DlgInfo&) {
    constexpr int kHereItIs = 98001;
    auto face = Scene::Find("PrefabmainPanel/headBox");
    // By the time the queue gets here the step may have moved on, or the screen may have no head
    // box to point at.
    if (!face || HeadModel::Instance().headGuid != kFrameIsNew)
        return nullptr;
    // Moving the step on also stops the check made each second from queueing the popup again.
    HeadModel::Instance().headGuid = kGuideToFace;
    Object* mask = Layouts::Create("headMask", Scene::Find("Canvas"));
    mask->At<Label>("frame/said/text").SetText(Texts::Of(kHereItIs));
    mask->Get<GuideBase>()->Guid(face, GuideBase::Rounded);
    mask->Get<GuideBase>()->ShowArrowUI(face, GuideBase::kBelow);
    mask->Get<GuideBase>()->givenUp = EndGuide;
    return mask;
}

static const bool s_guide = [] {
    // Runs each second, so it looks for the queue only while a frame is new, and asks whether the
    // popup is listed already before adding it.
    Hooks::eachSecond.Add([] {
        auto popups = HeadModel::Instance().headGuid == kFrameIsNew ? Scene::Find<PopupQueue>() : nullptr;
        if (popups && !popups->IsInDlgList(kPopup))
            popups->AddDlgToList({kPopup, 0}, PopupQueue::kStays);
    });
    return PopupQueue::AddOpener(kPopup, ShowHeadGuid);
}();

static HeadStateInfo& State() { return *HeadModel::Instance().stateInfo; }

// The first one is worn by itself.
static const bool s_chosen = TaskModel::isDone.Add([](const TaskInfo& task) {
    // This task counts as done once the worn id is above 10, which is the id AwakeUI gives to a
    // player who has chosen none.
    constexpr int kChooseAvatar = 26;
    return task.taskType == kChooseAvatar && State().usedId > kFirstAvatar;
});

void HeadSculptureUI::AwakeUI() {
    // The mask is still there when the player came by way of the guide. PanelInit reads the step
    // set here to point at the tab.
    if (auto mask = Scene::Find("headMask")) {
        mask->Get<GuideBase>()->Leave();
        HeadModel::Instance().headGuid = kGuideToTab;
    }
    HeadModel::Instance().initInfoList();
    Hooks::addAvatars();
    auto& heads = State().m_headInfoList;
    // Higher states come first, so unlocked avatars (state 2) stand before locked ones, and equal
    // states go by id: 10 locked, 30 unlocked and 20 unlocked become 20, 30, 10. It has to happen
    // before initHeadImg, because cells are known by their place in this list.
    std::stable_sort(heads.begin(), heads.end(), [](const auto& a, const auto& b) {
        return a->state != b->state ? a->state > b->state : a->id < b->id;
    });
    if (State().usedId == 0) {
        State().usedId = kFirstAvatar;
        EventManager::dispatchEvent(EventType::USEHEADIMAGEEVENT);
    }
    HeadModel::Instance().stateInfo.Save();
    initHeadImg();
    InitHeadKuang();
    // Without a frame there is nothing to switch to, so a plain ribbon stands where the tabs would
    // be.
    bool frames = !State().m_getHeadKuangList.empty();
    Owner().Find("view/caitiao")->SetActive(!frames);
    Owner().Find("view/tabs")->SetActive(frames);
    ChosePanel(0);
}

// The task of choosing another avatar points at the second one.
void HeadSculptureUI::SetTaskType(int tasktype) {
    constexpr int kChooseAvatar = 26;
    Owner().Find("view/arrowui")->SetActive(tasktype == kChooseAvatar);
}

// Avatars

void HeadSculptureUI::initHeadImg() {
    FillRow(*m_heads, State().m_headInfoList, [this](Object& cell, const auto& head, int i) {
        // The argument is the place in the list, not the avatar's id; choseHeadImg looks the
        // avatar up by it.
        cell.Get<Button>()->argument = ToText(i);
        updataImage(*head, cell);
    });
}

void HeadSculptureUI::updataImage(const HeadInfo& info, Object& cell) const {
    // State 2 is the unlocked one; any other value is drawn grey and with a lock.
    bool locked = info.state != 2;
    Image& picture = cell.At<Image>("tx");
    picture.SetPicture("UIIcon/" + info.icon);
    picture.SetTint(locked ? Color(100, 100, 100) : Color());
    cell.Get<Image>()->SetPicture(locked ? "skin/cell_locked" : "skin/cell_free");
    cell.Find("solk")->SetActive(locked);
    cell.Find("new")->SetActive(info.isRed == 1);
    cell.Find("using")->SetActive(info.id == State().usedId);
}

void HeadSculptureUI::choseHeadImg(int index) {
    // A copy of the list, though its records are shared: changes to info reach the stored state,
    // and info stays valid if UpdateInfoState adds avatars to the list.
    const auto heads = State().m_headInfoList;
    if (index < 0 || index >= int(heads.size()) || Closing())
        return;
    HeadInfo& info = *heads[size_t(index)];
    ClickAni(m_heads->ChildAt(index));
    Owner().Find("view/arrowui")->SetActive(false);
    // A tap counts as having seen the avatar, whether or not it can be worn. This comes before
    // HasRedPoint is asked below.
    info.isRed = 0;
    if (info.state == 2)
        State().usedId = info.id;
    else
        showTerm(info);
    HeadModel::Instance().UpdateInfoState();
    initHeadImg();  // another may have been won since
    ShowUsed();
    EventManager::dispatchEvent(EventType::UPDATEHEADREDPOINT, State().HasRedPoint());
    if (info.state != 2)
        return;
    EventManager::dispatchEvent(EventType::USEHEADIMAGEEVENT);
    TaskModel::Instance().Finish(kWearAvatarTask);
    AdManager::GameBuryingPoint("952");
}

// Friends come first, then videos.
static std::string FriendsOrVideos(const HeadInfo& info) {
    // With "5,3" a player of roleLevel 4 reads text 680 with 5 put in for |Num|. From roleLevel 5
    // on it is text 690 followed by the count, such as "1/3". A lone number has no second part to
    // count towards, so it keeps to the first text.
    auto needed = Split(info.canshu, ',');
    if (needed.size() < 2 || GameData::Instance().playInfo->roleLevel < ToInt(needed[0]))
        return Replace(Texts::Of(680), "|Num|", needed[0]);
    return Texts::Of(690) + ToText(info.watchTvTime) + "/" + needed[1];
}

static std::string TermOf(const HeadInfo& info) {
    auto text = [](int id) { return Texts::Of(id); };
    switch (info.type) {
        case 2:
        case 3: return FriendsOrVideos(info);
        // Shows progress: three days of the seven needed read "3/7".
        case 4: return text(700) + ToText(Store::Int("loginDay")) + "/" + info.canshu;
        case 5: return text(710) + info.canshu;
        default: return text(info.desc);
    }
}

void HeadSculptureUI::showTerm(const HeadInfo& info) {
    At<Label>("view/term/text").SetText(TermOf(info));
    m_term->SetActive(true);
    // The last hint may have left it faded out or half grown, so both values are set anew.
    m_term->SetAlpha(1);
    m_term->SetLocalScale(0.8f);
    // A hint still running from an earlier tap would fade this one too soon. The new one takes 1.7
    // seconds: 0.2 to grow, 1.3 to be read and 0.2 to fade.
    Tweens::Kill(m_term);
    Sequence hint = Sequence::On(m_term);
    hint.Append(ScaleTo(m_term, 1, 0.2f).SetEase(Ease::OutBack)).Wait(1.3f).Append(FadeTo(m_term, 0, 0.2f));
}

// Frames: the first cell is none.

void HeadSculptureUI::InitHeadKuang() {
    // The cell for no frame serves as the model for the others. Copies are added without removing
    // earlier ones, so a second call would show each frame twice.
    Object* model = m_frames->ChildAt(0);
    for (int id : State().m_getHeadKuangList) {
        Rec<HeadKuangInfo> info = HeadModel::Instance().GetHeadKuangInfoById(id);
        // An id without a row in the table gets no cell.
        if (!info)
            continue;
        Object* cell = model->Copy(m_frames);
        cell->Get<Button>()->argument = ToText(id);
        cell->At<Image>("kuang").SetPicture("UIIcon/" + info->pic);
        cell->Find("k")->SetActive(false);
    }
}

// Whoever has won their first frame is led to it: its tab first, then the frame.
void HeadSculptureUI::PanelInit() {
    if (HeadModel::Instance().headGuid == kGuideToTab)
        PointAt(Owner().Find("view/tabs/btn2"), GuideBase::kBelow);
}

void HeadSculptureUI::PointAt(Object* target, int side) {
    // Made only when first needed. That m_guide is set also tells ChosePanel and ClickCloseBtn
    // that the guide has been at work in this dialog.
    if (!m_guide)
        m_guide = Layouts::Create("guidebase", &Owner())->Get<GuideBase>();
    m_guide->Guid(target, GuideBase::Rectangle);
    m_guide->ShowArrowUI(target, side);
}

void HeadSculptureUI::ChoseHeadKuang(int id) {
    // Id 0 takes the frame off and needs no ownership; any other frame must have been won.
    if (Closing() || (id != 0 && !HeadModel::Instance().IsHasKuang(id)))
        return;
    EndGuide();
    if (m_guide)
        m_guide->Leave();
    State().usedHKId = id;
    HeadModel::Instance().UpdateInfoState();
    ShowUsed();
    EventManager::dispatchEvent(EventType::USEHEADIMAGEEVENT);
}

// Both

void HeadSculptureUI::ClickCloseBtn() {
    // Closing halfway gives the guide up, so it doesn't start again at the tab.
    if (m_guide)
        EndGuide();
    CloseAction();
}

void HeadSculptureUI::ChosePanel(int type) {
    Owner().Find("view/panel1")->SetActive(type == 0);
    Owner().Find("view/panel2")->SetActive(type == 1);
    ShowUsed();
    // Cell 0 stands for no frame, so the first one won is cell 1, and it takes two cells to have
    // something to point at.
    if (!m_guide || type != 1 || m_frames->ChildCount() < 2)
        return;
    HeadModel::Instance().headGuid = kGuideToTab + 1;
    After(&Owner(), 0.1f, [this] { PointAt(m_frames->ChildAt(1), GuideBase::kBelow); });
}

void HeadSculptureUI::ShowUsed() {
    auto& model = HeadModel::Instance();
    Rec<HeadInfo> head = State().GetHeadInfo();
    Rec<HeadKuangInfo> frame = model.GetHeadKuangInfoById(State().usedHKId);
    At<Image>("view/used/tx").SetPicture("UIIcon/" + model.GetCurrentIcon());
    At<Image>("view/used/kuang").SetPicture(frame ? "UIIcon/" + frame->pic : "");
    // Takes either kind of record, since both have a name and a desc. Without a record, or with
    // text number 0, the label is emptied so that nothing stays from the last choice.
    auto tell = [this](const auto& used) {
        At<Label>("view/used/name").SetText(used && used->name ? Texts::Of(used->name) : "");
        At<Label>("view/used/desc").SetText(used && used->desc ? Texts::Of(used->desc) : "");
    };
    // The texts follow the panel in view, which is why ChosePanel switches the panels before it
    // calls ShowUsed.
    if (Owner().Find("view/panel2")->Active())
        tell(frame);
    else
        tell(head);
    for (Object* cell : m_frames->Children())
        cell->Find("using")->SetActive(ToInt(cell->Get<Button>()->argument) == State().usedHKId);
}

void HeadSculptureUI::ClickAni(Object* cell) {
    Sounds::Play("popup_tabs");
    PunchScale(cell->Find("tx"), 0.14f, 0.25f);
}
