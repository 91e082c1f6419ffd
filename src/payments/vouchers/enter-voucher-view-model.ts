import { texts } from '../../localization';
import { ScreenForm } from '../../shell/forms/screen-form';
import { plainCode } from '../../shell/helpers/copied-text';
import { siteLink } from '../../shell/links/site-link';
import { RequestError } from '../../shell/requests/request-error';

interface EnterVoucherEvents {
  addVoucher: { code: string };
  learnMore: object;
}

/** Form for the code of a voucher or the number of an insurance policy. `VoucherNavigator` sends it to the service. */
export class EnterVoucherViewModel extends ScreenForm<never, EnterVoucherEvents> {
  voucherCode = '';
  readonly learnMoreVisible = Boolean(siteLink('voucherHelpLink'));

  onAddVoucher(): void {
    this.trigger('addVoucher', { code: plainCode(this.voucherCode) });
  }

  onLearnMore(): void {
    this.trigger('learnMore', {});
  }

  /** Shows that the code is valid, but its voucher has expired or is used up. */
  refuseUsed(isExpired: boolean): void {
    this.refuse('voucherCode', isExpired ? texts.voucherIsExpired : texts.voucherIsUsedUp);
  }

  protected override fail(error: unknown): void {
    const isUnknown = error instanceof RequestError && error.status === 404;
    super.fail(isUnknown ? texts.voucherNotFound : error);
  }
}
