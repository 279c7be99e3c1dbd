#include "game/core/StepItems.h"

#include <algorithm>
#include <vector>

#include "game/core/PlayerView.h"

using Forms = std::vector<std::vector<std::string>>;

// The first row is the form in the tables.
static const Forms kChapters{{"10811", "10812", "10813"}, {"10821", "10822", "10823"}, {"10831", "10832", "10833"}};
static const Forms kPumpkin{{"10921", "10922", "10923"},
                            {"10931", "10932", "10933"},
                            {"10941", "10942", "10943"},
                            {"10951", "10952", "10953"}};

static int PlaceIn(const Forms& forms, const std::string& id) {
    auto at = std::find(forms[0].begin(), forms[0].end(), id);
    return at == forms[0].end() ? -1 : int(at - forms[0].begin());
}

// A step that has no form of its own leaves the item as the tables name it.
static std::string InStep(const Forms& forms, const std::string& id, int step) {
    int place = PlaceIn(forms, id);
    return place < 0 || step < 0 || step >= int(forms.size()) ? id : forms[size_t(step)][size_t(place)];
}

bool StepItems::IsChapterItem(const std::string& id) { return PlaceIn(kChapters, id) >= 0; }
bool StepItems::IsPumpkinItem(const std::string& id) { return PlaceIn(kPumpkin, id) >= 0; }

std::string StepItems::Current(const std::string& id) {
    if (IsChapterItem(id))
        return InStep(kChapters, id, PlayerView::Now().chapter() - 1);
    return InStep(kPumpkin, id, PlayerView::Now().pumpkinLine());
}
