import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { MessageDataService, OfThread } from '../data/message-data-service';
import { threadView } from '../views';

/** Access to the open conversation, even if the user is in another section at the moment. */
export class OpenThread {
  constructor(
    private readonly services: Pick<Services, 'viewService'>,
    private readonly messageService: MessageDataService,
  ) {}

  get viewModel(): PatientThreadViewModel | undefined {
    const { viewService } = this.services;
    return viewService.isBound(threadView) ? viewService.getViewModel(threadView) : undefined;
  }

  /** Returns the view model of this conversation, or undefined if the conversation isn't open. */
  of(owner: OfThread): PatientThreadViewModel | undefined {
    const open = this.viewModel;
    return open?.thread && open.thread.threadKey === this.messageService.getThreadKey(owner) ? open : undefined;
  }
}
