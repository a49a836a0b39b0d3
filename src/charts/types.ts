/** One observation. `pct` is a percent in "percent" mode and US dollars in "price" and "money" modes. */
export type PricePoint = { atMs: number; pct: number };

export type ChartDomain = { startMs: number; endMs: number };

export type ChartValueMode = 'percent' | 'price' | 'money';

export type ValueRange = { min: number; max: number };

export type ChartRefLine = { value: number; label: string };

/** Point lists are told apart by identity: keep them between renders and never edit one. */
export type ChartSeries = {
  id?: string;
  /** Has screen readers say how the line went. */
  name?: string;
  /** Shared by the segments of one history, so that scrubbing takes them for one line. */
  scrubId?: string;
  color: string;
  points: PricePoint[];
  current?: number;
  /** A value to show as a flat loading line while there is no history yet. */
  standIn?: number;
  dashed?: boolean;
  /** Scrub only within the line's own time span. */
  bounded?: boolean;
};

export type PlotPoint = { x: number; y: number };

/** The time range that a following line shows, and the clock time at its frontier. */
export type PriceLineViewport = ChartDomain & { atMs: number };
