/*
 * Looks people up by the typed text and lists those who are not blocked. Each change of the text
 * restarts a timer, and the reading gets a key only when the timer has caught up with the text.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useModerationSlot } from '../people/moderationSlot';
import { PersonRow } from '../people/ResultRows';
import { ReadingView } from '../ui/ReadingView';
import { SectionHeader } from '../ui/SectionHeader';
import { useReading } from '../ui/useReading';
import { foundPeople } from './readings';

const REST_MS = 350;
const LEAST_LETTERS = 2;

/** People by what is typed, once the typing rests. */
export function PeopleFound({ query }: { query: string }) {
  const [rested, setRested] = useState('');
  useEffect(() => {
    const timer = setTimeout(() => setRested(query), REST_MS);
    return () => clearTimeout(timer);
  }, [query]);
  // After "an" becomes "ann", `rested` is still "an", so the key is null until 350 ms pass without
  // another letter. A single letter never becomes a key.
  const isWanted = query === rested && query.length >= LEAST_LETTERS;
  const found = useReading(foundPeople, isWanted ? query : null);
  const { isBlocked } = useModerationSlot();
  return (
    <ReadingView
      key={query}
      reading={found}
      skeleton={null}
      failure="People results could not load."
      retry="Retry"
    >
      {(all) => {
        // Filtered while drawing and not in the reading, so a change in who is blocked needs no
        // new search. The header goes too when nobody is left.
        const people = all.filter(({ userId }) => !isBlocked(userId));
        return people.length > 0 ? (
          <View>
            <SectionHeader title="People" />
            {people.map((person) => (
              <PersonRow key={person.userId} {...person} />
            ))}
          </View>
        ) : null;
      }}
    </ReadingView>
  );
}
