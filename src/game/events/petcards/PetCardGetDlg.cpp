/*
 * Plays a queue of opened packs, in which the one on the screen stays in front. Begin waits until
 * no other dialog lies above; then StarPlay shows a pack, ShowCards deals its cards when the clip
 * ends or the player taps, and AniAllComplete goes on to the next pack or lets the player leave.
 * What a tap or a newly added pack does depends on m_stage, which passes through Rustles, Deals
 * and Done for each pack, with Waits before the first and between two.
 */
#include <algorithm>
#include <deque>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/widgets/Button.h"
#include "game/events/CardPacks.h"
#include "game/events/petcards/PetCardItem.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/SideButtons.h"

namespace {
// Shows the packs that were opened, one after another: the album's pet tears at them, and their cards jump out. They are the
// player's already.
class PetCardGetDlg : public BaseDialog {
public:
    void OnCreate() override;
    void InitUI() override { Start(Begin()); }
    // More may come while it is open.
    void OpenItemList(const std::vector<DrawnPack>& packs);
    // A tap skips the rustling; when all is seen, it leaves.
    void ClickCloseEvent();

private:
    // Taps count only in Rustles, where they skip, and in Done, where they close.
    enum Stage { Waits, Rustles, Deals, Done };
    bool IsOnTop() const;
    Task Begin();
    void MovePet(float x);
    void StarPlay();
    void ShowCards(bool atOnce);
    void Jump(Object& card, const DrawnCard& drawn, float delay) const;
    // New, or worth some points
    static void Mark(const Object& card, const DrawnCard& drawn);
    void AniAllComplete();
    const std::vector<Object*>& Cards() const { return At<Object>("view/content").Children(); }

    std::deque<DrawnPack> m_packs;  // the first one is on the screen
    Stage m_stage = Waits;
};
}
COMPONENT(PetCardGetDlg, BaseDialog, ClickCloseEvent);

static const bool s_opener = DialogManager::Add("OpenGetPetCardDlg", {
    .layout = "PetCardGetDlg", .again = DialogManager::Again::Same, .sound = "popup_open",
    .pass = [](Object& dialog, const Value& packs) {
        dialog.Get<PetCardGetDlg>()->OpenItemList(packs.To<std::vector<DrawnPack>>());
    }});

void PetCardGetDlg::OnCreate() {
    BaseDialog::OnCreate();
    for (Object* card : Cards()) {
        card->SetActive(false);
        card->Get<Button>()->clicked.Listen(this, [this] { ClickCloseEvent(); });  // "Tap to continue" means the cards, too
    }
}

void PetCardGetDlg::OpenItemList(const std::vector<DrawnPack>& packs) {
    m_packs.insert(m_packs.end(), packs.begin(), packs.end());
    // Only in Done must the play be set going again; in the other stages the step under way comes
    // to the new packs by itself.
    if (m_stage == Done)
        AniAllComplete();
}

bool PetCardGetDlg::IsOnTop() const {
    const auto& screens = Owner().Parent()->Children();
    return std::none_of(screens.begin() + Owner().SiblingIndex() + 1, screens.end(),
                        [](const Object* above) { return above->Shown() && above->Get<BaseDialog>(); });
}

// Where the packs were among other rewards, these are seen first.
Task PetCardGetDlg::Begin() {
    // Later siblings lie above, so min moves the dialog down only if it is above the rewards; one
    // already below them stays.
    if (auto rewards = Scene::Find("NewGetRewardDlg"))
        Owner().SetSiblingIndex(std::min(Owner().SiblingIndex(), rewards->SiblingIndex()));
    if (Rec<PetConfig> pet = PetConfig::Of(PetSystemCtl::petOfAlbum()))
        At<Figure>("view/pet").SetData(pet->Figure(1));
    Owner().SetAlpha(0);
    co_await Until([this] { return IsOnTop(); });
    Owner().SetAlpha(1);
    StarPlay();
}

// Beside the pack, or into the middle when that is gone
void PetCardGetDlg::MovePet(float x) { MoveLocalX(&At<Object>("view/pet"), x, 0.25f).SetEase(Ease::OutSine); }

void PetCardGetDlg::StarPlay() {
    static constexpr const char* kSkins[] = {"1he", "2he", "3he", "5he", "4he"};
    constexpr int kFirst = 12011;
    if (m_packs.empty())
        return CloseAction();
    m_stage = Rustles;
    for (Object* card : Cards())
        card->SetActive(false);
    At<Object>("view/effetnode").SetActive(false);
    auto& pack = At<Figure>("view/pack");
    pack.Owner().SetActive(true);
    // Ids count from 12011, and the last two skins are not in numeric order: 12014 takes "5he",
    // 12015 takes "4he". An id outside these five would read past the array.
    pack.SetSkin(kSkins[m_packs.front().pack - kFirst]);
    MovePet(-pack.Owner().LocalPosition().x);
    At<Figure>("view/pet").Play(0, "pull", true);
    pack.Play(0, "stand", false);
    pack.OnClipEnd(this, [this](const std::string&) { ShowCards(false); });
}

void PetCardGetDlg::ShowCards(bool atOnce) {
    constexpr float kWidth = 222, kLargest = 1.35f, kMost = 5;
    // The end of the clip and a tap both lead here; the later one finds another stage, so a pack
    // is dealt once.
    if (m_stage != Rustles)
        return;
    m_stage = Deals;
    CardPacks::shown(m_packs.front().pack, At<Object>("view/pack").Position());
    At<Object>("view/pack").SetActive(false);
    MovePet(0);
    At<Figure>("view/pet").Play(0, "z-kaixin", true);
    At<Object>("view/effetnode").SetActive(true);
    const auto& drawn = m_packs.front().cards;
    // Up to three cards are shown at 1.35; more shrink the row, four to 5 / 4 = 1.25 and five to
    // 1.
    At<Object>("view/content").SetLocalScale(std::min(kLargest, kMost / float(drawn.size())));
    for (size_t i = 0; i < drawn.size(); ++i) {
        Object& card = *Cards().at(i);
        card.Get<PetCardItem>()->Show(drawn[i].card);
        card.SetActive(true);
        // The row is centred on 0: three cards lie at -222, 0 and 222, four at -333, -111, 111 and
        // 333.
        card.SetLocalPosition({(float(i) - float(drawn.size() - 1) / 2) * kWidth, 0});
        if (atOnce)
            Mark(card, drawn[i]);
        else
            Jump(card, drawn[i], 0.08f * float(i));
    }
    // One second outlasts the flights: a fifth card starts after 0.32 seconds and lands at 0.62,
    // before the next pack can reuse it.
    After(&Owner(), 1, [this] {
        m_stage = Done;
        AniAllComplete();
    });
}

void PetCardGetDlg::Jump(Object& card, const DrawnCard& drawn, float delay) const {
    constexpr float kFlight = 0.3f;
    // Read before the card is put on the pack, which overwrites its place in the row.
    Vec3 place = card.LocalPosition();
    card.SetPosition(At<Object>("view/pack").Position());
    card.SetLocalScale(0);
    MoveLocal(&card, place, kFlight).SetDelay(delay);
    ScaleTo(&card, 1, kFlight).SetEase(Ease::OutBack).SetDelay(delay).OnEnd([&card, drawn] { Mark(card, drawn); });
}

// Must follow PetCardItem::Show, which turns all marks off.
void PetCardGetDlg::Mark(const Object& card, const DrawnCard& drawn) {
    if (drawn.again)
        card.Get<PetCardItem>()->ShowScoreItem(PetAlbum::kScoreOf[drawn.card.star - 1]);
    else
        card.Get<PetCardItem>()->ShowNewFlg(true);
}

void PetCardGetDlg::AniAllComplete() {
    constexpr float kLook = 0.6f;
    // The pack on the screen is still queued, so a size of 1 means that nothing follows.
    bool more = m_packs.size() > 1;
    At<Object>("view/continue").SetActive(!more);
    if (!more)
        return;
    // Leaving Done keeps a tap from closing the dialog, and OpenItemList from starting a second
    // timer that would drop a pack unseen.
    m_stage = Waits;
    After(&Owner(), kLook, [this] {
        m_packs.pop_front();
        StarPlay();
    });
}

// The cards go where the album waits.
void PetCardGetDlg::ClickCloseEvent() {
    if (m_stage == Rustles)
        return ShowCards(true);
    if (m_stage != Done || Closing())
        return;
    if (Object* album = SideButtons::Of("petActivityBtn"))
        for (Object* card : Cards()) {
            MoveTo(card, album->Position(), 0.3f).SetEase(Ease::InQuad);
            ScaleTo(card, 0.15f, 0.3f);
        }
    CloseAction();
}
