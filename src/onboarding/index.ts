/**
 * What other features use of the first run: its profile step and sheets, joining a group, and reading a house's QR
 * code. Invitations to hand on have a front module of their own in `sharing`.
 */
export { AddressSheet } from './address/address-sheet';
export { JoinedWelcome } from './joining/joined-welcome';
export { type JoinResult, type JoinVia, useJoinGroup } from './joining/use-join-group';
export { ARRIVED_FROM, arrivedYears, arrivedYearValid } from './profile/arrived-years';
export { ProfileStep } from './profile/profile-step';
export { YearSheet } from './profile/year-sheet';
export * from './scanning';
