import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';

/** Tells how voice messages work, then lets the user record. */
export class AttachAudioHelpViewModel extends ViewModel {
  #isClosing = false;

  constructor(
    private readonly navigation: Pick<Services['navigation'], 'goBackAndWait'>,
    private readonly record: () => void,
  ) {
    super();
  }

  async closeView(): Promise<void> {
    if (this.#isClosing) return;
    this.#isClosing = true;
    await this.navigation.goBackAndWait(1);
    this.record();
  }
}
