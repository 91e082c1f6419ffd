import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';

/** View model of the screen that explains voice messages. The screen's button calls `closeView`, which also starts the
 *  recording. Going back in another way starts none. */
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
