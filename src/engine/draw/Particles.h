#pragma once

#include <string>
#include <vector>

#include "engine/draw/Visual.h"

// What an effect throws about. Lengths are in the object's units, angles in degrees from the right, upwards.
struct ParticleStyle {
    std::string picture = "skin/sparkle";
    int burst = 12;          // at once
    float perSecond = 0;     // while it goes on
    float duration = 0;      // of the stream; below 0 without end
    float life = 0.7f, lifeSpread = 0.2f;
    float speed = 160, speedSpread = 60;
    float angle = 90, angleSpread = 180;
    float gravity = -200;
    float radius = 0;        // of the place they come from
    float width = 0;         // of the same, when it is a strip
    float size = 32, sizeSpread = 8, endSize = 0;
    float spin = 90;
    std::string color = "#FFFFFF", endColor = "#FFFFFF00";
    bool shines = false;
    bool begun = false;  // long ago: an endless stream is there at once, as weather is
};

// Small pictures that fly apart and fade. It starts anew whenever it is shown, and tells its object's components
// "OnParticleStop" when the last one is gone.
class Particles : public Visual {
public:
    void OnShow() override;
    void OnUpdate() override;

    void SetStyle(ParticleStyle style);
    void Play();
    // At once, with all that is in the air.
    void Stop();
    bool Playing() const { return m_playing; }

protected:
    void Paint(Painter& painter) override;
    Rect Reach() const override;

private:
    struct Particle {
        Vec2 place, speed;
        float age, life, size, turn, spin;
    };
    void Throw();
    void Move(Particle& particle, float seconds) const;

    ParticleStyle m_style;
    std::vector<Particle> m_particles;
    float m_time = 0, m_owed = 0;
    bool m_playing = false;
};
