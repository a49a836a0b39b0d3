import { useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { useLatest } from '../../ui/useLatest';
import { usePage } from '../page';
import { cutNote, NOTE_HINTS } from './noteOrders';
import { useNotes } from './notes';
import { postNote } from './postNote';

/** The note that the viewer writes. It stays in its field until the server has taken it. */
export function useNoteComposer(onPosted: () => void) {
  const { viewer } = usePage();
  const { marketIds, showWritten } = useNotes();
  const [isOpen, setOpen] = useState(false);
  const [text, setText] = useState('');
  const [hint, setHint] = useState<string | null>(null);
  const [posting, setPosting] = useState(false);
  const running = useRef(false);

  /** Settles the question whether the new note may replace the one that is there. */
  const [answer, setAnswer] = useState<((mayReplace: boolean) => void) | null>(null);
  const written = useLatest(text);

  const refuse = (why: string | null) => {
    setHint(why);
    Keyboard.dismiss();
  };
  const submit = async () => {
    if (running.current) return;
    const body = text.trim();
    if (!body) return refuse(NOTE_HINTS.empty);
    running.current = true;
    setPosting(true);
    const { userId, position, holdings } = viewer;
    const holds = position !== null || holdings.length > 0;
    const posted = await postNote(body, {
      userId,
      holds,
      marketIds,
      mayReplace: () => new Promise((resolve) => setAnswer(() => resolve)),
    });
    if ('hint' in posted) {
      refuse(posted.hint);
    } else {
      if (written.current.trim() === body) {
        setText('');
        setOpen(false);
      }
      setHint(null);
      onPosted();
      showWritten(posted);
    }
    running.current = false;
    setPosting(false);
  };

  return {
    isOpen,
    open: () => setOpen(true),
    text,
    write: (next: string) => setText(cutNote(next)),
    hint,
    setHint,
    posting,
    submit,
    replacing: answer !== null,
    answer(mayReplace: boolean) {
      answer?.(mayReplace);
      setAnswer(null);
    },
  };
}
