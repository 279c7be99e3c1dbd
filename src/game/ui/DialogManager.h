#pragma once

#include <functional>
#include <string>

#include "engine/core/CodePlace.h"
#include "engine/core/Scene.h"

// Opens dialogs under the screen's canvas. Asking for one that doesn't exist opens nothing.
//
// A dialog that other parts of the game ask for has an opener, added by name in the dialog's source file:
//     static const bool s_opener = DialogManager::Add("OpenTiliBankDlg", {
//         .layout = "TiliBankPay", .again = DialogManager::Again::Nothing,
//         .pass = [](Object& dialog, const Value& type) { dialog.Get<TiliBankPay>()->type = type.To<int>(); }});
// The others call it, also before anybody has built that dialog:
//     DialogManager::Call("OpenTiliBankDlg", 2);
class DialogManager {
public:
    // What a call gives while the dialog is there already: one more, none, or the same one, shown again with what the
    // caller gives now.
    enum class Again { Another, Nothing, Same };
    struct Opener {
        std::string layout;
        std::string name = {};  // of the object, when it isn't the layout's
        Again again = Again::Another;
        std::string sound = {};
        // Which layout serves for what the caller gave; "" when this isn't the moment to open any.
        std::function<std::string(const Value& data)> choose = {};
        // Hands over what the caller gave, before the dialog fills itself.
        std::function<void(Object& dialog, const Value& data)> pass = {};
    };
    static bool Add(const std::string& name, Opener opener, CodePlace code = CodePlace::Here());
    static Object* Call(const std::string& name, const Value& data = {});
    static bool HasOpener(const std::string& name);

    // By its layout, for those who know the dialog. There is none when its layout is missing or broken.
    static Object* Open(const std::string& layout, const std::string& sound = "popup_tabs");
    template <class D>
    static Sought<D> Open(const std::string& layout, const std::string& sound = "popup_tabs") {
        return {PartOf<D>(Open(layout, sound)), Scene::Root(), layout};
    }
    // Whether one is there that isn't about to end. A hidden one that waits for its turn counts.
    static bool IsOpen(const std::string& name) { return Find(name); }

private:
    static Object* Find(const std::string& name);
};
