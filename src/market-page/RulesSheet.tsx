/*
 * Shows the rules of a market in a sheet: first the facts, where there are any, then the
 * paragraphs. rulesParts splits each paragraph into pieces, and those marked as the source are
 * underlined.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Sheet } from '../ui/Sheet';
import { colors, textStyles } from '../ui/theme';
import { Factoid } from './Factoid';
import type { RulesView } from './pageView';
import { rulesParts } from './rulesText';

type Props = { rules: RulesView; onClose: () => void };

/** How a market is decided. */
export function RulesSheet({ rules: { facts, paragraphs, source }, onClose }: Props) {
  // The pieces are Text inside one Text, so they flow and wrap as a single paragraph. Facts,
  // paragraphs and pieces are keyed by their own words.
  return (
    <Sheet title="Rules" onClose={onClose}>
      <View style={styles.content}>
        {facts.length > 0 ? (
          <View>
            {facts.map((fact) => (
              <Factoid key={fact.label} {...fact} tone="plain" />
            ))}
          </View>
        ) : null}
        {paragraphs.map((paragraph) => (
          <Text key={paragraph} style={styles.paragraph}>
            {rulesParts(paragraph, source).map(({ text, isSource }) => (
              <Text key={text} style={isSource && styles.source}>
                {text}
              </Text>
            ))}
          </Text>
        ))}
      </View>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  content: { gap: 16 },
  paragraph: { ...textStyles.body, color: colors.textHigh },
  source: { textDecorationLine: 'underline' },
});
