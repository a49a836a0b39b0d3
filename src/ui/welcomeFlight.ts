import { Easing } from 'react-native';
import type { MurnAssetKey } from './murnAssets';

type Square = { x: number; y: number; side: number };
export type WelcomeObject = {
  key: string;
  picture: MurnAssetKey;
  turn: number;
  far: Square;
  near: Square;
  blur: { far: number; near: number };
  /** Flight time in ms. */
  duration: number;
};

const at = (x: number, y: number, side: number): Square => ({ x, y, side });

/** Flight times in ms. */
export const WELCOME_OBJ_TIMING = {
  hollywood: 1050,
  football: 1000,
  trophy: 750,
  blue: 1100,
  vote: 850,
  basketball: 1150,
};

/** Places and sizes are in units of the design frame; later objects fly over earlier ones. */
export const WELCOME_OBJECTS: readonly WelcomeObject[] = [
  {
    key: 'hollywood',
    picture: 'objHollywood',
    turn: -30,
    far: at(155.6, 415.5, 32.6),
    near: at(37, 618, 129),
    blur: { far: 3.6, near: 0 },
    duration: WELCOME_OBJ_TIMING.hollywood,
  },
  {
    key: 'football',
    picture: 'objFootball',
    turn: 14.21,
    far: at(129, 292, 38.5),
    near: at(-68, 130, 152),
    blur: { far: 2.05, near: 0 },
    duration: WELCOME_OBJ_TIMING.football,
  },
  {
    key: 'trophy',
    picture: 'objTrophy',
    turn: -9.07,
    far: at(201.4, 273, 22.2),
    near: at(218, 55, 88),
    blur: { far: 0, near: 0 },
    duration: WELCOME_OBJ_TIMING.trophy,
  },
  {
    key: 'blue',
    picture: 'objBlue',
    turn: 37.1,
    far: at(160.6, 376.5, 10.6),
    near: at(57, 464, 42),
    blur: { far: 1.9, near: 1.9 },
    duration: WELCOME_OBJ_TIMING.blue,
  },
  {
    key: 'vote',
    picture: 'objVote',
    turn: 26.91,
    far: at(225.9, 323.6, 15.5),
    near: at(314.8, 254.8, 61),
    blur: { far: 1.55, near: 1.55 },
    duration: WELCOME_OBJ_TIMING.vote,
  },
  {
    key: 'basketball',
    picture: 'objBasketball',
    turn: 22.25,
    far: at(214, 369.2, 62),
    near: at(268, 435, 245),
    blur: { far: 4.2, near: 4.2 },
    duration: WELCOME_OBJ_TIMING.basketball,
  },
];

export const WELCOME_FLY_AT = 900;
export const WELCOME_SHEET_AT = 2450;
export const WELCOME_FLY_EASING = Easing.bezier(0.3, 0.75, 0.2, 1);
export const WELCOME_SHEET_EASING = Easing.bezier(0.32, 0.72, 0.25, 1);

/** The brand picture: its side grows, its top stays at this share of the window. */
export const HERO = { far: 137, near: 200, top: 0.36 };

export const HERO_FAR_SCALE = HERO.far / HERO.near;

/** How far from its landing place a picture starts, centre to centre, and how large beside it. */
export type Flight = { x: number; y: number; scale: number };

export function objectFlight({ far, near }: WelcomeObject, scale: number): Flight {
  const half = (far.side - near.side) / 2;
  return {
    x: (far.x - near.x + half) * scale,
    y: (far.y - near.y + half) * scale,
    scale: far.side / near.side,
  };
}

export const heroFlight = (scale: number): Flight => ({
  x: 0,
  y: ((HERO.far - HERO.near) / 2) * scale,
  scale: HERO_FAR_SCALE,
});

const trophy = WELCOME_OBJECTS.find(({ key }) => key === 'trophy')?.near ?? at(0, 0, 0);

/** How far the brand picture rises so that the sheet leaves it free, staying clear of the trophy. */
export function heroLift(scale: number, windowHeight: number, sheetHeight: number): number {
  if (!sheetHeight) return 0;
  const top = windowHeight * HERO.top;
  const room = top - (trophy.y + trophy.side) * scale - 12;
  const covered = top + HERO.near * scale - (windowHeight - sheetHeight) + 40;
  return Math.min(Math.max(0, covered), Math.max(0, room));
}
