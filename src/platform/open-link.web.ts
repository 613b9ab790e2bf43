import type * as phone from './open-link';

export const openPage: typeof phone.openPage = async (address) => {
  const page = window.open(address, '_blank');
  if (!page) throw new Error('The browser opened no tab.');
  page.opener = null;
};

export const openElsewhere: typeof phone.openElsewhere = async (address) => {
  // In a tab of its own a mail would leave that tab behind, empty.
  if (address.startsWith('mailto:')) window.location.href = address;
  else await openPage(address);
};

export const pagesNeedPress: typeof phone.pagesNeedPress = true;
