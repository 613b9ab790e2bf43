/** What other features use of the house: its map, finding an address, and what leaving means for the user's money. */

export { saveHouseAddress } from './address/house-address-data';
export { DeleteAccountRow } from './leaving/delete-account-row';
export { needsSuccessor } from './leaving/house-role';
export { leaveBalanceCtx } from './leaving/leave-money';
export { fetchMoneyBefore } from './leaving/money-before';
export { HouseMap, RegionMap } from './map/house-map';
export { MapBehind } from './map/map-behind';
export { SetHomeMapPrompt } from './map/set-home-map-prompt';
export { houseCoordinates, lacksAddress, SAMPLE_HOME_COORDS } from './map/static-map';
export { SeatPhoto } from './members/seat-photo';
export { type AddressSuggestion, lookUpFailure } from './places/places';
export { useAddressSearch } from './places/use-address-search';
