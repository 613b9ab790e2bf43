/** The signed-in first run, and joining a house or trip. */
export { JoinedWelcome } from './joining/joined-welcome';
export { type JoinResult, type JoinVia, useJoinGroup } from './joining/use-join-group';
