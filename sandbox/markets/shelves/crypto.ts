/*
 * Holds the crypto topics as plain data, in the form from which questionsOf makes dated listings.
 */
import type { Shelf } from '../topics';

/**
 * The answers on chains exclude each other and add up to 1, so the draw finds a winner among them;
 * a new answer has to take its share from the others. Titles go into the slug that seeds the draw,
 * so new wording can also change an outcome.
 */
export const crypto: Shelf = {
  category: 'Crypto',
  tint: '#f8d3a8',
  topics: [
    {
      title: 'Will the US add to a strategic crypto reserve in {year}?',
      emoji: '🪙',
      cadence: 'year',
      turnover: 4_800_000,
      venues: ['polymarket', 'kalshi', 'limitless'],
      chance: 0.29,
    },
    {
      title: 'Which chain has the most daily users in {month}?',
      emoji: '🔗',
      cadence: 'month',
      turnover: 560_000,
      leftOut: 'answer id',
      answers: [
        ['Solana', 0.57],
        ['BNB Chain', 0.21],
        ['Base', 0.15],
        ['Other', 0.07],
      ],
    },
    {
      title: 'Will stablecoin supply pass $400B by {date}?',
      emoji: '💵',
      cadence: 'quarter',
      turnover: 1_700_000,
      venues: ['polymarket', 'limitless', 'myriad'],
      chance: 0.63,
    },
    {
      title: 'New token in the top 10 this week?',
      emoji: '✨',
      cadence: 'week',
      turnover: 310_000,
      leftOut: 'details',
      chance: 0.18,
    },
    {
      title: 'Will a meme coin ETF trade in the US by {date}?',
      emoji: '🐸',
      cadence: 'quarter',
      turnover: 920_000,
      chance: 0.4,
    },
  ],
};
