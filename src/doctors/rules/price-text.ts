import type { DoctorPrice } from '../../payments';
import type { Services } from '../../shell/services';

/** Returns a doctor's price, ready for display. Empty if there is no price or it is 0. */
export const priceText = ({ priceService }: Pick<Services, 'priceService'>, price?: DoctorPrice | null): string =>
  price?.price ? priceService.formatPrice(price.price, price.sign) : '';
