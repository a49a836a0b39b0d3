import { useEffect } from 'react';
import { createListeners } from '../lib/listeners';
import { awaitCash } from '../wallet/awaitedCash';

const paid = createListeners();

/** The form that led to a payment has to know of it: it stands there again afterwards. */
export const onCardPaid = paid.add;

export function useCardPaid(isPaid: boolean): void {
  useEffect(() => {
    if (!isPaid) return;
    paid.emit();
    awaitCash();
  }, [isPaid]);
}
