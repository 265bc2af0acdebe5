/*
 * Builds a strip of quads between two rows of points, with a rim one pixel wide along both edges,
 * and works out how far a corner must move for both its sides to move by one.
 */
#include "engine/draw/Outlines.h"

#include <algorithm>

namespace engine {

static Vector2 Unit(Vector2 vector)
{
    const float length = glm::length(vector);
    return length > 0 ? vector / length : Vector2(0);
}

Vector2 Outlines::Mitre(Vector2 before, Vector2 at, Vector2 after)
{
    const Vector2 in = Unit(at - before), out = Unit(after - at);
    const Vector2 a(in.y, -in.x), b(out.y, -out.x), sum = a + b;
    const float length = glm::dot(sum, sum);
    if (length == 0) return a;
    // At a right angle sum may be (1, -1), length is 2 and the factor 1. The second term keeps the
    // result of a very sharp corner at a length of 3.
    return sum * std::min(2 / length, 3 / std::sqrt(length));
}

void Outlines::AddStrip(Batch& batch, std::span<const Vector2> a, std::span<const Vector2> b, const Paint& paint,
                        const Rect& box)
{
    const float half = 0.5f / batch.GetDensity();
    Batch::Corner before[4];
    for (size_t i = 0; i < a.size(); i++) {
        // The lower bound keeps two points that coincide from dividing by zero.
        const Vector2 across = (b[i] - a[i]) / std::max(glm::length(b[i] - a[i]), 0.0001f) * half;
        const Vector2 places[] = {a[i] - across, a[i] + across, b[i] - across, b[i] + across};
        Batch::Corner row[4];
        for (int j = 0; j < 4; j++)
            row[j] = batch.MakeCorner(places[j], paint, box, j == 0 || j == 3);
        // The first row has nothing before it, so quads start with the second.
        for (int j = 0; i > 0 && j < 3; j++)
            batch.Add(std::initializer_list<Batch::Corner>{before[j], before[j + 1], row[j + 1], row[j]});
        std::copy(row, row + 4, before);
    }
}

}
