/*
 * Shows one heading with the word Empty and nothing else.
 */
import { Text } from 'react-native';

export default function Empty() {
  return <Text role="heading">Empty</Text>;
}
