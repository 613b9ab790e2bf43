export { useWindowDimensions as usePageSize } from 'react-native';
