import { useRef, useState } from 'react';

/** One save at a time; its flag falls with it, however it ends. */
export function useSaving() {
  const [saving, setSaving] = useState(false);
  const running = useRef(false);
  async function save(work: () => Promise<void>) {
    if (running.current) return;
    running.current = true;
    setSaving(true);
    try {
      await work();
    } finally {
      running.current = false;
      setSaving(false);
    }
  }
  return { saving, save };
}
