const RADIUS = 45.5;
const CENTRE = 50;

/** A ring's part from twelve o'clock on, with the place and turn of its arrowhead. */
export function progressArc(fraction: number) {
  const share = Number.isFinite(fraction) ? Math.min(1, Math.max(0, fraction)) : 0;
  const sweep = Math.max(8, 360 * share) - 1;
  const point = (degrees: number) => {
    const angle = ((degrees - 90) * Math.PI) / 180;
    const x = CENTRE + RADIUS * Math.cos(angle);
    const y = CENTRE + RADIUS * Math.sin(angle);
    return `${x.toFixed(2)} ${y.toFixed(2)}`;
  };
  const large = sweep > 180 ? 1 : 0;
  return {
    share,
    path: `M${point(0)} A${RADIUS} ${RADIUS} 0 ${large} 1 ${point(sweep)}`,
    arrow: `translate(${point(sweep)}) rotate(${sweep.toFixed(2)})`,
  };
}
