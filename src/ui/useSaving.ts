import { useRef, useState } from 'react';
import { useLeadOn } from './useLeadOn';

/**
 * One piece of work at a time; its flag falls with it, however it ends. What the work gives back
 * closes, opens or leaves something, and waits until its screen is shown.
 */
export function useSaving() {
  const [saving, setSaving] = useState(false);
  const running = useRef(false);
  const leadOn = useLeadOn();
  async function save(work: () => Promise<(() => void) | undefined> | Promise<void>) {
    if (running.current) return;
    running.current = true;
    setSaving(true);
    const end = () => {
      running.current = false;
      setSaving(false);
    };
    let next = end;
    try {
      const lead = await work();
      if (lead) {
        next = () => {
          end();
          lead();
        };
      }
    } finally {
      if (next === end) end();
      else leadOn(next);
    }
  }
  return { saving, save };
}
