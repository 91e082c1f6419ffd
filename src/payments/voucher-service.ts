import { config } from '../config';
import { texts } from '../localization';
import { RequestError } from '../shell/requests/request-error';
import type { Services } from '../shell/services';
import { RawService } from '../toolkit';
import type { PaymentOrder } from './model/payment-order';
import type { Voucher } from './model/payment-settings';

declare module '../shell/services' {
  interface Services {
    voucherService: VoucherService;
  }
}

interface VoucherEvents {
  /** Other doctors may accept what there is now. */
  voucherChanged: object;
}

/** The patient's voucher. It came with the user data. */
export class VoucherService extends RawService<VoucherEvents> {
  constructor(private readonly services: Pick<Services, 'requests' | 'user'>) {
    super();
  }

  GetVoucher(): Voucher | undefined {
    return this.services.user.customData.patientVoucher;
  }

  /** The voucher while it can pay a consultation. */
  GetValidVoucher(): Voucher | undefined {
    const voucher = this.GetVoucher();
    return voucher && !voucher.expired && voucher.remainingCount !== 0 ? voucher : undefined;
  }

  /** Takes a doctor's `doctorAcceptedVouchers`. In editions of partners every doctor accepts the voucher. */
  IsVoucherAccepted(accepted?: { voucher_policy: string }[] | null): boolean {
    const voucher = this.GetValidVoucher();
    if (!voucher) return false;
    return config.isWhiteLabel || (accepted ?? []).some((entry) => entry.voucher_policy === voucher.voucherPolicy);
  }

  /** Pays an order with one consultation of the voucher. */
  async UseVoucher(order: PaymentOrder): Promise<void> {
    await this.services.requests.postJSON('usePatientVoucher', order);
    const voucher = this.GetVoucher();
    if (voucher?.remainingCount) voucher.remainingCount--;
  }

  /** The claimed voucher takes the place of the old one. Answers nothing when it has expired or is used up. */
  async ClaimVoucher(code: string): Promise<Voucher | undefined> {
    if (!code) throw new RequestError(texts.enterCode, 400);
    const { requests, user } = this.services;
    const voucher = await requests.postJSON<Voucher>('claimPatientVoucher', { code });
    // The user data may have been read anew meanwhile.
    user.customData.patientVoucher = voucher;
    this.trigger('voucherChanged', {});
    return this.GetValidVoucher();
  }

  /** Consultations may have been used on another device. */
  async takeNewest(): Promise<void> {
    const { voucher } = await this.Refresh();
    this.services.user.customData.patientVoucher = voucher;
    this.trigger('voucherChanged', {});
  }

  /** What the service knows now. The stored voucher stays. */
  Refresh(): Promise<{ voucher?: Voucher }> {
    return this.services.requests.getJSON('getPatientVoucher');
  }
}
