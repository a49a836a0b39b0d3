import { useEffect, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { copyText } from '../platform/clipboard';
import type { Picture } from '../ui/Icon';
import { PillButton } from '../ui/PillButton';

const COPIED_MS = 2000;

type Props = { text: string; spoken: string; icon?: Picture; style?: StyleProp<ViewStyle> };

export function CopyButton({ text, spoken, ...look }: Props) {
  const [copied, setCopied] = useState(false);
  useEffect(() => {
    if (!copied) return;
    const timer = setTimeout(() => setCopied(false), COPIED_MS);
    return () => clearTimeout(timer);
  }, [copied]);
  const copy = async () =>
    setCopied(
      await copyText(text).then(
        () => true,
        () => false,
      ),
    );
  return (
    <PillButton
      label={copied ? 'Copied' : 'Copy'}
      spoken={copied ? 'Copied' : spoken}
      onPress={() => void copy()}
      {...look}
    />
  );
}
