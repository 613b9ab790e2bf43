import { AN_HOUR, createSignedAddresses } from './signed-addresses';

/** Addresses of receipt photos by their path; whatever can't be signed is missing. */
export const { sign: signReceiptPhotos } = createSignedAddresses('receipts', AN_HOUR);
