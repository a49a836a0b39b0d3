import equal from 'fast-deep-equal';

export const sameValue: (a: unknown, b: unknown) => boolean = equal;
