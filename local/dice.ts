// For tests that let people do whatever comes to their minds.

/** Numbers that look random and are the same for the same seed. */
export class Dice {
  constructor(private state: number) {}
  below(limit: number): number {
    this.state = (this.state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) % limit;
  }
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
