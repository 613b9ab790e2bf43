// For tests that let people do whatever comes to their minds.
import { seededRandom } from '@/money/seeded-random';

/** The same choices for the same seed. */
export class Dice {
  private readonly next: () => number;
  constructor(seed: number) {
    this.next = seededRandom(seed).next;
  }
  below = (limit: number) => Math.floor(this.next() * limit);
  chance = (percent: number) => this.below(100) < percent;
  one<T>(list: readonly T[]): T {
    if (list.length === 0) throw new NothingToDo();
    return list[this.below(list.length)]!;
  }
  some<T>(list: readonly T[]): T[] {
    const chosen = list.filter(() => this.chance(60));
    return chosen.length > 0 ? chosen : [this.one(list)];
  }
}
export class NothingToDo extends Error {}
