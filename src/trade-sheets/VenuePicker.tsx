/*
 * Offers venues as a row of chips with a note below, and reports the one that is pressed. It keeps
 * no choice of its own: the caller passes the current venue in and has to pass the new one back
 * for the mark to move.
 */
import { StyleSheet, Text, View } from 'react-native';
import { venueDisplayName } from '../money/venueNames';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';

/**
 * The id "all" stands for automatic choice and reads as "Auto"; any other id gets its venue's
 * display name.
 */
export const venueChoiceName = (venue: string): string =>
  venue === 'all' ? 'Auto' : venueDisplayName(venue);

type Props = {
  /**
   * Drawn in the order given. Auto isn't added here, so it appears only if the list contains
   * "all".
   */
  options: readonly string[];
  venue: string;
  disabled: boolean;
  /**
   * Gets the raw id and not the displayed name, and is also called when the chip already chosen is
   * pressed.
   */
  onChoose: (venue: string) => void;
  note: string;
};

/** Where a trade goes: chosen by the person, or by Auto. */
export const VenuePicker = ({ options, venue: current, disabled, onChoose, note }: Props) => (
  <View style={styles.venues}>
    <Text style={styles.label}>Venue</Text>
    <View style={styles.chips}>
      {options.map((venue) => {
        // Compares ids exactly, so no chip is marked when the current venue isn't among the
        // options.
        const chosen = venue === current;
        return (
          <InteractionPressable
            key={venue}
            accessibilityRole="button"
            accessibilityLabel={`Use ${venueChoiceName(venue)}`}
            accessibilityState={{ selected: chosen, disabled }}
            disabled={disabled}
            hitSlop={4}
            onPress={withHaptic(() => onChoose(venue))}
            style={[styles.chip, chosen && styles.chosen]}
          >
            <Text style={[styles.name, chosen && styles.chosenName]}>{venueChoiceName(venue)}</Text>
          </InteractionPressable>
        );
      })}
    </View>
    <Text style={styles.note}>{note}</Text>
  </View>
);

const styles = StyleSheet.create({
  venues: { gap: 10 },
  label: { ...textStyles.label, color: colors.textHigh },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    minHeight: 36,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: 18,
    backgroundColor: colors.neutral,
  },
  chosen: { backgroundColor: colors.primary },
  name: { ...textStyles.button, color: colors.textHigh },
  chosenName: { color: colors.white },
  note: { ...textStyles.footnote, color: colors.textMid },
});
