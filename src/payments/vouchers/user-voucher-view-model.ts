import { siteLink } from '../../shell/links/site-link';
import { ViewModel } from '../../toolkit';
import type { Voucher } from '../model/payment-settings';
import { type VoucherDetails, voucherDetails } from './voucher-details';

interface UserVoucherEvents {
  addNew: object;
  learnMore: object;
}

export interface UserVoucherViewModel extends Partial<VoucherDetails> {}

/** Details of the patient's voucher. They are all undefined until `setVoucher` is called. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: `setVoucher` writes all details
export class UserVoucherViewModel extends ViewModel<UserVoucherEvents> {
  readonly learnMoreVisible = Boolean(siteLink('voucherHelpLink'));

  setVoucher(voucher: Voucher): void {
    Object.assign(this, voucherDetails(voucher));
  }

  onNewVoucher(): void {
    this.trigger('addNew', {});
  }

  onLearnMore(): void {
    this.trigger('learnMore', {});
  }
}
