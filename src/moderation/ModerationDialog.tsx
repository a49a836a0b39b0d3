/*
 * Shows the safety dialog while the controller has a target, and hides it while a screen other
 * than the one it was opened on is in front.
 */
import { useNavigationContainerRef } from 'expo-router';
import { useState, useSyncExternalStore } from 'react';
import { isRecord } from '../lib/record';
import { ModerationSurface } from './ModerationSurface';
import { useModeration } from './useModeration';

/** The screen in front, which stays the same one when its address changes. */
function useFrontScreen(): unknown {
  const navigation = useNavigationContainerRef();
  return useSyncExternalStore(
    (changed) => navigation.addListener('state', changed),
    () => {
      const route: unknown = navigation.current?.getCurrentRoute();
      return isRecord(route) ? route.key : undefined;
    },
  );
}

export function ModerationDialog() {
  const { controller, state } = useModeration();
  const { target } = state;
  const screen = useFrontScreen();
  const [opened, setOpened] = useState({ target, screen });
  // Targets are compared by identity, so a fresh record for the same item notes the screen anew.
  // Setting state while rendering makes React render this component again before its children.
  if (opened.target !== target) setOpened({ target, screen });
  if (!controller || !target) return null;
  // A different item or screen gives a new key, which starts the surface over with its menu and an
  // empty reason.
  const key = `${target.authorId}:${target.label}:${target.subjectId}:${opened.screen}`;
  const covered = screen !== opened.screen;
  return <ModerationSurface key={key} {...{ controller, state, target, covered }} />;
}
