#include "game/life/people/OpenRoleDialog.h"

#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/people/RoleAni.h"
#include "game/net/AdManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"

COMPONENT(OpenRoleDialog, BaseDialog, ClickBtnEvent);

static const bool s_opener = DialogManager::Add("OpenRoleDialog", {
    .layout = "OpenRoleDialog", .again = DialogManager::Again::Nothing, .sound = "role_jihuo",
    .pass = [](Object& object, const Value& task) {
        auto dialog = object.Get<OpenRoleDialog>();
        std::tie(dialog->m_taskId, dialog->m_itemId) = task.To<std::pair<int, std::string>>();
    }});

// The first two are first steps, too.
static void Count(const std::string& roleId) {
    constexpr int kMetLittleRed = 2, kWokeAlice = 3;
    if (roleId == "10") {
        Hooks::newbieTask(kMetLittleRed, 1);
        AdManager::Report("guide_finish_node", {{"guide_step3", "3"}});
    }
    if (roleId == "20")
        Hooks::newbieTask(kWokeAlice, 1);
}

void OpenRoleDialog::InitUI() {
    Count(m_itemId);
    if (Rec<ItemInfo> role = ItemRows::GetItemInfoById(m_itemId))
        TextAt("view/desc/Text")->SetText(Texts::Of(ToInt(role->itemName)));
    Spin(Owner().Find("view/who/rays"), 24);
    auto& newcomer = At<RoleAni>("view/who/role");
    newcomer.isGlad = true;
    newcomer.LoadAni(m_itemId);
    newcomer.Greet();
    Rewards::Show(Owner().Find("view/desc/rewards"), TaskModel::RewardsOf(m_taskId), 0.5f);
}

// Nobody slides in: out of the story there is a light, and somebody stands in it.
void OpenRoleDialog::DoMoveView() {
    BaseDialog::DoMoveView();
    Tweens::Kill(m_baseView);
    m_baseView->SetLocalPosition(m_local);
    Object* shade = Owner().Find("bg");
    Object* role = m_baseView->Find("who/role");
    Object* desc = m_baseView->Find("desc");
    for (Object* part : {shade, desc})
        part->SetAlpha(0);
    FadeTo(shade, 1, 0.25f);
    role->SetLocalScale(0);
    ScaleTo(role, 1, 0.5f).SetEase(Ease::OutBack).SetDelay(0.2f);
    FadeTo(desc, 1, 0.3f).SetDelay(0.5f);
}

// A bundle for who has a new friend, when that one has told everything. The first two are too early for it, and after the
// last one nobody needs it.
static void OfferBundle(const std::string& roleId) {
    constexpr int kPopup = 36, kFirst = 3, kLast = 13;
    int friends = GameData::Instance().playInfo->roleLevel, data = ToInt(roleId);
    auto popups = Scene::Find<PopupQueue>();
    if (popups && friends >= kFirst && friends <= kLast && !popups->IsInDlg(kPopup, data))
        popups->AddDlgToList({kPopup, data}, PopupQueue::Last);
}

// Paid and gone in one frame: a restart finds neither the task nor a second reward.
void OpenRoleDialog::ClickBtnEvent() {
    if (Closing())
        return;
    auto rewards = TaskModel::RewardsOf(m_taskId);
    Rewards::Grant(rewards);
    Rewards::Fly(rewards, Owner().Find("view/desc/rewards")->Position());
    OfferBundle(m_itemId);
    TaskModel::Instance().MainTaskComplete(m_taskId);
    EventManager::dispatchEvent(EventType::UPDATEACTIVITYEVENT);
    EventManager::dispatchEvent(EventType::ONUPDATEFINDFAULTRED);
    CloseAction();
}
