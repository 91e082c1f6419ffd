import { unreadText } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { personShown } from '../../shell/storage/person-shown';
import { desktopUploadView } from '../views';
import { DesktopUploadViewModel, type UploadRecipient } from './desktop-upload-view-model';

export interface DesktopUploadOptions {
  recipient?: UploadRecipient;
  /** True to stay in the current view when the upload page opens in the browser. By default, the application goes back
   *  to the previous view. Only used on a computer. */
  keepCurrentView?: boolean;
}

declare module '../../shell/services' {
  interface Services {
    desktopUpload: DesktopUpload;
  }
}

/** Handles uploads of large medical pictures from a computer. A phone shows a code, which the user enters on the
 *  computer. */
export class DesktopUpload {
  #isAppRunning = true;
  /** view model that still needs a code; the code is requested when the application is in the foreground again */
  #waiting?: DesktopUploadViewModel;

  constructor(
    private readonly services: Pick<
      Services,
      'activeProfileService' | 'app' | 'dialogs' | 'links' | 'navigation' | 'page' | 'requests' | 'user' | 'viewService'
    >,
  ) {
    services.app.bind('stateChanged', ({ running }) => {
      this.#isAppRunning = running;
      const waiting = this.#waiting;
      if (!running || !waiting) return;
      this.#waiting = undefined;
      if (this.#isShown(waiting)) void this.#getCode(waiting);
    });
  }

  navigateToDesktopUpload({ recipient, keepCurrentView }: DesktopUploadOptions = {}): void {
    const { dialogs, links, navigation, page, viewService } = this.services;
    if (page.isDesktopApp) {
      links.openLink(uploadAddress(recipient));
      if (!keepCurrentView) navigation.goBack(1);
      return;
    }
    if (dialogs.checkForOffline()) return;
    const viewModel = new DesktopUploadViewModel(personShown(this.services));
    if (recipient) viewModel.setRecipient(recipient);
    viewModel.bind('requestCode', () => void this.#getCode(viewModel));
    viewService.navigateToView(desktopUploadView, viewModel);
    void this.#getCode(viewModel);
  }

  async #getCode(viewModel: DesktopUploadViewModel): Promise<void> {
    const { requests, user } = this.services;
    const securityKey = user.getUserPrivateData()?.publicKey;
    if (!securityKey) {
      await this.#leave(viewModel);
      return;
    }
    if (!this.#isAppRunning) {
      this.#waiting = viewModel;
      return;
    }
    const { person, recipient } = viewModel;
    const fields = recipient && {
      shareId: recipient.shareId,
      doctorName: recipient.displayName,
      doctorId: recipient.doctorId,
    };
    try {
      const body = { securityKey, ...fields };
      const { code } = await requests.postJSON<{ code: string }>('requestUploadCode', body, { person });
      if (this.#isShown(viewModel)) viewModel.setVerificationCode(code);
    } catch (error) {
      await this.#leave(viewModel, error);
    }
  }

  /** Shows an error and goes back, unless the user has left the view already. */
  async #leave(viewModel: DesktopUploadViewModel, error?: unknown): Promise<void> {
    if (!this.#isShown(viewModel)) return;
    await this.services.dialogs.showMessage(unreadText(error));
    this.services.viewService.leave(viewModel);
  }

  #isShown(viewModel: DesktopUploadViewModel): boolean {
    const { viewService } = this.services;
    return viewService.isBound(desktopUploadView) && viewService.getViewModel(desktopUploadView) === viewModel;
  }
}

function uploadAddress(recipient?: UploadRecipient): string {
  const address = `${location.origin}/upload`;
  if (!recipient) return address;
  const { shareId, displayName } = recipient;
  return `${address}?shareId=${encodeURIComponent(shareId)}&shareDoctorName=${encodeURIComponent(displayName)}`;
}
