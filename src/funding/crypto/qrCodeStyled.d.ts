/**
 * Describes a hook that turns text into rows of QR bits.
 */
declare module 'react-native-qrcode-styled' {
  export function useQRCodeData(
    text: string,
    options: { errorCorrectionLevel: 'L' | 'M' | 'Q' | 'H' },
  ): { bitMatrix: (0 | 1)[][]; qrCodeSize: number };
}
