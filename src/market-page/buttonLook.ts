import { readableChartColor, readableTextColor } from '../charts/readableColor';
import { sideHue } from '../markets/marketPaints';
import type { TradeSideName } from '../money/marketSides';
import { colors } from '../ui/theme';

export type ButtonLook = { ground: string; ink: string };

export const LOOKS: Readonly<Record<TradeSideName, ButtonLook>> = {
  yes: { ground: colors.buyYesBg, ink: colors.green700 },
  no: { ground: colors.buyNoBg, ink: colors.red600 },
};

/** How the button looks that buys a side: a name of its own has the colour of its line. */
export function sideLook(name: string, side: TradeSideName, color?: string): ButtonLook {
  const hue = sideHue(name);
  if (hue) return LOOKS[hue === 'green' ? 'yes' : 'no'];
  if (!color) return LOOKS[side];
  return { ground: `${readableChartColor(color)}1a`, ink: readableTextColor(color) };
}
