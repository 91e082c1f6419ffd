import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import { parseAddress } from '../../toolkit/parse-address';

export interface ContentHubConfig {
  contentHubUrl?: string;
}

/** View model of a clinic's own web page inside the application. */
export class ContentHubViewModel extends ViewModel {
  /** address of the page; empty if there is none to show */
  contentUrl = '';

  constructor(private readonly services: Pick<Services, 'navigation' | 'user'>) {
    super();
  }

  async load(): Promise<ContentHubConfig> {
    return ((await this.services.user.getFeatureFlag('contentHubConfig')) as ContentHubConfig | undefined) ?? {};
  }

  async setUrl(): Promise<void> {
    const loading = this.load();
    void this.services.navigation.guardSlowPromise(loading);
    const { contentHubUrl = '' } = await loading;
    this.contentUrl = isPage(contentHubUrl) ? contentHubUrl : '';
  }
}

/** Returns whether an address is safe to show. A "javascript:" address would run a script in the application. */
function isPage(address: string): boolean {
  const { protocol, hostname } = parseAddress(address) ?? {};
  return protocol === 'https:' || (protocol === 'http:' && /^(localhost|127\.0\.0\.1)$/.test(hostname ?? ''));
}
