/*
 * Copies and reads clipboard text; a copy that reports false becomes an error.
 */
import * as Clipboard from 'expo-clipboard';

export async function copyText(text: string): Promise<void> {
  if (!(await Clipboard.setStringAsync(text))) throw new Error('Nothing was copied.');
}

export const pasteText = (): Promise<string> => Clipboard.getStringAsync();
