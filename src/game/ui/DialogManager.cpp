#include "game/ui/DialogManager.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"
#include "game/ui/BaseDialog.h"

static std::map<std::string, DialogManager::Opener>& Known() {
    static std::map<std::string, DialogManager::Opener> openers;
    return openers;
}

const std::map<std::string, DialogManager::Opener>& DialogManager::Openers() { return Known(); }

bool DialogManager::Add(const std::string& name, Opener opener) {
    return Known().emplace(name, std::move(opener)).second;
}

Object* DialogManager::Find(const std::string& name) {
    Object* canvas = Scene::Find("Canvas");
    for (Object* dialog : canvas ? canvas->Children() : std::vector<Object*>())
        if (auto* base = dialog->Get<BaseDialog>(); dialog->Name() == name && !(base && base->Ending()))
            return dialog;
    return nullptr;
}

Object* DialogManager::Call(const std::string& name, const Value& data) {
    auto at = Known().find(name);
    if (at == Known().end())
        return nullptr;
    const Opener& opener = at->second;
    std::string layout = opener.layout;
    if (opener.choose)
        Guard(name, [&] { layout = opener.choose(data); });
    if (layout.empty())
        return nullptr;
    std::string called = opener.name.empty() ? layout : opener.name;
    Object* dialog = opener.again == Again::Another ? nullptr : Find(called);
    if (dialog && opener.again == Again::Nothing)
        return nullptr;
    if (!dialog)
        dialog = Open(layout, opener.sound);
    else if (auto* base = dialog->Get<BaseDialog>())
        base->ShowAgain();
    if (!dialog)
        return nullptr;
    dialog->SetName(called);
    if (opener.pass)
        Guard(name, [&] { opener.pass(*dialog, data); });
    return dialog;
}

Object* DialogManager::Open(const std::string& layout, const std::string& sound) {
    Object* canvas = Scene::Find("Canvas");
    Object* dialog = canvas && Layouts::Exists(layout) ? Layouts::Create(layout, canvas) : nullptr;
    if (dialog && !sound.empty())
        Sounds::Play(sound);
    return dialog;
}
