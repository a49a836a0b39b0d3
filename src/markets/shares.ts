type Parts = { value: number; whole: string; cents: string; isNegative: boolean };

const QUANTITY = /^(-?)(?:(\d+)(?:\.(\d*))?|\.(\d+))(?:[eE]([+-]?\d+))?$/;

/** Works on the digits themselves, so that long texts keep them all. Null for no quantity. */
function partsOf(quantity: unknown): Parts | null {
  if (typeof quantity !== 'number' && typeof quantity !== 'string') return null;
  const value = Number(quantity);
  if (!Number.isFinite(value)) return null;
  // Fifteen digits drop the noise of binary fractions: 0.29 is not 0.28999….
  const text = typeof quantity === 'number' ? value.toPrecision(15) : quantity;
  const match = text.match(QUANTITY);
  if (!match) return null;
  const [, sign, integer = '', fraction = '', bareFraction = '', exponent = '0'] = match;

  const digits = integer + fraction + bareFraction;
  if (value === 0) {
    const isTooSmall = /[1-9]/.test(digits);
    return isTooSmall ? null : { value: 0, whole: '0', cents: '00', isNegative: false };
  }
  const point = integer.length + Number(exponent);
  const whole =
    point > 0
      ? digits
          .slice(0, point)
          .padEnd(point, '0')
          .replace(/^0+(?=\d)/, '')
      : '0';
  const rest = point >= 0 ? digits.slice(point) : '0'.repeat(Math.min(2, -point)) + digits;
  return { value, whole, cents: rest.padEnd(2, '0').slice(0, 2), isNegative: sign === '-' };
}

/** Cut to hundredths, never rounded up: nobody may be shown more shares than they hold. */
export function displayShares(quantity: unknown): string {
  const parts = partsOf(quantity);
  if (!parts) return '—';
  const { value, whole, cents, isNegative } = parts;
  if (value === 0) return '0.00';
  if (whole === '0' && cents === '00') return isNegative ? '>-0.01' : '<0.01';
  return `${isNegative ? '-' : ''}${whole.replace(/\B(?=(?:\d{3})+$)/g, ',')}.${cents}`;
}

export function shareHundredths(quantity: unknown): number | null {
  const parts = partsOf(quantity);
  if (!parts) return null;
  const count = Number(parts.whole + parts.cents);
  return parts.isNegative && count > 0 ? -count : count;
}

/** The quantity that `displayShares` shows; one too small to show keeps its own value. */
export function displayedShareQuantity(quantity: unknown): number | null {
  const hundredths = shareHundredths(quantity);
  if (hundredths === null) return null;
  // The second zero stands for minus zero.
  return hundredths === 0 ? Number(quantity) || 0 : hundredths / 100;
}
