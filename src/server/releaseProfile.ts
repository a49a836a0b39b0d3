import { buildSettings } from './buildSettings';
import { developmentHost } from './developmentHost';
import { resolveApiBase } from './releaseRules';

/** Fixed at start: a release that names an unreviewed server does not start at all. */
export const API_BASE = resolveApiBase({
  ...buildSettings,
  development: __DEV__,
  hostUri: __DEV__ ? developmentHost() : null,
});
