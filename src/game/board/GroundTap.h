#pragma once

struct Touch;

// The finger that has just tapped ground on which nothing stands, or none. Nobody taps who carries something.
const Touch* GroundTap();
