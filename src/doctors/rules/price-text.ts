import type { DoctorPrice } from '../../payments';
import type { Services } from '../../shell/services';

/** Empty for a doctor without a price, and for one who asks nothing. */
export const priceText = ({ priceService }: Pick<Services, 'priceService'>, price?: DoctorPrice | null): string =>
  price?.price ? priceService.formatPrice(price.price, price.sign) : '';
