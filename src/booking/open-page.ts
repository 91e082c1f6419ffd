import type { Services } from '../shell/services';

type Needs = Pick<Services, 'links'>;

const isPage = (address: string) => /^https?:\/\//i.test(address);

/** Opens what the partner names, as long as it is a page. */
export function openPage({ links }: Needs, address = ''): void {
  if (isPage(address)) links.openWrittenLink(address);
}

/** Payment pages answer their opener, so they keep it. */
export function openPaymentPage({ links }: Needs, address = ''): void {
  if (isPage(address)) links.openLink(address);
}
