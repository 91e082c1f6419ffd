import { texts } from '../localization';
import { openSection } from '../shell/navigation/open-section';
import { RequestError } from '../shell/requests/request-error';
import type { Services } from '../shell/services';

/** A partner's link brings a voucher: it is added without a question, and the profile shows it. Rejects with what the patient
 *  may read. */
export async function claimLinkedVoucher(
  services: Services,
  code: string,
  openVouchers: () => Promise<void>,
): Promise<void> {
  const voucher = await services.voucherService.ClaimVoucher(code).catch((error) => {
    throw error instanceof RequestError && error.status === 404 ? texts.voucherNotFound : error;
  });
  await openSection(services, 'profile', openVouchers);
  // One that has expired or is used up is no success.
  if (voucher) void services.dialogs.showMessage(texts.addVoucherSuccess, undefined, { title: texts.voucherTitle });
}
