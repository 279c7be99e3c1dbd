/*
 * Simulates short-lived particles and paints them as copies of one picture. Play empties the list
 * and throws the burst; each update then adds what the stream owes, moves and ages the particles,
 * and removes those whose life is over. When none is left and the stream has ended, Stop clears up
 * and sends "OnParticleStop". Paint only reads the state, so each change to it is followed by
 * Repaint.
 */
#include "engine/draw/Particles.h"

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/draw/Painter.h"

COMPONENT(Particles, Visual, Play, Stop);

void Particles::OnShow() {
    Visual::OnShow();
    Play();
}

// A new style starts everything anew if the component is running; otherwise it waits for the next
// Play.
void Particles::SetStyle(ParticleStyle style) {
    m_style = std::move(style);
    if (Running())
        Play();
}

void Particles::Play() {
    m_particles.clear();
    m_time = m_owed = 0;
    m_playing = true;
    for (int i = 0; i < m_style.burst; ++i)
        Throw();
    // Fills the air as if the stream had run for one life: with life 2 and 4 a second, particles
    // aged 2, 1.75 and so on down to 0.25 are thrown and moved on by their age.
    if (m_style.begun)
        for (float age = m_style.life; age > 0; age -= 1 / m_style.perSecond) {
            Throw();
            Move(m_particles.back(), age);
        }
    Repaint();
}

void Particles::Throw() {
    auto spread = [](float middle, float by) { return middle + Random::Range(-by, by); };
    float angle = spread(m_style.angle, m_style.angleSpread) * 0.01745329f;
    float speed = spread(m_style.speed, m_style.speedSpread);
    Vec2 way{std::cos(angle), std::sin(angle)};
    // Paint divides by the life, so it may not come to 0, however wide the spread is.
    float life = std::max(0.05f, spread(m_style.life, m_style.lifeSpread));
    float size = spread(m_style.size, m_style.sizeSpread);
    m_particles.push_back(
        {way * m_style.radius + Vec2(spread(0, m_style.width / 2), 0), way * speed, 0, life, size, Random::Range(0.f, 360.f), spread(0, m_style.spin)});
}

void Particles::Move(Particle& particle, float seconds) const {
    particle.age += seconds;
    particle.speed.y += m_style.gravity * seconds;
    particle.place += particle.speed * seconds;
    particle.turn += particle.spin * seconds;
}

void Particles::OnUpdate() {
    if (!m_playing)
        return;
    float seconds = Clock::Delta();
    m_time += seconds;
    bool streaming = m_style.perSecond > 0 && (m_style.duration < 0 || m_time < m_style.duration);
    // The fraction is carried over to the next frame: 20 a second at 0.016 seconds owes 0.32 a
    // frame, so the fourth throws one and keeps 0.28.
    if (streaming)
        for (m_owed += m_style.perSecond * seconds; m_owed >= 1; --m_owed)
            Throw();
    for (Particle& particle : m_particles)
        Move(particle, seconds);
    std::erase_if(m_particles, [](const Particle& particle) { return particle.age >= particle.life; });
    Repaint();
    if (m_particles.empty() && !streaming)
        Stop();
}

void Particles::Stop() {
    // A second call does nothing, so the message goes out once for each Play. It is sent last,
    // when everything is cleared, so that a listener may call Play again.
    if (!std::exchange(m_playing, false))
        return;
    m_particles.clear();
    Repaint();
    Owner().Send("OnParticleStop");
}

// The farthest that a particle can get, in every direction: the start, the flight, the fall and
// its own size. The default style gives 198 + 81 + 40 = 319.
Rect Particles::Reach() const {
    float life = m_style.life + m_style.lifeSpread, speed = std::abs(m_style.speed) + m_style.speedSpread;
    float size = std::max(m_style.size + m_style.sizeSpread, m_style.endSize);
    float far = m_style.radius + m_style.width / 2 + speed * life + std::abs(m_style.gravity) * life * life / 2 + size;
    return Rect().Grown(far, far);
}

void Particles::Paint(Painter& painter) {
    const Picture* picture = Pictures::Find(m_style.picture, painter.shade);
    if (!picture)
        return;
    Color from = Color::Hex(m_style.color), to = Color::Hex(m_style.endColor);
    if (m_style.shines)
        painter.blend = Blend::Add;
    float largest = std::max(m_style.size + m_style.sizeSpread, m_style.endSize);
    std::vector<PaintedQuad> quads;
    // The picture is laid out once, in a box of one unit around the origin, and each particle only
    // transforms those quads. The pixels are multiplied by the largest size because that one unit
    // grows to it.
    Painter(quads, painter.pixels * largest).Draw(*picture, {-.5f, -.5f, 1, 1});
    for (const Particle& particle : m_particles) {
        float part = particle.age / particle.life;
        // Size goes evenly from the particle's own to the common end: 32 towards 0 is 16 at half
        // its life.
        float size = particle.size + (m_style.endSize - particle.size) * part;
        Affine place = Affine::Of(particle.place, particle.turn, {size, size});
        Color color = Mix(from, to, part);
        for (PaintedQuad quad : quads) {
            for (int i = 0; i < 4; ++i) {
                quad.places[i] = place * quad.places[i];
                quad.colors[i] = color;
            }
            painter.Put(quad);
        }
    }
}
