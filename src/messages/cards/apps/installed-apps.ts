import { sectionOfProtocol } from '../../../doctors';
import { format, texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { copyDate } from '../../../shell/storage/copy-date';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../../model/prepared-message';
import type { ThreadPart } from '../../model/thread-part';

/** App (a care protocol) that a doctor has added for the patient. */
export interface AppEntry {
  key: string;
  /** Name of the app's own section, if it has one. */
  tabName?: string;
  name: string;
  shortDescription?: string;
  /** Icon as HTML or SVG markup. */
  icon?: string;
  color?: string;
}

interface Members {
  getAppInstalledText(): string;
  openProtocol(press: { data: AppEntry }): Promise<void>;
}

declare module '../../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {}
}

type Needs = Pick<Services, 'dialogs' | 'featureParts' | 'navigation' | 'protocolService' | 'sectionService' | 'user'>;

/** Handles the messages which say that a doctor has added an app for the patient. An app is called "protocol" in the
 *  code. A press on the app in such a message opens it. */
export class InstalledApps implements ThreadPart {
  readonly members: Members = {
    getAppInstalledText: () => format(texts.appAddedForPatient, this.thread.otherName || this.thread.otherInitials),
    openProtocol: ({ data }) => this.#open(data),
  };

  constructor(
    private readonly thread: Pick<PatientThreadViewModel, 'isInFront' | 'otherInitials' | 'otherName'>,
    private readonly services: Needs,
  ) {}

  onCard({ customD, originalDate }: PreparedMessage): void {
    const { user } = this.services;
    // A message with `protocols` says that a doctor has added an app for the patient. If the message is newer than the
    // last known change of the list of apps, its date is noted in `user.dates`. The list that is stored on the device
    // then counts as outdated, and is loaded again the next time it is needed.
    if (customD?.protocols && originalDate > copyDate('installedProtocols', this.services))
      user.dates.installedProtocols = originalDate.toISOString();
  }

  async #open({ key, tabName }: AppEntry): Promise<void> {
    const { dialogs, featureParts, navigation, sectionService } = this.services;
    if (tabName) {
      sectionService.goToSection(sectionOfProtocol(key));
      return;
    }
    const open = async () => {
      await featureParts.ready('protocols');
      const { protocolService } = this.services;
      const app = await protocolService.findInstalled(key);
      if (this.thread.isInFront()) await protocolService.openProtocol(app);
    };
    try {
      await navigation.guardSlowPromise(open());
    } catch (error) {
      void dialogs.showMessage(error);
    }
  }
}
