import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Keeps the Tab key out of a copy that assistive technology does not see; browsers only. */
export function useNoTabStops(_view: RefObject<View | null>) {}
