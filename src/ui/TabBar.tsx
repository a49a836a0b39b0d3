import { BlurView } from 'expo-blur';
import { type Href, usePathname, useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { haptics } from '../platform/haptics';
import { Icon } from './Icon';
import { InteractionPressable } from './InteractionPressable';
import { murnAssets } from './murnAssets';
import { colors } from './theme';

/** Kept free above the bottom room by screens that lay out their content themselves. */
export const TAB_BAR_HEIGHT = 98;

const PILL_HEIGHT = 64;
const LEAST_ROOM_BELOW = 12;
const GAP_ABOVE = 24;

const useRoomBelow = () => Math.max(useSafeAreaInsets().bottom, LEAST_ROOM_BELOW);

/** Bottom padding that lets scrolling content scroll clear of the bar. */
export const useTabBarClearance = () => PILL_HEIGHT + useRoomBelow() + GAP_ABOVE;

type Tab = { label: string; route: Href & string; icon: number };

const TABS: Tab[] = [
  { label: 'Home', route: '/home', icon: murnAssets.tabHome },
  { label: 'Community', route: '/community', icon: murnAssets.tabCommunity },
  { label: 'Insights', route: '/insights', icon: murnAssets.tabInsights },
  { label: 'Profile', route: '/profile', icon: murnAssets.tabProfile },
];

const SEARCH: Tab = { label: 'Search', route: '/search', icon: murnAssets.tabSearch };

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

  const press = (route: Tab['route']) => {
    const target = state?.routes.find(({ name }) => `/${name}` === route);
    if (target) {
      navigation?.emit({ type: 'tabPress', target: target.key, canPreventDefault: true });
    }
    if (pathname === route) return;
    haptics.selection();
    router.replace(route);
  };

  const cell = ({ label, route, icon }: Tab) => {
    const selected = pathname === route;
    return (
      <InteractionPressable
        key={route}
        accessibilityRole="tab"
        accessibilityLabel={label}
        accessibilityState={{ selected }}
        onPress={() => press(route)}
        style={[styles.cell, selected && styles.selected]}
      >
        <Icon source={icon} size={24} color={colors.textHigh} />
      </InteractionPressable>
    );
  };

  return (
    <View accessibilityRole="tablist" style={[styles.bar, { paddingBottom: roomBelow }]}>
      <Glass style={styles.pill}>{TABS.map(cell)}</Glass>
      <Glass style={styles.search}>{cell(SEARCH)}</Glass>
    </View>
  );
}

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
    backgroundColor: 'rgba(255,255,255,0.83)',
    borderColor: '#ffffff',
    borderTopWidth: 1,
    borderBottomWidth: 1,
  },
  cell: { flex: 1, borderRadius: 96, alignItems: 'center', justifyContent: 'center' },
  selected: { backgroundColor: 'rgba(29,41,61,0.07)' },
});
