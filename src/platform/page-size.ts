/** What a page fills. Android's window leaves out the system bars, under which a page goes on. */
export { useSafeAreaFrame as usePageSize } from 'react-native-safe-area-context';
