/**
 * Maths that gives the same bits on every device.
 *
 * Two players simulate the same match, and a last digit that differs grows into another rally. Platforms are
 * free to round sin or exp as they like, so these routines use only operations that IEEE 754 fixes exactly.
 * They follow fdlibm, with one reduction step: angles are expected to be small. Every expression is evaluated
 * as written; regrouping one changes results.
 */

const halfPi = Math.PI / 2;

export function clamp(value: number, low: number, high: number): number {
  if (value < low) return low;
  if (value > high) return high;
  return value;
}

export function length2(x: number, y: number): number {
  return Math.sqrt(x * x + y * y);
}

export function length3(x: number, y: number, z: number): number {
  return Math.sqrt(x * x + y * y + z * z);
}

function nearestQuarter(x: number): number {
  return Math.round(x * 0.6366197723675814);
}

/** What is left of x after k quarter turns, between about -π/4 and π/4. π/2 is subtracted in two parts. */
function reduceQuarterPi(x: number, k: number): number {
  return x - k * 1.5707963267341256 - k * 6.077100506506192e-11;
}

function kernelSin(r: number): number {
  const z = r * r;
  const w = z * z;
  const p =
    0.00833333333332249 +
    z * (-0.0001984126982985795 + z * 2.7557313707070068e-6) +
    z * w * (-2.5050760253406863e-8 + z * 1.58969099521155e-10);
  return r + z * r * (-0.16666666666666632 + z * p);
}

function kernelCos(r: number): number {
  const z = r * r;
  const w = z * z;
  const p =
    z * (0.0416666666666666 + z * (-0.001388888888887411 + z * 2.480158728947673e-5)) +
    w * w * (-2.7557314351390663e-7 + z * (2.087572321298175e-9 + z * -1.1359647557788195e-11));
  const h = 0.5 * z;
  const v = 1 - h;
  return v + (1 - v - h + z * p);
}

export function detSin(x: number): number {
  if (!Number.isFinite(x)) return Number.NaN;
  const k = nearestQuarter(x);
  const r = reduceQuarterPi(x, k);
  const size = (k & 1) === 0 ? kernelSin(r) : kernelCos(r);
  return (k & 2) === 0 ? size : -size;
}

export function detCos(x: number): number {
  if (!Number.isFinite(x)) return Number.NaN;
  const k = nearestQuarter(x);
  const r = reduceQuarterPi(x, k);
  const size = (k & 1) === 0 ? kernelCos(r) : kernelSin(r);
  return (((k & 3) + 1) & 2) === 0 ? size : -size;
}

export function detTan(x: number): number {
  if (!Number.isFinite(x)) return Number.NaN;
  const k = nearestQuarter(x);
  const r = reduceQuarterPi(x, k);
  return (k & 1) === 0 ? kernelSin(r) / kernelCos(r) : -kernelCos(r) / kernelSin(r);
}

export function detAtan(x: number): number {
  if (Number.isNaN(x)) return x;
  const a = Math.abs(x);
  if (a >= 7.378697629483821e19) return x < 0 ? -halfPi : halfPi;
  if (a < 0.4375) return a < 7.450580596923828e-9 ? x : x - x * atanSeries(a);

  // Near one of four angles whose tangent is known, only a small rest t is left for the series.
  let t: number;
  let angle: number;
  let angleRest: number;
  if (a < 0.6875) {
    t = (2 * a - 1) / (2 + a);
    angle = 0.4636476090008061;
    angleRest = 2.2698777452961687e-17;
  } else if (a < 1.1875) {
    t = (a - 1) / (a + 1);
    angle = 0.7853981633974483;
    angleRest = 3.061616997868383e-17;
  } else if (a < 2.4375) {
    t = (a - 1.5) / (1 + 1.5 * a);
    angle = 0.982793723247329;
    angleRest = 1.3903311031230998e-17;
  } else {
    t = -1 / a;
    angle = halfPi;
    angleRest = 6.123233995736766e-17;
  }
  const v = angle - (t * atanSeries(t) - angleRest - t);
  return x < 0 ? -v : v;
}

/** 1 - atan(t) / t */
function atanSeries(t: number): number {
  const z = t * t;
  const w = z * z;
  const even =
    z *
    (0.3333333333333293 +
      w *
        (0.14285714272503466 +
          w *
            (0.09090887133436507 +
              w * (0.06661073137387531 + w * (0.049768779946159324 + w * 0.016285820115365782)))));
  const odd =
    w *
    (-0.19999999999876483 +
      w *
        (-0.11111110405462356 +
          w * (-0.0769187620504483 + w * (-0.058335701337905735 + w * -0.036531572744216916))));
  return even + odd;
}

/** The angle of the point (x, y), above -π and up to π. */
export function detAtan2(y: number, x: number): number {
  if (Number.isNaN(x) || Number.isNaN(y)) return Number.NaN;
  if (x === 0) {
    if (y === 0) return 0;
    return y > 0 ? halfPi : -halfPi;
  }
  const n = detAtan(Math.abs(y / x));
  if (x > 0) return y < 0 ? -n : n;
  const rest = n - 1.2246467991473532e-16;
  return y < 0 ? rest - Math.PI : Math.PI - rest;
}

export function detExp(x: number): number {
  if (Number.isNaN(x)) return x;
  if (x > 709.782712893384) return Number.POSITIVE_INFINITY;
  if (x < -745.1332191019411) return 0;
  if (Math.abs(x) < 3.725290298461914e-9) return 1 + x;

  // biome-ignore lint/suspicious/noApproximativeNumericConstant: the digits are the point
  const k = Math.round(x * 1.4426950408889634);
  const hi = x - k * 0.6931471803691238;
  const lo = k * 1.9082149292705877e-10;
  const r = hi - lo;
  const z = r * r;
  const c =
    r -
    z *
      (0.16666666666666602 +
        z *
          (-0.0027777777777015593 +
            z * (6.613756321437934e-5 + z * (-1.6533902205465252e-6 + z * 4.1381367970572385e-8))));
  const y = 1 - (lo - (r * c) / (2 - c) - hi);
  if (k === 0) return y;
  // Two factors, because 2^k alone may be too small or too large for a double.
  const half = k >> 1;
  return y * pow2(half) * pow2(k - half);
}

export function detTanh(x: number): number {
  if (Number.isNaN(x)) return x;
  const a = Math.abs(x);
  if (a > 22) return x > 0 ? 1 : -1;
  let size: number;
  if (a < 0.1) {
    const e = a * a;
    size =
      a *
      (1 +
        e *
          (-1 / 3 +
            e * (2 / 15 + e * (-17 / 315 + e * (62 / 2835 + e * (-1382 / 155925 + (21844 / 6081075) * e))))));
  } else {
    size = 1 - 2 / (detExp(2 * a) + 1);
  }
  return x < 0 ? -size : size;
}

/** x multiplied by itself n times, n a whole number; 1 for none. */
export function powInt(x: number, n: number): number {
  let product = 1;
  for (let i = 0; i < n; i++) product *= x;
  return product;
}

const doubleBits = new DataView(new ArrayBuffer(8));

/** The double 2^k, k a whole number from -1022 to 1023, made from its exponent bits. */
export function pow2(k: number): number {
  doubleBits.setUint32(0, (k + 1023) << 20);
  return doubleBits.getFloat64(0);
}
