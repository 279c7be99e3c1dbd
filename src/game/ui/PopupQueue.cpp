#include "game/ui/PopupQueue.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Registry.h"
#include "engine/core/Scene.h"
#include "engine/input/Touch.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/BaseStoryDialog.h"
#include "game/ui/GuideBase.h"

COMPONENT(PopupQueue, Component);

constexpr float kBreath = 0.5f;  // after what the player does, until something comes by itself

static Registry<int, PopupQueue::Opener>& Openers() {
    static Registry<int, PopupQueue::Opener> openers("the popups' number");
    return openers;
}

bool PopupQueue::AddOpener(int dlgId, Opener opener, CodePlace code) {
    return Openers().Add(dlgId, std::move(opener), code);
}

void PopupQueue::AddDlgToList(const DlgInfo& info) {
    m_dliList.push_back(info);
    Begin();
}

void PopupQueue::AddLast(const DlgInfo& info) {
    m_dliList.insert(m_dliList.begin(), info);
    Begin();
}

void PopupQueue::OpenDiaogByName(const std::string& dlgname, int index, std::function<Object*()> open) {
    auto* queue = Scene::Find<PopupQueue>();
    if (!queue || std::ranges::find(queue->waitList, dlgname, &OpenListInfo::dlgname) != queue->waitList.end())
        return;
    auto place = std::ranges::upper_bound(queue->waitList, index, {}, &OpenListInfo::index);
    queue->waitList.insert(place, {dlgname, index, std::move(open)});
    queue->Begin();
}

void PopupQueue::Begin() {
    if (!m_opening.Running())
        m_opening = Start(OpenDlog());
}

void PopupQueue::DropFromList(int id) {
    if (auto* queue = Scene::Find<PopupQueue>())
        std::erase_if(queue->m_dliList, [=](const DlgInfo& info) { return info.dlgId == id; });
}

template <class Fits>
bool PopupQueue::Any(Fits fits) const {
    return (Showing() && fits(m_dlgInfo)) || std::any_of(m_dliList.begin(), m_dliList.end(), fits);
}

bool PopupQueue::IsInDlg(int type, int data) const {
    return Any([=](const DlgInfo& info) { return info.dlgId == type && info.data == data; });
}

bool PopupQueue::IsInDlgList(int id) const {
    return Any([=](const DlgInfo& info) { return info.dlgId == id; });
}

// By a dialog, a story, a lesson, a guide, the magnet, a journey, or what waits for something outside the game.
static bool Covers(const Object* part) {
    return part->Shown() && (part->Get<BaseDialog>() || part->Get<BaseStoryDialog>() || part->Get<GuideBase>() ||
                             part->Name() == "guideDlg" || part->Name() == "topMask" || part->Name() == "MagentPanel" ||
                             part->Name() == "prefab_loading");
}

bool PopupQueue::MapCovered() {
    const auto& parts = Scene::Find("Canvas")->Children();
    return std::any_of(parts.begin(), parts.end(), Covers);
}

bool PopupQueue::Covered() const { return Showing() || Touches::Count() > 0 || MapCovered(); }

Task PopupQueue::OpenDlog() {
    while (!m_dliList.empty() || !waitList.empty()) {
        co_await (Covered() ? Seconds(kBreath) : NextFrame());
        if (!Covered())
            Guard("popup", [this] { OpenNext(); });
    }
}

void PopupQueue::OpenNext() {
    m_dlgInfo = {};
    if (!waitList.empty()) {
        auto open = std::move(waitList.front().open);
        waitList.erase(waitList.begin());
        m_dialog = open();
    } else if (!m_dliList.empty()) {
        m_dlgInfo = m_dliList.back();
        m_dliList.pop_back();
        if (const Opener* opener = Openers().Find(m_dlgInfo.dlgId))
            m_dialog = (*opener)(m_dlgInfo);
    }
}
