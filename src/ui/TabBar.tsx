/*
 * Draws the floating bar of main tabs with search in a pane of its own, and carries out their
 * presses. The current path decides which tab is selected, and tab keys double as routes. The bar
 * works in two places: the tab navigator passes `state` and `navigation`, while a stacked screen
 * passes neither and must first uncover the tabs below. `Tab` supplies the press behaviour, and
 * the height constants also feed the clearance that scrolling screens add.
 */
import { BlurView } from 'expo-blur';
import { type Href, usePathname, useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from './Icon';
import { murnAssets } from './murnAssets';
import { Tab, type TabChoice } from './TabRow';
import { colors } from './theme';

/** Kept free above the bottom room by screens that lay out their content themselves. */
export const TAB_BAR_HEIGHT = 98;

const PILL_HEIGHT = 64;
const LEAST_ROOM_BELOW = 12;
const GAP_ABOVE = 24;

/**
 * An inset of 34 stays 34, and an inset of 0 becomes 12. The clearance is then 64 + 34 + 24 = 122,
 * or 100.
 */
const useRoomBelow = () => Math.max(useSafeAreaInsets().bottom, LEAST_ROOM_BELOW);

/** Bottom padding that lets scrolling content scroll clear of the bar. */
export const useTabBarClearance = () => PILL_HEIGHT + useRoomBelow() + GAP_ABOVE;

/**
 * The key is both the route to open and the value compared with the path, so it must be a plain
 * string with its leading slash.
 */
type MainTab = TabChoice<Href & string> & { icon: number };

const TABS: MainTab[] = [
  { label: 'Home', key: '/home', icon: murnAssets.tabHome },
  { label: 'Community', key: '/community', icon: murnAssets.tabCommunity },
  { label: 'Insights', key: '/insights', icon: murnAssets.tabInsights },
  { label: 'Profile', key: '/profile', icon: murnAssets.tabProfile },
];

const SEARCH: MainTab = { label: 'Search', key: '/search', icon: murnAssets.tabSearch };

type TabPress = { type: 'tabPress'; target: string; canPreventDefault: true };

type Props = {
  /** Given by the tab navigator; a stacked screen that draws the bar has neither. */
  state?: { routes: readonly { name: string; key: string }[] };
  navigation?: { emit: (event: TabPress) => unknown };
};

export function TabBar({ state, navigation }: Props) {
  const pathname = usePathname();
  const router = useRouter();
  const roomBelow = useRoomBelow();

  const press = (route: MainTab['key']) => {
    // Navigator routes are named without the slash: `home` answers to `/home`. Without `state`
    // there is no target.
    const target = state?.routes.find(({ name }) => `/${name}` === route);
    // Comes before the path check, so the tab already showing hears its press too and its screen
    // can react.
    if (target) {
      navigation?.emit({ type: 'tabPress', target: target.key, canPreventDefault: true });
    }
    // The tab is already open; navigating again would gain nothing.
    if (pathname === route) return;
    // Uncovers the tabs that stand already: a second set above them would stay mounted.
    if (!state) router.dismissTo?.(route);
    // Replaces instead of pushing, so changing tabs leaves no entry to go back to.
    router.replace(route);
  };

  // Selection needs an exact match: on `/followers/ana` no tab is marked, and a press on any of
  // them ticks.
  const cell = (item: MainTab) => (
    <Tab
      key={item.key}
      item={item}
      value={pathname}
      onChange={press}
      style={[styles.cell, pathname === item.key && styles.selected]}
    >
      <Icon source={item.icon} size={24} color={colors.textHigh} />
    </Tab>
  );

  return (
    <View accessibilityRole="tablist" style={[styles.bar, { paddingBottom: roomBelow }]}>
      <Glass style={styles.pill}>{TABS.map(cell)}</Glass>
      <Glass style={styles.search}>{cell(SEARCH)}</Glass>
    </View>
  );
}

/**
 * The blur and veil sit in a pane that clips them to the rounded shape. The outer view must not
 * clip, or its shadow would be cut off. The children come last and so lie on top.
 */
function Glass({ style, children }: { style: object; children: ReactNode }) {
  return (
    <View style={[styles.glass, style]}>
      <View style={styles.pane}>
        <BlurView intensity={19} tint="light" style={StyleSheet.absoluteFill} />
        <View style={styles.veil} />
      </View>
      {children}
    </View>
  );
}

/**
 * The bar spans the full width but is `box-none`, so touches in its margins and gap reach the
 * screen behind. Cells get 56 of the 64 points of height, after 4 of padding on each side.
 */
const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingHorizontal: 16,
    flexDirection: 'row',
    gap: 16,
    pointerEvents: 'box-none',
  },
  glass: {
    height: PILL_HEIGHT,
    padding: 4,
    flexDirection: 'row',
    borderRadius: PILL_HEIGHT / 2,
    boxShadow: '0px 10px 17.4px rgba(0,27,41,0.06)',
  },
  pill: { flex: 1 },
  search: { width: PILL_HEIGHT },
  pane: {
    ...StyleSheet.absoluteFill,
    borderRadius: PILL_HEIGHT / 2,
    overflow: 'hidden',
    pointerEvents: 'none',
  },
  veil: {
    ...StyleSheet.absoluteFill,
    backgroundColor: colors.alphaWhite83,
    borderColor: colors.white,
    borderTopWidth: 1,
    borderBottomWidth: 1,
  },
  cell: { flex: 1, borderRadius: 96, alignItems: 'center', justifyContent: 'center' },
  selected: { backgroundColor: 'rgba(29,41,61,0.07)' },
});
