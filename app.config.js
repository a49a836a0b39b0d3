const SITE_HOST = process.env.EXPO_PUBLIC_SITE_HOST ?? 'murn.example';
const projectId = process.env.EXPO_PUBLIC_PUSH_PROJECT_ID;
const googleServicesFile = process.env.MURN_GOOGLE_SERVICES;
/** Google Play updates its own edition, which the app tells by this package: see `UpdateGate`. */
const PACKAGES = { download: 'app.murn.android', play: 'app.murn.mobile' };
const edition = process.env.MURN_EDITION || 'download';
if (!Object.hasOwn(PACKAGES, edition)) {
  throw new Error(`MURN_EDITION must be ${Object.keys(PACKAGES).join(' or ')}.`);
}
const LINKED_PATHS = ['/market/', '/post/', '/u/', '/invite/', '/guilds/join', '/stories'];

/** Lets Android hand the links of the product's web site to the app. */
const siteLinks = {
  action: 'VIEW',
  autoVerify: true,
  category: ['BROWSABLE', 'DEFAULT'],
  data: [SITE_HOST, `www.${SITE_HOST}`].flatMap((host) =>
    LINKED_PATHS.map((pathPrefix) => ({ scheme: 'https', host, pathPrefix })),
  ),
};

module.exports = ({ config }) => ({
  ...config,
  android: {
    ...config.android,
    package: PACKAGES[edition],
    intentFilters: [siteLinks],
    ...(googleServicesFile ? { googleServicesFile } : {}),
  },
  extra: { ...config.extra, ...(projectId ? { eas: { projectId } } : {}) },
});
