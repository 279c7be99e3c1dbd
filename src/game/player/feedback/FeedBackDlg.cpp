/*
 * Shows either the writing panel or the reply panel by the state of the tab toggles, and shows a
 * picture enlarged on request. FeedPanel asks for that picture by sending ShowFeedPanel upwards.
 */
#include "game/player/feedback/FeedBackDlg.h"

#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Toggle.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"

COMPONENT(FeedBackDlg, BaseDialog, OnValueChanged, ShowFeedPanel, CloseShowPanel);

static const bool s_opener = DialogManager::Add("OpenFeedbackDlg", {
    .layout = "FeedbackDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

void FeedBackDlg::InitUI() {
    int tab = CommondInfo::hasNoReadInfo() ? 1 : 0;
    Owner().Find("view/tabs")->ChildAt(tab)->Get<Toggle>()->SetOn(true);
    // Called directly as well, so the panels are right even if the toggle was already on.
    OnValueChanged(tab);
}

// Whoever marks unread replies looks again.
void FeedBackDlg::OnDestroy() { EventManager::dispatchEvent(EventType::DOWNLOADEFEEDBACKLIST); }

// The tab number is ignored: the toggle of child 1 decides, so a call for either tab gives the
// same result.
void FeedBackDlg::OnValueChanged(int) {
    bool replies = Owner().Find("view/tabs")->ChildAt(1)->Get<Toggle>()->IsOn();
    feedPanel->SetActive(!replies);
    backPanel->SetActive(replies);
}

void FeedBackDlg::ShowFeedPanel(const std::string& picture) {
    constexpr float kMargin = 40;
    m_showpanel->SetActive(true);
    auto shown = m_showpanel->Find("Image");
    shown->SetSize(Owner().Size() - Vec2(kMargin, kMargin));
    shown->Get<Image>()->SetPicture(picture);
    shown->Get<Image>()->Fit();
}

void FeedBackDlg::CloseShowPanel() { m_showpanel->SetActive(false); }
