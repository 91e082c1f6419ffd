import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import type { Share } from '../model/share';
import { type ShareChange, ShareComponent, type SharingChoices } from './share-component';

export interface ShareDataViewModel extends SharingChoices {}

/** View model for choosing what the service's own doctors can see, before one of them has taken the case. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the share component writes all choices
export class ShareDataViewModel extends ViewModel<{ shareChange: ShareChange }> {
  readonly shareComponent: ShareComponent;

  constructor(services: Pick<Services, 'dialogs' | 'shareService'>, share: Share) {
    super();
    this.shareComponent = new ShareComponent(services, this);
    this.shareComponent.refresh(share);
    this.track(() =>
      services.shareService.bind('sharesRead', ({ shares }) =>
        this.shareComponent.refresh(shares.find(({ _id }) => _id === share._id)),
      ),
    );
  }
}
