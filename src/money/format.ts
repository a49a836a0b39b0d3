export const REWARD_CASH_OUT_MIN_ATOMIC = 10_000n;

const MISSING = '—';
const ATOMIC_PER_CENT = 10_000;
const ATOMIC_PER_DOLLAR = 1_000_000;
const DECIMALS = 6;

let dollars: Intl.NumberFormat | null = null;

/** The platform's formatter rounds the decimal text, so that 1.005 gives 1.01 and not 1.00. */
function twoDecimals(amount: number): string {
  dollars ??= new Intl.NumberFormat('en-US', {
    minimumFractionDigits: 2,
    maximumFractionDigits: 2,
    useGrouping: false,
  });
  return dollars.format(amount);
}

export function displayMoney(amount: number | null | undefined): string {
  if (typeof amount !== 'number' || !Number.isFinite(amount)) return MISSING;
  if (amount === 0) return '$0.00';
  if (Math.abs(amount) < 0.01) return amount > 0 ? '<$0.01' : '>-$0.01';
  return `${amount < 0 ? '-' : ''}$${twoDecimals(Math.abs(amount))}`;
}

/** Where fee and total are shown in cents too, the principal is what makes the three add up. */
export function displayReceiptPrincipal(
  principal: number | null | undefined,
  fee: number | null | undefined,
  total: number | null | undefined,
  side: 'buy' | 'sell' = 'buy',
): string {
  const plain = displayMoney(principal);
  const isSale = side === 'sell';
  const amounts = [principal, fee, total].map((amount) =>
    typeof amount === 'number' && Number.isFinite(amount) && amount >= 0
      ? Math.round(amount * ATOMIC_PER_DOLLAR)
      : Number.NaN,
  );
  const [principalUnits = Number.NaN, feeUnits = Number.NaN, totalUnits = Number.NaN] = amounts;
  const agrees = principalUnits + (isSale ? -feeUnits : feeUnits) === totalUnits;
  if (!agrees || feeUnits < ATOMIC_PER_CENT || totalUnits < ATOMIC_PER_CENT) return plain;
  const cents = toCents(totalUnits) + (isSale ? toCents(feeUnits) : -toCents(feeUnits));
  return cents > 0 ? displayMoney(cents / 100) : plain;
}

function toCents(units: number): number {
  return Math.floor((units + ATOMIC_PER_CENT / 2) / ATOMIC_PER_CENT);
}

const isAtomicText = (value: unknown): value is string =>
  typeof value === 'string' && /^(?:0|[1-9]\d*)$/.test(value);

export function displayRewardCents(atomic: unknown): string {
  if (!isAtomicText(atomic)) return MISSING;
  const cents = BigInt(atomic) / BigInt(ATOMIC_PER_CENT);
  const whole = String(cents / 100n).replace(/\B(?=(\d{3})+$)/g, ',');
  return `$${whole}.${String(cents % 100n).padStart(2, '0')}`;
}

export function rewardCashable(atomic: unknown): boolean {
  return isAtomicText(atomic) && BigInt(atomic) >= REWARD_CASH_OUT_MIN_ATOMIC;
}

export function displaySharePrice(
  price: number | null | undefined,
  mode: 'average' | 'exact' = 'average',
): string {
  if (typeof price !== 'number' || !Number.isFinite(price) || price <= 0) return MISSING;
  let units = Math.round(price * ATOMIC_PER_DOLLAR);
  if (units <= 0) return MISSING;
  if (units === ATOMIC_PER_DOLLAR && price !== 1) units += price < 1 ? -1 : 1;

  const rounded = (decimals: number) => {
    const step = 10 ** (DECIMALS - decimals);
    return Math.floor((units + step / 2) / step) * step;
  };
  // A price that isn't exactly $1 must never read $1.00, nor a small one $0.00.
  const misleads = (shown: number) =>
    shown === 0 || (shown === ATOMIC_PER_DOLLAR && units !== ATOMIC_PER_DOLLAR);
  let decimals = mode === 'exact' ? DECIMALS : 2;
  while (decimals < DECIMALS && misleads(rounded(decimals))) decimals++;

  const shown = rounded(decimals);
  const fraction = String(shown % ATOMIC_PER_DOLLAR).padStart(DECIMALS, '0');
  return `$${Math.floor(shown / ATOMIC_PER_DOLLAR)}.${fraction.slice(0, 2)}${fraction.slice(2).replace(/0+$/, '')}`;
}
