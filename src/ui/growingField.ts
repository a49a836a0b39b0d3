import { Platform } from 'react-native';

/** A phone's field of many lines is one row high and grows by itself; a browser's must be told. */
export const growingField =
  Platform.OS === 'web'
    ? { props: { rows: 1 } as object, style: { fieldSizing: 'content' } as object }
    : { props: null, style: null };
