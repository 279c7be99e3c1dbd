/*
 * Runs the window in which three pieces slide together, with the friend they make beside them,
 * asleep or awake. There are three ways in: the opener with a friend's number, popup 41 with the
 * first piece, and the button that a tap on a listed piece toggles. Each of them sets itemId,
 * which InitUI needs to find the friend in composeId. IsAwake then decides between StandUp and
 * TuckIn, and SlideTogether repeats without end.
 */
#include "game/life/people/MergeRole.h"

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "game/board/BaseItem.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemButton.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/people/OpenRoleDialog.h"
#include "game/life/people/RoleAni.h"
#include "game/ui/PopupQueue.h"

COMPONENT(MergeRole, BaseDialog, ClickRules);

constexpr int kBringsThem = 383, kPartsClouds = 318;
constexpr const char* kFirstTaught = "130";
constexpr const char *kMermaid = "50", *kCinderella = "52", *kSwan = "55", *kFrog = "57";

// Looks the other way through the merges: the first item whose composeId is this friend, or an
// empty string when nothing merges into them.
static std::string PieceOf(const std::string& roleId) {
    for (const auto& [id, item] : ItemRows::itemDic())
        if (item->composeId == roleId)
            return id;
    return "";
}

static Sought<MergeRole> Open(const std::string& piece) {
    auto dialog = DialogManager::Open<MergeRole>("MergeRole");
    if (dialog)
        dialog->itemId = piece;
    return dialog;
}

// Clouds ask with the friend's number, pieces with their own id.
static const bool s_opener = DialogManager::Add("MergeRole", {
    .layout = "MergeRole", .sound = "popup_tabs", .pass = [](Object& object, const Value& role) {
        auto dialog = object.Get<MergeRole>();
        // Only this way in sets the flag, which makes InitUI take the text about clouds.
        dialog->isOpenYun = true;
        dialog->itemId = PieceOf(CommonUtils::GetRoleItemIdByRoleLv(role.To<int>()));
    }});
// The friend may have come meanwhile.
static const bool s_popup = PopupQueue::AddOpener(41, [](const DlgInfo&) -> Object* {
    if (ItemCreateManager::ChangeItemInfo(*ItemRows::GetItemInfoById(kFirstTaught)) != kFirstTaught)
        return nullptr;
    auto dialog = Open(kFirstTaught);
    return dialog ? &dialog->Owner() : nullptr;
});

static bool Explain(BaseItem& piece) {
    // The button keeps a copy of the id and not the piece, so it doesn't depend on the piece still
    // being there.
    ItemButton::Toggle(&piece.Owner(), [id = piece.Info()->itemId] { Open(id); });
    return false;
}
static const bool s_taps = ItemCreateManager::taps.OfIds(
    {"130", "190", "252", "314", "328", "338", "348", "358", "369", "379", "405", "406", "409"}, Explain);

static bool IsAwake(const std::string& roleId) {
    // Every level up to the present one stands for a friend who has come. At level 3 this tries 3,
    // 2 and 1; at level 0 nobody is awake.
    for (int level = GameData::Instance().playInfo->roleLevel; level > 0; --level)
        if (CommonUtils::GetRoleItemIdByRoleLv(level) == roleId)
            return true;
    return false;
}

void MergeRole::InitUI() {
    Rec<ItemInfo> piece = ItemRows::GetItemInfoById(itemId);
    // For an id without a row the layout stays as it is, and the sliding never starts.
    if (!piece)
        return;
    for (const char* path : {"view/right/three/0/piece", "view/right/three/1/piece", "view/right/three/2/piece"})
        At<Image>(path).SetPicture(ItemRows::IconOf(itemId));
    At<Label>("view/right/card/desc").SetText(Texts::WithSprites(isOpenYun ? kPartsClouds : kBringsThem, piece->composeId));
    const bool awake = IsAwake(piece->composeId);
    At<Object>("view/awake").SetActive(awake);
    At<Object>("view/asleep").SetActive(!awake);
    if (awake)
        StandUp(piece->composeId);
    else
        TuckIn(piece->composeId);
    Start(SlideTogether());
}

void MergeRole::StandUp(const std::string& roleId) {
    At<Image>("view/awake/quilt").SetPicture("friend/quilt" + ToText(OpenRoleDialog::QuiltOf(roleId)));
    At<RoleAni>("view/awake/role").LoadAni(roleId);
}

// Under the quilt that the friend has in the morning, too
void MergeRole::TuckIn(const std::string& roleId) {
    At<Image>("view/asleep/quilt").SetPicture("friend/warm" + ToText(OpenRoleDialog::QuiltOf(roleId)));
    At<RoleAni>("view/asleep/bed/lies/role").LoadAni(roleId);
    auto& sleeper = At<Figure>("view/asleep/bed/lies/role");
    // Done after loading and before the doze, so that no earlier listener can answer a clip's end
    // with another clip.
    sleeper.ForgetListeners();
    sleeper.Play(0, "doze", true);
    LieDown(roleId);
    ShowFeet(roleId);
}

// Whoever can't shut their eyes has pulled the nightcap over them.
void MergeRole::LieDown(const std::string& roleId) {
    Object& cap = At<Object>("view/asleep/bed/lies/role/cap");
    if (roleId == kFrog)
        cap.SetLocalPosition({9, 226});
    if (roleId != kSwan)
        return;
    // For the swan the bed changes too: it lies level, smaller and elsewhere. The cap is inside
    // it, so both scales apply to it: 0.75 × 0.74 is about 0.56.
    cap.SetLocalPosition({-76, 246});
    cap.SetLocalScale(0.75f);
    Object& swan = At<Object>("view/asleep/bed/lies");
    swan.SetLocalRotation(0);
    swan.SetLocalScale(0.74f);
    swan.SetLocalPosition({150, -76});
}

// Some have feet of their own, one sleeps with a shoe on, and one has no feet.
void MergeRole::ShowFeet(const std::string& roleId) {
    constexpr float kOnQuilt = 42, kFin = 1.5f;
    auto &left = At<Image>("view/asleep/foot0"), &right = At<Image>("view/asleep/foot1");
    const std::string own = "friend/foot" + roleId;
    // Without a picture of their own, both feet keep that of the layout. Cinderella gets
    // friend/foot52 on the left and the plain friend/foot on the right.
    if (Pictures::Find(own)) {
        left.SetPicture(own);
        right.SetPicture(roleId == kCinderella ? "friend/foot" : own);
    }
    // This adds to the present place, so a second call on the same layout would move the foot by
    // another 42.
    if (roleId == kCinderella)
        left.Owner().SetLocalPosition(left.Owner().LocalPosition() + Vec3(0, kOnQuilt));
    // The mermaid's one fin is the left picture, enlarged; the right one is hidden below.
    if (roleId == kMermaid)
        left.Owner().SetLocalScale(kFin);
    right.Owner().SetActive(roleId != kMermaid);
}

// What a merge is, again and again
Task MergeRole::SlideTogether() {
    constexpr float kPause = 3.2f, kSlides = 0.45f, kStays = 0.5f, kApart = 0.34f;
    Object *left = &At<Object>("view/right/three/0"), *right = &At<Object>("view/right/three/2");
    // Read once, before anything moves. The left piece is taken to stand just as far on the other
    // side.
    const float way = right->LocalPosition().x;
    for (;;) {
        co_await Seconds(kPause);
        // With a way of 100, the outer pieces go from -100 and 100 to -34 and 34; the middle one
        // stays.
        for (auto [piece, to] : {std::pair(left, -way), {right, way}}) {
            MoveLocalX(piece, to * kApart, kSlides).SetEase(Ease::InBack);
        }
        // Waits for the slide and the rest, 0.95 seconds together. The way back isn't waited for:
        // its 0.45 seconds fit into the next pause of 3.2.
        co_await Seconds(kSlides + kStays);
        MoveLocalX(left, -way, kSlides).SetEase(Ease::OutBack);
        MoveLocalX(right, way, kSlides).SetEase(Ease::OutBack);
    }
}

void MergeRole::ClickRules() { DialogManager::Open("MergeDialog"); }
