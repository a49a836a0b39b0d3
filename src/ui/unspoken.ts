/** Props that hide a view, with all it holds, from screen readers. */
export const unspoken = {
  'aria-hidden': true,
  accessibilityElementsHidden: true,
  importantForAccessibility: 'no-hide-descendants',
} as const;
