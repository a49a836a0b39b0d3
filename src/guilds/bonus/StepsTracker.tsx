/*
 * Draws the four bonus steps as a vertical list with numbered discs, joined by a line, and with a
 * way to act on a step where there is one. StepsTracker reads the shared progress and passes it to
 * bonusTracker, which decides the texts, states and actions. The components below turn each row
 * into a disc, a note, tags, a button and a bar, without working out any bonus rules themselves.
 * The one piece of local state is whether the rules sheet is open.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { BONUS_ART, BONUS_GREEN } from '../../people/guildBonus/bonusArt';
import { bonusActions } from '../../people/guildBonus/bonusPlaces';
import { bonusStyles } from '../../people/guildBonus/bonusStyles';
import { useGuildBonusScreens } from '../../people/guildBonus/useGuildBonus';
import { Image } from '../../ui/Image';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { colors, fonts, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';
import { BonusBar } from './BonusBar';
import { BonusRulesSheet } from './BonusRulesSheet';
import { type BonusTrackerRow, type BonusTrackerVariant, bonusTracker } from './bonusTracker';

type Props = { variant: BonusTrackerVariant; width: number };

/** The four steps to the bonus, with the way to each. */
export function StepsTracker({ variant, width }: Props) {
  // `spotJustNow` goes through to the deposit row, which shows a "Just now" tag when the viewer
  // also holds a spot.
  const { progress, spotJustNow } = useGuildBonusScreens();
  // Both hooks have to run before the early return below, because React needs the same hooks in
  // the same order on every render.
  const [showsRules, setShowsRules] = useState(false);
  if (!progress) return null;
  // On a guild's page `head` is a status such as "Spot #4 · 3 of 4 done" and sits under a fixed
  // heading. In the other variant `head` is the heading itself.
  const { head, rows } = bonusTracker(progress, variant, spotJustNow);
  return (
    <View style={[bonusStyles.card, styles.card, { width }]}>
      {variant === 'guild' ? (
        <View style={styles.guildHead}>
          <Image source={BONUS_ART.gift} contentFit="contain" style={styles.gift} />
          <View style={bonusStyles.fill}>
            <Text style={bonusStyles.heading}>Get your $10</Text>
            <Text style={bonusStyles.line}>{head}</Text>
          </View>
        </View>
      ) : (
        <Text accessibilityRole="header" style={[bonusStyles.heading, styles.head]}>
          {head}
        </Text>
      )}
      {rows.map((row, at) => (
        <Step key={row.key} row={row} n={at + 1} isLast={at === rows.length - 1} />
      ))}
      <View style={styles.foot}>
        <Text style={bonusStyles.note}>Then your $10 lands in Cashback. </Text>
        <RulesLink onPress={() => setShowsRules(true)} />
      </View>
      {showsRules ? <BonusRulesSheet onClose={() => setShowsRules(false)} /> : null}
    </View>
  );
}

/**
 * The text is small, so the touch area reaches 13 beyond it on each side.
 */
const RulesLink = ({ onPress }: { onPress: () => void }) => (
  <InteractionPressable accessibilityRole="link" feedback="opacity" hitSlop={13} onPress={onPress}>
    <Text style={styles.link}>Rules</Text>
  </InteractionPressable>
);

/**
 * `n` counts from 1 and is what the disc shows until the step is done.
 */
type StepProps = { row: BonusTrackerRow; n: number; isLast: boolean };

/**
 * The left rail stretches to the height of the body beside it, and the track fills what the disc
 * leaves. The body's bottom padding therefore also sets how far the line runs towards the next
 * disc. The line takes the colour of the step above it: after a done step it is green, even if the
 * next step is still open. The last step has no line and less padding.
 */
function Step({ row, n, isLast }: StepProps) {
  // `state` doubles as a key into the styles, so a new state needs a style of the same name.
  // `titleGreen` is applied after it and wins over its colour. 'pick' becomes a tag and not a
  // button, because the guilds to pick from are further down the same page. `bar` is compared with
  // undefined so that a value of 0 still draws a bar.
  const { state, title, titleGreen, fresh, action, actionDark = false, bar } = row;
  return (
    <View style={styles.step}>
      <View style={styles.rail}>
        <StepDot state={state} n={n} />
        {isLast ? null : <View style={[styles.track, state === 'done' && styles.doneTrack]} />}
      </View>
      <View style={[styles.stepBody, isLast && styles.lastBody]}>
        <View style={styles.stepHead}>
          <View style={bonusStyles.fill}>
            <Text style={[styles.title, styles[state], titleGreen && styles.green]}>{title}</Text>
            <StepNote row={row} />
          </View>
          {fresh ? <Tag label="Just now" /> : null}
          {action === 'pick' ? <Tag label="Pick below ↓" /> : null}
          {action && action !== 'pick' ? <SmallPill action={action} dark={actionDark} /> : null}
        </View>
        {bar === undefined ? null : <BonusBar value={bar} style={styles.bar} />}
      </View>
    </View>
  );
}

/**
 * A row with `dots` shows progress as dots above its text. The test is for undefined, so 0 gives
 * three grey dots and not the plain note. With `dots` at 2, positions 0 and 1 turn green and 2
 * stays grey. The list is fixed at three, so a different number of people to follow needs a change
 * here too.
 */
const StepNote = ({ row: { dots, subLead, sub } }: { row: BonusTrackerRow }) =>
  dots === undefined ? (
    <Text style={bonusStyles.note}>
      {subLead ? <Text style={styles.lead}>{subLead} </Text> : null}
      {sub}
    </Text>
  ) : (
    <View style={styles.follows}>
      <View style={styles.dots}>
        {[0, 1, 2].map((at) => (
          <View key={at} style={[styles.dot, at < dots && styles.doneDot]} />
        ))}
      </View>
      <Text style={bonusStyles.note}>{sub}</Text>
    </View>
  );

/**
 * A label and nothing more: it has no press, unlike the pill that can stand in the same place.
 */
const Tag = ({ label }: { label: string }) => (
  <View style={styles.tag}>
    <Text style={styles.tagText}>{label}</Text>
  </View>
);

/**
 * A done step swaps its number for a white check on green. The current step has a white number on
 * a dark disc, and a later one keeps the outlined disc.
 */
const StepDot = ({ state, n }: { state: BonusTrackerRow['state']; n: number }) => (
  <View
    style={[styles.disc, state === 'done' && styles.doneDot, state === 'now' && styles.nowDisc]}
  >
    {state === 'done' ? (
      <Svg width={24} height={24} viewBox="0 0 24 24" fill="none">
        <Path
          d="M7 12.4l3.3 3.3 6.6-7"
          stroke={colors.white}
          strokeWidth={2.4}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </Svg>
    ) : (
      <Text style={[styles.number, state === 'now' && styles.nowNumber]}>{n}</Text>
    )}
  </View>
);

/**
 * Leaves out 'pick', which has no button. Step filters it out before it gets here, and the type
 * holds that in place.
 */
type PillProps = { action: 'deposit' | 'markets' | 'traders'; dark: boolean };

/**
 * The label and the destination come from the same bonusActions entry, so they can't disagree. The
 * pill is at least 30 high, and 7 more above and below make the touch area 44.
 */
const SmallPill = ({ action, dark }: PillProps) => (
  <InteractionPressable
    accessibilityRole="button"
    hitSlop={7}
    onPress={withHaptic(bonusActions[action].open)}
    style={[styles.pill, dark && styles.darkPill]}
  >
    <Text style={[styles.pillText, dark && styles.darkPillText]}>{bonusActions[action].label}</Text>
  </InteractionPressable>
);

/**
 * A plain object, so that several styles can spread it. It has to stand above the style sheet,
 * which reads it as soon as the module loads.
 */
const strongCaption = { ...textStyles.captionStrong, fontFamily: fonts.semibold };

/**
 * The card has no bottom padding because the foot brings its own. `doneDot` colours both the small
 * follow dots and the numbered disc, and its zero border width is there for the disc, which
 * otherwise has a border of 2.
 */
const styles = StyleSheet.create({
  card: { padding: 14, paddingBottom: 0 },
  head: { marginBottom: 12 },
  guildHead: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginBottom: 12,
    paddingBottom: 10,
    borderBottomWidth: 1,
    borderBottomColor: colors.borderLow,
  },
  gift: { width: 44, height: 44, transform: [{ rotate: '10deg' }] },
  step: { flexDirection: 'row', gap: 12 },
  rail: { width: 24, alignItems: 'center' },
  track: {
    flex: 1,
    width: 2,
    marginVertical: 4,
    borderRadius: 1,
    backgroundColor: colors.slate200,
  },
  doneTrack: { backgroundColor: BONUS_GREEN },
  disc: {
    width: 24,
    height: 24,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: '#b5bfcc',
    backgroundColor: colors.white,
  },
  nowDisc: { borderWidth: 0, backgroundColor: colors.textHigh },
  number: { ...textStyles.captionStrong, fontFamily: fonts.bold, color: colors.slate600 },
  nowNumber: { color: colors.white },
  stepBody: { flex: 1, paddingBottom: 16 },
  lastBody: { paddingBottom: 2 },
  stepHead: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  title: {
    ...textStyles.subheading,
    fontFamily: fonts.semibold,
    color: colors.textHigh,
  },
  done: { color: colors.slate600 },
  now: { fontFamily: fonts.bold },
  next: { color: colors.textMid },
  green: { color: colors.greenDark },
  lead: { fontFamily: fonts.bold, color: colors.textHigh },
  follows: { marginTop: 4, gap: 4 },
  dots: { flexDirection: 'row', gap: 6 },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: '#d5dbe3' },
  doneDot: { borderWidth: 0, backgroundColor: BONUS_GREEN },
  bar: { marginTop: 8 },
  tag: {
    paddingVertical: 3,
    paddingHorizontal: 9,
    borderRadius: 12,
    backgroundColor: '#c9efd3',
  },
  tagText: { ...strongCaption, color: '#0b6b2b' },
  pill: {
    minHeight: 30,
    paddingHorizontal: 12,
    borderRadius: 15,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
  darkPill: { backgroundColor: colors.primary },
  pillText: { ...strongCaption, color: colors.textHigh },
  darkPillText: { color: colors.white },
  foot: {
    marginTop: 12,
    paddingVertical: 12,
    flexDirection: 'row',
    flexWrap: 'wrap',
    borderTopWidth: 1,
    borderTopColor: colors.borderLow,
  },
  link: { ...strongCaption, color: colors.textHigh, textDecorationLine: 'underline' },
});
