import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';

/** Screen that explains voice messages before the first recording. */
export class AttachAudioHelpViewModel extends ViewModel {
  #isClosing = false;

  constructor(
    private readonly navigation: Pick<Services['navigation'], 'goBackAndWait'>,
    private readonly record: () => void,
  ) {
    super();
  }

  /** Closes the help and starts the recording. Called by the screen's own button. The usual back button just closes the
   *  help. */
  async closeView(): Promise<void> {
    if (this.#isClosing) return;
    this.#isClosing = true;
    await this.navigation.goBackAndWait(1);
    this.record();
  }
}
