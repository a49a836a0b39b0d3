import { useLocalSearchParams } from 'expo-router';

/** The route's parameters: the first of several, and nothing for an empty one. */
export function useRouteTexts<Name extends string>(): { [Param in Name]?: string } {
  const params: Record<string, string | string[] | undefined> = useLocalSearchParams();
  const texts = Object.entries(params).flatMap(([name, value]) => {
    const text = Array.isArray(value) ? value[0] : value;
    return text ? [[name, text]] : [];
  });
  return Object.fromEntries(texts);
}
