/*
 * Merges the picture recipes into one table keyed by output path; where two spreads hold the same
 * path, the later one wins.
 */
import { app, ranks, venues } from './badges.mjs';
import { icons } from './icons.mjs';
import { objects } from './objects.mjs';
import { skies } from './skies.mjs';
import { balloon, teams } from './teams.mjs';

/**
 * Only the keys change: `sky.png` in folder `murn` becomes `murn/sky.png`.
 */
const within = (folder, table) =>
  Object.fromEntries(Object.entries(table).map(([file, recipe]) => [`${folder}/${file}`, recipe]));

// Every built-in picture: its file under assets/, and how it is made.
export const pictures = {
  ...within('murn', { ...skies, ...objects, ...icons }),
  ...Object.fromEntries(teams.map(({ file, ...team }) => [file, balloon(team)])),
  ...within('ranks', ranks),
  ...within('venues', venues),
  ...within('app', app),
};
