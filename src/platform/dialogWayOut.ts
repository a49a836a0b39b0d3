/** What Back or a tap beside a dialog stands for; without a way to say no, it stays open. */
export const wayOut = <Button extends { style?: string }>(buttons: readonly Button[]) =>
  buttons.length === 1 ? buttons[0] : buttons.find(({ style }) => style === 'cancel');
