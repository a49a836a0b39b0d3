/*
 * Shows a market's comments and its activity under two tabs, with the note composer above both.
 * The chosen tab lives here, and choose changes it for a tap, for the route's section parameter
 * and for the composer. The composer's state is created here too, so it outlasts a change of tab
 * and can take hints from the note list.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { memo, type RefObject, useCallback, useEffect, useState } from 'react';
import { type Animated, type ScrollView, StyleSheet, View } from 'react-native';
import { murnAssets } from '../../ui/murnAssets';
import { PillButton } from '../../ui/PillButton';
import { TabPills } from '../../ui/TabPills';
import { MarketActivity, useActivity } from '../MarketActivity';
import { NoteComposer } from './NoteComposer';
import { NoteList } from './NoteList';
import { useNoteComposer } from './useNoteComposer';

export type DiscussionProps = {
  /** The page's own scroll view, for lifting the composer over the keyboard. */
  scrollRef: RefObject<ScrollView | null>;
  scrollY: Animated.Value;
};

const GAP = 16;
/**
 * The keys are compared as plain strings below, so a renamed key must change there too.
 */
const TABS = [
  { key: 'comments', label: 'Comments', icon: murnAssets.mIconBubble },
  { key: 'activity', label: 'Activity', icon: murnAssets.mIconGeneric },
];

/** What people say of the market, and what they do. */
export const Discussion = memo(function Discussion({ scrollRef, scrollY }: DiscussionProps) {
  const [tab, setTab] = useState('comments');
  // The moment at which Activity was chosen, or null while comments show. It is what useActivity
  // works from.
  const [activityAt, setActivityAt] = useState<number | null>(null);
  // Kept stable, because the effect and the composer's callback both depend on it.
  const choose = useCallback((next: string) => {
    setTab(next);
    setActivityAt(next === 'activity' ? Date.now() : null);
  }, []);
  const { section } = useLocalSearchParams<{ section?: string }>();
  // Runs when the route's section changes, not when the tab does, so a reader who then opens
  // Activity isn't sent back.
  useEffect(() => {
    if (section === 'comments') choose('comments');
  }, [section, choose]);
  const activity = useActivity(activityAt);
  const composer = useNoteComposer(useCallback(() => choose('comments'), [choose]));
  return (
    <View style={styles.section}>
      <View style={styles.head}>
        <TabPills fill items={TABS} value={tab} onChange={choose} style={styles.tabs} />
        <PillButton
          dark
          label="Guilds"
          icon={murnAssets.mIconLobby}
          onPress={() => router.push('/guilds')}
        />
      </View>
      <NoteComposer composer={composer} scrollRef={scrollRef} />
      {tab === 'activity' ? (
        <MarketActivity {...activity} />
      ) : (
        <NoteList onHint={composer.setHint} gap={GAP} scrollY={scrollY} />
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  section: { gap: GAP },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  tabs: { flex: 1 },
});
