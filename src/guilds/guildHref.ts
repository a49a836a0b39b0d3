export const guildHref = (guildId: string) => `/guilds/${encodeURIComponent(guildId)}` as const;

/** The Community tab on its guilds, read anew. */
export const guildListHref = () =>
  ({ pathname: '/community', params: { tab: 'guilds', at: String(Date.now()) } }) as const;
