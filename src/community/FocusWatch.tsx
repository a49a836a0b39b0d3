import { useIsFocused, useNavigation } from 'expo-router';
import { useEffect, useRef } from 'react';
import { useLivePriceFocus } from '../live/useLivePriceFocus';
import type { Community } from './createCommunity';

type Props = { community: Community; isOnBoard: boolean };

/** Tells when the tab comes into view and leaves it. Draws nothing, so that nothing is drawn for it. */
export function FocusWatch({ community, isOnBoard }: Props) {
  const isActive = useLivePriceFocus();
  const isFocused = useIsFocused();
  const stack = useNavigation().getParent();
  const wasCovered = useRef(false);
  useEffect(() => {
    if (!isActive) wasCovered.current = stack?.isFocused() === false;
    community.setActive(isActive, wasCovered.current);
  }, [community, stack, isActive]);

  const wasFocused = useRef(isFocused);
  useEffect(() => {
    if (isFocused && !wasFocused.current && isOnBoard) void community.reads.board.load('quiet');
    wasFocused.current = isFocused;
  }, [community, isFocused, isOnBoard]);
  return null;
}
