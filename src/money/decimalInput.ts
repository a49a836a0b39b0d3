/** A keypad may offer the comma for the decimal point, and a copied amount brings its spaces. */
export const normalizeDecimalInput = (text: string): string => text.trim().replaceAll(',', '.');
