/*
 * Places two plus menus on one page, each in its own half so that they don't cover each other.
 * Options from both menus append to the same list of choices, which the upper half prints. The
 * upper menu can also be hidden through a shared value that the Hide button flips.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';
import { Button, Card, Screen, Text } from '@/ui';
import { GooeyPlusMenu } from '../controls/plus-menu';
import { Icon, type IconName } from '../icons/icon';

/**
 * Takes the icon's name now and returns a function that draws it later, which lets the menu decide
 * the colour and size.
 */
const icon = (name: IconName) => (color: string, size: number) => (
  <Icon name={name} color={color} size={size} />
);

/** Two menus, each in a layer of its own. */
export function PlusMenuSection() {
  const [chosen, setChosen] = useState<string[]>([]);
  // A shared value and not React state, so flipping it reaches the menu's animation without
  // rendering this component again.
  const hidden = useSharedValue(false);
  // The label is also the key, so labels within one menu must differ.
  const option = (label: string, name: IconName) => ({
    key: label,
    label,
    icon: icon(name),
    // Appends to the latest list, so order and repeats are kept: pressing the same option twice
    // lists it twice.
    onPress: () => setChosen((all) => [...all, label]),
  });

  // Joining an empty list gives an empty string, which is falsy, so "nothing" is printed before
  // the first choice.
  return (
    <View style={{ flex: 1 }}>
      <View style={{ flex: 1 }}>
        <Screen topInset style={{ gap: 12 }}>
          <Text variant="title1">Byron Bay</Text>
          <Text>Chosen: {chosen.join(', ') || 'nothing'}</Text>
          <Button title="Hide" small variant="secondary" onPress={() => (hidden.value = !hidden.value)} />
        </Screen>
        <GooeyPlusMenu
          label="Add expense"
          hidden={hidden}
          options={[option('Scan receipt', 'scan-outline'), option('Enter manually', 'create-outline')]}
        />
      </View>
      <View style={{ flex: 1 }}>
        <Screen>
          <Card title="Inbox">
            <Text>A menu with a glyph of its own, and with more choices than it shows.</Text>
          </Card>
        </Screen>
        <GooeyPlusMenu
          label="Chat with us"
          glyph={icon('chatbubbles-outline')}
          options={[
            option('Report a problem', 'bug-outline'),
            option('Suggest an idea', 'bulb-outline'),
            option('A question so long that it has to end somewhere before the edge', 'help-buoy-outline'),
            option('Never shown', 'close'),
          ]}
        />
      </View>
    </View>
  );
}
