import { useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { PersonRow } from '../people/ResultRows';
import { SectionHeader } from '../ui/SectionHeader';
import type { PeopleSearch } from './peopleSearch';
import { ReadError } from './ReadError';

export function PeopleFound({ search }: { search: PeopleSearch }) {
  const { people, failed } = useSyncExternalStore(search.subscribe, search.get, search.get);
  if (failed) return <ReadError error="People results could not load." onRetry={search.retry} />;
  if (people.length === 0) return null;
  return (
    <View>
      <SectionHeader title="People" />
      {people.map((person) => (
        <PersonRow key={person.userId} {...person} />
      ))}
    </View>
  );
}
