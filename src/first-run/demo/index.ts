/** The sample household and trip of the welcome and the stories. */
export * from './demo-household';
export * from './trip-demo';
