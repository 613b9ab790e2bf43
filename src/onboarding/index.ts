/**
 * What other features use of setting up and joining: a house's setup, the profile step and its sheets, joining a group,
 * and reading a house's QR code.
 */
export { AddressSheet } from './address/address-sheet';
export { HouseSetup } from './house-setup/house-setup';
export { leaveAccount } from './house-setup/leave-account';
export { useJoinGroup } from './joining/use-join-group';
export { ARRIVED_FROM, arrivedYearValid } from './profile/arrived-years';
export { ProfileStep } from './profile/profile-step';
export * from './scanning';
