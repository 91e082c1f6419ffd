import type { Services } from '../shell/services';

/** Opens what the partner names, as long as it is a page. It keeps its opener: payment pages answer it. */
export function openPage({ links }: Pick<Services, 'links'>, address = ''): void {
  if (/^https?:\/\//i.test(address)) links.openLink(address);
}
