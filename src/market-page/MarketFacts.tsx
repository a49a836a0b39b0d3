/*
 * Lists a market's facts and opens its rules in a sheet. The facts come from the page's view,
 * joined by a trader count from the holders, and are drawn as the same rows in two layouts: under
 * a heading on round pages, inside a card on the others. Both layouts share one open state for the
 * sheet.
 */
import { memo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { discoveryStyles } from '../ui/discoveryStyles';
import { murnAssets } from '../ui/murnAssets';
import { PillButton } from '../ui/PillButton';
import { colors, textStyles } from '../ui/theme';
import { Factoid } from './Factoid';
import { FACT_ICONS } from './hero/heroTables';
import { useHolders } from './holders/holders';
import { roundThemeOf } from './marketClass';
import { usePage } from './page';
import { withTradersFact } from './positions/positionViews';
import { RulesSheet } from './RulesSheet';

/**
 * Keyed by the exact label. A label that isn't here yields undefined, and the row falls back to
 * its generic icon.
 */
const ICONS = new Map([
  ['Total volume', FACT_ICONS.volume],
  ['Traders', FACT_ICONS.traders],
  ['Resolves', FACT_ICONS.resolves],
  ['Source', FACT_ICONS.source],
]);

/** The market in figures, and the way to its rules. */
export const MarketFacts = memo(function MarketFacts() {
  const { view, marketClass } = usePage();
  const { traders } = useHolders();
  // The view's key matters only at mounting; a later change neither opens nor closes the sheet.
  const [rulesOpen, setRulesOpen] = useState(view.key === 'rules');
  const open = () => setRulesOpen(true);
  // One is added to the others only when the total is known: 41 others make 42, and an unknown
  // total is passed on as 0.
  const count = traders?.totalKnown ? traders.others + 1 : 0;
  // The fact is spread last, so an icon of its own would replace the one found by label.
  const facts = withTradersFact(view.facts, count).map((fact) => (
    <Factoid key={fact.label} icon={ICONS.get(fact.label)} {...fact} />
  ));
  return (
    <>
      {roundThemeOf(marketClass) ? (
        <View style={styles.details}>
          <View style={styles.head}>
            <Text accessibilityRole="header" style={styles.title}>
              Market details
            </Text>
            <PillButton label="Read rules" icon={murnAssets.mIconRules} onPress={open} />
          </View>
          <View>{facts}</View>
        </View>
      ) : (
        <View style={[discoveryStyles.card, styles.card]}>
          <View>{facts}</View>
          <PillButton label="Read rules" icon={murnAssets.mIconRules} onPress={open} />
        </View>
      )}
      {rulesOpen ? <RulesSheet rules={view.rules} onClose={() => setRulesOpen(false)} /> : null}
    </>
  );
});

const styles = StyleSheet.create({
  details: { gap: 8 },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
  title: { flexShrink: 1, ...textStyles.heading, color: colors.textHigh },
  card: { padding: 16, gap: 12 },
});
