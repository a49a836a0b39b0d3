import { useEffect, useRef } from 'react';
import { GrowIn } from '../ui/GrowIn';
import { MyPositions } from './MyPositions';
import { usePage } from './page';

/** What the viewer holds here. It grows in when it first arrives, and later just comes back. */
export function PositionsBlock({ above = 0, gap = 0 }: { above?: number; gap?: number }) {
  const { holdings } = usePage().viewer;
  const wasShown = useRef(false);
  const isShown = holdings.length > 0;
  useEffect(() => {
    if (isShown) wasShown.current = true;
  }, [isShown]);
  if (!isShown) return null;
  return (
    <GrowIn animate={!wasShown.current} from={{ marginBottom: -gap }} to={{ marginTop: above }}>
      <MyPositions />
    </GrowIn>
  );
}
