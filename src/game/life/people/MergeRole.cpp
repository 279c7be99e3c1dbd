#include "game/life/people/MergeRole.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/board/BaseItem.h"
#include "game/core/CommonUtils.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemButton.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/people/RoleAni.h"
#include "game/ui/PopupQueue.h"

COMPONENT(MergeRole, BaseDialog, ClickRules);

constexpr int kBringsThem = 383, kPartsClouds = 318;
constexpr const char* kFirstTaught = "130";

static std::string PieceOf(const std::string& roleId) {
    for (const auto& [id, item] : ItemRows::itemDic())
        if (item->composeId == roleId)
            return id;
    return "";
}

static MergeRole* Open(const std::string& piece) {
    auto* dialog = DialogManager::Open<MergeRole>("MergeRole");
    if (dialog)
        dialog->itemId = piece;
    return dialog;
}

// Clouds ask with the friend's number, pieces with their own id.
static const bool s_opener = DialogManager::Add("MergeRole", {
    .layout = "MergeRole", .sound = "popup_tabs", .pass = [](Object& object, const Value& role) {
        auto dialog = object.Get<MergeRole>();
        dialog->isOpenYun = true;
        dialog->itemId = PieceOf(CommonUtils::GetRoleItemIdByRoleLv(role.To<int>()));
    }});
// The friend may have come meanwhile.
static const bool s_popup = PopupQueue::AddOpener(41, [](const DlgInfo&) -> Object* {
    if (ItemCreateManager::ChangeItemInfo(*ItemRows::GetItemInfoById(kFirstTaught)) != kFirstTaught)
        return nullptr;
    MergeRole* dialog = Open(kFirstTaught);
    return dialog ? &dialog->Owner() : nullptr;
});

static bool Explain(BaseItem& piece) {
    ItemButton::Toggle(&piece.Owner(), [id = piece.Info()->itemId] { Open(id); });
    return false;
}
static const bool s_taps = ItemCreateManager::taps.OfIds(
    {"130", "190", "252", "314", "328", "338", "348", "358", "369", "379", "405", "406", "409"}, Explain);

void MergeRole::InitUI() {
    Rec<ItemInfo> piece = ItemRows::GetItemInfoById(itemId);
    if (!piece)
        return;
    for (const char* path : {"view/three/0", "view/three/1", "view/three/2"})
        At<Image>(path).SetPicture(ItemRows::IconOf(itemId));
    TextAt("view/desc")->SetText(Texts::WithSprites(isOpenYun ? kPartsClouds : kBringsThem, piece->composeId));
    At<RoleAni>("view/role").LoadAni(piece->composeId);
}

void MergeRole::ClickRules() { DialogManager::Open("MergeDialog"); }
