/** What the light screens of setting up an account and a house are drawn with, on top of the story kit. */
export { Enter } from './enter';
export { PhotoBack, TopShade } from './hero-photo';
export { DashedSeat, MyPhoto } from './people';
export { Pill } from './pill';
export { FieldLabel, Heading, QuietLink, Sub } from './texts';
export * from './tokens';
export { SetupTopBar } from './top-bar';
export { TurnOnNotifications } from './turn-on-notifications';
