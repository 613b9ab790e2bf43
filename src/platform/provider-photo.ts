/** Whether the app may read the photo of a sign-in account at all: who keeps it may refuse it to pages. */
export const providerPhotoReadable: boolean = true;
