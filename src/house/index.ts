/** What other features use of the house: finding an address, and what leaving means for somebody's money. */
export { leaveBalanceCtx } from './leaving/leave-money';
export {
  type AddressSuggestion,
  newPlacesSession,
  type ResolvedAddress,
  retrieveAustralianAddress,
  suggestAustralianAddresses,
} from './places/places';
export { useAddressSearch } from './places/use-address-search';
