/** A keypad may offer the comma for the decimal point. */
export const normalizeDecimalInput = (text: string): string => text.replaceAll(',', '.');

/** As far as it has been typed. */
export const isDecimal = (text: string): boolean => /^\d*(?:\.\d*)?$/.test(text);
