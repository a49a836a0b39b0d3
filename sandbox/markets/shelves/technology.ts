/*
 * Holds the technology topics as plain data, among them a ladder of thresholds that can come true
 * together.
 */
import type { Shelf } from '../topics';

/**
 * The launch counts need exclusive: false, since 30 launches are also more than 20 and their
 * chances add up to 2.03. Laid end to end as bands, the first two would already reach 1.57, and
 * the last two answers could not win. The answers on AI models do exclude each other and add up to
 * 1.
 */
export const technology: Shelf = {
  category: 'Technology',
  tint: '#b5d8f2',
  topics: [
    {
      title: 'Which company has the best AI model at the end of {month}?',
      emoji: '🤖',
      cadence: 'month',
      turnover: 14_500_000,
      tags: ['AI'],
      venues: ['polymarket', 'kalshi', 'myriad'],
      source: 'Public model leaderboard',
      answers: [
        ['Google', 0.41],
        ['OpenAI', 0.27],
        ['Anthropic', 0.21],
        ['xAI', 0.07],
        ['Other', 0.04],
      ],
    },
    {
      title: 'Will humans fly around the Moon by {date}?',
      emoji: '🌕',
      cadence: 'quarter',
      turnover: 2_700_000,
      tags: ['Space'],
      venues: ['polymarket', 'kalshi'],
      chance: 0.58,
    },
    {
      title: 'Orbital launches in {month}?',
      emoji: '🚀',
      cadence: 'month',
      turnover: 390_000,
      tags: ['Space'],
      exclusive: false,
      answers: [
        ['20 or more', 0.91],
        ['25 or more', 0.66],
        ['30 or more', 0.34],
        ['35 or more', 0.12],
      ],
    },
    {
      title: 'Will a foldable iPhone go on sale in {year}?',
      emoji: '📱',
      cadence: 'year',
      turnover: 1_900_000,
      tags: ['Apple'],
      chance: 0.74,
    },
    {
      title: 'Robotaxis in 20 US cities by the end of {year}?',
      emoji: '🚕',
      cadence: 'year',
      turnover: 830_000,
      chance: 0.45,
    },
  ],
};
