#include "game/ui/PopupQueue.h"

#include <algorithm>
#include <map>

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "game/ui/BaseDialog.h"

COMPONENT(PopupQueue, Component);

static std::map<int, PopupQueue::Opener>& Openers() {
    static std::map<int, PopupQueue::Opener> openers;
    return openers;
}

bool PopupQueue::AddOpener(int dlgId, Opener opener) { return Openers().emplace(dlgId, std::move(opener)).second; }

void PopupQueue::AddDlgToList(const DlgInfo& info) {
    if (std::any_of(m_dlgList.begin(), m_dlgList.end(), [&](const DlgInfo& other) { return other.IsSame(info); }))
        return;
    m_dlgList.push_back(info);
    if (!m_opening.Running())
        m_opening = Start(OpenNext());
}

bool PopupQueue::Covered() const {
    Object* canvas = Scene::Find("Canvas");
    const auto& children = canvas->Children();
    return m_current || canvas->Find("guideDlg") || std::any_of(children.begin(), children.end(), [](Object* child) {
        return child->Shown() && child->Get<BaseDialog>();
    });
}

Task PopupQueue::OpenNext() {
    while (!m_dlgList.empty()) {
        co_await Seconds(1);
        if (Covered())
            continue;
        DlgInfo next = m_dlgList.front();
        m_dlgList.pop_front();
        if (auto opener = Openers().find(next.dlgId); opener != Openers().end())
            Guard("popup", [&] { m_current = opener->second(next); });
    }
}
