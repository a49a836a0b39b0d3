const PRICE = /^[+-]?\$?\d[\d,]*(?:\.\d+)?[¢%]?$/;

/** A plain price as a number and its unit; null for anything else, which has no up or down. */
export function numericPrice(text: string): { value: number; unit: string } | null {
  const price = text.trim();
  if (!PRICE.test(price)) return null;
  const value = Number(price.replace(/[$,¢%]/g, ''));
  return Number.isFinite(value) ? { value, unit: price.replace(/[\d.,+-]/g, '') } : null;
}

/** A text as wide as the price may become, so that what stands around it keeps its place. */
export const reservedPrice = (text: string) =>
  /^\d{1,3}¢$/.test(text) ? '888¢' : text.replace(/\d/g, '8');
