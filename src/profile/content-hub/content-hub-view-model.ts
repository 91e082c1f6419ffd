import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import { parseAddress } from '../../toolkit/parse-address';

export interface ContentHubConfig {
  contentHubUrl?: string;
}

/** A page of the edition inside the application. */
export class ContentHubViewModel extends ViewModel {
  /** empty as long as there is nothing to show */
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

/** Other addresses, such as scripts, would run with the rights of the application. */
function isPage(address: string): boolean {
  const { protocol, hostname } = parseAddress(address) ?? {};
  return protocol === 'https:' || (protocol === 'http:' && /^(localhost|127\.0\.0\.1)$/.test(hostname ?? ''));
}
