/** A keypad may offer the comma for the decimal point. */
export const normalizeDecimalInput = (text: string): string => text.replaceAll(',', '.');
