/*
 * Holds the draft of a note and takes it through posting. Text, hint, posting flag and pending
 * question live in a store keyed by the lowercased page id, while only the open state belongs to
 * the component. Submit trims the text, hands it to postNote, and then either shows a hint or
 * clears the field and asks for the list with the new note.
 */
import { useCallback, useState, useSyncExternalStore } from 'react';
import { Keyboard } from 'react-native';
import { createState } from '../../lib/state';
import { createWriting, useWriting } from '../../ui/writing';
import { usePage } from '../page';
import { cutNote, NOTE_HINTS } from './noteOrders';
import { useNotes } from './notes';
import { postNote } from './postNote';

type Writing = {
  text: string;
  hint: string | null;
  posting: boolean;
  /** Settles the question whether the new note may replace the one that is there. */
  answer: ((mayReplace: boolean) => void) | null;
};

const notes = createWriting(
  () => createState<Writing>({ text: '', hint: null, posting: false, answer: null }),
  ({ get }) => get().text !== '' && (get().posting || get().hint !== null),
);

/** The note that the viewer writes. It stays in its field until the server has taken it. */
export function useNoteComposer(onPosted: () => void) {
  const { id, viewer } = usePage();
  const { marketIds, showWritten } = useNotes();
  const [isOpen, setOpen] = useState(false);
  const { get, set, subscribe } = useWriting(notes, id.toLowerCase());
  const { text, hint, posting, answer } = useSyncExternalStore(subscribe, get, get);

  const refuse = (why: string | null) => {
    set({ hint: why });
    Keyboard.dismiss();
  };
  const submit = async () => {
    // Reads the store and not the rendered value, so a second tap before the next render is
    // stopped too.
    if (get().posting) return;
    const body = get().text.trim();
    if (!body) return refuse(NOTE_HINTS.empty);
    set({ posting: true });
    const { userId, position, holdings } = viewer;
    const holds = position !== null || holdings.length > 0;
    const posted = await postNote(body, {
      userId,
      holds,
      marketIds,
      // Parks the promise's resolver in the store; postNote waits here until answer is called.
      mayReplace: () => new Promise((answer) => set({ answer })),
    });
    if ('hint' in posted) {
      refuse(posted.hint);
    } else {
      // The text may have been edited during the request. Only a draft that still matches what was
      // sent is cleared and closed.
      if (get().text.trim() === body) {
        set({ text: '' });
        setOpen(false);
      }
      set({ hint: null });
      onPosted();
      showWritten(posted);
    }
    set({ posting: false });
  };

  return {
    isOpen,
    open: () => setOpen(true),
    text,
    write: (next: string) => set({ text: cutNote(next) }),
    hint,
    setHint: useCallback((next: string | null) => set({ hint: next }), [set]),
    posting,
    submit,
    replacing: answer !== null,
    answer(mayReplace: boolean) {
      answer?.(mayReplace);
      set({ answer: null });
    },
  };
}
