import { type ComponentType, createContext, useContext } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { PersonName } from '../server/records/people';
import { nameOf } from './personName';

/** What a safety menu acts on. */
export type ModerationTarget = {
  subjectType: 'post' | 'comment' | 'chat' | 'group' | 'user';
  subjectId: string;
  authorId: string;
  authorName: string;
  /** The noun shown for it. */
  label: string;
  context?: string;
};

/** A person's account, wherever they are shown. */
export const personTarget = (
  userId: string,
  profile: PersonName | null | undefined,
): ModerationTarget => ({
  subjectType: 'user',
  subjectId: userId,
  authorId: userId,
  authorName: nameOf(profile, 'this account'),
  label: 'account',
});

export type ModerationSlot = {
  /** The safety menu at the corner of a card. */
  Menu: ComponentType<{
    target: ModerationTarget;
    style?: StyleProp<ViewStyle>;
    /** For dark backgrounds. */
    light?: boolean;
  }>;
  /** Whether the viewer has blocked the author; a new function whenever an answer changes. */
  isBlocked: (authorId: string) => boolean;
};

/** Filled from outside the cards, which know neither the viewer nor the dialog. */
const SlotContext = createContext<ModerationSlot>({ Menu: () => null, isBlocked: () => false });

export const ModerationSlotProvider = SlotContext.Provider;
export const useModerationSlot = () => useContext(SlotContext);
