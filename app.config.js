const SITE_HOST = process.env.EXPO_PUBLIC_SITE_HOST ?? 'murn.example';
const projectId = process.env.EXPO_PUBLIC_PUSH_PROJECT_ID;
const googleServicesFile = process.env.MURN_GOOGLE_SERVICES;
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
    intentFilters: [siteLinks],
    ...(googleServicesFile ? { googleServicesFile } : {}),
  },
  extra: { ...config.extra, ...(projectId ? { eas: { projectId } } : {}) },
});
