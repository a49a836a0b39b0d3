/*
 * Decides when the bonus is fetched again. One hook follows the signed-in identity and syncs on
 * opening, on return to the foreground and after money or follow events; the others sync while a
 * screen has focus, and some keep polling. The components render nothing and let a tree mount
 * these hooks.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { isAppActive, onAppActive } from '../../platform/appState';
import { subscribeFollowChanges } from '../../server/endpoints/accounts';
import { useSignedIn } from '../../session/signedIn';
import { subscribeCashMoved, subscribeMoneySettled } from '../../wallet/tradingAccount';
import {
  type GuildBonusReason,
  guildBonusFollowed,
  guildBonusHomeTick,
  guildBonusSettled,
  guildBonusTraded,
  setGuildBonusIdentity,
  syncGuildBonus,
} from './guildBonus';

export const GUILD_BONUS_PAGE_POLL_MS = 15_000;
export const GUILD_BONUS_HOME_POLL_MS = 30_000;

export function useGuildBonusSession(): void {
  const { identity } = useSignedIn();
  useEffect(() => {
    // Set before the sync, so that it runs for the right identity, and also set when null, so that
    // signing out reaches the store.
    setGuildBonusIdentity(identity);
    if (identity === null) return;
    void syncGuildBonus('open');
    const removers = [
      onAppActive((active) => {
        if (active) void syncGuildBonus('foreground');
      }),
      subscribeCashMoved(guildBonusTraded),
      subscribeMoneySettled(guildBonusSettled),
      subscribeFollowChanges(guildBonusFollowed),
    ];
    // Runs on sign-out and before another identity takes over, so events don't fire twice.
    return () => {
      for (const remove of removers) remove();
    };
  }, [identity]);
}

/**
 * The timer goes on in the background, but its ticks do nothing there. The caller must run the
 * returned function to stop it.
 */
function everyWhileActive(ms: number, run: () => unknown): () => void {
  const timer = setInterval(() => {
    if (isAppActive()) run();
  }, ms);
  return () => clearInterval(timer);
}

type FocusProps = { reason: GuildBonusReason; guildId?: string | null };

export function useGuildBonusFocus(reason: GuildBonusReason, guildId?: string | null): void {
  const { identity } = useSignedIn();
  useFocusEffect(
    useCallback(() => {
      // A 'guild' sync needs to know its guild, so it waits until an id is there.
      if (identity === null || (reason === 'guild' && !guildId)) return;
      void syncGuildBonus(reason, guildId);
      // Home alone keeps polling here; other reasons sync once per focus. The stop function is
      // returned so that polling ends on blur.
      return reason === 'home'
        ? everyWhileActive(GUILD_BONUS_HOME_POLL_MS, guildBonusHomeTick)
        : undefined;
    }, [identity, reason, guildId]),
  );
}

export function useGuildBonusPagePoll(): void {
  const { identity } = useSignedIn();
  useFocusEffect(
    useCallback(() => {
      if (identity === null) return;
      void syncGuildBonus('page');
      return everyWhileActive(GUILD_BONUS_PAGE_POLL_MS, () => syncGuildBonus('page'));
    }, [identity]),
  );
}

/** Keeps the bonus with whoever is signed in. */
export function GuildBonusSession(): null {
  useGuildBonusSession();
  return null;
}

export function GuildBonusOnFocus({ reason, guildId }: FocusProps): null {
  useGuildBonusFocus(reason, guildId);
  return null;
}
