import { type Href, router } from 'expo-router';

type Router<To> = { navigate: (to: To) => void; dismissTo?: (to: To) => void };

/** Opens a tab where the tabs stand already, whatever lies on top of them. */
export function openTab<To extends Href>(to: To, through: Router<To> = router) {
  // Among the tabs themselves this does nothing.
  through.dismissTo?.(to);
  through.navigate(to);
}
