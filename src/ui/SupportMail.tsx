import type { StyleProp, ViewStyle } from 'react-native';
import { SUPPORT_EMAIL } from '../money/texts';
import { openLink } from '../platform/links';
import { PillButton } from './PillButton';
import { useCopied } from './useCopied';

const COPIED_MS = 1_600;

type Props = { text?: string | false | null; style?: StyleProp<ViewStyle> };

/** Stands beside a text that sends people to support. Where no mail opens, the address is copied. */
export function SupportMail({ text, style }: Props) {
  const { copied, copy } = useCopied(COPIED_MS);
  if (!text || !/contact support[ .]/i.test(text)) return null;
  return (
    <PillButton
      label={copied ? 'Address copied' : SUPPORT_EMAIL}
      onPress={() => void openLink(`mailto:${SUPPORT_EMAIL}`).catch(() => copy(SUPPORT_EMAIL))}
      style={[{ alignSelf: 'flex-start' }, style]}
    />
  );
}
