/*
 * Draws a coin's sign as white SVG paths on a 24-unit grid. Bitcoin returns early with an Svg of
 * its own, since its sign is tilted and slightly larger; the other coins share the second Svg,
 * where XRP is stroked and the rest are filled.
 */
import Svg, { Path } from 'react-native-svg';
import type { CoinSymbol } from '../markets/coins';
import { colors } from '../ui/theme';

type Shape = { d: string; opacity?: number };

/** Drawn, for hardly any font of a phone has the sign. */
const BITCOIN =
  'M8 5v14h5.7a3.7 3.7 0 0 0 0-7.4H8 M8 5h4.9a3.3 3.3 0 0 1 0 6.6 M5.8 5H8 M5.8 19H8 M10.2 5V2 M13.8 5V2 M10.2 19v3 M13.8 19v3';
/**
 * Two tones fold the shape: the left facets are solid, the right ones at 0.7.
 */
const ETHER: Shape[] = [
  { d: 'M12 2 5.5 12.2 12 9.3Z M12 10.4 5.5 13.3 12 17Z M5.5 14.6 12 22v-3.7Z' },
  { d: 'M12 2v7.3l6.5 2.9Z M12 10.4V17l6.5-3.7Z M12 18.3V22l6.5-7.4Z', opacity: 0.7 },
];
/**
 * Without an opacity the fill stays solid.
 */
const SOLANA: Shape[] = [
  { d: 'M7.2 5h13.3l-3.2 3.4H4Z M4 10.3h13.3l3.2 3.4H7.2Z M7.2 15.6h13.3L17.3 19H4Z' },
];
const RIPPLE = [
  'M4.5 5 9 9.4a4.3 4.3 0 0 0 6 0L19.5 5',
  'M4.5 19 9 14.6a4.3 4.3 0 0 1 6 0l4.5 4.4',
];

/** The coin's own sign, in white. */
export function CoinMark({ coin }: { coin: CoinSymbol }) {
  if (coin === 'BTC') {
    return (
      <Svg width={26} height={26} viewBox="0 0 24 24">
        <Path
          d={BITCOIN}
          transform="rotate(12 12 12)"
          fill="none"
          stroke={colors.white}
          strokeWidth={2.6}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </Svg>
    );
  }
  // The last choice has no test of its own: a coin newly added to CoinSymbol would get SOLANA's
  // shape here until it has a branch.
  return (
    <Svg width={24} height={24} viewBox="0 0 24 24">
      {coin === 'XRP'
        ? RIPPLE.map((d) => (
            <Path key={d} d={d} fill="none" stroke={colors.white} strokeWidth={2.4} />
          ))
        : (coin === 'ETH' ? ETHER : SOLANA).map(({ d, opacity }) => (
            <Path key={d} d={d} fill={colors.white} fillOpacity={opacity} />
          ))}
    </Svg>
  );
}
