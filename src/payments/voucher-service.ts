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
  /** Triggered when the patient's voucher may have changed. */
  voucherChanged: object;
}

/** Reads, adds and uses the patient's voucher. The user data contains the voucher as `patientVoucher`. */
export class VoucherService extends RawService<VoucherEvents> {
  constructor(private readonly services: Pick<Services, 'requests' | 'user'>) {
    super();
  }

  GetVoucher(): Voucher | undefined {
    return this.services.user.customData.patientVoucher;
  }

  /** Returns the voucher if it can still pay for a consultation. */
  GetValidVoucher(): Voucher | undefined {
    const voucher = this.GetVoucher();
    return voucher && !voucher.expired && voucher.remainingCount !== 0 ? voucher : undefined;
  }

  /** Returns whether a doctor accepts the patient's voucher. `accepted`: the vouchers that the doctor accepts. */
  IsVoucherAccepted(accepted?: { voucher_policy: string }[] | null): boolean {
    const voucher = this.GetValidVoucher();
    if (!voucher) return false;
    // In a clinic's edition, every doctor accepts the voucher.
    return config.isWhiteLabel || (accepted ?? []).some((entry) => entry.voucher_policy === voucher.voucherPolicy);
  }

  /** Pays an order with one consultation of the voucher. */
  async UseVoucher(order: PaymentOrder): Promise<void> {
    await this.services.requests.postJSON('usePatientVoucher', order);
    const voucher = this.GetVoucher();
    if (voucher?.remainingCount) voucher.remainingCount--;
  }

  /** Adds the voucher with this code, in place of the old one. Resolves with undefined if the new
   *  voucher has expired or is used up. */
  async ClaimVoucher(code: string): Promise<Voucher | undefined> {
    if (!code) throw new RequestError(texts.enterCode, 400);
    const { requests, user } = this.services;
    const voucher = await requests.postJSON<Voucher>('claimPatientVoucher', { code });
    // Don't keep `user.customData` in a variable during the request: a reload of the user data replaces the object.
    user.customData.patientVoucher = voucher;
    this.trigger('voucherChanged', {});
    return this.GetValidVoucher();
  }

  /** Reloads the voucher, because consultations may have been used on another device. */
  async takeNewest(): Promise<void> {
    const { voucher } = await this.Refresh();
    this.services.user.customData.patientVoucher = voucher;
    this.trigger('voucherChanged', {});
  }

  /** Resolves with the voucher as the service has it now, but doesn't store it. */
  Refresh(): Promise<{ voucher?: Voucher }> {
    return this.services.requests.getJSON('getPatientVoucher');
  }
}
