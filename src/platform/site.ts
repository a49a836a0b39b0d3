/** The product's web site, without the leading "www.". */
export const SITE_HOST: string = process.env.EXPO_PUBLIC_SITE_HOST ?? 'murn.example';
