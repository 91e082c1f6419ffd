/*
 * Lets patients claim a voucher, pay for an order with it and check a promo code. Claiming stores
 * a copy of the voucher in the patient's `customData`, and the other voucher routes read that copy
 * through `voucherOf`. Using it lowers the copy's count and settles the order. Promo codes are
 * only looked up, and nothing is stored for them.
 */
import type { PaymentOrder, Voucher } from '../../src/payments';
import { inLanguage, text } from '../demo/texts';
import { vouchers as handedOut, promoCodes } from '../demo/vouchers';
import { languageOf } from '../http/languages';
import { Refusal } from '../http/refusal';
import { isOwed } from '../payments/owed';
import { settle } from '../payments/settle';
import type { Patient } from '../world';
import type { Feature } from '.';

const NOTHING_LEFT = text(
  'Your voucher has no consultations left.',
  'Ihr Gutschein enthält keine Konsultationen mehr.',
  'Във ваучера Ви не са останали консултации.',
);

const EXPIRED = text('Your voucher has expired.', 'Ihr Gutschein ist abgelaufen.', 'Срокът на ваучера Ви е изтекъл.');

const NO_LONGER_GOOD = text(
  'This voucher can no longer be used. You keep the one that you have.',
  'Dieser Gutschein gilt nicht mehr. Ihr bisheriger Gutschein bleibt Ihnen erhalten.',
  'Този ваучер вече не важи. Запазвате ваучера, който имате.',
);

/**
 * A voucher without `remainingCount` has no limit, so only a count of exactly 0 makes it unusable.
 */
const isUsable = ({ expired, remainingCount }: Voucher) => !expired && remainingCount !== 0;

const voucherOf = ({ customData }: Patient) => customData.patientVoucher as Voucher | undefined;

/**
 * Makes typed codes comparable: ` ab12 ` becomes `AB12`, and a missing code becomes an empty
 * string. The codes on offer must be in capitals to be found.
 */
const codeOf = (body: { code?: string }) => (body.code ?? '').trim().toUpperCase();

/** Routes for vouchers and promo codes. With a voucher, a partner pays for the patient's consultations. With a promo
 *  code, the patient pays less for a question to the service's own doctors (a "case"). */
export const vouchers: Feature = (app) => {
  app.post<{ Body: { code?: string } }>('/api/v1/claimPatientVoucher', (request) => {
    const { body, patient } = request;
    const voucher = handedOut.find(({ voucherCode }) => voucherCode === codeOf(body));
    const own = voucherOf(patient);
    // Claiming the same voucher again returns the patient's copy with its present count. A fresh
    // copy would restore consultations that are already used.
    if (own && own.voucherCode === codeOf(body)) return own;
    if (!voucher) throw new Refusal(404, 'There is no such voucher.');
    // A usable voucher is never replaced by an unusable one. A patient whose own voucher is used
    // up or expired may still claim any voucher from the list.
    if (own && isUsable(own) && !isUsable(voucher))
      throw new Refusal(400, inLanguage(NO_LONGER_GOOD, languageOf(request)));
    // Copied because `usePatientVoucher` lowers the count in place. With a shared object, one
    // patient's consultation would reduce the voucher for everybody.
    patient.customData.patientVoucher = { ...voucher };
    return patient.customData.patientVoucher;
  });
  app.get('/api/v1/getPatientVoucher', ({ patient }) => ({ voucher: voucherOf(patient) }));
  app.post<{ Body: PaymentOrder }>('/api/v1/usePatientVoucher', (request) => {
    const { body, patient } = request;
    const voucher = voucherOf(patient);
    // Idempotent: the application repeats the request if the reply was lost. The repeated request must not use up a
    // second consultation.
    if (!isOwed(patient, body)) return {};
    // A patient without a voucher gets the same message as one whose voucher is used up. If a
    // voucher is both expired and used up, the message says that it has expired.
    if (!voucher || !isUsable(voucher))
      throw new Refusal(400, inLanguage(voucher?.expired ? EXPIRED : NOTHING_LEFT, languageOf(request)));
    // A count of 3 becomes 2. A voucher without a count stays as it is and can be used again.
    if (voucher.remainingCount) voucher.remainingCount--;
    settle(patient, body, 'vemoravoucher');
    return {};
  });

  app.post<{ Body: { code?: string } }>('/api/v1/validatePromoCode', ({ body }) => {
    // An unknown code isn't an error: the reply is a discount of 0 without a `code`.
    const discount = promoCodes[codeOf(body)];
    return discount ? { code: codeOf(body), discount } : { discount: 0 };
  });
};
