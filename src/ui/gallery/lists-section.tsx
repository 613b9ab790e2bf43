/*
 * Shows grouped rows, tiles, a dashed rule and the floating button on one page. The rows vary in
 * what they carry: an icon or an avatar at the front, and text, a money figure or a switch at the
 * end. The weekly summary switch is the one live control, with its value held in this component;
 * the other presses go to an empty handler.
 */
import { useState } from 'react';
import {
  Card,
  Chip,
  colors,
  DashedRule,
  FAB,
  Group,
  GroupTile,
  ListRow,
  Money,
  Screen,
  Text,
  TileRail,
  Toggle,
} from '@/ui';
import { Specimen } from './specimen';

/**
 * Passed to rows and tiles that should look pressable. Room 4 and the Byron Bay tile leave out
 * onPress, so the form without a press can be compared with them.
 */
const nothing = () => {};

export function ListsSection() {
  // The switch is controlled: it shows this value and reports changes through setOn, so without
  // the state it would spring back after each press.
  const [on, setOn] = useState(true);
  // The fragment keeps the floating button beside the screen and not inside it, so it isn't part
  // of the content that the screen lays out. The long name meets a figure of -9999999999 cents, or
  // -99,999,999.99, to try both ends of a row at their widest. In the second rail the place names
  // are the keys, so they must differ.
  return (
    <>
      <Screen topInset>
        <Group title="This house" footer="Only admins can change the name.">
          <ListRow icon="home-outline" title="Name" value="Thornbury Terrace" onPress={nothing} />
          <ListRow
            hoviIcon="house-address"
            title="Address"
            value="12 Ballantyne Street, Thornbury VIC 3071"
            onPress={nothing}
          />
          <ListRow
            icon="notifications-outline"
            title="Weekly summary"
            caption="Sundays at six"
            right={<Toggle label="Weekly summary" value={on} onValueChange={setOn} />}
          />
          <ListRow icon="exit-outline" title="Leave this house" destructive onPress={nothing} />
        </Group>
        <Group title="Housemates">
          <ListRow
            avatar={{ name: 'Sam', initials: 'SO' }}
            title="Sam Okafor"
            caption="You · admin"
            value={<Money dollars={86.4} signed color={colors.positive} />}
            onPress={nothing}
          />
          <ListRow
            avatar={{ name: 'Maximiliana' }}
            title="Maximiliana Featherstonehaugh-Cholmondeley"
            caption="Moved in on 5 March 2025"
            value={<Money cents={-9999999999} color={colors.negative} />}
            onPress={nothing}
          />
          <ListRow
            avatar={{ name: 'Room 4', placeholder: true, size: 'sm' }}
            title="Room 4"
            titleAccessory={<Chip label="Held" />}
            singleLine
          />
        </Group>
        <Specimen title="Tiles">
          <TileRail>
            <GroupTile icon="home" title="Thornbury Terrace" caption="4 housemates" onPress={nothing} />
            <GroupTile icon="airplane" title="Byron Bay" caption="Ended" />
          </TileRail>
          <TileRail>
            {['Lorne', 'Hobart', 'Kathmandu', 'Lisbon', 'Wānaka'].map((place) => (
              <GroupTile
                key={place}
                icon="compass-outline"
                title={place}
                caption="Planned"
                onPress={nothing}
              />
            ))}
          </TileRail>
        </Specimen>
        <Specimen title="Rule">
          <Card pad="compact">
            <Text>Above</Text>
            <DashedRule style={{ marginVertical: 12 }} />
            <Text>Below</Text>
          </Card>
        </Specimen>
      </Screen>
      <FAB icon="add" label="Add" onPress={nothing} />
    </>
  );
}
