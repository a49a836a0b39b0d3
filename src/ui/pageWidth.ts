import { StyleSheet, useWindowDimensions } from 'react-native';

/** Pages and sheets grow no wider, on whatever they are shown. */
export const WIDEST_PAGE = 560;

export const usePageWidth = () => Math.min(useWindowDimensions().width, WIDEST_PAGE);

export const { pageColumn } = StyleSheet.create({
  pageColumn: { width: '100%', maxWidth: WIDEST_PAGE, alignSelf: 'center' },
});
