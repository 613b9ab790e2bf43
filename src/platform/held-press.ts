/** On a phone a gesture that has begun takes the press away from what lies under it. */
export function holdPress(): void {}
