#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"

class Trail;
struct TrailStep;

// A trail as a part of its event's world. Its "stops" lie where the layout has put them, in the template "stop"; a face shows
// where the player stands. With fewer stops than steps all that is ahead comes nearer with each step, and the first stop is
// the one that was taken last.
class TrailRoad : public Component {
public:
    void Show(Trail& trail);
    void Refresh();
    // Where the player goes next; none at the end
    Object* Next() const;

    std::string looks;  // of the stops, by turns: "trail/ball" is followed by 1 to 5
    float faceHigh = 70;  // above its stop

private:
    struct Place {
        Ref<Object> stop;
        Vec3 position, scale;
    };
    void ShowStop(Object& stop, int index) const;
    void ComeNearer();
    bool IsNear(const Object& stop) const;
    void MoveFace(bool walks);
    const Place* NextPlace() const;
    // The step at the first stop
    int First() const;

    Trail* m_trail = nullptr;
    std::vector<Place> m_places;
    size_t m_next = 0;
};
