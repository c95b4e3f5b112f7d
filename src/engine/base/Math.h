#pragma once

#include <cmath>
#include <cstdint>

namespace engine {

// Vectors for drawing and for play alike. Arithmetic runs in single precision in the written order, and takes
// nothing from the C library but sqrt, which is exact: seeded battles must repeat to the bit on every machine.

struct Vec2 {
    float x = 0, y = 0;
    friend constexpr bool operator==(const Vec2&, const Vec2&) = default;
};
constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vec2 operator*(Vec2 a, float s) { return {a.x * s, a.y * s}; }
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
inline float Length(Vec2 v) { return std::sqrt(Dot(v, v)); }

struct Vec3 {
    float x = 0, y = 0, z = 0;
    friend constexpr bool operator==(const Vec3&, const Vec3&) = default;
    constexpr Vec3& operator+=(Vec3 b) { return *this = {x + b.x, y + b.y, z + b.z}; }
    constexpr Vec3& operator-=(Vec3 b) { return *this = {x - b.x, y - b.y, z - b.z}; }
    constexpr Vec3& operator*=(float s) { return *this = {x * s, y * s, z * s}; }
};
constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vec3 operator-(Vec3 a) { return {-a.x, -a.y, -a.z}; }
constexpr Vec3 operator*(Vec3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
constexpr Vec3 operator*(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline float Length(Vec3 v) { return std::sqrt(Dot(v, v)); }
/// A vector shorter than 1e-5 gives zero.
inline Vec3 Normalized(Vec3 v) {
    const float length = Length(v);
    return length > 1e-5f ? Vec3{v.x / length, v.y / length, v.z / length} : Vec3();
}
constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }

struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;
    friend constexpr bool operator==(const Vec4&, const Vec4&) = default;
};

/// Straight (not premultiplied) colour, each part from 0 to 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    friend constexpr bool operator==(const Color&, const Color&) = default;

    static constexpr Color Rgb(uint32_t rrggbb) { return {Part(rrggbb >> 16), Part(rrggbb >> 8), Part(rrggbb), 1}; }
    static constexpr Color Rgba(uint32_t rrggbbaa) {
        return {Part(rrggbbaa >> 24), Part(rrggbbaa >> 16), Part(rrggbbaa >> 8), Part(rrggbbaa)};
    }
    /// Bytes r, g, b, a in memory, as vertices and pixels hold them.
    constexpr uint32_t Packed() const { return Byte(r) | Byte(g) << 8 | Byte(b) << 16 | Byte(a) << 24; }

private:
    static constexpr float Part(uint32_t v) { return float(v & 255) / 255.0f; }
    static constexpr uint32_t Byte(float v) { return v <= 0 ? 0u : v >= 1 ? 255u : uint32_t(v * 255.0f + 0.5f); }
};
constexpr Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
constexpr Color Lerp(Color a, Color b, float t) { return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)}; }

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    friend constexpr bool operator==(const Rect&, const Rect&) = default;
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
};

struct Quat {
    float x = 0, y = 0, z = 0, w = 1;
    friend constexpr bool operator==(const Quat&, const Quat&) = default;
};
constexpr Quat operator*(Quat a, Quat b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x,
            a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}
constexpr Quat Conjugate(Quat q) { return {-q.x, -q.y, -q.z, q.w}; }
constexpr Vec3 Rotate(Quat q, Vec3 v) {
    const Vec3 u{q.x, q.y, q.z};
    const Vec3 t = Cross(u, v) * 2.0f;
    return v + t * q.w + Cross(u, t);
}

/// Column-major, as the graphics interface takes it: element (row r, column c) is m[c * 4 + r]. Right-handed, y up, -z ahead.
struct Mat4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    friend constexpr bool operator==(const Mat4&, const Mat4&) = default;

    static Mat4 Compose(Vec3 position, Quat rotation, Vec3 scale);
    static Mat4 Perspective(float verticalDegrees, float aspect, float near, float far);
    static Mat4 Orthographic(float left, float right, float bottom, float top, float near, float far);
    static Mat4 LookAt(Vec3 eye, Vec3 target, Vec3 up);

    Vec3 Point(Vec3 p) const;      // with translation, without division by w
    Vec3 Direction(Vec3 d) const;  // without translation
    Vec4 Transform(Vec4 v) const;
    Mat4 Inverted() const;  // the identity when there is no inverse
};
Mat4 operator*(const Mat4& a, const Mat4& b);

Quat Slerp(Quat a, Quat b, float t);
/// From one arrow to another, turning evenly and changing its length on the way.
Vec3 Swing(Vec3 a, Vec3 b, float t);
Quat AxisAngle(Vec3 axis, float degrees);
/// Turns about z, then x, then y, in degrees.
Quat Euler(Vec3 degrees);
/// The turn that looks along `forward` (+z ahead for objects) with `up` above.
Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});

inline constexpr float Pi = 3.14159265f;
constexpr float Clamp(float v, float low, float high) { return v < low ? low : v > high ? high : v; }
constexpr float Clamp01(float v) { return Clamp(v, 0, 1); }

/// Sine and the others for play: the same bits on every machine, unlike the C library's. Accurate to about 1e-7.
namespace exact {
float Sin(float radians);
float Cos(float radians);
float Atan2(float y, float x);
float Acos(float v);
float Exp(float v);
float Log(float v);
float Pow(float base, float exponent);
/// Truncates; what does not fit gives the nearest end of the range, NaN gives 0.
int32_t ToInt(float v);
int32_t ToInt(double v);
int64_t ToInt64(double v);
}  // namespace exact

}  // namespace engine
