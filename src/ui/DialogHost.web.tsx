/*
 * Turns the dialog request that the store holds into a model for `ActionDialog`, and clears the
 * request again when the dialog ends. The store tells React of each change, and a request that
 * isn't there yields no model. Dismissing without a choice goes through `wayOut`, which picks the
 * button that counts as leaving.
 */
import { useMemo, useSyncExternalStore } from 'react';
import type { DialogButton, DialogRequest } from '../platform/dialogs';
import { dialogRequests } from '../platform/dialogs.web';
import { wayOut } from '../platform/dialogWayOut';
import { ActionDialog, type ActionDialogModel } from './ActionDialog';

const OK: DialogButton = { text: 'OK' };
const SHORT_LABEL = 10;

function buttonsOf({ buttons }: DialogRequest) {
  // An empty list counts like a missing one, so a dialog never stands without a button.
  return buttons?.length ? buttons : [OK];
}

function modelOf(request: DialogRequest): ActionDialogModel {
  const buttons = buttonsOf(request);
  // "Cancel" and "Delete", six letters each, share a row; "Keep editing" has twelve, so that pair
  // is stacked, as is any number of buttons but two.
  const fitsRow = buttons.length === 2 && buttons.every(({ text }) => text.length <= SHORT_LABEL);
  return {
    title: request.title,
    message: request.message,
    layout: fitsRow ? 'row' : 'column',
    actions: buttons.map(({ text, style, onPress }) => ({
      label: text,
      tone: style === 'destructive' ? 'destructive' : style === 'cancel' ? undefined : 'primary',
      onPress,
    })),
  };
}

/** Draws what `showDialog` asks for. Mounted once, above the screens. */
export function DialogHost() {
  const request = useSyncExternalStore(
    dialogRequests.subscribe,
    dialogRequests.get,
    dialogRequests.get,
  );
  const model = useMemo(() => request && modelOf(request), [request]);

  const dismiss = () => {
    if (!request) return;
    const way = wayOut(buttonsOf(request));
    if (!way) return;
    // Closed before the handler runs, so that a handler which asks for another dialog finds this
    // one already gone.
    dialogRequests.close();
    way.onPress?.();
  };

  return <ActionDialog dialog={model} onClose={dialogRequests.close} onDismiss={dismiss} />;
}
