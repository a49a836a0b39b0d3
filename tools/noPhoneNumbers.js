/** The sign-in kit asks for them as soon as it is loaded. */
export const getCountries = () => [];
