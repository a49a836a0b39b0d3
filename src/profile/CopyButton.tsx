/*
 * Offers a button that runs the caller's copy function and reads Copied for two seconds once it
 * succeeds. A rejected copy opens a dialog instead.
 */
import { useEffect, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { showDialog } from '../platform/dialogs';
import type { Picture } from '../ui/Icon';
import { PillButton } from '../ui/PillButton';

const COPIED_MS = 2000;

type Props = {
  copy: () => Promise<void>;
  spoken: string;
  icon?: Picture;
  style?: StyleProp<ViewStyle>;
};

export function CopyButton({ copy, spoken, ...look }: Props) {
  const [copied, setCopied] = useState(false);
  // Pressing again while copied is true changes no state, so the two seconds run from the first
  // success. The cleanup stops the timer on unmount.
  useEffect(() => {
    if (!copied) return;
    const timer = setTimeout(() => setCopied(false), COPIED_MS);
    return () => clearTimeout(timer);
  }, [copied]);
  const press = async () => {
    try {
      await copy();
      setCopied(true);
    } catch {
      showDialog({ title: 'Could not copy', message: 'Try again.' });
    }
  };
  return (
    <PillButton
      label={copied ? 'Copied' : 'Copy'}
      spoken={copied ? 'Copied' : spoken}
      onPress={() => void press()}
      {...look}
    />
  );
}
