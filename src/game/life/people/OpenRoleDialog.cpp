#include "game/life/people/OpenRoleDialog.h"

#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "engine/sound/Sounds.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/people/RoleAni.h"
#include "game/net/AdManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"

COMPONENT(OpenRoleDialog, BaseDialog, ClickBtnEvent, ClickAnywhere);

constexpr float kNotices = 2;  // the nightcap

static const bool s_opener = DialogManager::Add("OpenRoleDialog", {
    .layout = "OpenRoleDialog", .again = DialogManager::Again::Nothing, .sound = "role_jihuo",
    .pass = [](Object& object, const Value& task) {
        auto dialog = object.Get<OpenRoleDialog>();
        std::tie(dialog->m_taskId, dialog->m_itemId) = task.To<std::pair<int, std::string>>();
    }});

// The first two are first steps, too.
static void Count(const std::string& roleId) {
    constexpr int kMetLittleRed = 2, kWokeAlice = 3;
    if (roleId == ItemIds::littleRed) {
        Hooks::newbieTask(kMetLittleRed, 1);
        AdManager::Report("guide_finish_node", {{"guide_step3", "3"}});
    }
    if (roleId == "20")
        Hooks::newbieTask(kWokeAlice, 1);
}

void OpenRoleDialog::InitUI() {
    Count(m_itemId);
    if (Rec<ItemInfo> role = ItemRows::GetItemInfoById(m_itemId))
        At<Label>("view/desc/Text").SetText(Texts::Of(ToInt(role->itemName)));
    Spin(Owner().Find("view/who/rays"), 24);
    auto& newcomer = At<RoleAni>("view/who/role");
    newcomer.isGlad = true;
    newcomer.LoadAni(m_itemId);
    WakeUp(At<Figure>("view/who/role"));
    ShowQuilt();
    After(&Owner(), kNotices, [this] { DropCap(); });
    const auto rewards = TaskModel::RewardsOf(m_taskId);
    Rewards::Show(Owner().Find("view/desc/rewards"), rewards, 0.5f);
    constexpr int kLovely = 90202;
    if (rewards.empty())
        At<Label>("view/desc/okBtn/row/text").SetText(Texts::Of(kLovely));
}

int OpenRoleDialog::QuiltOf(const std::string& roleId) {
    constexpr int kColours = 4;
    const int id = ToInt(roleId);  // 10, 20, 30, 40, 50, 51, 52 …
    return (id / 10 + id % 10) % kColours;
}

// It has the friend's colours and sign.
void OpenRoleDialog::ShowQuilt() {
    At<Image>("view/who/quilt").SetPicture("friend/quilt" + ToText(QuiltOf(m_itemId)));
    const std::string sign = "people/f" + m_itemId + "_holds";
    for (Object* patch : At<Object>("view/who/signs").Children())
        patch->Get<Image>()->SetPicture(Pictures::Find(sign) ? sign : "friend/crown");
}

// Stays on the bed, whatever its habits on the map are.
void OpenRoleDialog::WakeUp(Figure& friendly) {
    friendly.ForgetListeners();
    friendly.OnClipEnd(this, [&friendly](const std::string& done) {
        if (done == "caught")
            friendly.Play(0, "greet", false);
        else if (done == "greet")
            friendly.Play(0, "stand", true);
    });
    friendly.Play(0, "stretch", true);
    if (constexpr const char* kSwan = "55"; m_itemId == kSwan) {
        constexpr Vec3 kHead{-87, 308};
        constexpr float kSmall = 0.75f;
        Object& cap = At<Object>("view/who/role/cap");
        cap.SetLocalPosition(kHead);
        cap.SetLocalScale(kSmall);
    }
}

// The friend notices the nightcap, pulls it off, and it is gone behind the back.
void OpenRoleDialog::DropCap() {
    constexpr Vec3 kPulled{96, 262}, kBehind{74, 165};
    constexpr float kGrasped = 0.45f, kHides = 0.4f, kGone = 0.12f;
    At<Figure>("view/who/role").Play(0, "caught", false);
    Object& cap = At<Object>("view/who/role/cap");
    PathTo(&cap, {kPulled, kBehind}, kHides, true, true).SetDelay(kGrasped);
    ScaleTo(&cap, 0.3f, kHides).SetDelay(kGrasped);
    FadeTo(&cap, 0, kGone).SetDelay(kGrasped + kHides - kGone);
}

// The fog slides off like a blanket, and somebody hops up.
void OpenRoleDialog::DoMoveView() {
    constexpr float kCovers = 230;
    BaseDialog::DoMoveView();
    Tweens::Kill(m_baseView);
    m_baseView->SetAlpha(1);
    auto shade = Owner().Find("bg");
    auto role = m_baseView->Find("who/role");
    auto desc = m_baseView->Find("desc");
    auto blanket = m_baseView->Find("blanket");
    for (const auto& part : {shade, desc})
        part->SetAlpha(0);
    FadeTo(shade, 1, 0.25f);
    MoveLocalY(blanket, blanket->LocalPosition().y + kCovers, 0.6f).From().SetEase(Ease::OutCubic);
    role->SetLocalScale(0);
    ScaleTo(role, 1, 0.45f).SetEase(Ease::OutBack).SetDelay(0.1f);
    FadeTo(desc, 1, 0.3f).SetDelay(0.2f);
}

// Whoever doesn't want to wait sees all of it at once.
void OpenRoleDialog::ClickAnywhere() {
    for (const char* part : {"who/role", "desc", "blanket"})
        Tweens::Kill(m_baseView->Find(part), true);
}

// A bundle for who has a new friend, when that one has told everything. The first two are too early for it, and after the
// last one nobody needs it. It is the same for each: the next one's takes the place of one that nobody has seen yet.
static void OfferBundle(const std::string& roleId) {
    constexpr int kPopup = 36, kFirst = 3, kLast = 13;
    int friends = GameData::Instance().playInfo->roleLevel, data = ToInt(roleId);
    if (friends < kFirst || friends > kLast)
        return;
    PopupQueue::DropFromList(kPopup);
    PopupQueue::AskFor({kPopup, data}, PopupQueue::kStays);
}

// Paid and gone in one frame: a restart finds neither the task nor a second reward. What flies goes to the map's own counters,
// which this dialog uncovers.
void OpenRoleDialog::ClickBtnEvent() {
    if (Closing())
        return;
    auto rewards = TaskModel::RewardsOf(m_taskId);
    const Vec3 from = At<Object>("view/desc/rewards").Position();
    Rewards::Grant(rewards);
    OfferBundle(m_itemId);
    TaskModel::Instance().MainTaskComplete(m_taskId);
    EventManager::dispatchEvent(EventType::UPDATEACTIVITYEVENT);
    EventManager::dispatchEvent(EventType::ONUPDATEFINDFAULTRED);
    CloseAction();
    Rewards::Fly(rewards, from);
}
