/*
 * Builds and inverts matrices, makes and blends rotations, and works out sine, logarithm and the
 * like from series instead of the C library. The matrix and rotation code takes its trigonometry
 * from `exact`, so it repeats to the bit as well. The functions in `exact` reduce the argument to
 * a short range, sum a series there in double, and round to float at the end.
 */
#include "engine/base/Math.h"

#include <bit>
#include <limits>

namespace engine {

// The columns are the scaled, then rotated axes, and last the position: a point is scaled first,
// then turned, then moved.
Mat4 Mat4::Compose(Vec3 p, Quat q, Vec3 s) {
    const Vec3 x = Rotate(q, {s.x, 0, 0}), y = Rotate(q, {0, s.y, 0}), z = Rotate(q, {0, 0, s.z});
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, p.x, p.y, p.z, 1}};
}

Mat4 Mat4::Perspective(float verticalDegrees, float aspect, float near, float far) {
    // Half the angle in radians, hence 360: 60 degrees give 30, and f = 1 / tan(30°) = 1.732.
    const float half = verticalDegrees * Pi / 360.0f;
    const float f = exact::Cos(half) / exact::Sin(half);
    Mat4 r{};
    r.m[0] = f / aspect;
    r.m[5] = f;
    // With w = -z from m[11], z = -near ends at -1 and z = -far at 1 after the division by w.
    r.m[10] = (far + near) / (near - far);
    r.m[11] = -1;
    r.m[14] = 2 * far * near / (near - far);
    // A fresh Mat4 is the identity, so this 1 must go, or w would be 1 - z.
    r.m[15] = 0;
    return r;
}

Mat4 Mat4::Orthographic(float left, float right, float bottom, float top, float near, float far) {
    Mat4 r{};
    r.m[0] = 2 / (right - left);
    r.m[5] = 2 / (top - bottom);
    r.m[10] = -2 / (far - near);
    r.m[12] = -(right + left) / (right - left);
    r.m[13] = -(top + bottom) / (top - bottom);
    r.m[14] = -(far + near) / (far - near);
    return r;
}

Mat4 Mat4::LookAt(Vec3 eye, Vec3 target, Vec3 up) {
    // The camera looks along -z, so its z axis points from the target back to the eye.
    const Vec3 back = Normalized(eye - target);
    const Vec3 right = Normalized(Cross(up, back));
    const Vec3 above = Cross(back, right);
    // The axes lie in the rows, which undoes the camera's turn; the dot products then undo its
    // position.
    return {{right.x, above.x, back.x, 0, right.y, above.y, back.y, 0, right.z, above.z, back.z, 0, -Dot(right, eye), -Dot(above, eye),
             -Dot(back, eye), 1}};
}

Vec3 Mat4::Point(Vec3 p) const {
    return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
            m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
}

Vec3 Mat4::Direction(Vec3 d) const {
    return {m[0] * d.x + m[4] * d.y + m[8] * d.z, m[1] * d.x + m[5] * d.y + m[9] * d.z, m[2] * d.x + m[6] * d.y + m[10] * d.z};
}

Vec4 Mat4::Transform(Vec4 v) const {
    const auto row = [&](int r) { return m[r] * v.x + m[4 + r] * v.y + m[8 + r] * v.z + m[12 + r] * v.w; };
    return {row(0), row(1), row(2), row(3)};
}

// The product applies b first, then a.
Mat4 operator*(const Mat4& a, const Mat4& b) {
    Mat4 r;
    for (int c = 0; c < 4; ++c)
        for (int row = 0; row < 4; ++row)
            r.m[c * 4 + row] =
                a.m[row] * b.m[c * 4] + a.m[4 + row] * b.m[c * 4 + 1] + a.m[8 + row] * b.m[c * 4 + 2] + a.m[12 + row] * b.m[c * 4 + 3];
    return r;
}

Mat4 Mat4::Inverted() const {
    // Gauss-Jordan with the largest pivot of each column.
    double a[4][8];
    for (int r = 0; r < 4; ++r)
        for (int c = 0; c < 4; ++c) {
            // Left half the matrix by rows, right half the identity. Each step is done to both
            // halves, so row swaps need no record.
            a[r][c] = m[c * 4 + r];
            a[r][c + 4] = r == c;
        }
    for (int c = 0; c < 4; ++c) {
        int pivot = c;
        for (int r = c + 1; r < 4; ++r)
            if (std::abs(a[r][c]) > std::abs(a[pivot][c])) pivot = r;
        // Even the largest entry is zero: the matrix has no inverse.
        if (a[pivot][c] == 0) return {};
        for (int k = 0; k < 8; ++k) std::swap(a[c][k], a[pivot][k]);
        const double scale = 1 / a[c][c];
        for (double& v : a[c]) v *= scale;
        for (int r = 0; r < 4; ++r) {
            // Rows above the pivot are cleared too, so the left half ends as the identity and the
            // right half as the inverse.
            if (r == c) continue;
            const double f = a[r][c];
            for (int k = 0; k < 8; ++k) a[r][k] -= f * a[c][k];
        }
    }
    Mat4 result;
    for (int r = 0; r < 4; ++r)
        for (int c = 0; c < 4; ++c) result.m[c * 4 + r] = float(a[r][c + 4]);
    return result;
}

Quat Slerp(Quat a, Quat b, float t) {
    float dot = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    // q and -q are the same turn; flipping one takes the shorter way round.
    if (dot < 0) {
        b = {-b.x, -b.y, -b.z, -b.w};
        dot = -dot;
    }
    float wa = 1 - t, wb = t;
    // Nearer than about 1.8 degrees the sine gets too small to divide by, so the plain weights
    // serve, and the division by the length below makes up for them.
    if (dot < 0.9995f) {
        const float angle = exact::Acos(dot);
        const float sine = exact::Sin(angle);
        wa = exact::Sin(angle * (1 - t)) / sine;
        wb = exact::Sin(angle * t) / sine;
    }
    const Quat q{a.x * wa + b.x * wb, a.y * wa + b.y * wb, a.z * wa + b.z * wb, a.w * wa + b.w * wb};
    const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
    return {q.x / length, q.y / length, q.z / length, q.w / length};
}

Quat AxisAngle(Vec3 axis, float degrees) {
    const float half = degrees * Pi / 360.0f;
    const Vec3 v = Normalized(axis) * exact::Sin(half);
    return {v.x, v.y, v.z, exact::Cos(half)};
}

Quat Euler(Vec3 d) { return AxisAngle({0, 1, 0}, d.y) * AxisAngle({1, 0, 0}, d.x) * AxisAngle({0, 0, 1}, d.z); }

Vec3 Swing(Vec3 a, Vec3 b, float t) {
    const float from = Length(a), to = Length(b);
    if (from <= 0 || to <= 0) return Lerp(a, b, t);
    const Vec3 start = a * (1 / from), end = b * (1 / to);
    const float angle = exact::Acos(Clamp(Dot(start, end), -1, 1)), sine = exact::Sin(angle);
    // Next to each other or opposite, there is no plane to turn in.
    const Vec3 way =
        sine < 1e-4f ? Normalized(Lerp(start, end, t)) : (start * exact::Sin((1 - t) * angle) + end * exact::Sin(t * angle)) * (1 / sine);
    return way * Lerp(from, to, t);
}
Quat LookRotation(Vec3 forward, Vec3 up) {
    const Vec3 z = Normalized(forward);
    Vec3 x = Normalized(Cross(up, z));
    // `forward` runs along `up` or is zero, so the cross product gives no side; any fixed one will
    // do.
    if (x == Vec3()) x = {1, 0, 0};
    const Vec3 y = Cross(z, x);
    // The trace is 4w² - 1, so s is 4w: without a turn the trace is 3, s is 4 and w is 1. When it
    // isn't positive, the largest diagonal entry picks x, y or z instead, so that s is never close
    // to zero.
    const float trace = x.x + y.y + z.z;
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    }
    if (x.x > y.y && x.x > z.z) {
        const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    }
    if (y.y > z.z) {
        const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
    }
    const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
    return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

namespace exact {
namespace {

constexpr double HalfPi = 1.5707963267948966;

// Polynomials on [-pi/4, pi/4], in double so that the result is right to the last bit of a float nearly always.
double SinPart(double x) {
    const double q = x * x;
    return x * (1 + q * (-1.0 / 6 + q * (1.0 / 120 + q * (-1.0 / 5040 + q * (1.0 / 362880 - q / 39916800)))));
}
double CosPart(double x) {
    const double q = x * x;
    return 1 + q * (-0.5 + q * (1.0 / 24 + q * (-1.0 / 720 + q * (1.0 / 40320 + q * (-1.0 / 3628800 + q / 479001600)))));
}

// Sine of x plus `shift` quarter turns; a shift of 1 gives the cosine. For x = 3, turns is 2 and
// rest -0.1416, so case 2 gives -sin(-0.1416) = 0.1411. The & 3 also brings negative turns into 0
// to 3.
double Quadrant(double x, int shift) {
    // Written as a negation so that NaN gives 0 too, and turns always fits the integer.
    if (!(std::abs(x) < 1e9)) return 0;
    const double turns = std::floor(x / HalfPi + 0.5);
    const double rest = x - turns * HalfPi;
    switch ((int64_t(turns) + shift) & 3) {
        case 0:
            return SinPart(rest);
        case 1:
            return CosPart(rest);
        case 2:
            return -SinPart(rest);
        default:
            return -CosPart(rest);
    }
}

double Atan(double x) {  // x >= 0
    // Two halvings bring the argument below 0.2, where the series is short.
    bool inverse = false;
    // atan(x) = pi/2 - atan(1/x).
    if (x > 1) {
        x = 1 / x;
        inverse = true;
    }
    double scale = 1;
    for (int i = 0; i < 2; ++i) {
        // The tangent of half the angle: 1 becomes 0.4142, then 0.1989. `scale` doubles the angle
        // back.
        x = x / (1 + std::sqrt(1 + x * x));
        scale *= 2;
    }
    const double q = x * x;
    double sum = 0;
    for (int k = 21; k >= 1; k -= 2) sum = 1.0 / k - q * sum;
    const double angle = scale * x * sum;
    return inverse ? HalfPi - angle : angle;
}

double ExpDouble(double x) {
    // Beyond these ends a float would be infinite or round to 0 anyway, and n stays within the
    // exponent of a double.
    if (x > 89) return std::numeric_limits<double>::infinity();
    if (x < -104) return 0;
    constexpr double Ln2 = 0.6931471805599453;
    // e^x = 2^n * e^r with r at most 0.35 either way. For x = 1, n is 1 and r 0.3069: 2 * 1.3591 =
    // 2.7183.
    const double n = std::floor(x / Ln2 + 0.5);
    const double r = x - n * Ln2;
    double sum = 1;
    for (int k = 13; k >= 1; --k) sum = 1 + r * sum / k;
    // Puts n + 1023 into the exponent bits, which makes exactly 2^n.
    return sum * std::bit_cast<double>(uint64_t(int64_t(n) + 1023) << 52);
}

double LogDouble(double x) {  // x > 0
    uint64_t bits = std::bit_cast<uint64_t>(x);
    int64_t exponent = int64_t(bits >> 52) - 1023;
    double mantissa = std::bit_cast<double>((bits & 0xFFFFFFFFFFFFFull) | 0x3FF0000000000000ull);
    // Keeps the mantissa between 0.707 and 1.414, so that y stays below 0.172 and the series
    // short. 3 is 1.5 * 2^1 and becomes 0.75 * 2^2.
    if (mantissa > 1.4142135623730951) {
        mantissa /= 2;
        ++exponent;
    }
    // log(m) = 2 * (y + y³/3 + y⁵/5 + ...), to which the exponent adds its multiples of log 2.
    const double y = (mantissa - 1) / (mantissa + 1);
    const double q = y * y;
    double sum = 0;
    for (int k = 21; k >= 1; k -= 2) sum = 1.0 / k + q * sum;
    return 2 * y * sum + double(exponent) * 0.6931471805599453;
}

}  // namespace

float Sin(float v) { return float(Quadrant(v, 0)); }
float Cos(float v) { return float(Quadrant(v, 1)); }

float Atan2(float y, float x) {
    if (x == 0 && y == 0) return 0;
    // The angle is found in the first quadrant and then mirrored by the signs: for y = 1, x = -1
    // it is pi/4, then pi - pi/4 = 2.356.
    const double angle = x == 0 ? HalfPi : Atan(std::abs(double(y) / double(x)));
    const double half = x < 0 ? 2 * HalfPi - angle : angle;
    return float(y < 0 ? -half : half);
}

float Acos(float v) {
    const double x = Clamp(v, -1, 1);
    // The sine that goes with the cosine x: 0.5 gives 0.866, and Atan2 makes 1.047 of the two.
    const double s = std::sqrt((1 - x) * (1 + x));
    return x == 0 ? float(HalfPi) : Atan2(float(s), float(x));
}

float Exp(float v) { return float(ExpDouble(v)); }
// Zero, negative numbers and NaN all give minus infinity.
float Log(float v) { return v > 0 ? float(LogDouble(v)) : -std::numeric_limits<float>::infinity(); }

float Pow(float base, float exponent) {
    // The order matters: 0 to the power 0 is 1, while 0 to any other power, negative ones too, is
    // 0.
    if (exponent == 0) return 1;
    if (base == 0) return 0;
    const bool whole = exponent == std::floor(exponent);
    if (base < 0 && !whole) return std::numeric_limits<float>::quiet_NaN();
    const double result = ExpDouble(LogDouble(std::abs(double(base))) * exponent);
    // The logarithm took the magnitude only, so an odd power gives the sign back: -2 to the 3rd is
    // -8. Floats from 1e9 up are all even, so the limit loses nothing and keeps the cast in range.
    const bool odd = whole && std::abs(exponent) < 1e9f && (int64_t(exponent) & 1);
    return float(base < 0 && odd ? -result : result);
}

// Widening is exact, whereas 2147483647 has no float of its own.
int32_t ToInt(float v) { return ToInt(double(v)); }
int32_t ToInt(double v) {
    // Converting NaN or a number out of range is undefined in C++, so these cases go first.
    if (v != v) return 0;
    if (v >= 2147483647.0) return std::numeric_limits<int32_t>::max();
    if (v <= -2147483648.0) return std::numeric_limits<int32_t>::min();
    return int32_t(v);
}
int64_t ToInt64(double v) {
    if (v != v) return 0;
    // This literal rounds to 2^63, the first double that doesn't fit.
    if (v >= 9223372036854775807.0) return std::numeric_limits<int64_t>::max();
    if (v <= -9223372036854775808.0) return std::numeric_limits<int64_t>::min();
    return int64_t(v);
}

}  // namespace exact
}  // namespace engine
