/*
 * Holds the economy topics as plain data, with the placeholders in their titles filled in for each
 * term.
 */
import type { Shelf } from '../topics';

/**
 * Both lists of answers add up to 1 and their order counts: the bands are laid out in it, and the
 * first answer stands for the whole ladder in its listing. A topic's tags follow the category, so
 * the Fed question carries Economy, Fed and Rates. A named source appears in the rules text, which
 * otherwise speaks of credible reporting.
 */
export const economy: Shelf = {
  category: 'Economy',
  tint: '#b9e2c4',
  topics: [
    {
      title: 'Fed decision in {month}?',
      emoji: '🏦',
      cadence: 'month',
      turnover: 38_000_000,
      tags: ['Fed', 'Rates'],
      venues: ['polymarket', 'kalshi', 'opinion', 'limitless'],
      source: 'Federal Reserve',
      answers: [
        ['No change', 0.71],
        ['25 bps cut', 0.24],
        ['50+ bps cut', 0.03],
        ['Any hike', 0.02],
      ],
    },
    {
      title: 'Will US inflation come in below 2.5% for {month}?',
      emoji: '🛒',
      cadence: 'month',
      turnover: 3_100_000,
      tags: ['Inflation'],
      venues: ['polymarket', 'kalshi'],
      source: 'Bureau of Labor Statistics',
      chance: 0.34,
    },
    {
      title: 'US recession by the end of {year}?',
      emoji: '📉',
      cadence: 'year',
      turnover: 5_600_000,
      venues: ['polymarket', 'kalshi'],
      chance: 0.27,
    },
    {
      title: 'Largest company on {date}?',
      emoji: '🏢',
      cadence: 'month',
      turnover: 9_400_000,
      tags: ['Stocks'],
      answers: [
        ['NVIDIA', 0.55],
        ['Alphabet', 0.22],
        ['Apple', 0.13],
        ['Microsoft', 0.08],
        ['Other', 0.02],
      ],
    },
    {
      title: 'Will gold close the week higher?',
      emoji: '🥇',
      cadence: 'week',
      turnover: 720_000,
      tags: ['Gold'],
      chance: 0.56,
    },
  ],
};
