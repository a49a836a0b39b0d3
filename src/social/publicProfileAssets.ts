/**
 * Bundles the pictures and icons of the public profile under short keys, so that screens need no
 * asset paths.
 */
export const publicProfileAssets = {
  skySoft: require('../../assets/murn/public-profile/sky-soft.png'),
  skyOverlay: require('../../assets/murn/public-profile/sky-overlay.png'),
  avatarShell: require('../../assets/murn/public-profile/avatar-shell.png'),
  follow: require('../../assets/murn/public-profile/follow.svg'),
  unfollow: require('../../assets/murn/public-profile/unfollow.svg'),
};
