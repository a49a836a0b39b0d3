/*
 * Gives error text one size across the guild sheets.
 */
import { ErrorText } from '../ui/ErrorText';
import { textStyles } from '../ui/theme';

export const Problem = ({ text }: { text: string | null }) => (
  <ErrorText text={text} style={textStyles.bodySmall} />
);
