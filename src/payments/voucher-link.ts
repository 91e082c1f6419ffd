import { texts } from '../localization';
import { openSection } from '../shell/navigation/open-section';
import { RequestError } from '../shell/requests/request-error';
import type { Services } from '../shell/services';

/** Adds the voucher from a partner's link, and opens the screen for vouchers. */
export async function claimLinkedVoucher(
  services: Services,
  code: string,
  openVouchers: () => Promise<void>,
): Promise<void> {
  const voucher = await services.voucherService.ClaimVoucher(code).catch((error) => {
    throw error instanceof RequestError && error.status === 404 ? texts.voucherNotFound : error;
  });
  await openSection(services, 'profile', openVouchers);
  // `voucher` is undefined if the code belongs to a voucher that has expired or is used up.
  if (voucher) void services.dialogs.showMessage(texts.addVoucherSuccess, undefined, { title: texts.voucherTitle });
}
