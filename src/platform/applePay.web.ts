// Development only: the browser plays an iPhone while this is set.
export const takesApplePay = (): boolean => localStorage.getItem('murn.dev.applePay') !== null;
