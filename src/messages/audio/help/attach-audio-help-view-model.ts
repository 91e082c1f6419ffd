import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';

/** Screen that explains voice messages. Recording starts when the user closes it with the button. */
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
