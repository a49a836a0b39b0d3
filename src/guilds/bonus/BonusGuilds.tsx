/*
 * Shows the bonus page: progress, the next step and the guilds to choose from. The shared bonus
 * view and the separately read member counts are combined by `bonusPage` into one model, which
 * `Body` lays out. Pulling down refreshes the bonus, and the page also polls while it is in use.
 * Once the bonus has nothing to show, the page leaves by itself.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { bonusStyles } from '../../people/guildBonus/bonusStyles';
import { useGuildBonusPagePoll } from '../../people/guildBonus/GuildBonusSession';
import { guildBonusView, pullGuildBonus } from '../../people/guildBonus/guildBonus';
import { useGuildBonusScreens } from '../../people/guildBonus/useGuildBonus';
import { getGuilds } from '../../server/endpoints/guilds';
import { useSignedIn } from '../../session/signedIn';
import { EdgeScrollView } from '../../ui/EdgeScrollView';
import { goBackOr } from '../../ui/goBack';
import { PageHeader } from '../../ui/PageHeader';
import { usePageWidth } from '../../ui/pageWidth';
import { createReading } from '../../ui/reading';
import { colors } from '../../ui/theme';
import { usePull } from '../../ui/usePull';
import { useReading } from '../../ui/useReading';
import { BonusGuildRow } from './BonusGuildRow';
import { BonusHero } from './BonusHero';
import { BonusNextStep } from './BonusNextStep';
import { type BonusNotice, BonusNoticeCard } from './BonusNoticeCard';
import { BonusRulesSheet } from './BonusRulesSheet';
import { type BonusPageModel, bonusPage, type BonusGuildRow as Row } from './bonusPage';
import { StepsTracker } from './StepsTracker';
import { useBonusGuildJoin } from './useBonusGuildJoin';

const LISTED = 50;
/**
 * Used for both the padding and the cards' width, which have to agree.
 */
const SIDE = 12;

/**
 * Shared by the back button and the automatic exit, so both end up in the same place.
 */
const leave = () => goBackOr('/');

/** How many members each guild has; missing where that can't be read. */
const memberCounts = createReading('guild member counts', async (limit: number) => {
  const { guilds } = await getGuilds(undefined, undefined, limit);
  // Pairs of id and count, the form the `Map` constructor takes.
  return guilds.map(({ id, memberCount }) => [id, memberCount] as const);
});

export function BonusGuilds() {
  const { bottom } = useSafeAreaInsets();
  const { ready, identity } = useSignedIn();
  const { view, end } = useGuildBonusScreens();
  // Before the counts arrive, or if reading them fails, the value may be undefined; `new
  // Map(undefined)` is simply empty, so the page doesn't wait for them.
  const page = bonusPage(view, new Map(useReading(memberCounts, LISTED).value));
  const [showsRules, setShowsRules] = useState(false);
  const pull = usePull(pullGuildBonus);
  useGuildBonusPagePoll();

  // All three are needed: a session still starting or a view still loading also has nothing to
  // show, and leaving then would close the page too early.
  const isOver = ready && !view.loading && !view.shown;
  useFocusEffect(
    useCallback(() => {
      // The view drawn at sign-in is from before the bonus has heard of it.
      if (isOver && !guildBonusView(identity).loading) leave();
    }, [isOver, identity]),
  );

  return (
    <View style={styles.page}>
      <PageHeader title="Bonus guilds" onBack={leave} />
      {page ? (
        <EdgeScrollView
          {...pull}
          paddingBottom={bottom + 32}
          contentContainerStyle={styles.content}
        >
          <Body page={page} end={end} onRules={() => setShowsRules(true)} />
        </EdgeScrollView>
      ) : null}
      {showsRules ? <BonusRulesSheet onClose={() => setShowsRules(false)} /> : null}
    </View>
  );
}

type BodyProps = { page: BonusPageModel; end: BonusNotice | null; onRules: () => void };

function Body({ page, end, onRules }: BodyProps) {
  const { layout, note, open, full, heroFoot } = page;
  // The padding on both sides comes off: a page 390 wide gives cards of 366.
  const width = usePageWidth() - 2 * SIDE;
  // One joining state serves all rows: `busy` holds a single guild id, so one row at a time shows
  // it, while errors are kept per guild.
  const { busy, errors, join } = useBonusGuildJoin();
  // Called as a function, not used as a component: a component defined in here would be a new type
  // on each render, and its rows would be mounted afresh. An empty list gives no heading either.
  const rows = (title: string, guilds: Row[]) =>
    guilds.length > 0 ? (
      <>
        <Text accessibilityRole="header" style={[bonusStyles.heading, styles.heading]}>
          {title}
        </Text>
        {guilds.map((row) => (
          <BonusGuildRow
            key={row.guild.id}
            row={row}
            busy={busy === row.guild.id}
            error={errors.get(row.guild.id)}
            onJoin={join}
          />
        ))}
      </>
    ) : null;

  // The end of the bonus overrides every layout. Guilds with open spots are left out then, and
  // only the full ones remain listed.
  if (end) {
    return (
      <>
        <BonusNoticeCard notice={end} width={width} />
        {rows('Full', full)}
      </>
    );
  }
  // This layout has neither hero nor tracker, and its two headings keep guilds with spots apart
  // from full ones.
  if (layout === 'full') {
    return (
      <>
        {note ? <BonusNoticeCard notice={{ art: 'shield', ...note }} width={width} /> : null}
        {rows('Guilds with spots', open)}
        {rows('Full', full)}
      </>
    );
  }
  // With the step `next` no guilds are listed at all. Otherwise both groups share one heading,
  // those with spots first.
  return (
    <>
      <BonusHero width={width} foot={heroFoot} onRules={onRules} />
      <StepsTracker variant="page" width={width} />
      {layout === 'next' ? (
        <BonusNextStep width={width} />
      ) : (
        rows('Pick your guild', [...open, ...full])
      )}
    </>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  content: { paddingHorizontal: SIDE, paddingTop: 8, gap: 12 },
  heading: { marginTop: 6, paddingHorizontal: 4 },
});
