import { texts } from '../../../localization';
import type { ShellServices } from '../../services';
import { stored } from '../../storage/keys';
import type { Channel } from '../channel';
import { askAfterStart } from './ask-after-start';

/** Notifies users of iPhone browsers through a pass in the phone's wallet. */
export class AppleWallet implements Channel {
  constructor(
    private readonly services: Pick<ShellServices, 'dialogs' | 'links' | 'nativeShell' | 'page' | 'requests' | 'site'>,
  ) {}

  isOffered(): boolean {
    const { nativeShell, page } = this.services;
    return nativeShell.device.system === 'ios' && !page.isNativeShell;
  }

  /** Offers the pass once, unless the user already has it. */
  async connect(): Promise<void> {
    if (stored.applePassChecked.read()) return;
    stored.applePassChecked.write('true');
    if (await this.#hasPass()) return;
    const isWanted = await askAfterStart(this.services, texts.applePassRequest);
    if (isWanted) this.services.links.openLink(`${this.services.site.root}/apple-pass`);
  }

  /** Leaves the pass in the wallet. The next user is asked again. */
  disconnect(): void {
    stored.applePassChecked.remove();
  }

  async #hasPass(): Promise<boolean> {
    try {
      return (await this.services.requests.getJSON<{ hasPass: boolean }>('check-apple-pass')).hasPass;
    } catch {
      // Counts as "no pass". The pass is then offered, which does no harm to a user who already has it.
      return false;
    }
  }
}
