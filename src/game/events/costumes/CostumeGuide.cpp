/*
 * Joins a costume to the friend on the map who will wear it, in two ways. CostumeGuide::Begin
 * moves the view to that friend and starts a guide whose progress is kept in the costume's turn
 * record. The dialog request TryCostumeOn opens DressOnMap, which dresses the friend for a while,
 * brings the camera close and restores both on closing. Both paths find the friend through
 * FriendOnMap, which gives nothing when there is no board or no such item.
 */
#include "game/events/costumes/CostumeGuide.h"

#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "game/board/GameCameraCtl.h"
#include "game/calendar/EventItems.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/events/costumes/DressEvent.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MapVeil.h"
#include "game/life/people/RoleItem.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Guide.h"
#include "game/ui/UITipsManager.h"

static DressEvent& Party() { return DressEvent::Instance(); }

static RoleItem* FriendOnMap(int roleId) {
    auto* board = ItemCreateManager::Instance();
    return board ? PartOf<RoleItem>(board->GetItemByItemId(ToText(roleId))) : nullptr;
}

// The way to the friend

static RoleItem* WhoWillWearIt() {
    RoleItem* guest = Party().HasRun() ? FriendOnMap(Party().Costume().roleId) : nullptr;
    return guest && guest->HasWardrobe() ? guest : nullptr;
}

// It knows how far the player was led to them. None when the record has lost it.
static Rec<DressOpenTimesInfo> Turn() {
    // Costume() reads the run, so the run has to be checked before the search.
    if (!Party().HasRun())
        return nullptr;
    return First(Party().info->m_openTimes, [](const auto& turn) { return turn->dressId == Party().Costume().dressId; });
}

void CostumeGuide::Begin() {
    constexpr int kOnTheWay = 1;  // whoever left before the tap is led there again
    // The guide is built once and kept. Its lambdas capture nothing and look up the turn and the
    // friend at each call, so the same object also serves later costumes.
    static Guide guide({[] { return Turn() ? Turn()->guidstate : 0; }, [](int mark) {
        if (auto turn = Turn()) {
            turn->guidstate = mark;
            Party().info.Save();
        }
    }}, [] { return Party().HasRun(); }, {{.mark = kOnTheWay, .find = [] {
        RoleItem* guest = WhoWillWearIt();
        return guest ? EventItems::Spot(guest->Owner()) : nullptr;
    }}});
    RoleItem* guest = WhoWillWearIt();
    // A mark of 0 or 1 still leads the player there; anything above 1 means that this costume is
    // done.
    if (!guest || !Turn() || Turn()->guidstate > kOnTheWay)
        return;
    EventItems::ShowPlace(guest->Owner().Position());
    guest->inguid = true;
    guide.Begin();
}

// Trying on

namespace {
// The friend wears it there until the next tap. Whatever is on the screen steps aside meanwhile.
class DressOnMap : public BaseDialog {
public:
    void InitUI() override;
    void OnDestroy() override;

    int dressId = 0;

private:
    Ref<RoleItem> m_guest;
    float m_zoom = 0;
};
}
COMPONENT(DressOnMap, BaseDialog);

static Ref<DressOnMap> s_shown;
// While the dialog is up the camera counts as being in a lesson; the Ref turns false once the
// dialog is gone.
static const bool s_staysThere = GameCameraCtl::lessonRuns.Add([] { return bool(s_shown); });

static const bool s_tryOn = DialogManager::Add("TryCostumeOn", {
    .layout = "DressOnMap", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value& dressId) {
        constexpr int kComesLater = 5108;
        // Without the friend on the map a locked tip names the level after the one GetRoleLevel
        // gives: for 4 it says 5. A layout is named only when the friend is there and no other
        // costume is being tried on.
        const int role = Wardrobe::WearerOf(dressId.To<int>());
        const bool isHere = FriendOnMap(role);
        if (!isHere)
            UITipsManager::ShowUiTips(Replace(Texts::Of(kComesLater), "|param1|", ToText(GameData::Instance().GetRoleLevel(role) + 1)),
                                      Tone::Locked);
        return isHere && !s_shown ? "DressOnMap" : "";
    },
    .pass = [](Object& dialog, const Value& dressId) { dialog.Get<DressOnMap>()->dressId = dressId.To<int>(); }});

void DressOnMap::InitUI() {
    constexpr float kClose = 2.5f, kMiddle = 0.6f;  // of the figure, above its feet
    m_guest = FriendOnMap(Wardrobe::WearerOf(dressId));
    // Closing here leaves m_guest empty, which tells OnDestroy that there is nothing to restore.
    if (!m_guest)
        return CloseAction();
    s_shown = this;
    At<Label>("name/caitiao/title").SetText(Texts::Of(Wardrobe::NameOf(dressId)));
    MapVeil::Show(true);
    m_guest->ShowTestDress(Wardrobe::FigureOf(dressId));
    EventItems::ShowPlace(m_guest->Owner().Position() + Vec3(0, kMiddle));
    auto camera = View::Main()->Owner().Get<GameCameraCtl>();
    // The old size must be read before the close one is set, or OnDestroy would put back 2.5.
    m_zoom = camera->Camersize();
    camera->SetCamersize(kClose);
}

// The map may be ending itself.
void DressOnMap::OnDestroy() {
    if (!m_guest || m_guest->Owner().Dying() || Scene::Loading())
        return;
    m_guest->HideTestDress();
    MapVeil::Show(false);
    View::Main()->Owner().Get<GameCameraCtl>()->SetCamersize(m_zoom);
}
