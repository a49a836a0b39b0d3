/*
 * Draws a text as a QR code, with one SVG path for the set bits and a viewBox that counts in
 * modules.
 */
import { useQRCodeData } from 'react-native-qrcode-styled';
import Svg, { Path } from 'react-native-svg';
import { colors } from '../../ui/theme';

const OPTIONS = { errorCorrectionLevel: 'M' } as const;

export function QrCode({ text, size }: { text: string; size: number }) {
  const { bitMatrix, qrCodeSize } = useQRCodeData(text, OPTIONS);
  // A set bit at row 0, column 2 adds 'M2 0h1v1h-1z', a unit square.
  const squares = bitMatrix.flatMap((row, y) =>
    row.flatMap((bit, x) => (bit ? [`M${x} ${y}h1v1h-1z`] : [])),
  );
  return (
    <Svg width={size} height={size} viewBox={`0 0 ${qrCodeSize} ${qrCodeSize}`}>
      <Path d={squares.join('')} fill={colors.primary} />
    </Svg>
  );
}
