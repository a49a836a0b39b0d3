import { useState } from 'react';
import { Animated, Easing } from 'react-native';
import { nativeDriver } from '../ui/nativeDriver';
import { useDragToClose } from '../ui/useDragToClose';
import { useReduceMotion } from '../ui/useReduceMotion';

type Options = {
  /** Points, or points per ms, beyond which a release takes the panel away. */
  distance: number;
  speed: number;
  /** How far it then slides, and for how long. */
  travel: number;
  duration: number;
  onAway: () => void;
};

/** A panel that can be dragged, or sent, down and away. */
export function useSlideAway({ distance, speed, travel, duration, onAway }: Options) {
  const reduceMotion = useReduceMotion();
  const [leaving, setLeaving] = useState(false);

  const leave = () => {
    if (leaving) return;
    setLeaving(true);
    Animated.timing(drag, {
      toValue: travel,
      duration: reduceMotion ? 0 : duration,
      easing: Easing.out(Easing.quad),
      useNativeDriver: nativeDriver,
    }).start(({ finished }) => {
      if (!finished) return;
      setLeaving(false);
      onAway();
    });
  };
  const { drag, gesture } = useDragToClose({
    distance,
    speed,
    slop: 8,
    comeBack: 'spring',
    enabled: !leaving,
    onClose: leave,
  });
  return { drag, leave, gesture };
}
