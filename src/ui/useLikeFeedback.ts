import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';

export type LikeFeedbackKind = 'like' | 'unlike' | 'rollback';
export type LikeFeedbackEvent = { id: number; kind: LikeFeedbackKind };
export type LikeFeedbackEvents = Readonly<Record<string, LikeFeedbackEvent | undefined>>;

const none: LikeFeedbackEvents = {};

/**
 * Animation cues of one screen's like buttons. `scope` names the viewer and the list; cues of an
 * earlier scope are gone. Emit in the same update that changes the like itself.
 */
export function useLikeFeedback(scope: unknown) {
  const owner = useMemo(() => ({ scope }), [scope]);
  const current = useRef<object | null>(null);
  const lastId = useRef(0);
  const [held, setHeld] = useState({ owner: owner as object, events: none });

  useLayoutEffect(() => {
    current.current = owner;
  }, [owner]);
  useEffect(
    () => () => {
      current.current = null;
    },
    [],
  );

  const emit = useCallback(
    (key: string, kind: LikeFeedbackKind) => {
      if (current.current !== owner) return;
      lastId.current += 1;
      const event = { id: lastId.current, kind };
      setHeld((before) => ({
        owner,
        events: { ...(before.owner === owner ? before.events : none), [key]: event },
      }));
    },
    [owner],
  );

  return { events: held.owner === owner ? held.events : none, emit };
}
