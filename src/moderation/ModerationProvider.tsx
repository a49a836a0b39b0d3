import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { ModerationSlotProvider } from '../people/moderationSlot';
import { onAppActive } from '../platform/appState';
import { onConnectionBack } from '../server/connection';
import * as accounts from '../server/endpoints/accounts';
import { useSignedIn } from '../session/signedIn';
import { readPeopleAgain } from '../ui/queries';
import { sharedMe } from '../wallet/tradingAccount';
import { ContentMenu } from './ContentMenu';
import { createModerationController, LOAD_FAILED, type ModerationController } from './controller';
import { ModerationDialog } from './ModerationDialog';
import { ModerationContext, useModerationState } from './useModeration';

/** The server ends follows with a block, and hides people from each other: nothing in view knows. */
const thenReadAgain =
  <Asked extends unknown[], Reply>(send: (...asked: Asked) => Promise<Reply>) =>
  async (...asked: Asked): Promise<Reply> => {
    const reply = await send(...asked);
    readPeopleAgain();
    return reply;
  };

const api = {
  ...accounts,
  getMe: sharedMe,
  blockUser: thenReadAgain(accounts.blockUser),
  unblockUser: thenReadAgain(accounts.unblockUser),
};

/** A controller for each person who signs in; their blocks never show under another. */
function useController(): ModerationController | null {
  const signedIn = useSignedIn();
  const identity = signedIn.ready ? signedIn.identity : null;
  const [held, setHeld] = useState<{ identity: string; controller: ModerationController }>();
  useEffect(() => {
    if (identity === null) return;
    const controller = createModerationController(api);
    setHeld({ identity, controller });
    void controller.refresh();
    const removers = [
      onConnectionBack(() => {
        if (controller.getState().error === LOAD_FAILED) void controller.refresh();
      }),
      // Another phone may have blocked somebody meanwhile.
      onAppActive((active) => {
        if (active) void controller.refresh();
      }),
    ];
    return () => {
      for (const remove of removers) remove();
      controller.dispose();
      setHeld(undefined);
    };
  }, [identity]);
  return held?.identity === identity ? (held?.controller ?? null) : null;
}

/** Lets people report and block from wherever others' words stand, and hides who is blocked. */
export function ModerationProvider({ children }: { children: ReactNode }) {
  const controller = useController();
  const blocked = useModerationState(controller, (state) => state.blocked);
  const slot = useMemo(() => {
    const ids = new Set(blocked);
    return { Menu: ContentMenu, isBlocked: (authorId: string) => ids.has(authorId) };
  }, [blocked]);
  return (
    <ModerationContext value={controller}>
      <ModerationSlotProvider value={slot}>
        {children}
        <ModerationDialog />
      </ModerationSlotProvider>
    </ModerationContext>
  );
}
