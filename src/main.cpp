#include <cstdlib>
#include <cstring>

#include "engine/app/App.h"
#include "engine/core/Scene.h"

int main(int count, char** arguments) {
    AppOptions options;
    options.title = "Fablemere";
    options.content = CONTENT;
    options.assets = ASSETS;
    for (int i = 1; i < count; ++i) {
        std::string word = arguments[i];
        auto next = [&] { return i + 1 < count ? arguments[++i] : ""; };
        if (word == "--headless")
            options.headless = true;
        else if (word == "--script")
            options.script = next();
        else if (word == "--scene")
            Scene::Load(next());
    }
    if (!App::Open(options))
        return 1;
    int result = App::Run();
    App::Close();
    return result;
}
