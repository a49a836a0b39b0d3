/*
 * Shows a fixed text on referral codes in a sheet that is mounted only while `visible` is true, so
 * hiding it drops the sheet and whatever state it held.
 */
import { StyleSheet, Text } from 'react-native';
import { Cta } from '../ui/Cta';
import { Sheet } from '../ui/Sheet';
import { colors, fonts, textStyles } from '../ui/theme';

type Props = { visible: boolean; onClose: () => void };

/** Explains what a referral code does. */
export const LearnMoreSheet = ({ visible, onClose }: Props) =>
  visible ? <LearnMorePanel onClose={onClose} /> : null;

/**
 * The button calls the `close` handed over by the sheet, not `onClose` directly, so that it closes
 * by the sheet's own way.
 */
export const LearnMorePanel = ({ onClose }: Pick<Props, 'onClose'>) => (
  <Sheet title="Learn more" onClose={onClose}>
    {(close) => (
      <>
        <Text style={styles.text}>
          Friends can enter your referral code when setting up their account. Check your profile for
          recorded rewards and current cash-out availability. Previously accrued rewards remain
          recorded in your account.
        </Text>
        <Cta label="Got it" onPress={close} />
      </>
    )}
  </Sheet>
);

const styles = StyleSheet.create({
  text: { ...textStyles.subheading, fontFamily: fonts.regular, color: colors.textMid },
});
