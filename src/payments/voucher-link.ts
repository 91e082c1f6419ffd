import { texts } from '../localization';
import { openSection } from '../shell/navigation/open-section';
import { RequestError } from '../shell/requests/request-error';
import type { Services } from '../shell/services';

/** A partner's link brings a voucher: it is added without a question, and the profile shows it. */
export async function claimLinkedVoucher(
  services: Services,
  code: string,
  openVouchers: () => Promise<void>,
): Promise<void> {
  const { dialogs, reports } = services;
  try {
    const voucher = await services.voucherService.ClaimVoucher(code);
    await openSection(services, 'profile', openVouchers);
    // One that has expired or is used up is no success.
    if (voucher) void dialogs.showMessage(texts.addVoucherSuccess, undefined, { title: texts.voucherTitle });
  } catch (error) {
    const hasText = error instanceof RequestError;
    if (!hasText) reports.trackError(error);
    const isUnknown = hasText && error.status === 404;
    void dialogs.showMessage(isUnknown ? texts.voucherNotFound : hasText ? error : texts.addVoucherGeneralError);
  }
}
