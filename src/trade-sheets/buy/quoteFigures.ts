/**
 * Footnote for cost figures, telling how to read a dash.
 */
export const QUOTE_FIGURES_NOTE =
  '— means a figure is not available. Estimates may change before execution.';
