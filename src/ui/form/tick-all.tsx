import { space } from '../base/tokens';
import { Button } from '../controls/button';

/** So many are quickly ticked one by one. */
const FEW = 8;

type TickAllProps = {
  /** How many people can be ticked, and how many are. */
  people: number;
  ticked: number;
  onPress: (tick: boolean) => void;
};

/** Above a long list of people to tick: a few of many are chosen from an empty list. */
export function TickAll({ people, ticked, onPress }: TickAllProps) {
  if (people <= FEW) return null;
  const ticks = ticked < people;
  return (
    <Button
      small
      variant="secondary"
      title={ticks ? 'Tick everyone' : 'Untick everyone'}
      onPress={() => onPress(ticks)}
      style={{ alignSelf: 'flex-start', marginTop: space[3] }}
    />
  );
}
