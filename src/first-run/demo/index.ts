/** The sample household and trip of the welcome and the stories. */
export * from './demo-household';
export { PEOPLE, personName } from './people';
export * from './trip-demo';
