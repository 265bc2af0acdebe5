#include "engine/draw/Outlines.h"

#include <algorithm>

namespace engine {

namespace {

float Cross(Vector2 a, Vector2 b)
{
    return a.x * b.y - a.y * b.x;
}

Vector2 Unit(Vector2 vector)
{
    const float length = glm::length(vector);
    return length > 0 ? vector / length : Vector2(0);
}

bool IsInside(Vector2 point, Vector2 a, Vector2 b, Vector2 c)
{
    return Cross(b - a, point - a) >= 0 && Cross(c - b, point - b) >= 0 && Cross(a - c, point - c) >= 0;
}

// Whether the corner can be taken off a shape that goes round clockwise on the screen.
bool IsEar(std::span<const Vector2> points, std::span<const uint32_t> order, size_t i)
{
    const size_t count = order.size();
    const uint32_t a = order[(i + count - 1) % count], b = order[i], c = order[(i + 1) % count];
    if (Cross(points[b] - points[a], points[c] - points[b]) <= 0) return false;
    return std::none_of(order.begin(), order.end(), [&](uint32_t each) {
        return each != a && each != b && each != c && IsInside(points[each], points[a], points[b], points[c]);
    });
}

Rect BoxOf(std::span<const Vector2> points)
{
    Vector2 low = points[0], high = low;
    for (Vector2 point : points) {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Cuts the shape into triangles, one ear after the other.
void Fill(Batch& batch, std::span<const Vector2> points, const Paint& paint, const Rect& box)
{
    static std::vector<uint32_t> order;
    order.resize(points.size());
    for (uint32_t i = 0; i < order.size(); i++)
        order[i] = i;
    while (order.size() > 2) {
        const size_t count = order.size();
        size_t ear = 0;
        while (ear < count && !IsEar(points, order, ear))
            ear++;
        if (ear == count) ear = 0; // corners in one line
        batch.Add(std::initializer_list<Batch::Corner>{
            batch.MakeCorner(points[order[(ear + count - 1) % count]], paint, box, false),
            batch.MakeCorner(points[order[ear]], paint, box, false),
            batch.MakeCorner(points[order[(ear + 1) % count]], paint, box, false)});
        order.erase(order.begin() + static_cast<ptrdiff_t>(ear));
    }
}

}

Vector2 Outlines::Mitre(Vector2 before, Vector2 at, Vector2 after)
{
    const Vector2 in = Unit(at - before), out = Unit(after - at);
    const Vector2 a(in.y, -in.x), b(out.y, -out.x), sum = a + b;
    const float length = glm::dot(sum, sum);
    if (length == 0) return a;
    return sum * std::min(2 / length, 3 / std::sqrt(length));
}

void Outlines::AddStrip(Batch& batch, std::span<const Vector2> a, std::span<const Vector2> b, const Paint& paint,
                        const Rect& box)
{
    const float half = 0.5f / batch.GetDensity();
    Batch::Corner before[4];
    for (size_t i = 0; i < a.size(); i++) {
        const Vector2 across = (b[i] - a[i]) / std::max(glm::length(b[i] - a[i]), 0.0001f) * half;
        const Vector2 places[] = {a[i] - across, a[i] + across, b[i] - across, b[i] + across};
        Batch::Corner row[4];
        for (int j = 0; j < 4; j++)
            row[j] = batch.MakeCorner(places[j], paint, box, j == 0 || j == 3);
        for (int j = 0; i > 0 && j < 3; j++)
            batch.Add(std::initializer_list<Batch::Corner>{before[j], before[j + 1], row[j + 1], row[j]});
        std::copy(row, row + 4, before);
    }
}

void Outlines::AddPolygon(Batch& batch, std::span<Vector2> points, const Paint& paint)
{
    const size_t count = points.size();
    float area = 0;
    for (size_t i = 0; i < count; i++)
        area += Cross(points[i], points[(i + 1) % count]);
    if (area < 0) std::reverse(points.begin(), points.end());

    // The edge fades over one pixel.
    static std::vector<Vector2> inner;
    const Rect box = BoxOf(points);
    const float half = 0.5f / batch.GetDensity();
    inner.clear();
    for (size_t i = 0; i < count; i++)
        inner.push_back(points[i] - Mitre(points[(i + count - 1) % count], points[i], points[(i + 1) % count]) * half);
    for (size_t i = 0; i < count; i++) {
        const size_t j = (i + 1) % count;
        batch.Add(std::initializer_list<Batch::Corner>{batch.MakeCorner(inner[i], paint, box, false),
                                                       batch.MakeCorner(inner[j], paint, box, false),
                                                       batch.MakeCorner(points[j] * 2.f - inner[j], paint, box, true),
                                                       batch.MakeCorner(points[i] * 2.f - inner[i], paint, box, true)});
    }
    Fill(batch, inner, paint, box);
}

}
