import { type ReactNode, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { FadeInOver } from './FadeInOver';
import { Notice } from './Notice';
import type { ShownReading } from './useReading';

type Props<Value> = {
  reading: Pick<ShownReading<Value>, 'value' | 'error' | 'busy' | 'again'>;
  skeleton: ReactNode;
  /** Said when nothing could be read. */
  failure: string;
  failureText?: string;
  /** On the button that tries again. */
  retry?: string;
  spokenRetry?: string;
  /** Said in place of a value that holds nothing. */
  empty?: { title: string; text?: string; when: (value: Value) => boolean };
  /** For the body of a page, in place of a section. */
  fill?: boolean;
  noticeStyle?: StyleProp<ViewStyle>;
  children: (value: Value) => ReactNode;
};

/** What is read, as soon as it is there; before that its skeleton, or word of what went wrong. */
export function ReadingView<Value>({
  reading: { value, error, busy, again },
  skeleton,
  failure,
  failureText,
  retry = 'Try again',
  spokenRetry,
  empty,
  fill = false,
  noticeStyle,
  children,
}: Props<Value>) {
  const [loadingSince] = useState(() => (value === undefined ? Date.now() : null));
  const notice = { fill, style: noticeStyle };
  if (value === undefined) {
    if (error === undefined || busy) return skeleton;
    const action = { label: retry, spoken: spokenRetry, onPress: again };
    return <Notice {...notice} title={failure} text={failureText} action={action} urgent />;
  }
  return (
    <FadeInOver fill={fill} loadingSince={loadingSince} renderUnder={() => skeleton}>
      {empty?.when(value) ? (
        <Notice {...notice} title={empty.title} text={empty.text} />
      ) : (
        children(value)
      )}
    </FadeInOver>
  );
}
