/*
 * Opens dialogs under the canvas, by layout or by the name of an opener. Call finds the opener,
 * lets it choose a layout, looks for a dialog that is there already, opens one or shows the old
 * one again, names it and hands over the data last. It gives null when nothing opens, also when
 * Again::Nothing meets a dialog that is there.
 */
#include "game/ui/DialogManager.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Log.h"
#include "engine/core/Registry.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"
#include "game/ui/BaseDialog.h"

// Built at its first use, since openers are added from static initialisers in other files, whose
// order isn't fixed.
static Registry<std::string, DialogManager::Opener>& Known() {
    static Registry<std::string, DialogManager::Opener> openers("the dialogs' opener");
    return openers;
}

bool DialogManager::HasOpener(const std::string& name) { return Known().Find(name); }

bool DialogManager::Add(const std::string& name, Opener opener, CodePlace code) {
    return Known().Add(name, std::move(opener), code);
}

Object* DialogManager::Find(const std::string& name) {
    auto canvas = Scene::Find("Canvas");
    for (Object* dialog : canvas ? canvas->Children() : std::vector<Object*>())
        if (auto base = dialog->Get<BaseDialog>(); dialog->Name() == name && !(base && base->Ending()))
            return dialog;
    return nullptr;
}

Object* DialogManager::Call(const std::string& name, const Value& data) {
    const Opener* known = Known().Find(name);
    if (!known)
        return nullptr;
    const Opener& opener = *known;
    std::string layout = opener.layout;
    if (opener.choose)
        Guard(name, [&] { layout = opener.choose(data); });
    if (layout.empty())
        return nullptr;
    // With a choose and no name, each layout counts as a dialog of its own for again.
    std::string called = opener.name.empty() ? layout : opener.name;
    Object* dialog = opener.again == Again::Another ? nullptr : Find(called);
    if (dialog && opener.again == Again::Nothing)
        return nullptr;
    if (!dialog)
        dialog = Open(layout, opener.sound);
    else if (auto base = dialog->Get<BaseDialog>())
        base->ShowAgain();
    if (!dialog)
        return nullptr;
    // This is the name that Find compares at the next call.
    dialog->SetName(called);
    if (opener.pass)
        Guard(name, [&] { opener.pass(*dialog, data); });
    return dialog;
}

Object* DialogManager::Open(const std::string& layout, const std::string& sound) {
    auto canvas = Scene::Find("Canvas");
    if (!Layouts::Exists(layout)) {
        LogWarn("no dialog \"%s\"", layout.c_str());
        return nullptr;
    }
    Object* dialog = canvas ? Layouts::Create(layout, canvas) : nullptr;
    if (dialog && !sound.empty())
        Sounds::Play(sound);
    return dialog;
}
